import { expect, test } from 'vitest';
import { openPage } from '../support/operator';
import { createOtherConsole } from '../support/otherConsole';
import { listedScreen } from '../support/show/screenVerbs';
import { A, B, MAIN } from '../support/showBench';

const RESOLUTION = '[data-field="choice.resolution"]';
const RATE = '[data-field="choice.thumbTiming.frame"]';

test('a screen gets the timing that was chosen last, and every output sends it', async () => {
  const { page, service, click, chooseOption } = await openPage('/screen');
  const { device } = createOtherConsole(service);
  const readShown = (field: string) => page.$eval(`${field} .ant-select`, (select) => select.textContent);

  await click(listedScreen(MAIN));
  await click('.screen-attr .panel-radio button ::-p-text(Output)');
  await page.waitForSelector(RESOLUTION);

  // The devices report the first choice only after the second was made.
  const delayMs = 1500;
  service.faults.add({ kind: 'delay', endpoint: 'POST vexhub/interface/thumbtiming-check', delayMs, times: 1 });
  await chooseOption(`${RESOLUTION} .ant-select`, '1280 × 720');
  await chooseOption(`${RESOLUTION} .ant-select`, '3840 × 2160');
  await chooseOption(`${RATE} .ant-select`, '50 Hz');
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
