import { type Rounding, roundToPrecision } from './rounding';

/** An expression in a number field. It is pending, and shown as `expressionStr`, until `hasCalcResult` is true. */
export interface ExpressionState {
  hasCalcResult: boolean;
  expressionStr: string;
}

export const NO_EXPRESSION: ExpressionState = { hasCalcResult: true, expressionStr: '' };
export const CLEARED_EXPRESSION: ExpressionState = { hasCalcResult: false, expressionStr: '' };

const EXPRESSION_CHARACTERS = /^[\d+*/.-]*$/;
const OPERAND = String.raw`([+-]*)(\d+(?:\.\d*)?|\.\d+)`;
const WHOLE_EXPRESSION = new RegExp(`^${OPERAND}(?:[-+*/]${OPERAND})*$`);
const OPERATION = new RegExp(`([-+*/])${OPERAND}`, 'g');

export function isExpressionText(text: string): boolean {
  return /[+*/]|.-/.test(text);
}

export function isParsableExpression(text: string): boolean {
  return WHOLE_EXPRESSION.test(text);
}

/** Works out a text with + − × ÷ over decimal numbers, products first. One that does not parse gives NaN. */
export function evaluateExpression(text: string): number {
  if (!isParsableExpression(text)) return Number.NaN;
  let sum = 0;
  let term = 0;
  for (const [, operator, signs = '', digits] of `+${text}`.matchAll(OPERATION)) {
    const operand = [...signs].reduce((value, sign) => (sign === '-' ? -value : value), Number(digits));
    if (operator === '*') term *= operand;
    else if (operator === '/') term /= operand;
    else {
      sum += term;
      term = operator === '-' ? -operand : operand;
    }
  }
  return sum + term;
}

export function handleExpressionChange(state: ExpressionState, text: string): ExpressionState {
  return EXPRESSION_CHARACTERS.test(text) ? { hasCalcResult: !isExpressionText(text), expressionStr: text } : state;
}

/** The text to commit. An expression without a usable result falls back to the last plain number, `shownText`. */
export function calcExpression(
  { hasCalcResult, expressionStr }: ExpressionState,
  shownText: string,
  rules: { min: number; max: number; precision: number; precisionType: Rounding },
): string {
  const round = (value: number) => roundToPrecision(value, rules.precision, rules.precisionType);
  if (hasCalcResult) return round(Number(shownText));
  if (expressionStr === '') return round(Number.isFinite(rules.min) ? rules.min : 0);

  const result = evaluateExpression(expressionStr);
  // A division by zero gives the end of the range, where there is one.
  const isUsable = [result, result > 0 ? rules.max : rules.min].some(Number.isFinite) && !Number.isNaN(result);
  return round(isUsable ? result : Number(shownText));
}
