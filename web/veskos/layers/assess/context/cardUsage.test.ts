/*
 * Checks how card usage is read from a plug-in's answer, without a device or plug-in. The builders
 * make cards and screens, and read passes each answer on with the same reported card as fallback,
 * then keeps only slot and used count. An answer that counts thus gives its own numbers, and one
 * that does not gives AS_REPORTED.
 */
import { expect, test } from 'vitest';
import { RegionFlag } from '../../../foundation/enums/deviceData';
import { normalizeSceneType, readRegionUsage } from './cardUsage';

const card = (slotId: number, usedCount: number) => ({ slotId, usedCount, totalCount: 16 });
const screen = (sceneType: unknown, ...subcards: object[]) => ({
  screenGuid: 'S',
  screenId: 1,
  resources: [{ sceneType, subcards }],
});

const REPORTED = { slotId: 6, slotName: 'Out', totalCount: 16, usedCount: 5, mainUsedCount: 0 };
const read = (output: unknown, sceneType = RegionFlag.PGM) =>
  readRegionUsage(output, { sn: 'A', guid: 'S' }, { sceneType, subcards: [REPORTED] }).subcards.map(
    ({ slotId, usedCount }) => [slotId, usedCount],
  );
const AS_REPORTED = [[6, 5]];

// In the first case slot 7 comes twice, with 3 and then 9: the first entry wins, and sorting puts
// slot 6 ahead of it.
test.for([
  ['of the device', [{ sn: ' A ', resourceLayerInfo: [screen(2, card(7, 3), card(6, 1), card(7, 9))] }]],
  [
    'in text within records',
    { data: { data: JSON.stringify([{ resourceLayerInfo: [screen('main', card(6, 1), card(7, 3))] }]) } },
  ],
  ['in a list of screens', { list: [], data: [screen('2', card(6, 1), card(7, 3))] }],
  ['of the regions alone', { code: 0, data: [{ sceneType: 'PGM', subcards: [card(6, 1), card(7, 3)] }] }],
])('the figures %s are found, each card once and in order', ([, output]) => {
  expect(read(output)).toEqual([
    [6, 1],
    [7, 3],
  ]);
  // These answers hold only programme regions, so asking for the preview finds no cards and the
  // reported 5 stands.
  expect(read(output, RegionFlag.PVW)).toEqual(AS_REPORTED);
});

test.for([
  ['of another device', [{ sn: 'B', resourceLayerInfo: [screen(2, card(6, 1))] }]],
  ['of another screen', [{ resourceLayerInfo: [{ ...screen(2, card(6, 1)), screenGuid: 'T' }] }]],
  ['in no form at all', 'x'],
])('figures %s do not count', ([, output]) => {
  expect(read(output)).toEqual(AS_REPORTED);
});

test('a plug-in that counts no preview leaves its reported figures, but a programme may be empty', () => {
  // Both regions count 0 for slot 6, but only the preview falls back to the reported 5.
  const output = [{ resourceLayerInfo: [screen(RegionFlag.PGM, card(6, 0)), screen(RegionFlag.PVW, card(6, 0))] }];
  expect([read(output), read(output, RegionFlag.PVW)]).toEqual([[[6, 0]], AS_REPORTED]);
});

test('regions have numbers and names', () => {
  expect([' preview ', 'Main', '7', '', null, 'x'].map(normalizeSceneType)).toEqual([
    4,
    2,
    7,
    undefined,
    undefined,
    undefined,
  ]);
});
