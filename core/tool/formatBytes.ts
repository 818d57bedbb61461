const UNITS = [
  ['G', 2 ** 30],
  ['M', 2 ** 20],
  ['KB', 2 ** 10],
] as const;

export function formatMem(bytes: number): string {
  const unit = UNITS.find(([, size]) => bytes > size);
  return unit ? `${(bytes / unit[1]).toFixed(2)}${unit[0]}` : `${bytes}B`;
}

export const buf216 = (bytes: Uint8Array) => Array.from(bytes, (byte) => byte.toString(16));
