import { expect, test } from 'vitest';
import { RegionFlag } from '../../web/veskos/foundation/enums/deviceData';
import { LayerWindowAttrKey } from '../../web/veskos/sync/binding/attributeKeys';
import { openCanvasPage } from '../support/canvasPage';
import { A, B, MAIN } from '../support/showBench';

const WALL = { width: 3840, height: 1080 };

/** Expects about this value, since a pixel of the page is several of the wall. */
const near = (value: number) => expect.closeTo(value, -1);

test('the desk alone puts a layer on air that is still being moved, sizes another one and deletes a preset', async () => {
  const { page, simulator, service, locateWindow, drag, withKey, press } = await openCanvasPage({
    widthPx: 1600,
    heightPx: 900,
  });
  const { desk } = simulator;
  const find = (name: string, region: RegionFlag) =>
    service.state.devices[A]?.layerList.find(
      ({ general, layerIdObj }) => general.name === name && layerIdObj.sceneType === region,
    );
  await expect
    .poll(
      () => {
        if (desk.read().snapshotCount === 0) desk.connect();
        return desk.read().keys.layers.map(({ label }) => label);
      },
      { interval: 1000 },
    )
    .toContain('Presenter');

  const preview = await locateWindow(MAIN, 'PVW', WALL);
  // TAKE follows edits for a second. A busy machine needs most of it for what the keys change.
  service.faults.add({ kind: 'delay', endpoint: 'PUT layers/window', delayMs: 100, times: 1 });
  await withKey('Alt', () => drag(preview(1400, 800), preview(600, 400)));
  desk.press('layers', 'Presenter');
  desk.press('sources', 'Camera 3');
  desk.press('functions', 'TAKE');
  await expect
    .poll(() => find('Presenter', RegionFlag.PGM))
    .toMatchObject({ window: { x: near(440), y: near(280) }, source: { general: { sourceId: 4 } } });

  // The take has brought the old programme into the preview.
  await expect.poll(() => desk.read().keys.layers.map(({ label }) => label)).toContain('Audience');
  desk.press('layers', 'Audience');
  const untilShown = (width: number) =>
    page.waitForFunction(
      (text) => document.querySelector<HTMLInputElement>('#layer-width')?.value === text,
      {},
      String(width),
    );
  await untilShown(448);
  await expect.poll(() => desk.read().knobs[2]?.boundTo).toBe(LayerWindowAttrKey.width);
  const readWidth = () => find('Audience', RegionFlag.PVW)?.window.width;
  for (const steps of [20, 20, 12]) desk.turnKnob(3, steps);
  await expect.poll(readWidth).toBe(500);
  await untilShown(500);
  await press('z', 'Control');
  await expect.poll(readWidth).toBe(448);
  await untilShown(448);

  desk.press('functions', 'DEL');
  desk.press('presets', 'Film');
  await expect
    .poll(() => [A, B].flatMap((sn) => service.state.devices[sn]?.presetList.map(({ name }) => name)))
    .not.toContain('Film');
});
