import { type ExpressionState, NO_EXPRESSION } from './expression';
import type { Rounding } from './rounding';

export interface NumberRules {
  min: number;
  max: number;
  precision: number;
  precisionType: Rounding;
  step?: number;
  shiftStep?: number;
  fitStep: boolean;
  loop: boolean;
  isExpression: boolean;
  isShowTxt: boolean;
  allowClear: boolean;
  maxLength: number;
  /** The mixed placeholder in the page's language. */
  mixedText: string;
}

/** What a number field holds. */
export interface NumberEntry {
  /** The value as a text; empty while the placeholder stands in for it. */
  text: string;
  isMixed: boolean;
  expression: ExpressionState;
  /** Whether the operator has begun to type a number, which has not been committed yet. */
  isTyped?: boolean;
}

export type NumberValue = number | string | null | undefined;

/** The text for 0 or the minimum in a field with `isShowTxt`. */
export const UNSET_TEXT = '--';

export function entryOf(text: string): NumberEntry {
  return { text, isMixed: false, expression: NO_EXPRESSION };
}

export function formatValue(value: NumberValue, precision: number): string {
  const number = Number(value);
  return number ? number.toFixed(precision) : String(value ?? 0);
}

export function entryForValue(value: NumberValue, mixed: boolean, precision: number): NumberEntry {
  return mixed ? { ...entryOf(''), isMixed: true } : entryOf(formatValue(value, precision));
}

/**
 * Takes over a value that the owner of the field has changed. What is being typed stays until it is committed, whoever
 * has changed the value: the next digit would be added to the new number, and 560 come of 80 typed over 55.
 */
export function followValue(entry: NumberEntry, value: NumberValue, mixed: boolean, precision: number): NumberEntry {
  if (entry.isTyped) return entry;
  const next = entryForValue(value, mixed, precision);
  return entry.expression.expressionStr && !mixed ? { ...next, expression: entry.expression } : next;
}

export function displayText(entry: NumberEntry, rules: NumberRules): string {
  if (!entry.expression.hasCalcResult) return entry.expression.expressionStr;
  if (entry.isMixed) return rules.mixedText;
  // The dashes appear only after the typing. With a minimum of 1 they would swallow the first digit of 10.
  const mayBeUnset = rules.isShowTxt && entry.text !== '' && !entry.isTyped;
  return mayBeUnset && [0, rules.min].includes(Number(entry.text)) ? UNSET_TEXT : entry.text;
}
