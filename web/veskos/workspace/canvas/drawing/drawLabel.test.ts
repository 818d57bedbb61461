/*
 * Checks that `shorten` cuts by whole characters and measures rarely, even for very long names.
 */
import { expect, test, vi } from 'vitest';
import { shorten } from './drawLabel';

test.each([
  ['Camera', 'Camera'],
  ['😀'.repeat(18), '😀'.repeat(18)],
  ['😀'.repeat(19), `${'😀'.repeat(17)}…`],
  ['x'.repeat(5000), `${'x'.repeat(17)}…`],
])('a name is cut to its place in a few steps', (name, expected) => {
  // Each character is 10 px wide, so 18 of them fill the 180 px.
  const measureText = vi.fn((text: string) => ({ width: 10 * [...text].length }) as TextMetrics);
  expect(shorten({ measureText }, name)).toBe(expected);
  expect(measureText.mock.calls.length).toBeLessThan(20);
});
