import { expect, test } from 'vitest';
import { InterlaceMode } from '../enums/timing';
import { formatSize, formatTiming } from './formatTiming';

test.each([
  [InterlaceMode.LineByLine, 59.94, '1920 × 1080 · 59.94 Hz'],
  [InterlaceMode.Interlaced, 50, '1920 × 1080i · 50 Hz'],
])('a picture in scan mode %s at %s Hz reads "%s"', (interlaced, frame, text) => {
  expect(formatTiming({ width: 1920, height: 1080, interlaced, frame })).toBe(text);
});

test('what is not known of a picture is not written as 0', () => {
  expect(formatSize({ width: 0, height: 0 })).toBe('');
  expect(
    [{ width: 0, height: 0, frame: 0 }, { width: 1920, height: 1080, frame: 0 }, undefined].map(formatTiming),
  ).toEqual(['', '', '']);
});
