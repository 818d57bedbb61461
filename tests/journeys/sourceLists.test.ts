import { expect, test } from 'vitest';
import { openSourceLists } from '../support/openSourceLists';
import type { ListStyle } from '../support/sourceLists';

const SCROLL_TOP_PX = 20_000;
const TOGGLE_ALL = '[data-tester-id=KSysUNs]';
const TOGGLE_DISPLAY = '[data-tester-id=siFjS6K]';

test.for<ListStyle>(['default', 'big'])(
  'a long list of sources stays in its place while groups change (%s)',
  async (style) => {
    const { page, show } = await openSourceLists();
    await show(style);
    /** The first row in view, and where it begins. */
    const readTop = () =>
      page.evaluate(() => {
        const top = document.querySelector('[data-virtuoso-scroller]')?.getBoundingClientRect().top ?? Number.NaN;
        const rows = [...document.querySelectorAll<HTMLElement>('[data-row-key]')];
        const row = rows.find((one) => one.getBoundingClientRect().bottom > top + 1);
        return { key: row?.dataset.rowKey, offset: Math.round((row?.getBoundingClientRect().top ?? 0) - top) };
      });
    const expectTop = () => expect.poll(readTop);
    const readGroup = async () => Number(/\d+/.exec((await readTop()).key ?? '')?.[0]);

    await page.hover('[data-virtuoso-scroller]');
    await page.mouse.wheel({ deltaY: SCROLL_TOP_PX });
    await expect.poll(readGroup).toBeGreaterThan(10);
    let before = await readTop();
    const isStill = async () => {
      const last = before;
      before = await readTop();
      return before.key === last.key && before.offset === last.offset;
    };
    // The wheel scrolls on for a moment.
    await expect.poll(isStill, { interval: 500 }).toBe(true);
    const group = await readGroup();

    await page.evaluate(() => window.deleteSourceGroups([2, 3, 5]));
    await expect
      .poll(() => page.$eval('[data-virtuoso-scroller]', ({ scrollTop }) => scrollTop))
      .toBeLessThan(SCROLL_TOP_PX);
    await expectTop().toEqual(before);

    await page.click(TOGGLE_ALL);
    await expectTop().toMatchObject({ key: expect.stringMatching(new RegExp(`^(header|group)-${group}$`)) });
    await page.click(TOGGLE_ALL);
    await expect.poll(() => page.$$eval('[data-islg-source-key]', ({ length }) => length)).toBeGreaterThan(3);
    await expect.poll(readGroup).toBe(group);

    await page.click(TOGGLE_DISPLAY);
    await expectTop().toMatchObject({ key: expect.stringMatching(/^(header|group)-1$/), offset: 0 });
  },
);

test('a long list of sources scrolls with a container of the page', async () => {
  const { page, show } = await openSourceLists();
  await show('outer');
  await page.hover('.source-list-container');
  await page.mouse.wheel({ deltaY: SCROLL_TOP_PX });
  const readGroups = () =>
    page.$$eval('[data-row-key]', (rows) =>
      rows.map((row) => Number(/\d+/.exec(row.getAttribute('data-row-key') ?? ''))),
    );
  await expect.poll(async () => Math.min(...(await readGroups()))).toBeGreaterThan(10);
  expect(await page.$eval('.source-list-container', ({ scrollTop }) => scrollTop)).toBeGreaterThan(SCROLL_TOP_PX / 2);
  expect((await readGroups()).length).toBeLessThan(100);
});
