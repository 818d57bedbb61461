/** The value, or the end of the range that it has passed. If the ends are the wrong way round, `min` wins. */
export function clamp(value: number, min: number, max: number): number {
  return Math.max(min, Math.min(max, value));
}

export const clampToRange = (value: number, { min, max }: { min: number; max: number }) => clamp(value, min, max);
