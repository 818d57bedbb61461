import { expect, test } from 'vitest';
import { InterfaceType } from '../../foundation/enums/interface';
import type { InterfaceRecord } from '../../foundation/types/interface';
import {
  buildMergedSourceInfo,
  buildMergedSourceSlot,
  computeMergedCellMaxSize,
  joinSubSourcesWithInterfaces,
  type MergedLayoutFeature,
  uniqueByType,
} from './mergedCells';
import {
  findDraftFlaw,
  getDraftSlot,
  openMergedSource,
  startMergedSource,
  toMergedRequest,
  withInput,
  withLayout,
  withSize,
} from './mergedSourceDraft';

const { HDMI_2_0, SDI_12G } = InterfaceType;

const layout = (PitId: number, Row: number, Column: number): MergedLayoutFeature => ({
  PitId,
  Row,
  Column,
  MaxPixel: 8_847_360,
  MaxWidth: 8192,
  MaxHeight: 4320,
  Rectangle: [{ X: 0, Y: 0, Width: 1920, Height: 1080, MinWidth: 640, MinHeight: 480 }],
});
const [WIDE, FOUR] = [layout(1, 1, 2), layout(3, 2, 2)];

const input = (interfaceId: number, type = HDMI_2_0, frame = 60) =>
  ({ interfaceId, type, actualThumbTiming: { frame } }) as InterfaceRecord;
const INPUTS = [input(1), input(2), input(3, SDI_12G), input(4)];

test('a cell is as large as the bandwidth of the whole allows', () => {
  const size = { width: 1920, height: 1080 };
  const cell = { ...size, total: FOUR.MaxPixel, row: 2, col: 2 };
  expect(computeMergedCellMaxSize(FOUR, cell, 60)).toEqual({ maxWidth: 2048, maxHeight: 1152 });
  expect(computeMergedCellMaxSize({ ...FOUR, MaxWidth: 3000 }, cell, 60).maxWidth).toBe(1500);
  expect(buildMergedSourceSlot(FOUR).rect).toEqual({
    maxWidth: 2048,
    maxHeight: 1152,
    minWidth: 640,
    minHeight: 480,
    total: 8_847_360,
    step: 1,
  });
});

test('inputs of one type fill the cells in turn, and what is saved opens again as it was', () => {
  const start = startMergedSource(WIDE);
  expect(start.cells).toEqual([undefined, undefined]);
  const pair = INPUTS.slice(0, 2).reduce(withInput, start);
  expect(pair.cells).toEqual([1, 2]);
  expect(withInput(pair, input(3, SDI_12G))).toMatchObject({ type: SDI_12G, cells: [3, undefined] });
  expect(withInput({ ...pair, active: 1 }, input(1)).cells).toEqual([undefined, 1]);
  expect(withLayout(pair, FOUR)).toMatchObject({ cells: [1, 2, undefined, undefined], active: 2 });

  const tall = withSize({ ...pair, name: ' Panorama ' }, { height: 2000 }, WIDE, INPUTS);
  expect(tall.size).toEqual({ width: 1920, height: 2000 });
  expect(withSize(tall, { height: 4320 }, WIDE, INPUTS).size).toEqual({ width: 1024, height: 4320 });

  const slot = getDraftSlot(tall, WIDE, INPUTS);
  const flaw = (change: object, names: string[] = []) => findDraftFlaw({ ...tall, ...change }, slot, names);
  expect([flaw({}), flaw({ cells: [1, undefined] }), flaw({ name: ' ' }), flaw({}, ['Panorama'])]).toEqual([
    undefined,
    'mosaic-merged-source-incomplete',
    'mosaic-merged-source-unnamed',
    'common-name-repeat-msg',
  ]);
  expect(flaw({ size: { width: 5000, height: 2000 } })).toBe('mosaic-merged-source-too-large');

  const { name, sources } = toMergedRequest(tall, slot);
  expect(sources[1]).toEqual({ interfaceId: 2, position: { x: 1920, y: 0, width: 1920, height: 2000 } });
  const stored = {
    interfaceId: 9,
    mosaicId: 1,
    sourceName: name,
    sources: sources.map(({ interfaceId: id, position: pos }) => ({ id, pos })),
  };
  expect(openMergedSource(stored, [FOUR, WIDE], INPUTS)).toEqual({ ...tall, name: 'Panorama', active: 0 });

  expect(joinSubSourcesWithInterfaces([stored], INPUTS)).toMatchObject([{ interfaceId: 1, mosica: { id: 1 } }, {}]);
  expect(buildMergedSourceInfo(stored, [input(1, HDMI_2_0, 50), INPUTS[1] ?? {}], WIDE, undefined)).toMatchObject({
    name: 'Panorama',
    width: 1920,
    height: 2000,
    frameRate: 50,
    interfaceCapacity: 255,
  });
  expect(uniqueByType([...INPUTS, {} as InterfaceRecord]).map(({ type }) => type)).toEqual([HDMI_2_0, SDI_12G]);
});
