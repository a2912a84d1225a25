import { decrypt, encrypt } from './text-cipher';

const END = '#$';

/**
 * Where the cloud keeps a user's site list. Undefined for a code that would lead out of the users'
 * folder: no such user can exist.
 */
export function userRecordPath(usercode: string): string | undefined {
  return /[\\/]|\.\./.test(usercode) ? undefined : `user/${usercode}.properties`;
}

/** The site list text that the user's file holds; throws when the file belongs to another user. */
export function openUserRecord(file: string, usercode: string): string {
  const text = file.trim().replace(/\^$/, '');
  return decrypt(text.endsWith(END) ? text.slice(0, -END.length) : text, usercode);
}

export function sealUserRecord(siteList: string, usercode: string): string {
  return encrypt(siteList, usercode) + END;
}
