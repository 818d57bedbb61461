/** In a range whose ends are the wrong way round, `min` wins. */
export function clamp(value: number, min: number, max: number): number {
  return Math.max(min, Math.min(max, value));
}

export const clampToRange = (value: number, { min, max }: { min: number; max: number }) => clamp(value, min, max);
