import { ParsedFrame, decompressFrames, parseGIF } from 'gifuct-js';

/** Comes with the first animated picture: most screens have none. */
export function decodeGif(bytes: ArrayBuffer): {
  frames: ParsedFrame[];
  width: number;
  height: number;
} {
  const gif = parseGIF(bytes);
  const { width, height } = gif.lsd;
  return { frames: decompressFrames(gif, true), width, height };
}
