export { isExpressionText, isParsableExpression } from './expression';
export { KitInputNumber } from './KitInputNumber';
export type { KitInputNumberProps, TextSetter } from './numberInputProps';
export { PrecisionType, precisionFromStep, type Rounding, roundToPrecision } from './rounding';
export { LONG_PRESS_DELAY, MIN_REPEAT_INTERVAL } from './stepNumber';
