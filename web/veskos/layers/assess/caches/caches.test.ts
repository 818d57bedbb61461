/*
 * Feeds small hand-written records to the cache builders and compares what a plug-in would be told
 * of layers, interfaces, crops, screens and borrowing cards. The builders are called directly,
 * with no store or device behind them. The records mix entries that must survive with ones that
 * must be dropped, so the expected lists check the filters as well as the mapping. The one state
 * that outlives a call is the preview switch of the layer cache, which the first test puts back.
 */
import { expect, onTestFinished, test } from 'vitest';
import { INTERFACE } from '../../../api/contract/records/interfaceShapes';
import { makeWhole } from '../../../api/contract/records/shape';
import { LayerTypeBit, RegionFlag } from '../../../foundation/enums/deviceData';
import { InterfaceCategory, SignalState } from '../../../foundation/enums/interface';
import { ScreenType } from '../../../foundation/enums/screen';
import type { SubcardRecord } from '../../../foundation/types/device';
import type { VpuBorrowRelation } from '../../../foundation/types/deviceSettings';
import type { InterfaceRecord } from '../../../foundation/types/interface';
import { normalizeMainLayerCounts } from './capabilityConfigs';
import { buildCropSourceCache, buildInterfaceCache, splitAssessInterfaces } from './interfaceCache';
import { normalizeAssessLayers, setIncludePVWSceneLayersInAssess } from './layerCache';
import { buildScreenCache, type LedCanvasInfo } from './screenCache';
import { buildVpuSlotRelations } from './smallCaches';

/**
 * Four different values, so that a swapped or zeroed side would show in a comparison.
 */
const RECT = { x: 1, y: 2, width: 3, height: 4 };

test('layers that take no resources are left out, and a preview only while it is not judged', () => {
  // The switch is a module variable. Its reset is registered before anything can fail, so later
  // tests start with previews left out even after a failed expectation.
  onTestFinished(() => setIncludePVWSceneLayersInAssess(false));
  // Passing `undefined` as the scene picks the default PGM, which lets a row give extra fields
  // without repeating the scene.
  const layer = (layerId: number, type: number, sceneType = RegionFlag.PGM, more = {}) => ({
    sn: 'A',
    layerId,
    layerIdObj: { type, sceneType },
    ...more,
  });
  const { normal, mvr, echo, cut, fill } = LayerTypeBit;
  // Layers 2 and 3 go because of their kind and 4 because of its scene. Cut layer 5 is on itself,
  // but its fill layer 6 is off, so it goes too. Cut layer 7 names a fill layer that is not in the
  // list, and stays.
  const layers = [
    layer(1, normal),
    layer(2, mvr),
    layer(3, echo),
    layer(4, normal, RegionFlag.PVW),
    layer(5, cut, undefined, { fillId: 6, cutFill: { enable: 1 } }),
    layer(6, fill, undefined, { cutFill: { enable: 0 } }),
    layer(7, cut, undefined, { fillId: 99, cutFill: { enable: 1 } }),
  ];
  // A function, because the same layers are read once before and once after the switch is changed.
  const readIds = () => normalizeAssessLayers(layers).map(({ layerId }) => layerId);
  expect(readIds()).toEqual([1, 6, 7]);
  setIncludePVWSceneLayersInAssess(true);
  expect(readIds()).toEqual([1, 4, 6, 7]);

  // Zeros in `primary` count as no source, so the pair 2 and 5 from `general` is expected in their
  // place.
  const source = { general: { sourceType: 2, sourceId: 5 }, primary: { sourceType: 0, sourceId: 0 } };
  expect(normalizeAssessLayers([{ source }])[0]?.source.primary).toEqual({ sourceType: 2, sourceId: 5 });
});

test('an interface is told with the model of its card, and a disabled one not at all, nor are its crops', () => {
  // The crop id is 100 plus the interface id, which shows in the result whose crop survived.
  const record = (interfaceId: number, interfaceType: InterfaceCategory, state = SignalState.haveSignal) =>
    makeWhole(INTERFACE, {
      interfaceId,
      state,
      interfaceIdObj: { slotId: 3, connectorId: 0 },
      auxiliaryInfo: { connectorInfo: { interfaceType } },
      crops: [{ cropId: 100 + interfaceId, name: 'Crop' }],
    }) as InterfaceRecord;
  const { Input, Communication } = InterfaceCategory;
  // Just the first can pass: the second is disabled, and the third has a category that plug-ins
  // are not told of.
  const list = [record(1, Input), record(2, Input, SignalState.disabled), record(3, Communication)];
  // Both cards sit in slot 3 and list no connectors, so the connector cannot decide between them.
  // The preferred model 31040 must win although 7 comes first.
  const subcards = [7, 31040].map((modelId) => ({ slotId: 3, modelId }) as SubcardRecord);
  const { devicesInterfaceList, storeCropSource } = splitAssessInterfaces(list);
  expect(buildInterfaceCache(devicesInterfaceList, { subcards })).toMatchObject([
    { interfaceId: 1, auxiliaryInfo: { connectorInfo: { subCardModelId: 31040 } } },
  ]);
  // `toMatchObject` also compares the length of a list, so this proves that crops 102 and 103 are
  // gone.
  expect(buildCropSourceCache(storeCropSource)).toMatchObject([{ cropId: 101, name: 'Crop' }]);
});

test('an LED screen is told by its canvases, and any other by its outputs', () => {
  // The second output has no interface id: a normal screen drops it, while an LED screen keeps it
  // under the default canvas id.
  const screen = (type: ScreenType, guid = 'S') => ({
    guid,
    screenId: 1,
    screenIdObj: { type },
    mosaic: { type: 0, outputs: [{ interfaceId: 5, pos: RECT, crop: RECT }, { pos: RECT }] },
  });
  // Without `info` no map is passed at all; with it, the map is keyed by the guid that `screen`
  // gives by default.
  const read = (type: ScreenType, info?: LedCanvasInfo, canvases?: Parameters<typeof buildScreenCache>[2]) =>
    buildScreenCache([screen(type)], info && new Map([['S', info]]), canvases)[0]?.mosaic.outputs;
  expect(read(ScreenType.normal)).toEqual([{ interfaceId: 5, pos: RECT, crop: RECT }]);
  expect(read(ScreenType.MVR)).toBeUndefined();
  expect(read(ScreenType.LED)?.[0]).toEqual({ interfaceId: 5, pos: RECT, crop: RECT });

  const canvas = { canvasID: 8, canvasSize: { canvasWidth: 30, canvasHeight: 40 }, canvasPosition: { x: 1, y: 2 } };
  // Canvas 9 is known to the editor but missing from the canvases of the device, so one output is
  // left.
  const info = { canvasInfoList: [canvas, { canvasID: 9 }] };
  expect(read(ScreenType.LED, info, [canvas])).toEqual([
    { interfaceId: 8, pos: { x: 1, y: 2, width: 30, height: 40 }, crop: { x: 0, y: 0, width: 30, height: 40 } },
  ]);
});

test('only cards that borrow resources now are told as borrowers', () => {
  // The first relation has no `valid`, which counts as valid. The second is marked invalid, and
  // the third has another mode than borrowing in.
  const relations = [
    { slotId: 1, relatedSlotId: 2, mode: 1 },
    { slotId: 3, relatedSlotId: 4, mode: 1, valid: 0 },
    { slotId: 5, relatedSlotId: 6, mode: 2 },
  ] as VpuBorrowRelation[];
  expect(buildVpuSlotRelations({ relations })).toEqual([
    { dstSlotId: 1, dstSlotIdModeId: 31040, srcSlotId: 2, srcSlotIdModeId: 31040 },
  ]);
});

test('a plug-in knows the limits of main layers under its own name', () => {
  // `LayerCount` is a single record here, as the XML reader gives an element that occurs once, and
  // must come out as a list.
  const mode = { MainLayerTypeCounts: { LayerCount: { LayerType: 2, Count: 4 } } };
  // The function changes its argument and returns nothing, so the object itself is compared
  // afterwards.
  normalizeMainLayerCounts(mode);
  expect(mode).toEqual({ MainLayerCounts: { LayerCount: [{ LayerType: 2, MainLayerType: 2, Count: 4 }] } });
});
