const OFFSET_BASIS = 2166136261;
const PRIME = 16777619;

/** Gives the unsigned FNV-1a hash of a text's 16-bit code units. */
export function fnv1a32(text: string): number {
  let hash = OFFSET_BASIS;
  for (let at = 0; at < text.length; at++) hash = Math.imul(hash ^ text.charCodeAt(at), PRIME);
  return hash >>> 0;
}
