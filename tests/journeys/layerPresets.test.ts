import { expect, test } from 'vitest';
import { RegionFlag } from '../../web/veskos/foundation/enums/deviceData';
import { ReplyCode } from '../../web/veskos/foundation/enums/replyCodes';
import { openCanvasPage } from '../support/canvasPage';
import { rect } from '../support/rect';
import { A, B } from '../support/showBench';

const card = (name: string) => `.layer-preset-card[data-name="${name}"] .grip`;
const itemButton = (title: string) => `.preset-items [title="${title}"]`;

test('a look is saved, dragged onto another layer, undone, applied again and taken to air', async () => {
  const operator = await openCanvasPage({ widthPx: 1600, heightPx: 1000 });
  const {
    page,
    service,
    click,
    clickEntry,
    hold,
    pointAt,
    press,
    retype,
    text,
    until,
    untilGone,
    locateWindow,
    take,
    agreesWith,
    answer,
  } = operator;
  const preview = await locateWindow(`${A}-1`, 'PVW', { width: 3840, height: 1080 });
  const listWindows = (name: string, region: RegionFlag) =>
    service.state.devices[A]?.layerList
      .filter(({ general, layerIdObj }) => general.name === name && layerIdObj.sceneType === region)
      .map(({ window }) => window);
  const presenter = (region = RegionFlag.PVW) => expect.poll(() => listWindows('Presenter', region));
  const [small, large] = [rect(1240, 680, 480, 270), rect(160, 90, 1600, 900)];

  await click('.attribute-side [title="Layer Presets"]');
  await until(card('Corner window'));
  await page.mouse.click(...preview(600, 300));
  await click(`${itemButton('Input Source')}[aria-pressed=true]`);
  await until(`${itemButton('Input Source')}[aria-pressed=false]`);
  await retype('#layer-preset-name', 'Hero');
  service.faults.add({
    kind: 'refusal',
    endpoint: 'PUT layers/layer-preset/create',
    code: ReplyCode.badParameter,
    times: 1,
  });
  await page.keyboard.press('Enter');
  await until('.save-layer-preset .flaw');
  expect(await page.$eval('#layer-preset-name', (field) => (field as HTMLInputElement).value)).toBe('Hero');
  await page.focus('#layer-preset-name');
  await page.keyboard.press('Enter');
  await until(card('Hero'));

  // The other device has a preset with the same id, and must not take this one.
  await hold(await pointAt(card('Hero')), preview(2600, 300));
  await until('.drag-box[data-allowed=false]');
  await page.mouse.up();
  await text('.apply-failure').toContain('Stage left');
  await click('.apply-failure button');
  await untilGone('.apply-failure');

  await hold(await pointAt(card('Hero')), preview(1500, 850));
  await until('.drag-box[data-allowed=true]');
  await page.mouse.up();
  await presenter().toEqual([large]);
  await until('[aria-label^="Undo"]:enabled');
  await press('z', 'Control');
  await presenter().toEqual([small]);

  await page.mouse.click(...preview(1500, 850));
  await click(card('Hero'));
  await presenter().toEqual([large]);
  await agreesWith(() => service.state);
  await take();
  await presenter(RegionFlag.PGM).toEqual([large]);
  await agreesWith(() => service.state);
  expect(service.state.devices[B]?.layerPresetList).toHaveLength(1);

  await click('[aria-label="Hero: More"]');
  await clickEntry('Edit');
  await answer('#preset-name', 'Lead');
  await untilGone('.action-dialog');
  await click('[aria-label="Lead: More"]');
  await clickEntry('Delete');
  await click('.action-dialog .ant-btn-dangerous');
  await untilGone(card('Lead'));
});
