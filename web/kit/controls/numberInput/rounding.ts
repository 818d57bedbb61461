export enum PrecisionType {
  round = 'round',
  ceil = 'ceil',
  floor = 'floor',
}

/** How a number is rounded: a member of `PrecisionType` or its text. */
export type Rounding = `${PrecisionType}`;

const TRUSTED_DIGITS = 15;

/** The value with exactly `precision` decimals. */
export function roundToPrecision(value: number, precision: number, type?: Rounding): string {
  const scale = 10 ** precision;
  return (roundToWhole(value * scale, type) / scale).toFixed(precision);
}

export function roundToWhole(value: number, type?: Rounding): number {
  const exact = withoutBinaryNoise(value);
  if (type === PrecisionType.ceil) return Math.ceil(exact);
  return type === PrecisionType.floor ? Math.floor(exact) : Math.round(exact);
}

/** The number of decimals that a step needs: 0 for 5, 2 for 0.25. */
export function precisionFromStep(step: number): number {
  const [digits = '', exponent = '0'] = withoutBinaryNoise(step).toExponential().split('e');
  return Math.max(0, (digits.split('.')[1]?.length ?? 0) - Number(exponent));
}

/** Removes the noise of binary numbers. 0.29 × 100 is 28.999999999999996, which would make 0.28 of a typed 0.29. */
export function withoutBinaryNoise(value: number): number {
  return Number(value.toPrecision(TRUSTED_DIGITS));
}
