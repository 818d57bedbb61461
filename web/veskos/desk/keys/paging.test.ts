import { beforeEach, expect, test } from 'vitest';
import { ConsoleKeyCode as Key } from '../../foundation/enums/desk';
import { ConsoleType } from '../../foundation/enums/deskConfig';
import { CommandCategory as Area } from '../../foundation/enums/keyArea';
import type { KeyConfig } from '../../foundation/types/deskConfig';
import type { KeyArea, KeyButton } from '../../foundation/types/deskKeys';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { LARGE_PANEL_LAYOUT } from './layouts';
import * as paging from './paging';

const { assignAreaKeyModes, controlKeyNumbers, keyIndexOnPage, resetAreaPage } = paging;

beforeEach(() => useConsoleConfigStore.setState({ consoleType: ConsoleType.orlanpro }));

const unnumbered = (count: number): KeyConfig[] =>
  Array.from({ length: count }, (_, keyCode) => ({ keyCode, keyIndex: 0, pageIndex: 0, keyMode: Key.unbind }));

const listPageKeys = (keys: KeyConfig[]) =>
  keys.flatMap(({ keyIndex, keyMode }) => (keyMode === Key.input ? [] : [[keyIndex, keyMode]]));

test('an area turns forward with its last key, and two joined ones also back', () => {
  expect(listPageKeys(assignAreaKeyModes(unnumbered(16), Area.input))).toEqual([[16, Key.pageDown]]);
  expect(listPageKeys(assignAreaKeyModes(unnumbered(16), Area.input, 0))).toEqual([[16, Key.pageDown]]);
  const second = assignAreaKeyModes(unnumbered(16), Area.input, 16);
  expect(second[0]?.keyIndex).toBe(17);
  expect(listPageKeys(second)).toEqual([
    [24, Key.pageUp],
    [32, Key.pageDown],
  ]);
  useConsoleConfigStore.setState({ consoleType: ConsoleType.orlanmini });
  expect(assignAreaKeyModes(unnumbered(2), Area.input)).toEqual(unnumbered(2));
});

test.for([
  [Area.device, Key.input],
  [Area.custom, Key.unbind],
  [Area.galleryBkg, Key.input],
  [Area.companion, Key.companionPlugin],
  [Area.screenPvw, Area.screenPvw],
] as const)('the keys of an area of type %i have the mode %i', ([areaType, mode]) => {
  expect(paging.defaultKeyModeForArea(areaType)).toBe(mode);
});

const copyArea = (place: number, modes: Record<number, Key> = {}): KeyArea => {
  const area = structuredClone(LARGE_PANEL_LAYOUT[place] as KeyArea);
  return { ...area, children: area.children.map((key) => ({ ...key, keyMode: modes[key.key] })) };
};

test('each page goes on where the one before has ended', () => {
  const area = copyArea(0, { 5: Key.inputSwitch, 23: Key.pageDown });
  const positions = (page: number) =>
    resetAreaPage(area, controlKeyNumbers(area.children), page).flatMap(({ keyIndex }) => keyIndex ?? []);
  expect(positions(0)).toEqual(Array.from({ length: 14 }, (_, at) => at + 1));
  expect(positions(1)[0]).toBe(15);
});

test('two joined areas count through both on each page', () => {
  const [first, second] = [copyArea(4), copyArea(5, { 47: Key.pageUp, 63: Key.pageDown })];
  const joined = { ...first, isMixScreen: true, children: [...first.children, ...second.children] };
  const controls = controlKeyNumbers(joined.children);
  const positions = (page: number) =>
    joined.children
      .filter((key) => !paging.isControlKey(key))
      .map((key: KeyButton) => keyIndexOnPage(joined, controls, key, page));
  expect(positions(0)).toEqual(Array.from({ length: 30 }, (_, at) => at + 1));
  expect(positions(1)).toEqual(Array.from({ length: 30 }, (_, at) => at + 31));
  expect(keyIndexOnPage(joined, controls, joined.children[16] as KeyButton, 1)).toBe(-1);
});

test('a page key is configured once for all pages, and any other for each', () => {
  const keyList = unnumbered(2).map((key, at) => ({ ...key, keyMode: at ? Key.pageDown : Key.screen }));
  const config = { areaList: [{ areaFixId: 1, areaType: Area.screen, keyList }] };
  const find = (key: number, pageIndex?: number) => paging.findKeyConfig({ key, areaFixId: 1, pageIndex }, config);
  expect([find(0), find(0, 3), find(1, 3)]).toEqual([keyList[0], undefined, keyList[1]]);
  expect([2, 3].map(paging.pairedAreaId)).toEqual([1, 4]);
});
