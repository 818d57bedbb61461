/*
 * Checks that a restored scroll position stays within its limits, which are 0 and 400 - 100 = 300
 * here.
 */
import { expect, test } from 'vitest';
import { restoreScrollTop } from './listViewport';

test.for([
  [900, 300],
  [-5, 0],
  [120, 120],
] as const)('scrolling to %i ends at %i', ([offset, expected]) => {
  const element = { scrollTop: 50, scrollHeight: 400, clientHeight: 100 } as HTMLElement;
  expect([restoreScrollTop(element, offset), element.scrollTop]).toEqual([expected, expected]);
});
