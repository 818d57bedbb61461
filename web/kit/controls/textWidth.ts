/**
 * The characters that are twice as wide: CJK symbols and punctuation, ideographs and full-width forms. Those beyond
 * U+FFFF have two units anyway.
 */
const WIDE_UNITS = /[\u3000-\u303f\u3400-\u4dbf\u4e00-\u9fff\uff01-\uff5e]/g;

/** The display width of a text, in which Chinese characters count 2. */
export function countTextWidth(text: unknown): number {
  return typeof text === 'string' ? text.length + (text.match(WIDE_UNITS)?.length ?? 0) : 0;
}

/** The part of a text from the display position `start` that fits into `maxWidth`, in whole characters. */
export function sliceTextByWidth(text: string, start = 0, maxWidth = text.length): string {
  return sliceByMeasure(text, start, maxWidth, countTextWidth);
}

/** Cuts a text by any measure of length, and never through a character of two units. */
export function sliceByMeasure(text: string, start: number, limit: number, measure: (text: string) => number): string {
  let skipped = 0;
  let used = 0;
  let slice = '';
  for (const character of text) {
    if (skipped < start) {
      skipped += measure(character);
      continue;
    }
    used += measure(character);
    if (used > limit) break;
    slice += character;
  }
  return slice;
}

export function isBlankText(value: unknown): boolean {
  return String(value ?? '').trim() === '';
}
