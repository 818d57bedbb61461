import { handleExpressionChange, isExpressionText } from './expression';
import { type NumberEntry, type NumberRules, UNSET_TEXT } from './numberEntry';

export interface Typing {
  entry: NumberEntry;
  /** What the owner of the field is told. An emptied field reports the empty text. */
  report?: number | '';
}

const UNFINISHED_NUMBER = /^(-|-?\d*\.)$/;
/** The keys for a decimal point on a number pad with a decimal comma, and on a keyboard that types Chinese. */
const OTHER_POINTS = /[,。]/g;
const DIGITS_AFTER_UNSET = /^--(?=[\d.-]+$)/;

/** Matches the keys that type a number. In a whole number a comma parts the thousands, and is left out. */
export const toNumberKeys = ({ isExpression, precision }: NumberRules) =>
  new RegExp(`[\\d.${isExpression ? '+*/' : ''}${precision > 0 ? ',。' : ''}-]`);

/** What becomes of a field whose text has been changed to `fieldText`. A refused text leaves the entry's text alone. */
export function typeNumber(before: NumberEntry, fieldText: string, rules: NumberRules): Typing {
  // An input method types digits of full width.
  const narrow = fieldText.normalize('NFKC');
  const plain = rules.precision > 0 ? narrow.replace(OTHER_POINTS, '.') : narrow;
  const typed = rules.isShowTxt ? plain.replace(DIGITS_AFTER_UNSET, '') : plain;
  const isErased = rules.isShowTxt && UNSET_TEXT.startsWith(typed);
  const expression = rules.isExpression
    ? handleExpressionChange(before.expression, isErased ? '' : typed)
    : before.expression;
  const entry = { ...before, expression };

  if (isErased) return show(entry, '', '');
  if (rules.isExpression && isExpressionText(typed)) return { entry };
  const text = before.isMixed ? withoutPlaceholder(typed.trim(), rules.mixedText) : typed.trim();
  if (text === '') return show(entry, '', rules.allowClear ? '' : undefined);
  if (!isAcceptable(text, before.text, rules)) return { entry };
  if (UNFINISHED_NUMBER.test(text)) return show(entry, text);

  const value = capWhileTyping(Number(text), rules);
  const isNews = before.isMixed || value !== Number(before.text) || text === '0';
  const isInRange = value >= rules.min && value <= rules.max;
  return show(entry, writeTyped(value, text, rules.precision), isNews && isInRange ? value + 0 : undefined);
}

function show(entry: NumberEntry, text: string, report?: number | ''): Typing {
  return { entry: { ...entry, text, isMixed: false, isTyped: true }, report };
}

/** Digits typed into the middle of the placeholder count as if they had replaced it. */
function withoutPlaceholder(text: string, mixedText: string): string {
  const holdsPlaceholder = [...mixedText].some((letter) => text.includes(letter));
  return (holdsPlaceholder && text.replace(/\D/g, '')) || text;
}

function isAcceptable(text: string, textBefore: string, { min, precision, maxLength, isExpression }: NumberRules) {
  if (!isExpression && text.length > Math.max(maxLength, textBefore.length)) return false;
  const sign = min < 0 ? '-?' : '';
  const decimals = precision > 0 ? String.raw`(\.\d{0,${precision}})?` : '';
  return new RegExp(String.raw`^${sign}\d*${decimals}$`).test(text);
}

/** Caps a number that further digits would only carry further out of the range. The commit does the rest. */
function capWhileTyping(value: number, { min, max }: NumberRules): number {
  return value < 0 || Object.is(value, -0) ? Math.max(value, min) : Math.min(value, max);
}

/** Writes the typed number, with the zeros and the sign for the next digit: 12.0 before 12.05, -0 before -0.5. */
function writeTyped(value: number, text: string, precision: number): string {
  const decimals = text.split('.')[1] ?? '';
  const isOpen = value === Number(text) && decimals.length < precision;
  const keepsDecimals = decimals !== '' && (isOpen || (Number.isInteger(value) && Number(decimals) === 0));
  const sign = Object.is(value, -0) ? '-' : '';
  return sign + (keepsDecimals ? value.toFixed(decimals.length) : String(value));
}
