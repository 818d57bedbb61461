/*
 * Checks the text rules of the limited fields as plain functions, without drawing a field. It goes
 * from measuring and cutting to typed, pasted and composed text, and ends with the limit handed to
 * the browser. Most limits are 10, counted in bytes by `KIT` and in display width by `PANEL`.
 */
import { describe, expect, it } from 'vitest';
import { countTextWidth, isBlankText, sliceTextByWidth } from '../textWidth';
import { insertComposedText, insertPastedText, limitTypedText, nativeLimitOf, type TextLimit } from './limitText';
import { measureTextBytes, sliceTextBytes } from './textBytes';

/**
 * Has the paste rules of `InputByte`, and `PANEL` those of a single-line `PanelInputByte`.
 */
const KIT: TextLimit = {
  limit: 10,
  measure: measureTextBytes,
  patterns: [/#/g],
  pasteFreesSelection: true,
  pasteKeepsLineBreaks: true,
};
const PANEL: TextLimit = { ...KIT, measure: countTextWidth, pasteFreesSelection: false, pasteKeepsLineBreaks: false };

/** Reads a selection from a marked text: "ab[cd]e" has "cd" selected. */
function selection(marked: string) {
  // The closing mark moves back by one for the opening mark removed before it. In "ab[cd]e" it
  // stands at 5, so the selection runs from 2 to 4.
  return { text: marked.replace(/[[\]]/g, ''), start: marked.indexOf('['), end: marked.indexOf(']') - 1 };
}

describe('measures of a text', () => {
  it.each([
    ['ab中', 4, 4],
    ['é', 2, 1],
    ['，１', 4, 4],
    ['𠀀', 4, 2],
    [12, 0, 0],
  ])('%s has %d bytes and the width %d', (text, bytes, width) => {
    expect([measureTextBytes(text), countTextWidth(text)]).toEqual([bytes, width]);
  });

  // A character that does not fit is left out whole: "中" would fill bytes 5 and 6, so a cut at 5
  // ends after "abcd". The last number is a length, not an end, so 3 units from 2 give "文a".
  it('cuts to a prefix of whole characters', () => {
    expect(sliceTextBytes('abcd中e', 0, 5)).toBe('abcd');
    expect(sliceTextBytes('abcd中文', 0, 5, 'number')).toBe('abcd中');
    expect(sliceTextByWidth('中文abc', 0, 3)).toBe('中');
    expect(sliceTextByWidth('中文abc', 2, 3)).toBe('文a');
    expect(sliceTextByWidth('a😀', 0, 2)).toBe('a');
  });

  it('knows a blank text', () => {
    expect([undefined, null, ' \n', 0, 'a'].map(isBlankText)).toEqual([true, true, true, false, false]);
  });
});

describe('keeping a limit', () => {
  // The caret moves back by what was removed before it, as with the "#" here, and never stands
  // past the cut text.
  it('filters and cuts typed text and keeps the caret where the operator was', () => {
    expect(limitTypedText({ text: 'abcd一二三四', caret: 8 }, KIT)).toEqual({ text: 'abcd一二三', caret: 7 });
    expect(limitTypedText({ text: 'a#bc', caret: 2 }, KIT)).toEqual({ text: 'abc', caret: 1 });
  });

  // Replacing "def" frees 3 bytes in `KIT`, enough for "中" only. `PANEL` does not count them as
  // free and pastes nothing, yet it does replace a text that is selected as a whole.
  it.each([
    ['[]', 'abcdefghijklmnopqrst', 'abcdefghij', 'abcdefghij'],
    ['abc[def]ghij', '中文', 'abc中ghij', undefined],
    ['[一二三四五]', 'abcdefghij', 'abcdefghij', 'abcdefghij'],
    ['ab[]yz', '#1234567', 'ab123456yz', 'ab123456yz'],
    ['[]', 'a\r\nb', 'a\nb', 'ab'],
    ['abcdefghij[]', 'k', undefined, undefined],
  ])('pastes into %s the text %j', (marked, pasted, inKit, inPanel) => {
    const results = [KIT, PANEL].map((rules) => insertPastedText(selection(marked), pasted, rules)?.text);
    expect(results).toEqual([inKit, inPanel]);
  });

  // "ab" and "xyz" take 5 of the 10 bytes. Without "#", two characters of 2 bytes fit in the rest,
  // and the caret ends behind them.
  it('cuts the composed text, not the text after it', () => {
    expect(insertComposedText(selection('ab[c]xyz'), '主#舞台', KIT)).toEqual({ text: 'ab主舞xyz', caret: 4 });
  });

  // The browser counts characters: the 3 present and the 5 bytes left make 8. Wide characters can
  // still pass the limit there and have to be cut afterwards.
  it('leaves the browser room for narrow characters only', () => {
    expect(nativeLimitOf('中文a', KIT)).toBe(8);
    expect(nativeLimitOf('a', { ...KIT, limit: Infinity })).toBeUndefined();
  });
});
