import type { Files } from '../machine';
import { refuse } from '../Refusal';

/** The first bytes of a file, by extension. */
const SIGNATURES = { png: '\x89PNG', jpg: '\xff\xd8\xff', gif: 'GIF8', bmp: 'BM' };

/** Keeps a picture and gives its path. Everyone can fetch it, so its content decides what it is, and not its name. */
export function keepPicture(files: Files, bytes: Uint8Array): string {
  const head = String.fromCharCode(...bytes.subarray(0, SIGNATURES.png.length));
  const [extension] = Object.entries(SIGNATURES).find(([, start]) => head.startsWith(start)) ?? refuse('no picture');
  return files.keep(bytes, extension);
}
