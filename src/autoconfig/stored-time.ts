/** `HH:mm:ss` out of a stored time of day, with or without a date before it; '' when there is none. */
export function readTime(stored: string): string {
  const padded = stored.trim().replace(/(?<!\d)\d(?!\d)/g, '0$&');
  const [, minutes, seconds = ':00'] =
    /(?:^|T)((?:[01]\d|2[0-3]):[0-5]\d)(:[0-5]\d)?/.exec(padded) ?? [];
  return minutes ? minutes + seconds : '';
}
