import type { Files } from '../machine';
import { refuse } from '../Refusal';

/** The first bytes of a file, by extension. */
const SIGNATURES = { png: '\x89PNG', jpg: '\xff\xd8\xff', gif: 'GIF8', bmp: 'BM' };

/** Kept files are served to everyone, so the content decides what a picture is, and not the name. */
export function keepPicture(files: Files, bytes: Uint8Array): string {
  const head = String.fromCharCode(...bytes.subarray(0, SIGNATURES.png.length));
  const [extension] = Object.entries(SIGNATURES).find(([, start]) => head.startsWith(start)) ?? refuse('no picture');
  return files.keep(bytes, extension);
}
