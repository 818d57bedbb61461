import { expect, test } from 'vitest';
import { createOtherConsole } from '../support/otherConsole';
import { openPage } from '../support/operator';
import { listedScreen } from '../support/show/screenVerbs';
import { A, B, MAIN } from '../support/showBench';

const ROOM = 'SIM30006M';
const CHECK = 'POST vexhub/interface/thumbtiming-check';
const resolution = '[data-field="choice.resolution"]';
const rate = '[data-field="choice.thumbTiming.frame"]';

test('a screen gets the last timing that was chosen, and every output sends it', async () => {
  const { page, service, click, untilGone, goTo, chooseFromMenu } = await openPage('/screen', { widthPx: 1600, heightPx: 1000 });
  const { device, other, tryOther } = createOtherConsole(service);
  const readShown = (field: string) => page.$eval(`${field} .ant-select`, (select) => select.textContent);
  async function choose(field: string, option: string): Promise<void> {
    await click(`${field} .ant-select`);
    const list = '.ant-select-dropdown:not(.ant-select-dropdown-hidden) [class*=list-holder]';
    await page.waitForSelector(list);
    // Only the options in view are there.
    await page.$eval(list, (holder, isLow) => holder.scrollTo({ top: isLow ? 1e4 : 0 }), option.startsWith('3840'));
    await click(`.ant-select-dropdown:not(.ant-select-dropdown-hidden) .ant-select-item-option[title="${option}"]`);
    await untilGone('.ant-select-dropdown:not(.ant-select-dropdown-hidden)');
  }
  const shot = async (name: string) => {
    await new Promise((r) => setTimeout(r, 1500));
    await page.screenshot({ path: `/tmp/a24/${name}.png` });
  };
  page.on('console', (m) => m.type() === 'error' && console.log('PAGE', m.text().slice(0, 500)));
  await click(listedScreen(MAIN));
  await click('.screen-attr .panel-radio button:nth-child(3)');
  await page.waitForSelector(resolution);

  // The answer for the first choice comes after that for the second.
  service.faults.add({ kind: 'delay', endpoint: CHECK, delayMs: 1500, times: 1 });
  await choose(resolution, '1280 × 720');
  await choose(resolution, '3840 × 2160');
  await choose(rate, '50 Hz');
  await new Promise((resolve) => setTimeout(resolve, 1600));
  expect([await readShown(resolution), await readShown(rate)]).toEqual(['3840 × 2160', '50 Hz']);
  await click('.screen-attr .ant-btn-primary');
  const readHeld = (sn: string) =>
    device(sn).interfaceList.find(({ interfaceId }) => interfaceId === 101)?.actualThumbTiming;
  const expected = { width: 3840, height: 2160, frame: 50 };
  await expect.poll(() => [A, B].map(readHeld)).toMatchObject([expected, expected]);
  await shot('1');

  await chooseFromMenu('#project', 'Open project');
  await click('.choice:has([value=PRJ3])');
  await click('[role=dialog] .ant-btn-primary');
  await click(`[data-device=${ROOM}]`);
  const HD = { x: 0, y: 0, width: 1920, height: 1080 };
  other('POST vexhub/screen/normal-create', { body: { snList: [ROOM], name: 'Fibre', type: 0 } });
  const guid = device(ROOM).screenList.at(-1)?.guid ?? '';
  console.log('REPLY', JSON.stringify(tryOther('PUT vexhub/screen/mosaic', { body: [{ guid, mosaicList: [{ sn: ROOM, mosaic: { outputs: [{ interfaceId: 161, pos: HD, crop: HD }] } }] }] } as never)));
  await goTo('/screen');
  await click(listedScreen(guid));
  await click('.screen-attr .panel-radio button:nth-child(3)');
  await shot('3');
  await page.mouse.click(650, 420);
  await shot('4');
}, 120_000);
