import { expect, test } from 'vitest';
import { colonIn } from './colonIn';

test.each([
  ['en-US', ': '],
  ['ko-KR', ': '],
  ['zh-CN', '：'],
  ['zh-Hant', '：'],
])('a label in %s ends with "%s"', (locale, colon) => {
  expect(colonIn(locale)).toBe(colon);
});
