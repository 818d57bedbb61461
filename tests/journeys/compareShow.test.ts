import { produce } from 'immer';
import { expect, test } from 'vitest';
import type { DeviceState } from '../../simulator/model/state';
import { RegionUsage } from '../../web/veskos/foundation/enums/keyArea';
import { OnOff } from '../../web/veskos/foundation/enums/screen';
import { openPage } from '../support/operator';
import { listDifferences } from '../support/show/compareShow';
import { distantService } from '../support/show/distantService';
import { B, MAIN } from '../support/showBench';

/** A layer in the preview. The other device has a layer with this id too. */
const SLIDES = 98304;
const LAYER = `layer ${B}/${SLIDES}`;
const [CANVAS, FRAME, ROW] = [`canvas PVW of ${MAIN}`, `frame around PGM of ${MAIN}`, `row of screen ${MAIN}`];
const PICTURE = `picture in ${LAYER}`;
const SCREEN = `screen ${MAIN} on ${B}`;

function partsOf(device: DeviceState) {
  const [screen, preset] = [device.screenList[0], device.presetList[0]];
  const layer = device.layerList.find(({ layerId }) => layerId === SLIDES);
  if (!screen || !preset || !layer) throw new Error('The seeded show has changed.');
  return { device, screen, preset, layer };
}

const CHANGES: [change: (parts: ReturnType<typeof partsOf>) => unknown, found: string[]][] = [
  [({ layer }) => layer.window.x++, [LAYER, CANVAS]],
  [({ layer }) => layer.source.general.sourceId++, [LAYER, PICTURE]],
  [({ layer }) => layer.zorder++, [LAYER]],
  [({ device, layer }) => device.layerList.splice(device.layerList.indexOf(layer), 1), [LAYER, CANVAS, PICTURE]],
  [({ device, layer }) => device.layerList.push({ ...layer, layerId: 7 }), [`layer ${B}/7`, CANVAS]],
  [({ screen }) => (screen.freeze = OnOff.on), [SCREEN, ROW, FRAME]],
  [({ screen }) => (screen.ftb.enable = OnOff.on), [SCREEN, ROW, FRAME]],
  [({ screen }) => (screen.general.name = 'Other'), [SCREEN, ROW, FRAME, `frame around PVW of ${MAIN}`]],
  [({ screen }) => screen.mosaic.outputs.pop(), [`output ${B}/101 of ${MAIN}`]],
  [({ preset }) => (preset.name = 'Other'), [`preset 1 on ${B}`, 'card of preset 1']],
  [({ preset }) => (preset.currentRegion = RegionUsage.none), [`preset 1 on ${B}`, 'card of preset 1']],
];

test('the comparison that the show journeys rest on finds each kind of difference', async () => {
  const { page, run, service, until, agreesWith } = await openPage('/editor');
  await until('.view-window');
  await agreesWith(distantService(run).readState);
  const listKeys = async (state = service.state) =>
    (await listDifferences(page, () => state)).map((line) => line.split(':')[0]).sort();

  for (const [change, found] of CHANGES) {
    const changed = produce(service.state, ({ devices }) => void change(partsOf(devices[B] as DeviceState)));
    await expect.poll(() => listKeys(changed), { message: String(change) }).toEqual(found.toSorted());
  }

  // The comparison also finds a view that has not followed its store.
  await page.$eval('.preset-item .name', (name) => name.replaceChildren('Stale'));
  expect(await listKeys()).toEqual(['card of preset 1']);
});
