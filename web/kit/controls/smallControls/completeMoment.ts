import dayjs from 'dayjs';
import customParseFormat from 'dayjs/plugin/customParseFormat';

dayjs.extend(customParseFormat);

const PARTS = /Y+|M+|D+|H+|m+|s+/g;
/** What may stand between the numbers of a date or time. Other words, such as "pm", could give them another meaning. */
const SEPARATED = /^[\d\s:：.,/\-年月日时時分秒]+$/;

/**
 * Completes a date or time as people type it, such as "22:00" or "800", to the whole text that a picker takes. Gives
 * nothing when it is none.
 */
export function completeMoment(typed: string, format: string): string | undefined {
  if (!SEPARATED.test(typed)) return undefined;
  const lengths = (format.match(PARTS) ?? []).map(({ length }) => length);
  const numbers = typed.match(/\d+/g) ?? [];
  const [first = ''] = numbers;
  const isUnbroken = numbers.length === 1 && first.length > (lengths[0] ?? 0);
  const parts = isUnbroken ? splitDigits(first, lengths) : numbers;
  if (parts.length === 0 || parts.length > lengths.length) return undefined;
  let at = 0;
  const text = format.replace(PARTS, ({ length }) => (parts[at++] ?? '').padStart(length, '0'));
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
