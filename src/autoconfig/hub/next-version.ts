/**
 * Each configuration that is sent has a version of its own, also one that takes the place of a newer one: it
 * follows the higher of the two. What the device has may be damaged; that must not keep it from being mended.
 */
export function nextVersion(version: string | undefined, versionThere?: string): number {
  const number = read(version);
  if (number === undefined) throw new Error('配置版本必须是非负整数');
  return Math.max(number, read(versionThere) ?? 0) + 1;
}

function read(version: string | undefined): number | undefined {
  const number = Number(version?.trim() || NaN);
  const isUsable = Number.isSafeInteger(number) && number >= 0 && number < Number.MAX_SAFE_INTEGER;
  return isUsable ? number : undefined;
}
