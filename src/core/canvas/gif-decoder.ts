import { ParsedFrame, decompressFrames, parseGIF } from 'gifuct-js';

/** Loaded with the first animated picture, in a file of its own: most screens have none. */
export function decodeGif(bytes: ArrayBuffer): {
  frames: ParsedFrame[];
  width: number;
  height: number;
} {
  const gif = parseGIF(bytes);
  const { width, height } = gif.lsd;
  return { frames: decompressFrames(gif, true), width, height };
}
