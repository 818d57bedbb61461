import { clamp } from '../../../common/clamp';
import { calcExpression } from './expression';
import { displayText, type NumberEntry, type NumberRules } from './numberEntry';
import { roundToWhole } from './rounding';

/** The number that leaving the field commits, and the text that it was read from. */
export function committedNumber(entry: NumberEntry, rules: NumberRules): { value: number; text: string } {
  const value = clamp(snapToStep(readNumber(entry, rules), rules), rules.min, rules.max);
  const text = rules.isExpression ? calcExpression(entry.expression, entry.text, rules) : displayText(entry, rules);
  return { value, text };
}

/** The number at Enter or the equals key. A plain number is brought into its range only by the commit that follows. */
export function enteredNumber(entry: NumberEntry, rules: NumberRules): number {
  const value = readNumber(entry, rules);
  return snapToStep(rules.isExpression ? clamp(value, rules.min, rules.max) : value, rules);
}

function readNumber(entry: NumberEntry, rules: NumberRules): number {
  const value = Number(rules.isExpression ? calcExpression(entry.expression, entry.text, rules) : entry.text);
  // Adding 0 turns a typed -0 into 0.
  if (!Number.isNaN(value)) return value + 0;
  return rules.isShowTxt && Number.isFinite(rules.min) ? rules.min : 0;
}

function snapToStep(value: number, { fitStep, step, precisionType }: NumberRules): number {
  return fitStep && step ? roundToWhole(value / step, precisionType) * step + 0 : value;
}
