/** Controllers write their edition behind four other characters. */
export function isProEdition(reply: string): boolean {
  return reply.slice(4, 7) === 'pro';
}

/** Screens were made for controllers that answer with the bare word, too. */
export function isProForScreens(reply: string): boolean {
  return isProEdition(reply) || reply.trim() === 'pro';
}
