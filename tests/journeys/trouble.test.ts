import { expect, test } from 'vitest';
import { ReplyCode } from '../../web/veskos/foundation/enums/replyCodes';
import { openPage } from '../support/operator';
import { A, B } from '../support/showBench';

const CAMERA = 'Camera 1';
const NOTE = '.switching-block .action-note';

test('on every page the operator sees what the show lacks, and beside the keys why a take failed', async () => {
  const { page, service, text, click, goTo, take, untilGone } = await openPage('/editor', { widthPx: 1440 });
  const camera = service.state.devices[A]?.interfaceList.find(({ general }) => general.name === CAMERA);
  const interfaceId = camera?.interfaceId ?? 0;
  const tone = (sn: string) =>
    expect.poll(() => page.$eval(`[data-device=${sn}]`, (chip) => chip.getAttribute('data-tone')));
  const bounds = (selector: string) =>
    page.$eval(selector, (element) => JSON.stringify(element.getBoundingClientRect()));
  const readPlaces = () => Promise.all([A, B, 'SIM25116A'].map((sn) => bounds(`[data-device=${sn}]`)));
  await tone(A).toBe('good');
  const places = await readPlaces();

  service.cause(A, 'signal', { interfaceId, signal: 'none' });
  await text('.scene-layers').toContain(`${CAMERA}No signal`);
  await goTo('/screen');
  service.cause(B, 'condition', { online: 0 });
  // A small desk that goes offline stops no show, so there is no alarm.
  service.cause('SIM29711A', 'condition', { online: 0 });
  await text(`[data-device=${A}]`).toContain(`No signal: ${CAMERA}`);
  await text(`[data-device=${B}]`).toContain('Offline');
  await tone(A).toBe('attention');
  await tone(B).toBe('attention');
  await tone('SIM29711A').toBe('quiet');
  expect(await readPlaces()).toEqual(places);

  service.cause(A, 'signal', { interfaceId, signal: 'good' });
  service.cause(B, 'condition', { online: 1 });
  await tone(A).toBe('good');
  await tone(B).toBe('good');

  await click('.output-box .face');
  const readLoss = () => page.$eval('.delete-output', (button) => button.getAttribute('title'));
  await expect.poll(readLoss).toMatch(/On air: the audience loses this part of Main, with .*Camera 1/);
  await goTo('/editor');
  await text('.scene-layers').not.toContain('No signal');

  service.faults.add({ kind: 'refusal', code: ReplyCode.busy, endpoint: 'POST vexhub/screen/take' });
  await take();
  await text(NOTE).toBe('Take failed: MainThe device is busy. Please retry later.');
  service.faults.clear();
  await take();
  await untilGone(NOTE);
});
