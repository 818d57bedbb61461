/*
 * Checks which layout is chosen for a title as the room for it shrinks.
 */
import { expect, test } from 'vitest';
import { chooseTitleLayout, listTitleParts } from './titleLayout';

/** Shortens names for this width. Each character is one wide. */
function shorten(titles: string[], width: number): string {
  const draw = (layout: Parameters<typeof listTitleParts>[1]) =>
    listTitleParts(titles, layout, {})
      .map(({ text }) => text)
      .join('');
  return draw(chooseTitleLayout(titles, width, (layout) => draw(layout).length));
}

// The full path takes 5+1+4+1+7 = 18. At 17 only "Stage" stays in front. At 3 nothing fits, so the
// shortest layout is used, and a width of 0 gives the full title. For twelve letters in 10, 4+3+3
// fits.
test.each([
  [['Stage', 'Left', 'Cameras'], 18, 'Stage>Left>Cameras'],
  [['Stage', 'Left', 'Cameras'], 17, 'Stage>...>Cameras'],
  [['Stage', 'Left', 'Cameras'], 16, '...>Cameras'],
  [['Stage', 'Left', 'Cameras'], 3, '...>Cameras'],
  [['Stage', 'Left', 'Cameras'], 0, 'Stage>Left>Cameras'],
  [['abcdefghijkl'], 12, 'abcdefghijkl'],
  [['abcdefghijkl'], 10, 'abcd...jkl'],
  [['abcdefghijkl'], 2, 'a...l'],
  [[''], 5, ''],
  [[], 5, ''],
])('of %s %i characters show "%s"', (titles, width, shown) => {
  expect(shorten(titles, width)).toBe(shown);
});
