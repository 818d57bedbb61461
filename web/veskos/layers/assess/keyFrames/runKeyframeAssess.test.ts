import { expect, test, vi } from 'vitest';
import { LayerTypeBit, RegionFlag } from '../../../foundation/enums/deviceData';
import { LayerSourceType } from '../../../foundation/enums/source';
import type { AssessRequest } from '../assessResult';
import { toAssessResult } from '../assessResult';
import type { AssessableLayer } from '../layerReading';
import type { KeyframeAssessRequest } from './keyframeCandidates';
import { runKeyframeAssess } from './runKeyframeAssess';

const { PVW, PGM } = RegionFlag;
const WHOLE = { x: 0, y: 0, width: 1920, height: 1080 };
const place = { pos: WHOLE, crop: { enable: 0 } };
const SCREEN = {
  guid: 'S',
  screenId: 1,
  mosaic: {
    type: 0,
    window: WHOLE,
    outputs: [
      { ...place, slotId: 1 },
      { ...place, slotId: 1 },
      { pos: { x: 1000, y: 0 }, crop: { enable: 1, x: 10, y: 20, width: 100, height: 50 }, slotId: 2 },
    ],
  },
};

const layer = (layerId: number, sceneType: RegionFlag, serial: number, sourceType = LayerSourceType.input) => ({
  layerId,
  serial,
  layerIdObj: { type: LayerTypeBit.normal, sceneType, screenGuid: 'S', attachScreenId: 1 },
  source: { general: { sourceType, sourceId: 1 } },
  keyFrame: { enable: 1 },
  window: { x: 5, y: 5, width: 64, height: 64 },
});

/** Makes a plug-in without resources for these layers. */
const lacking = (...ids: number[]) =>
  vi.fn(async ({ layers }: AssessRequest) =>
    toAssessResult({
      code: 0,
      data: layers.map(({ layerId }) => ({ layerId, needResource: true, state: ids.includes(layerId ?? 0) ? 1 : 0 })),
    }),
  );

const assess = async (
  pvwLayers: AssessableLayer[],
  pgmLayers: AssessableLayer[],
  more: Partial<KeyframeAssessRequest> & Pick<KeyframeAssessRequest, 'assessLayer'>,
) => {
  const request = { sn: 'A', mode: 'take', pvwLayers, pgmLayers, screenList: [SCREEN], ...more } as const;
  const { success, passLayers, notResourceLayers, matchedPvwToPgmLayerMap } = await runKeyframeAssess(request);
  const idsOf = (infos: typeof passLayers) => infos.map(({ layerId }) => layerId);
  return [success, idsOf(passLayers), idsOf(notResourceLayers), matchedPvwToPgmLayerMap];
};

test('layers travel from their partner on air, and those without resources are given up one trial after another', async () => {
  const assessLayer = lacking(1, 12);
  const pvw = [layer(1, PVW, 1), layer(2, PVW, 2), layer(3, PVW, 3), layer(4, PVW, 9)];
  const pgm = [layer(11, PGM, 1), layer(12, PGM, 2), layer(13, PGM, 3)];
  expect(await assess(pvw, pgm, { assessLayer })).toEqual([true, [3], [1, 2], { 1: 11, 2: 12, 3: 13 }]);
  const [request] = assessLayer.mock.lastCall ?? [];
  expect(request?.layers).toEqual([{ ...pgm[2], window: WHOLE }]);
});

test('a preset is judged in the preview alone, and a background cannot travel', async () => {
  const assessLayer = lacking();
  const pvw = [layer(1, PVW, 1), layer(2, PVW, 2, LayerSourceType.BKG)];
  const pgm = [layer(11, PGM, 1), layer(12, PGM, 2)];
  expect(await assess(pvw, pgm, { assessLayer, mode: 'preset' })).toEqual([true, [1], [2], { 1: 11, 2: 12 }]);
  expect(assessLayer.mock.calls.map(([{ isRecyc }]) => isRecyc)).toEqual([true]);
  expect(await assess(pvw.slice(1), pgm, { assessLayer, mode: 'preset' })).toEqual([false, [], [2], { 2: 12 }]);
  expect(await assess(pvw.slice(1), pgm, { assessLayer })).toEqual([true, [], [], { 2: 12 }]);
  expect(assessLayer).toHaveBeenCalledTimes(1);
});

test('a layer that shows a programme counts once on each card of it', async () => {
  const assessLayer = lacking();
  await assess([layer(7, PVW, 1, LayerSourceType.PGM)], [layer(17, PGM, 1)], { assessLayer, mode: 'preset' });
  expect(assessLayer.mock.calls[0]?.[0].layers.map(({ layerId, window }) => [layerId, window])).toEqual([
    [7001, WHOLE],
    [7003, { x: 1010, y: 20, width: 100, height: 50 }],
  ]);
});

test('nothing travels when the plug-in fails, and nothing is asked where no layer could travel', async () => {
  const pair = [[layer(1, PVW, 1)], [layer(11, PGM, 1)]] as const;
  const fails = async () => toAssessResult(null);
  expect(await assess([...pair[0]], [...pair[1]], { assessLayer: fails })).toEqual([false, [], [], { 1: 11 }]);
  const borrows = { assessLayer: fails, isScreenVPUEnabled: () => true };
  expect(await assess([...pair[0]], [...pair[1]], borrows)).toEqual([true, [], [], { 1: 11 }]);
});
