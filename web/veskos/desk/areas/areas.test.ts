/*
 * Checks how the key areas of the desk are filled, drawn, joined and split. Helpers copy the large
 * panel layout, build a configuration that matches it and hand both to the functions under test,
 * which write their results into the copied keys. The tests then look keys up by number and
 * compare their texts, modes and links. The console type, the current tab and the objects to count
 * come from a store that is reset before each test.
 */
import { beforeEach, expect, test } from 'vitest';
import { ConsoleKeyCode as Key } from '../../foundation/enums/desk';
import { AreaCombination, ConfigType, ConsoleType } from '../../foundation/enums/deskConfig';
import { KeyLight, KeyStateCode } from '../../foundation/enums/deskKeys';
import { CommandCategory as Area } from '../../foundation/enums/keyArea';
import { LayerSourceTabLabel as Tab } from '../../foundation/enums/source';
import { formatterFor } from '../../foundation/messages/lookup';
import type { KeyAreaConfig, KeyConfig } from '../../foundation/types/deskConfig';
import type { KeyArea, KeyButton } from '../../foundation/types/deskKeys';
import type { KeyBusinessItem } from '../keys/businessItems';
import { LARGE_PANEL_LAYOUT } from '../keys/layouts';
import { assignAreaKeyModes, controlKeyNumbers, isControlKey } from '../keys/paging';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { joinWithNextArea, joinWithPreviousArea, splitCombinedArea } from './joinAreas';
import { applyKeyState } from './keyStates';
import { countAreaPages, fillAreaPage } from './placeItems';
import { applyFixedKeysForEdit, applyFunctionKey, renderAreaPage, renderPairedArea } from './renderKeys';

/**
 * Texts expected below, such as "PAGE 3" and "SCREEN", are the English ones, so another locale
 * here would break them.
 */
const formatMessage = formatterFor('en-US');

beforeEach(() => {
  // The second argument replaces the whole state instead of merging into it, so object lists that
  // one test sets cannot reach the next.
  useConsoleConfigStore.setState(useConsoleConfigStore.getInitialState(), true);
  useConsoleConfigStore.setState({ consoleType: ConsoleType.orlanpro, currentAttrIndex: Tab.Screen });
});

/**
 * Rendering changes keys in place. A deep copy keeps the shared layout as it is for later tests.
 */
const copyPanel = () => structuredClone(LARGE_PANEL_LAYOUT) as KeyArea[];

/** Makes an area of objects as the editor of a configuration does. */
const configure = (areaFixId: number, areaType = Area.screen): KeyAreaConfig => {
  // Area ids start at 1 and the array at 0, so area 1 is entry 0. Bars are left out because a
  // configuration lists only real keys.
  const keys = LARGE_PANEL_LAYOUT[areaFixId - 1]?.children.filter(({ isBar }) => !isBar) ?? [];
  const keyList = keys.map(({ key }): KeyConfig => ({ keyCode: key, keyIndex: 0, pageIndex: 0, keyMode: Key.unbind }));
  // Numbers the keys and gives the control keys their modes. In a single area of 16 keys, page
  // down comes to lie on index 16.
  return { areaFixId, areaType, keyList: assignAreaKeyModes(keyList, areaType) };
};

/**
 * The cast hides that an unknown number gives undefined, which the test of joined bars relies on
 * for key 1001.
 */
const findKey = (areas: readonly KeyArea[], number: number) =>
  areas.flatMap(({ children }) => children).find(({ key }) => key === number) as KeyButton;

/**
 * Positions are places counted from 1 through all pages, not key numbers. With 15 places on a
 * page, position 2 is key 1 of the first page and position 16 is key 0 of the second.
 */
const item = (id: string, ...keyPosition: number[]): KeyBusinessItem => ({
  id,
  name: `Screen ${id}`,
  keyPosition,
  areaType: Area.screen,
});

function renderFirstArea(currentIndex: number): KeyArea {
  const areas = copyPanel();
  const [area] = areas as [KeyArea];
  // Pages count from 0. The index must be set before rendering, because the text of the page key
  // is made from it.
  area.currentIndex = currentIndex;
  renderPairedArea(configure(1), areas, 1, formatMessage, undefined);
  return area;
}

const fill = (currentIndex: number, items: KeyBusinessItem[], placesFree = false) => {
  const area = renderFirstArea(currentIndex);
  // The control keys are named so that no object is laid on them. Of the 16 keys in this area, 15
  // remain for objects.
  fillAreaPage(area, 0, controlKeyNumbers(area.children), items, placesFree);
  // Keeps only keys that received an object, so an exact comparison also proves that the others
  // stayed free.
  return Object.fromEntries(area.children.flatMap(({ key, businessID }) => (businessID ? [[key, businessID]] : [])));
};

test('an object lies on each key that it was given, page by page', () => {
  // A function makes new objects for each page, because filling a page uses up the positions of
  // the objects it is given.
  const items = () => [item('a', 2, 4), item('b', 16), item('c')];
  expect(fill(0, items())).toEqual({ 1: 'a', 3: 'a' });
  expect(fill(1, items())).toEqual({ 0: 'b' });
  expect(fill(2, items())).toEqual({});
});

test('objects without a position take free keys from the first page on', () => {
  // Object "a" holds position 1, which leaves 14 places on the first page. "free 1" to "free 14"
  // take them, ending on key 22, and "free 15" starts the second page.
  const items = () => [item('a', 1), ...Array.from({ length: 15 }, (_, at) => item(`free ${at + 1}`))];
  expect(fill(0, items(), true)).toMatchObject({ 0: 'a', 1: 'free 1', 22: 'free 14' });
  expect(fill(1, items(), true)).toEqual({ 0: 'free 15' });
});

test('an area has as many pages as its objects need', () => {
  const count = (screenListModel: KeyBusinessItem[], placesFree = false) => {
    // The objects are not passed to countAreaPages, so they have to be in the store before the
    // call.
    useConsoleConfigStore.setState({ screenListModel });
    return countAreaPages(renderFirstArea(0), placesFree);
  };
  // At 15 to a page, 31 objects need three pages, but only if free ones are placed. Otherwise they
  // have no position and a single page is enough.
  const free = Array.from({ length: 31 }, (_, at) => item(String(at)));
  expect([count([]), count([item('a', 15)]), count([item('a', 16)]), count(free), count(free, true)]).toEqual([
    ...[1, 1, 2, 1, 3],
  ]);
  // The store still holds the 31 objects of the last count. An area without keys offers no places
  // to divide them by, yet must give a finite number.
  expect(countAreaPages({ areaType: Area.screen, children: [] }, true)).toBe(31);
});

test('a page key tells its page, and a source key its tab', () => {
  const area = renderFirstArea(2);
  expect(findKey([area], 23)).toMatchObject({ text: 'PAGE 3', icon: 'icon-down', isMixText: true });
  expect(findKey([area], 1000)).toMatchObject({ text: 'SCREEN', type: 'screen' });
  const config = configure(1);
  // Turns key 0 into a source key. Its text follows the current tab, which is set to the screen
  // tab before each test.
  Object.assign(config.keyList[0] ?? {}, { keyMode: Key.inputSwitch });
  // For editing, the page key tells what it does and not where it stands, so key 23 changes from
  // "PAGE 3" to "PAGE+".
  applyFixedKeysForEdit(config, area, formatMessage, false);
  expect([findKey([area], 23).text, findKey([area], 0).text]).toEqual(['PAGE+', 'SCREEN']);
});

test('two joined areas have one bar together, and the small console has none to join', () => {
  const areas = copyPanel();
  const joined = { ...configure(1), combination: AreaCombination.combination };
  // Both halves are drawn from the one joined configuration. Afterwards bar 1000 spans the pair
  // and bar 1001 is gone.
  for (const areaId of [1, 2]) renderPairedArea(joined, areas, areaId, formatMessage, undefined);
  expect(findKey(areas, 1000)).toMatchObject({ width: '592px', isMixBar: true });
  expect(findKey(areas, 1001)).toBeUndefined();

  // With the bars removed beforehand, joining must neither drop one of the 16 keys nor give key 23
  // the width of a bar.
  const withoutBars = copyPanel().map((area) => ({ ...area, children: area.children.filter(({ isBar }) => !isBar) }));
  renderPairedArea(joined, withoutBars, 2, formatMessage, undefined);
  expect([withoutBars[0]?.children.length, findKey(withoutBars, 23).width]).toEqual([16, undefined]);
});

test('the page of an area shows the looks that were given to its keys', () => {
  const [area] = copyPanel() as [KeyArea];
  const config = { ...configure(1, Area.input), id: 7 };
  Object.assign(config.keyList[0] ?? {}, { keyStyles: '{"title":"Main"}' });
  // Places 16 to 30 belong to the second page, so its page key has the index behind them, 31.
  config.keyList.push({ keyCode: 23, keyIndex: 31, pageIndex: 1, keyMode: Key.pageDown });
  // Position 16 is the first place of the second page, so the link must appear on key 0 there and
  // not on the first page.
  const link = { positions: [16], businessType: Area.input, businessDetailType: 10, areaId: 7 } as never;
  const render = (currentIndex: number) => {
    // Both pages are drawn into the same area. The title "Main" belongs to an entry with page
    // index 0 and must not stay on key 0 when the page turns.
    area.currentIndex = currentIndex;
    const page = { isEdit: true, consoleType: ConsoleType.orlanpro, resourceDir: undefined, keyPositions: [link] };
    renderAreaPage({ area: config, screenKeyBoard: area, formatMessage, ...page });
    return findKey([area], 0);
  };
  expect(render(0)).toMatchObject({ title: 'Main', keyMode: Key.input });
  expect(render(1)).toMatchObject({ title: '', keyMode: Key.input, linkInfo: { isLink: true } });
  expect(findKey([area], 23)).toMatchObject({ text: 'PAGE 2', keyMode: Key.pageDown });
});

test('only the key of a joined area on which a spliced source lies says so', () => {
  const areas = copyPanel();
  const area = { areaFixId: 1, areaType: Area.input, combination: AreaCombination.combination, keyList: [] };
  // The first half of a joined area gives all its 16 keys to objects, so position 17 falls on key
  // 32, the first key of the second half.
  const link = { positions: [17], businessType: Area.input, businessDetailType: 10 } as never;
  const page = { isEdit: true, consoleType: ConsoleType.orlanpro, resourceDir: undefined, keyPositions: [link] };
  for (const screenKeyBoard of areas.slice(0, 2)) {
    renderPairedArea(area, areas, screenKeyBoard.screenId, formatMessage, undefined);
    renderAreaPage({ area, screenKeyBoard, formatMessage, ...page });
  }
  const keys = areas.slice(0, 2).flatMap(({ children }) => children);
  expect(keys.filter(({ linkInfo }) => linkInfo?.isLink).map(({ key }) => key)).toEqual([32]);
});

test('a function key has the name and sign of its function, and none without one', () => {
  // One button serves all four calls, so the last call also proves that an earlier function leaves
  // nothing behind.
  const keyBtn = findKey(copyPanel(), 193);
  const area = { areaFixId: 10, areaType: Area.custom };
  const show = (keyMode?: Key, isMulKey = false) => {
    const keyListItem = keyMode && { keyCode: 193, keyIndex: 1, pageIndex: 0, keyMode, isMulKey };
    const consoleType = ConsoleType.skelda;
    applyFunctionKey({ keyBtn, keyListItem, area, formatMessage, resourceDir: undefined, consoleType });
    return [keyBtn.text, keyBtn.icon, keyBtn.keyMode];
  };
  expect(show(Key.ctrl)).toEqual(['SHIFT', 'icon-Ctrl_brix', Key.ctrl]);
  // A key with several operations shows their common name, while its stored mode stays as it was.
  expect(show(Key.ftb, true)).toEqual(['Multiple Operations', '', Key.ftb]);
  expect(show(Key.specialEffects)).toEqual(['', '', Key.specialEffects]);
  expect(show()).toEqual(['', '', undefined]);
});

// Each row holds the reported state, the key's configuration and the expected look. An unknown
// state such as 77 still lights the key, a key that is not open stays dark whatever is reported,
// and page 2 reads "PAGE 3" because pages count from 0.
test.for([
  [{ state: KeyStateCode.onAir, text: 'Opening' }, {}, { text: 'Opening', state: KeyLight.programme }],
  [{ state: 77 as KeyStateCode, text: 'Opening' }, {}, { text: 'Opening', state: KeyLight.lit }],
  [{ state: KeyStateCode.bound, text: 'A', businessType: 10 }, {}, { linkInfo: { isLink: true } }],
  [{ state: KeyStateCode.onAir, text: 'Opening' }, { open: false }, { text: '', icon: '', state: KeyLight.dark }],
  [{ state: KeyStateCode.page, page: 2 }, { keyMode: Key.pageUp }, { text: 'PAGE 3', icon: 'icon-up' }],
  [{ state: KeyStateCode.bound, text: 'Left' }, { keyMode: Key.deviceSwitch }, { text: 'Left', isMixText: true }],
] as const)('a key in the state %o, configured as %o', ([state, configured, shown]) => {
  // Rows without a mode of their own are tested as input keys.
  const keyBtn = { ...findKey(copyPanel(), 0), keyMode: 'keyMode' in configured ? configured.keyMode : Key.input };
  const keyListItem = { keyCode: 0, keyIndex: 1, pageIndex: 0, keyMode: keyBtn.keyMode, ...configured };
  const where = { configType: ConfigType.defalut, resourceDir: undefined, areaType: Area.input };
  applyKeyState({ keyBtn, keyListItem, bizState: { key: 0, ...state }, formatMessage, ...where });
  expect(keyBtn).toMatchObject(shown);
});

const listModes = ({ keyList }: KeyAreaConfig) =>
  keyList.filter(isControlKey).map(({ keyIndex, keyMode }) => [keyIndex, keyMode]);

test('an area joins its own partner, whatever the order of the areas, and is split again', () => {
  // Only area 2 shows presets on the panel. Joining goes by these types, not by those in the
  // configuration, where all areas start as screens.
  const areas = copyPanel().map((area) => ({ ...area, areaType: area.screenId === 2 ? Area.preset : Area.screen }));
  const join = (areaFixId: number, areaType: Area, areaList = [4, 2, 3, 1].map((id) => configure(id))) => {
    const area = areaList.find((one) => one.areaFixId === areaFixId) as KeyAreaConfig;
    // An odd area pairs with the one after it, an even area with the one before.
    const act = areaFixId % 2 ? joinWithNextArea : joinWithPreviousArea;
    act(areas, { key: 0, areaType }, areaList, area, areaFixId);
    return areaList;
  };
  // The joined area takes the place of area 1 at the end of the list, and area 2 disappears from
  // the front part.
  expect(join(1, Area.preset).map(({ areaFixId, keyList }) => [areaFixId, keyList.length])).toEqual([
    [4, 16],
    [3, 16],
    [1, 32],
  ]);
  // Area 2 becomes a screen area like area 1, so they join. Next, area 1 stays unlike area 2 and
  // all four remain.
  expect(join(2, Area.screen)).toHaveLength(3);
  expect(join(1, Area.screen)).toHaveLength(4);
  // The panel shows a matching neighbour, but the configuration has no area 2 to take keys from,
  // so nothing is joined.
  expect(join(1, Area.preset, [configure(1), configure(3)])).toHaveLength(2);

  const joined = join(1, Area.preset).at(-1) as KeyAreaConfig;
  expect(listModes(joined)).toEqual([
    [24, Key.pageUp],
    [32, Key.pageDown],
  ]);
  // Key 32 lies in the second half, so that half gets the new type and the first keeps its
  // presets.
  const halves = splitCombinedArea(joined, { key: 32, areaType: Area.layer }, 2);
  expect(halves).toMatchObject([
    { areaFixId: 1, areaType: Area.preset, combination: 0, keyList: { length: 16 } },
    { areaFixId: 2, areaType: Area.layer, combination: 0, keyList: { length: 16 } },
  ]);
  // Each half is numbered afresh: the page down key of the second goes from index 32 back to 16,
  // and its page up key is gone.
  expect(halves.map(listModes)).toEqual([[[16, Key.pageDown]], [[16, Key.pageDown]]]);
});
