/** The number keys of an iPhone have no minus: where a value may be below zero, it shows all keys. */
export const SIGNED_NUMBER = /iPhone|iPad|iPod/.test(globalThis.navigator?.userAgent ?? '')
  ? 'text'
  : 'decimal';
