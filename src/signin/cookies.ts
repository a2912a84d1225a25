export function inDays(days: number): Date {
  const date = new Date();
  date.setDate(date.getDate() + days);
  return date;
}

export function setCookie(name: string, value: string, days: number, attributes = ''): void {
  const expires = inDays(days).toUTCString();
  document.cookie = `${name}=${encodeURIComponent(value)};expires=${expires};${attributes}`;
}

export function getCookie(name: string): string {
  const entry = document.cookie.split('; ').find((item) => item.startsWith(`${name}=`));
  try {
    return decodeURIComponent(entry?.slice(name.length + 1) ?? '');
  } catch {
    // Another page of the host may have written a cookie of this name.
    return '';
  }
}
