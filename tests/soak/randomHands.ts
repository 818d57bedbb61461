import type { Page } from 'puppeteer-core';
import type { Spot } from '../support/show/hands';
import { verbsOn } from '../support/show/verbs';
import type { Dice } from './Dice';

export type RandomHands = ReturnType<typeof randomHandsOn>;

/** What an operator can do, and the means to choose among what the page offers just now. */
export function randomHandsOn(page: Page, dice: Dice, note: (detail: string) => void) {
  const verbs = verbsOn(page);

  /** Picks a control that is enabled, in view and not covered. */
  async function pickControl(selector: string): Promise<Spot> {
    await page.waitForFunction(() => !document.querySelector('.ant-zoom-appear, .ant-zoom-big-appear'));
    const { name, spot } = dice.pick(await page.$$eval(selector, listUsable));
    note(name);
    return spot;
  }

  const clickAny = async (selector: string) => page.mouse.click(...(await pickControl(selector)));

  return {
    ...verbs,
    pickControl,
    clickAny,
    count: (selector: string) => page.$$eval(selector, (elements) => elements.length),

    /** Opens a menu and chooses the named entry, or any that is enabled. */
    async useMenu(button: string, entry?: string): Promise<void> {
      await clickAny(button);
      const entries = '.ant-dropdown:not(.ant-dropdown-hidden) [role=menuitem]:not([aria-disabled=true])';
      await verbs.until(entries);
      const chosen = entry ?? dice.pick(await page.$$eval(entries, (all) => all.map((one) => one.textContent)));
      note(chosen);
      await verbs.click(`${entries}::-p-text(${chosen})`);
      await verbs.untilGone(entries);
    },
  };
}

/** Lists the elements that can be used. This runs in the page. */
function listUsable(elements: Element[]) {
  return elements.flatMap((element) => {
    const { x, y, width, height } = element.getBoundingClientRect();
    const spot: Spot = [x + width / 3, y + height / 2];
    const isUsable =
      !element.matches(':disabled, [aria-disabled=true]') && element.contains(document.elementFromPoint(...spot));
    return isUsable
      ? [{ name: element.ariaLabel ?? element.querySelector('.name, b')?.textContent ?? element.textContent, spot }]
      : [];
  });
}
