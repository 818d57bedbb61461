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

const SIZE_UNITS = ['B', 'KB', 'MB', 'GB', 'TB'];

/** A size as the memory log writes it, with up to two decimals, such as "1.5 KB". */
export function formatBytes(bytes: number): string {
  if (!(bytes > 0)) return '0 B';
  const unit = Math.min(Math.floor(Math.log(bytes) / Math.log(1024)), SIZE_UNITS.length - 1);
  return `${Number((bytes / 1024 ** unit).toFixed(2))} ${SIZE_UNITS[unit]}`;
}
