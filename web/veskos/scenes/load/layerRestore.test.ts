/*
 * Checks the layers that restoreLayersFromPresetCache works out before a load against those that
 * the simulated device holds once it has applied the same preset. The first two tests send
 * requests to the bench and compare both sides, so their order is forecast, apply, advance, read.
 * The other three change a clone of the device's data and look at the forecast alone: moved and
 * deleted screens, cut and fill pairs, a preset without a window, and a picture that is still
 * loading.
 */
import { expect, test } from 'vitest';
import { A, startShow } from '../../../../tests/support/showBench';
import { PRESET_DETAIL } from '../../api/contract/records/presetShapes';
import { makeWhole } from '../../api/contract/records/shape';
import { LayerTypeBit, RegionFlag } from '../../foundation/enums/deviceData';
import { OsdType } from '../../foundation/enums/layer';
import { LayerSourceType } from '../../foundation/enums/source';
import type { LayerRecord } from '../../foundation/types/layer';
import type { PresetDetail } from '../../foundation/types/preset';
import { type RestoreContext, restoreLayersFromPresetCache } from './layerRestore';

/**
 * Sorting by layerId is needed because a forecast lists kept, restored and staying layers in that
 * order, which need not be the order of the device.
 */
const outline = (layers: readonly LayerRecord[]) =>
  layers
    .filter(({ layerIdObj }) => layerIdObj.type !== LayerTypeBit.bkg)
    .map(({ layerId, layerIdObj, serial, window, source }) => ({ layerId, layerIdObj, serial, window, source }))
    .sort((a, b) => a.layerId - b.layerId);

const restore = (detail: PresetDetail, region: RegionFlag, device: RestoreContext) =>
  restoreLayersFromPresetCache({ detail, loadType: detail.loadType }, region, device);

test.each([RegionFlag.PVW, RegionFlag.PGM] as const)(
  'what is drawn ahead in region %i is what the device then has',
  (region) => {
    const show = startShow();
    // The relative preset is loaded twice: after one whose layers have the same numbers, and after itself.
    for (const serial of [3, 6, 6, 1, 5]) {
      const detail = show.device(A).presetList.find((preset) => preset.serial === serial) as PresetDetail;
      // Has to run before the preset is applied: the forecast takes the layers shown now as those
      // that may stay. If one that stays holds number 1, a coming layer with number 1 moves on to
      // the next free one.
      const drawn = restore(detail, region, show.device(A));
      show.send('POST vexhub/preset/apply', { body: [{ sn: A, data: { presetId: serial, targetRegion: region } }] });
      show.advance(5000);

      // An empty forecast would skip the loop below and pass, so one entry for each screen of the
      // preset is asked for first.
      expect(drawn).toHaveLength(detail.screens.length);
      for (const { guid, layers } of drawn) {
        const real = show
          .device(A)
          .layerList.filter(({ layerIdObj }) => layerIdObj.screenGuid === guid && layerIdObj.sceneType === region);
        expect(outline(layers), `${detail.name} on ${guid}`).toEqual(outline(real));
      }
    }
  },
);

test('a relative preset without an OSD leaves that of the preview, and an absolute one removes it', () => {
  const show = startShow();
  const { PVW } = RegionFlag;
  const body = {
    layerIdObj: { type: LayerTypeBit.osd, sceneType: PVW, attachScreenId: 1 },
    window: { x: 0, y: 0, width: 1920, height: 1080 },
    source: { general: { sourceId: 4, sourceType: LayerSourceType.textOSD } },
  };
  const [osd] = show.send('PUT layers/create', { sn: A, body }).data;
  const hasOsd = (layers: readonly LayerRecord[] = []) => layers.some(({ layerId }) => layerId === osd?.layerId);

  // Serial 6 has to come first, since its load leaves the OSD in the preview for serial 5 to
  // remove. In the preview, staying OSD layers are listed for relative presets alone.
  for (const [serial, stays] of [[6, true] as const, [5, false] as const]) {
    const detail = show.device(A).presetList.find((preset) => preset.serial === serial) as PresetDetail;
    const [drawn] = restore(detail, PVW, show.device(A));
    show.send('POST vexhub/preset/apply', { body: [{ sn: A, data: { presetId: serial, targetRegion: PVW } }] });
    show.advance(1000);
    expect([hasOsd(drawn?.layers), hasOsd(show.device(A).layerList)]).toEqual([stays, stays]);
  }
});

test('layers follow a screen that has moved, pairs keep each other, and a deleted screen is passed over', () => {
  const device = structuredClone(startShow().device(A));
  const detail = device.presetList.find(({ name }) => name === 'Slides and speaker') as PresetDetail;
  const [fill, cut] = detail.layers as [LayerRecord, LayerRecord];
  // The pair is linked by saved ids, which the forecast has to translate into the new ones on both
  // sides.
  fill.cutId = cut.layerId;
  cut.fillId = fill.layerId;
  const screenList = device.screenList.slice(0, 1);
  // The preset still has the old place of the screen, so the offset is 100 and each window that it
  // saved moves by that much.
  for (const { mosaic } of screenList) mosaic.window.x += 100;

  const [main, ...others] = restore(detail, RegionFlag.PGM, { ...device, screenList });
  const [newFill, newCut] = main?.layers ?? [];
  expect(others).toEqual([]);
  expect(newFill).toMatchObject({ cutId: newCut?.layerId, fillId: 0, window: { x: fill.window.x + 100 } });
  expect(newCut?.fillId).toBe(newFill?.layerId);
  // If the saved ids were passed through unchanged, the two checks of the pair would hold as well.
  // This one rules that out.
  expect(newFill?.layerId).not.toBe(fill.layerId);
});

test('the layers of a preset that has no window for its screen stay where they were saved', () => {
  const device = structuredClone(startShow().device(A));
  const detail = device.presetList.find(({ name }) => name === 'Film') as PresetDetail;
  // Without a saved width above 0, the screen's present place counts as the saved one. The offset
  // is then 0, even though the screen moves by 100 below.
  const reply = { ...detail, screens: detail.screens.map(({ screenId }) => ({ screenId })) };
  for (const { mosaic } of device.screenList) mosaic.window.x += 100;

  const [main] = restore(makeWhole(PRESET_DETAIL, reply) as PresetDetail, RegionFlag.PGM, device);
  // Background layers are left out because they take the window of the screen, which has moved.
  const readPlaces = (layers: readonly LayerRecord[] = []) =>
    layers.flatMap(({ layerIdObj, window }) => (layerIdObj.type === LayerTypeBit.bkg ? [] : window));
  expect(readPlaces(main?.layers)).toEqual(readPlaces(detail.layers));
});

test('an OSD layer has the name of the picture among its settings, and is not drawn ahead while that is loading', () => {
  const device = structuredClone(startShow().device(A));
  const detail = device.presetList.find(({ name }) => name === 'Film') as PresetDetail;
  const [layer] = detail.layers as [LayerRecord];
  const [first, picture] = device.pictureList;
  if (!first || !picture) throw new Error('the show has too few pictures');
  // The general source names the first picture and the OSD settings the second, so the name
  // expected below shows which of the two wins.
  layer.source.general = { sourceId: first.pictureId, sourceType: LayerSourceType.pictureOSD, sourceName: '' };
  layer.osd = { osdType: OsdType.PICTURE, osdInfo: { picture: { ...picture, position: layer.window } } };

  const readNames = () =>
    restore(detail, RegionFlag.PGM, device).flatMap(({ layers }) =>
      layers.map(({ source }) => source.general.sourceName),
    );
  expect(readNames()).toContain(picture.general.name);
  // One picture in this state empties the forecast for the whole preset, not just for its own
  // layer.
  picture.process = 'unStart';
  expect(readNames()).toEqual([]);
});
