import type { KeyInput, Page } from 'puppeteer-core';
import type { Rectangle } from '../../../web/common/geometry/shapes';

/** The controls that still open, grow or slide in, by the classes that they have meanwhile. */
const MOVING = '[class*=ant-]:is([class*="-appear"], [class*="-enter"])';

/** A place on the page, in its pixels. */
export type Spot = [x: number, y: number];

export type Hands = ReturnType<typeof handsOn>;

/** Mouse and keys. All that an operator does on the pages is made of these. */
export function handsOn(page: Page) {
  const { mouse, keyboard } = page;

  /** Clicks an element once it is still. In a dialog or section that is opening, the click would land beside it. */
  async function click(selector: string, options: { count?: number } = {}): Promise<void> {
    await page.waitForSelector(selector);
    await page.waitForFunction((moving) => !document.querySelector(moving), {}, MOVING);
    await page.locator(selector).click(options);
  }

  /** Clicks an entry of the open menu. */
  const clickEntry = (entry: string) => click(`::-p-xpath(//*[@role="menuitem"][.="${entry}"])`);

  /** Gives the box of an element once it is still. While the page is being laid out, the mouse would miss the element. */
  async function measure(selector: string): Promise<Rectangle> {
    const element = await page.waitForSelector(selector);
    const box = await element?.evaluate(async (one): Promise<Rectangle> => {
      let [last, now] = ['', ''];
      do {
        last = now;
        await new Promise(requestAnimationFrame);
        now = JSON.stringify(one.getBoundingClientRect());
      } while (now !== last);
      return JSON.parse(now);
    });
    await element?.dispose();
    if (!box?.width && !box?.height) throw new Error(`${selector} is not shown.`);
    return box;
  }

  /** Drags from one place to another. The button stays down. */
  async function hold(from: Spot, to: Spot): Promise<void> {
    await mouse.move(...from);
    await mouse.down();
    await mouse.move(...to, { steps: 4 });
  }

  /** Waits for an element. No handle is kept, which would keep the element from being collected. */
  const until = async (selector: string) => (await page.waitForSelector(selector))?.dispose();

  async function untilGone(selector: string): Promise<void> {
    await (await page.waitForSelector(selector, { hidden: true }))?.dispose();
  }

  async function withKey(modifier: KeyInput, act: () => Promise<unknown>): Promise<void> {
    await keyboard.down(modifier);
    await act().finally(() => keyboard.up(modifier));
  }

  return {
    page,
    click,
    clickEntry,
    measure,
    hold,
    until,
    untilGone,
    withKey,
    drag: (from: Spot, to: Spot) => hold(from, to).then(() => mouse.up()),
    press: (key: KeyInput, modifier: KeyInput) => withKey(modifier, () => keyboard.press(key)),
    /** Ticks an entry in a list of choices, such as a device by its serial number. */
    tick: (value: string) => click(`.choice:has([value="${value}"])`),
    goTo: (route: string) => click(`nav [data-route="${route}"]`),

    /** Opens a button's menu, clicks an entry, and waits until the menu has gone. */
    async chooseFromMenu(button: string, entry: string): Promise<void> {
      await click(button);
      await clickEntry(entry);
      await untilGone('[role=menu]');
    },

    /** Chooses an option by keyboard, since a long list draws only what is in view. */
    async chooseOption(select: string, option: string): Promise<void> {
      await click(select);
      const openList = '.ant-select-dropdown:not(.ant-select-dropdown-hidden)';
      const active = `${openList} .ant-select-item-option-active`;
      await until(active);
      while ((await page.$eval(active, (element) => element.getAttribute('title'))) !== option)
        await keyboard.press('ArrowDown');
      await keyboard.press('Enter');
      await untilGone(openList);
    },

    /** Finds a place by shares of the element's size. It may lie outside the element. */
    async pointAt(selector: string, across = 0.5, down = 0.5): Promise<Spot> {
      const { x, y, width, height } = await measure(selector);
      return [x + width * across, y + height * down];
    },

    /** Types over the text of a field. */
    async retype(field: string, text: string): Promise<void> {
      await click(field, { count: 3 });
      await keyboard.type(text);
    },

    /** Types over the text of a field that has taken the focus by itself, and ends with Enter. */
    async answer(field: string, answer: string): Promise<void> {
      await until(`${field}:focus`);
      await keyboard.type(answer);
      await keyboard.press('Enter');
    },

    /** Scrolls until the row is there, since a long list has only the rows near its view. */
    async scrollTo(list: string, row: string): Promise<void> {
      const found = await page.waitForFunction(
        (list, row) => {
          const wanted = document.querySelector(row);
          wanted?.scrollIntoView({ block: 'nearest' });
          const scroller = document.querySelector(`${list} [data-virtuoso-scroller]`);
          if (wanted || !scroller) return Boolean(wanted);
          const isAtEnd = scroller.scrollTop + scroller.clientHeight >= scroller.scrollHeight - 1;
          scroller.scrollTop = isAtEnd ? 0 : scroller.scrollTop + scroller.clientHeight / 2;
          return false;
        },
        { polling: 100 },
        list,
        row,
      );
      await found.dispose();
    },

    passFrames: (count: number) =>
      page.evaluate(async (count) => {
        for (let frame = 0; frame < count; frame++) await new Promise(requestAnimationFrame);
      }, count),
  };
}
