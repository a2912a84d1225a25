/**
 * Turns bytes into Base64 text and back, through strings with one character for each byte.
 */
export function bytesToBase64(bytes: Uint8Array): string {
  let binary = '';
  // Slices keep the spread below the engine's limit on arguments.
  for (let i = 0; i < bytes.length; i += 0x8000) {
    binary += String.fromCharCode(...bytes.subarray(i, i + 0x8000));
  }
  return btoa(binary);
}

export function base64ToBytes(text: string): Uint8Array {
  return Uint8Array.from(atob(text), (character) => character.charCodeAt(0));
}
