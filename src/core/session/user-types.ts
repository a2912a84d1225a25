/** The user types that devices gave at their last accepted sign-in, beside the sign-in dates. */

export const VISITOR = '2';

const key = (series: string) => `usertype_${series}`;

export function userTypeOf(series: string): string {
  return localStorage.getItem(key(series)) ?? '0';
}

export function rememberUserType(series: string, type: string): void {
  localStorage.setItem(key(series), type);
}
