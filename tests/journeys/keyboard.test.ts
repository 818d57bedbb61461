import { expect, test } from 'vitest';
import { openPage } from '../support/operator';
import { presetItem } from '../support/show/presetVerbs';

/** How often the Tab key may be pressed until TAKE has the focus. Lists, canvas and tool bar are one stop each. */
const MOST_PRESSES_TO_TAKE = 45;

test('the Tab key passes each list in one press, and the arrows go about inside', async () => {
  const { page, click, press } = await openPage('/editor', { widthPx: 1600, heightPx: 900 });
  await click('.screen-chooser header .ant-checkbox-wrapper');
  for (const listed of ['.source-tile', presetItem(1)]) await page.waitForSelector(listed);

  const isFocused = (selector: string) => page.evaluate((one) => document.activeElement?.matches(one), selector);
  const countFocused = (list: string) =>
    page.evaluate((one) => Number(document.activeElement?.closest(one) != null), list);
  await page.focus('#project');
  let presses = 0;
  const visits = { '.preset-list-panel [data-virtuoso-scroller]': 0, '.source-library [data-virtuoso-scroller]': 0 };
  while (!(await isFocused('[data-key=take]'))) {
    expect(++presses).toBeLessThan(MOST_PRESSES_TO_TAKE);
    await page.keyboard.press('Tab');
    for (const list of Object.keys(visits) as (keyof typeof visits)[]) visits[list] += await countFocused(list);
  }
  expect(Object.values(visits)).toEqual([1, 1]);

  // The menu of a preset is reached by the arrows, and the Tab key comes back to it.
  await page.focus(`${presetItem(1)} .load`);
  for (const key of ['ArrowDown', 'ArrowRight'] as const) await page.keyboard.press(key);
  expect(await isFocused(`${presetItem(3)} .more`)).toBe(true);
  await page.keyboard.press('Tab');
  expect(await countFocused('.preset-list-panel')).toBe(0);
  await press('Tab', 'Shift');
  expect(await isFocused(`${presetItem(3)} .more`)).toBe(true);
});
