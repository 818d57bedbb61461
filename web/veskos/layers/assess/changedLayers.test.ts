/*
 * Checks how layers of the editor become the changed copies that are judged. The tests share one
 * plain layer and one pair of a fill and a cut layer, and lay changes over them in maps keyed by
 * layer id. Expected windows and ids are worked out from these few numbers.
 */
import { expect, test } from 'vitest';
import { rect } from '../../../../tests/support/rect';
import { LayerTypeBit } from '../../foundation/enums/deviceData';
import { InterfaceType } from '../../foundation/enums/interface';
import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import type { EditorLayer } from '../editorTypes';
import { listCutFillLayers } from './attributeAssessments';
import { buildAssessLayers, withCutWindowsOf, withSourceOf } from './changedLayers';

const { normal, fill, cut } = LayerTypeBit;
const PLACE = rect(100, 100, 1000, 500);
/**
 * Parts of a window in percent: the right half at full height.
 */
const HALF = rect(50, 0, 50, 100);

/**
 * The resource is 1 so that its reset to 0 in a copy can be seen.
 */
const layer = (layerId: number, type: LayerTypeBit, fields: object = {}) =>
  ({
    sn: 'A',
    layerId,
    layerIdObj: { type },
    window: PLACE,
    cutId: 0,
    fillId: 0,
    general: { resource: 1 },
    source: {
      general: {
        sourceId: 1,
        sourceType: LayerSourceType.input,
        sourceName: 'One',
        connectorType: InterfaceType.HDMI_2_0,
      },
    },
    ...fields,
  }) as EditorLayer;

const ON = { cutFill: { enable: OnOff.on } };
/**
 * Layers 8 and 9 are a pair: the fill layer names its cut layer, and the reverse.
 */
const LAYERS = [layer(7, normal), layer(8, fill, { ...ON, cutId: 9 }), layer(9, cut, { ...ON, fillId: 8 })];

test('copies have no ids, but those of a pair name each other', () => {
  // Each window has the old layer id as its x, so a copy can be traced after its id is replaced.
  // Below, x 9 belongs to the new id 21 and x 8 to 22, with the cut layer now ahead of its fill
  // layer.
  const windows = new Map(LAYERS.map(({ layerId }) => [layerId, { window: rect(layerId, 0, 64, 64) }]));
  expect(buildAssessLayers(LAYERS, windows)).toMatchObject([
    { layerId: 0, window: { x: 7 }, general: { resource: 0 } },
    { layerId: 21, fillId: 22, window: { x: 9 }, layerIdObj: { type: cut } },
    { layerId: 22, cutId: 21, window: { x: 8 }, layerIdObj: { type: fill } },
  ]);
});

test('a new source is also the asked one, and a cut layer follows its fill layer', () => {
  // It has no `connectorType`, so the old one may not survive: the source is replaced, not merged.
  const general = { sourceId: 4, sourceType: LayerSourceType.input };
  // Just layer 7 has a change; layer 8 must still get its present source as `primary`.
  const [changed, same] = withSourceOf(LAYERS, new Map([[7, { source: { general } }]]));
  expect([changed?.source, same?.source.primary]).toMatchObject([{ general, primary: general }, { sourceId: 1 }]);
  expect(changed?.source.general).not.toHaveProperty('connectorType');
  // Half of PLACE starts at 100 + 50 % of 1000 = 600 and is 500 wide, with y and height unchanged.
  const moved = withCutWindowsOf(LAYERS.slice(1, 2), LAYERS, new Map([[9, { cutFill: { relative: HALF } }]]));
  expect(moved.map(({ window }) => window)).toEqual([PLACE, PLACE, rect(600, 100, 500, 500)]);
});

test('a layer that is shaped for the first time is judged with a cut layer, and a known one with its partner', () => {
  // One percent of PLACE would be 10 by 5, yet a window of 64 by 64 is expected, so a smallest
  // size applies.
  const cutFill = { enable: OnOff.on, relative: rect(0, 0, 1, 1) };
  const listJudged = (layerId: number) => listCutFillLayers({ layerId, cutFill }, LAYERS);
  // The plain layer becomes a fill layer, and a cut layer without a source is made up for it. Its
  // negative id is derived from 7 and differs from the ids in LAYERS.
  expect(listJudged(7)).toMatchObject([
    { layerId: 7, layerIdObj: { type: fill }, cutId: -1_000_007 },
    {
      layerId: -1_000_007,
      layerIdObj: { type: cut },
      fillId: 7,
      cutId: 0,
      window: rect(100, 100, 64, 64),
      source: { general: { sourceType: LayerSourceType.noSource } },
    },
  ]);
  // The layer that is asked about comes first, and its real partner is used instead of a made-up
  // one.
  expect([8, 9].map((id) => listJudged(id).map(({ layerId }) => layerId))).toEqual([
    [8, 9],
    [9, 8],
  ]);
});
