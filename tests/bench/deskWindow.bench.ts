import { setTimeout as sleep } from 'node:timers/promises';
import type { Page } from 'puppeteer-core';
import { expect, test } from 'vitest';
import { addPresets, openDeskWindow } from '../support/deskWindow';
import { startHosted } from '../support/hostedConsole';
import { verbsOn } from '../support/show/verbs';
import { A } from '../support/showBench';
import { compare } from './measure';

const PRESETS = 200;
const IDLE_MS = 10_000;

/** The time from the click on a key to the change of its light. */
const timeLight = (page: Page, selector: string) =>
  page.$eval(
    selector,
    (key) =>
      new Promise<number>((resolve) => {
        const start = performance.now();
        const before = key.getAttribute('data-light');
        new MutationObserver((_changes, observer) => {
          // A page may write its lights again without a change.
          if (key.getAttribute('data-light') === before) return;
          observer.disconnect();
          resolve(performance.now() - start);
        }).observe(key, { attributeFilter: ['data-light'] });
        const pointer = { bubbles: true, pointerId: 1 };
        for (const type of ['pointerdown', 'pointerup']) key.dispatchEvent(new PointerEvent(type, pointer));
        (key as HTMLElement).click();
      }),
  );

/** Counts how often the page paints meanwhile. */
async function countPaints(page: Page, meanwhile: () => Promise<unknown>): Promise<number> {
  const session = await page.createCDPSession();
  const { frameTree } = await session.send('Page.getFrameTree');
  await page.tracing.start({ categories: ['devtools.timeline'] });
  await meanwhile();
  const { traceEvents } = JSON.parse(new TextDecoder().decode(await page.tracing.stop()));
  return traceEvents.filter(
    ({ name, args }: { name: string; args: { data?: { frame?: string } } }) =>
      name === 'Paint' && args.data?.frame === frameTree.frame.id,
  ).length;
}

test('the window of the large panel with 200 presets', async () => {
  const { simulator, page } = await (await startHosted()).openConsole();
  addPresets(simulator, PRESETS);
  await page.evaluate(() => localStorage.setItem('virtual-console-type-memory', 'skeldapro'));
  const { enter, goTo } = verbsOn(page);
  await enter(A);
  await goTo('/editor');
  const { desk } = await openDeskWindow(page);
  await desk.waitForSelector('.stage:not([inert]) [aria-label="Preset 9"]');

  const bare = await page.browser().newPage();
  await bare.goto(simulator.deskUrl);
  await bare.waitForSelector('main:not([inert]) #functions [title=FREEZE]');
  /** Presses a key, and waits for all that follows from it. */
  const press = async (on: Page, key: string) => {
    await on.bringToFront();
    await sleep(1000);
    return timeLight(on, key);
  };
  await compare(
    'FRZ in the window of the large panel to its light, 200 presets, against the desk page of the simulator',
    15,
    () => press(desk, '[data-key][aria-label^=FRZ]'),
    () => press(bare, '#functions [title=FREEZE]'),
  );
  await bare.close();

  await desk.bringToFront();
  const pressAndSee = () => press(desk, '[data-key][aria-label^=FRZ]').then(() => sleep(2000));
  expect(await countPaints(desk, pressAndSee)).toBeGreaterThan(0);
  await sleep(1000);
  const paints = await countPaints(desk, () => sleep(IDLE_MS));
  console.log(`Frames that the desk's window draws in ten idle seconds: ${paints}`);
});
