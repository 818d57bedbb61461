/*
 * Feeds short sources to `withSourceMarkers` and compares the text that it gives back.
 */
import { expect, test } from 'vitest';
import { LOG_CONFIG } from '../web/common/logging/config';
import { SOURCE_ROOT, withSourceMarkers } from './markLogCalls.mjs';

const MARKER = '{ __source: "root/a.ts:1" }';

// A row with `undefined` expects its code unchanged: a spread, no argument, another object, and
// `bind`, which is no level.
test.each([
  ["logger.info('保存');", `logger.info('保存', undefined, ${MARKER});`],
  ["logger.warn('a', { b }, c);", `logger.warn('a', { b }, ${MARKER}, c);`],
  ['httpTraceLogger[level](text as string);', `httpTraceLogger[level](text as string, undefined, ${MARKER});`],
  ["globalThis.AppLogger?.error('a', b);", `globalThis.AppLogger?.error('a', b, ${MARKER});`],
  ['logger.info(...all); logger.info(); other.info(1); logger.bind(1);', undefined],
])('the build turns %s into a marked call', (code, expected = code) => {
  expect(withSourceMarkers(code, 'root/a.ts')).toBe(expected);
});

test('the build names the root folder as the page does', () => {
  expect(SOURCE_ROOT).toBe(LOG_CONFIG.LOG_SOURCE_ROOT);
});

test('a marker names the line of its own call', () => {
  const marked = withSourceMarkers("\nconst a: number = 1;\nlogger.info(\n  'b',\n);\n", 'root/a.ts');
  expect(marked).toContain('\'b\', undefined, { __source: "root/a.ts:3" },\n);');
});
