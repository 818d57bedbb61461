import { expect, test } from 'vitest';
import { openPage } from '../support/operator';
import { createOtherConsole } from '../support/otherConsole';
import { listedScreen } from '../support/show/screenVerbs';
import { A, B, MAIN } from '../support/showBench';

const RESOLUTION = '[data-field="choice.resolution"]';
const RATE = '[data-field="choice.thumbTiming.frame"]';
const DROPDOWN = '.ant-select-dropdown:not(.ant-select-dropdown-hidden)';

test('a screen gets the timing that was chosen last, and every output sends it', async () => {
  const { page, service, click, untilGone } = await openPage('/screen');
  const { device } = createOtherConsole(service);
  const readShown = (field: string) => page.$eval(`${field} .ant-select`, (select) => select.textContent);
  async function choose(field: string, option: string, isLow = false): Promise<void> {
    await click(`${field} .ant-select`);
    // Only those options of a long list are there that are in view.
    const list = `${DROPDOWN} [class*=list-holder]`;
    await page.waitForSelector(list);
    await page.$eval(list, (holder, top) => holder.scrollTo({ top }), isLow ? 10_000 : 0);
    await click(`${DROPDOWN} .ant-select-item-option[title="${option}"]`);
    await untilGone(DROPDOWN);
  }

  await click(listedScreen(MAIN));
  await click('.screen-attr .panel-radio button ::-p-text(Output)');
  await page.waitForSelector(RESOLUTION);

  // The devices report the first choice only after the second was made.
  const delayMs = 1500;
  service.faults.add({ kind: 'delay', endpoint: 'POST vexhub/interface/thumbtiming-check', delayMs, times: 1 });
  await choose(RESOLUTION, '1280 × 720');
  await choose(RESOLUTION, '3840 × 2160', true);
  await choose(RATE, '50 Hz');
  await new Promise((resolve) => setTimeout(resolve, delayMs));
  expect([await readShown(RESOLUTION), await readShown(RATE)]).toEqual(['3840 × 2160', '50 Hz']);

  // The audience sees this screen.
  await click('.screen-attr .ant-btn-primary');
  await click('.fenn-confirm-modal .ant-btn-primary');
  const readHeld = (sn: string) =>
    device(sn).interfaceList.find(({ interfaceId }) => interfaceId === 101)?.actualThumbTiming;
  const expected = { width: 3840, height: 2160, frame: 50 };
  await expect.poll(() => [A, B].map(readHeld)).toMatchObject([expected, expected]);
});
