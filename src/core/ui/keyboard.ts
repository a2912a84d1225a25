/** The number keys of an iPhone have no minus: for values that may be negative it has to show all keys. */
export const SIGNED_NUMBER = /iPhone|iPad|iPod/.test(globalThis.navigator?.userAgent ?? '')
  ? 'text'
  : 'decimal';

/** Returns the keyboard for a number with its unit. By default only temperatures can be negative. */
export function numberKeys(unit: string, isSigned = unit.includes('℃')): 'text' | 'decimal' {
  return isSigned ? SIGNED_NUMBER : 'decimal';
}
