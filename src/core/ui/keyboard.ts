/** The number keys of an iPhone have no minus: where a value may be below zero, it shows all keys. */
export const SIGNED_NUMBER = /iPhone|iPad|iPod/.test(globalThis.navigator?.userAgent ?? '')
  ? 'text'
  : 'decimal';

/** The keys for a number with its unit: by default only temperatures go below zero. */
export function numberKeys(unit: string, isSigned = unit.includes('℃')): 'text' | 'decimal' {
  return isSigned ? SIGNED_NUMBER : 'decimal';
}
