/** Each configuration that is sent has a version of its own. */
export function nextVersion(version: string | undefined): number {
  const number = Number(version?.trim() || NaN);
  if (!Number.isSafeInteger(number) || number < 0 || number === Number.MAX_SAFE_INTEGER) {
    throw new Error('配置版本必须是非负整数');
  }
  return number + 1;
}
