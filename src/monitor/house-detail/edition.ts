/** In the reply of a controller, its edition follows four other characters. */
export function isProEdition(reply: string): boolean {
  return reply.slice(4, 7) === 'pro';
}

/** For links on device screens, which also have to work with controllers that answer with the bare word. */
export function isProForScreens(reply: string): boolean {
  return isProEdition(reply) || reply.trim() === 'pro';
}
