/** Stands for a session that has been granted no code yet. */
export const REQUESTAUTHCODE = 'REQUEST';

function storedCode(key: string) {
  return {
    get: () => sessionStorage.getItem(key) ?? REQUESTAUTHCODE,
    set: (code: string) => sessionStorage.setItem(key, code),
  };
}

/** The codes by which the cloud and the devices recognise this session, one for each cloud channel. */
export const authcodes = {
  greenhouse: storedCode('authcode'),
  fertilizer: storedCode('fertilizer_authcode'),
};

export function resetAuthcodes(): void {
  authcodes.greenhouse.set(REQUESTAUTHCODE);
  authcodes.fertilizer.set(REQUESTAUTHCODE);
}
