import dayjs from 'dayjs';
import customParseFormat from 'dayjs/plugin/customParseFormat';

dayjs.extend(customParseFormat);

const PARTS = /Y+|M+|D+|H+|m+|s+/g;
/** What may stand between the numbers of a date or time. Other words could give them another meaning. */
const SEPARATED = /^[\d\s:.,/\-年月日时時点點分秒h]+$/i;
/** The half of the day, before or after a time of twelve hours. */
const HALF_DAY = /([ap])\.?m\b\.?|([上下])午/i;
/** The end of a day as people say it. A picker has no later time than the last second. */
const MIDNIGHT = /^24:00:00$/;

/**
 * Completes a date or time as people type it, such as "22:00", "800" or "10 pm", to the whole text that a picker takes.
 * Gives nothing when it is none.
 */
export function completeMoment(typed: string, format: string): string | undefined {
  // An input method types digits and colons of full width.
  const plain = typed.normalize('NFKC');
  const isTime = format.startsWith('H');
  const half = isTime ? HALF_DAY.exec(plain) : null;
  const numerals = half ? plain.replace(HALF_DAY, ' ').trim() : plain;
  if (!SEPARATED.test(numerals)) return undefined;
  const lengths = (format.match(PARTS) ?? []).map(({ length }) => length);
  const numbers = numerals.match(/\d+/g) ?? [];
  const [first = ''] = numbers;
  const isUnbroken = numbers.length === 1 && first.length > (lengths[0] ?? 0);
  const parts = isUnbroken ? splitDigits(first, lengths) : [...numbers];
  // A timecode ends with its frames, which no picker has.
  if (isTime && parts.length === lengths.length + 1 && Number(parts.at(-1)) === 0) parts.pop();
  if (parts.length === 0 || parts.length > lengths.length) return undefined;
  if (half) {
    const hour = Number(parts[0]);
    if (hour < 1 || hour > 12) return undefined;
    const isAfternoon = half[1]?.toLowerCase() === 'p' || half[2] === '下';
    parts[0] = String((hour % 12) + (isAfternoon ? 12 : 0));
  }
  let at = 0;
  const text = format.replace(PARTS, ({ length }) => (parts[at++] ?? '').padStart(length, '0'));
  if (isTime && MIDNIGHT.test(text)) return '23:59:59';
  return dayjs(text, format, true).isValid() ? text : undefined;
}

/** Splits "0800", or "800", into the parts of these lengths. */
function splitDigits(digits: string, lengths: readonly number[]): string[] {
  let rest = digits.length % 2 ? `0${digits}` : digits;
  const parts = lengths.flatMap((length) => {
    const part = rest.slice(0, length);
    rest = rest.slice(length);
    return part ? [part] : [];
  });
  return rest ? [...parts, rest] : parts;
}
