/*
 * Drives the editor's actions against the real stores and checks the draft configuration and the
 * keys that are laid from it. An edit replaces only `draftConfig`; `keyBoardData` follows when
 * `lay` runs, so a test lays the draft again before it looks at the desk. The usual path is
 * `open`, then `drop`, `retype` or an action, then a lookup through `onDesk`, `findKeyConfig` or
 * `findCustomBind`. The stores are shared by the tests, and `beforeEach` puts a fresh skelda desk
 * into them, but it does not touch the toast store.
 */
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import { createDefaultLayout } from '../../../../simulator/model/desk/defaultLayouts';
import { toastStore } from '../../../kit/toast/toast';
import { ControlKind, ConsoleFunctionType as Group, ConsoleKeyCode as Key } from '../../foundation/enums/desk';
import { ConfigType, ConsoleDeviceModel, ConsoleType } from '../../foundation/enums/deskConfig';
import { CommandCategory as Area } from '../../foundation/enums/keyArea';
import type { CustomConfig } from '../../foundation/types/deskConfig';
import type { KeyButton } from '../../foundation/types/deskKeys';
import type { FunctionItem } from '../areas/functionGroups';
import { NULL_BINDING_ENTRY as FREE } from '../constants';
import { findKeyConfig } from '../keys/paging';
import { onDraging, onStopDrag } from '../panel/itemDrag';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { CustomConfigStore } from '../stores/customConfigStore';
import * as conflicts from './controlConflicts';
import { findCustomBind } from './deskControls';
import * as actions from './editorActions';
import { updateKeyAttr } from './keyEdits';

/**
 * Fetches the state at each call. A state or draft held from before an edit would be stale,
 * because edits put new objects into the store.
 */
const read = CustomConfigStore.getState;
const draft = () => read().draftConfig as CustomConfig;

/**
 * Starts from the store's initial state so that no active key, waiting function or default
 * configuration is left from an earlier test. The console type is needed beside the device model:
 * the drop rules read the type from its store, while `initCustomData` finds it by the model of the
 * configuration.
 */
function open(consoleType: ConsoleType, configType = ConfigType.customConfig): void {
  const deviceModel = ConsoleDeviceModel[consoleType];
  const { keyFuncList = [], customBinds = [], areaList } = createDefaultLayout(deviceModel);
  const header = { configID: 5, configName: 'Show', isDefault: false, deviceModel };
  const draftConfig = { ...header, areaList, keyFuncList, customBinds, customFuncs: [], musicMIDIInfos: [] };
  useConsoleConfigStore.setState({ consoleType });
  CustomConfigStore.setState({ ...CustomConfigStore.getInitialState(), draftConfig, configType });
  lay();
}

/**
 * Passes the present areas along, so that each one stays on the page it shows instead of going
 * back to its first.
 */
const lay = () => actions.initCustomData(draft(), read().keyBoardData);

beforeEach(() => open(ConsoleType.skelda));

/**
 * Finds a key as it is laid now, with the page its area shows. The result is a snapshot, to be
 * fetched again after `lay`. The cast hides a missing key, and `onKeyDrop` would then do nothing.
 */
const onDesk = (key: number) =>
  read()
    .keyBoardData.flatMap(({ children }) => children)
    .find((button) => button.key === key) as KeyButton;
/**
 * The id equals the key mode because `isUnbindItem` goes by the id and the other rules by the
 * mode.
 */
const item = (keyMode: Key, areaType = Area.custom): FunctionItem => ({ id: keyMode, keyMode, name: '', areaType });
/**
 * Lays a function without asking `canBind`, so it also works where a drag would be refused. The
 * key is looked up anew after `lay`, since the edit may have changed its page, and the result is
 * the entry in the draft, not the button.
 */
const drop = (what: FunctionItem, key: number) => {
  actions.onKeyDrop(what, onDesk(key));
  lay();
  return findKeyConfig(onDesk(key), draft());
};
/** The keys of the small panels: 73 has FTB, 74 has FRZ, and area 1 shows screens. */
const [FTB_KEY, FRZ_KEY, SCREEN_KEY, SCREEN_PAGE_KEY, TAKE_KEY] = [73, 74, 0, 23, 127];

// Screen keys refuse to be freed in a custom configuration and allow it in a habit; function keys
// do the reverse. A page function passes although its area type differs from that of the key. The
// last row has the key mode of an unbind entry but the id 102, so it does not count as one, and it
// is refused because its function type belongs to knobs and faders.
test.for<[accepted: boolean, FunctionItem, key: number, type?: ConsoleType, mode?: ConfigType]>([
  [true, item(Key.swap), FTB_KEY],
  [false, item(Key.ftb), FTB_KEY],
  [false, item(Key.swap), SCREEN_KEY],
  [true, item(Key.pageUp), SCREEN_KEY],
  [false, item(Key.swap), TAKE_KEY],
  [true, FREE, FTB_KEY],
  [false, FREE, SCREEN_KEY],
  [true, FREE, SCREEN_KEY, ConsoleType.skelda, ConfigType.useConfig],
  [false, FREE, FTB_KEY, ConsoleType.skelda, ConfigType.useConfig],
  [false, FREE, SCREEN_PAGE_KEY],
  [true, FREE, 55, ConsoleType.skeldapro],
  [false, item(Key.swap), 201, ConsoleType.skeldapro],
  [true, item(Key.swap), 205, ConsoleType.skeldapro],
  [false, { ...item(Key.unbind), id: 102, functionType: Group.inputParamAdjustment }, FTB_KEY],
])('%s: %o comes onto key %i', ([accepted, what, key, type = ConsoleType.skelda, mode]) => {
  // A row without a mode passes undefined, for which `open` takes `customConfig`.
  open(type, mode);
  expect(actions.canBind(what, onDesk(key))).toBe(accepted);
});

test('a key has one function, and its macro goes with it', () => {
  const macro = { operation: 2, pressTime: 300, cmdList: [] };
  for (const key of [FTB_KEY, FRZ_KEY]) {
    expect(drop(item(Key.multipleOperations), key)).toMatchObject({ isMulKey: true, keyMode: Key.multipleOperations });
    actions.changeDraft((config) => updateKeyAttr(config, onDesk(key), { funcId: String(key) }));
  }
  // The macros are added after the drops, tied to their keys by the funcId "73" or "74" that was
  // written above.
  actions.changeDraft((config) => ({
    ...config,
    customFuncs: [FTB_KEY, FRZ_KEY].map((key) => ({ ...macro, funcId: String(key) })),
  }));
  expect(drop(item(Key.swap), FTB_KEY)).toMatchObject({ keyMode: Key.swap, isMulKey: false });
  // Only the macro with the funcId of the changed key goes; "74" must survive until its own key is
  // freed.
  expect(draft().customFuncs.map(({ funcId }) => funcId)).toEqual([String(FRZ_KEY)]);
  expect(drop(FREE, FRZ_KEY)).toMatchObject({ keyMode: Key.unbind, isMulKey: false });
  expect(draft().customFuncs).toEqual([]);
  // A drop selects its key before it edits the draft, so a key stays active even after it was
  // freed.
  expect(read()).toMatchObject({ activeKeyType: ControlKind.key, attrSetVisiable: true, waitBindList: [] });
});

test('each page of an area has functions of its own, and a page key is the same on all', () => {
  drop(item(Key.pageDown), FTB_KEY);
  actions.onHandlePageAction(10, true);
  // Nothing has been laid on page 1 yet, so FRZ from page 0 must not show through.
  expect(onDesk(FRZ_KEY)).toMatchObject({ pageIndex: 1, text: '' });
  drop(item(Key.swap), FRZ_KEY);
  expect(onDesk(FTB_KEY)).toMatchObject({ keyMode: Key.pageDown, text: expect.stringContaining('2') });
  // Though page 1 is shown, a page function is stored under page 0, while the ordinary function
  // laid after it belongs to page 1.
  expect(drop(item(Key.pageUp), FRZ_KEY)).toMatchObject({ keyMode: Key.pageUp, pageIndex: 0 });
  expect(drop(item(Key.frz), FRZ_KEY)).toMatchObject({ keyMode: Key.frz, pageIndex: 1 });
  // The first call goes from page 1 to 0. The second would give -1 and is ignored.
  actions.onHandlePageAction(10, false);
  actions.onHandlePageAction(10, false);
  expect(onDesk(FRZ_KEY)).toMatchObject({ pageIndex: 0, text: '' });

  // Frees the last page key while page 1 is shown. The area has to fall back to page 0, as no key
  // could lead there any more.
  actions.onHandlePageAction(10, true);
  drop(FREE, FTB_KEY);
  expect(onDesk(FTB_KEY)).toMatchObject({ pageIndex: 0, keyMode: Key.unbind });

  // What takes the place of the only key that turns pages stays in reach.
  drop(item(Key.pageDown), FTB_KEY);
  actions.onHandlePageAction(10, true);
  expect(drop(item(Key.swap), FTB_KEY)).toMatchObject({ keyMode: Key.swap, pageIndex: 0 });
  expect(onDesk(FTB_KEY)).toMatchObject({ keyMode: Key.swap, pageIndex: 0 });

  // A key that turned the pages of an area of objects shows one of the objects again.
  expect(drop(item(Key.pageUp), SCREEN_KEY)).toMatchObject({ keyMode: Key.pageUp });
  expect(drop(FREE, SCREEN_KEY)).toMatchObject({ keyMode: Key.screen });
});

/**
 * Changes the type of an area by its screen id and gives the id and type of the entries up to 4.
 * Joined areas share one entry, so the second of them is absent from the result.
 */
const retype = (areaId: number, areaType: Area) => {
  const area = read().keyBoardData.find(({ screenId }) => screenId === areaId);
  if (!area) return expect.unreachable();
  actions.onAreaTypeChange({ areaFixId: area.children[0]?.areaFixId ?? 0, areaType }, area);
  lay();
  return draft().areaList.flatMap(({ areaFixId, areaType: type }) => (areaFixId <= 4 ? [[areaFixId, type]] : []));
};

test('two areas that show the same turn their pages together, and part when one of them changes', () => {
  const rest = [
    [3, Area.input],
    [4, Area.preset],
  ];
  const readPages = () =>
    read()
      .keyBoardData.map(({ currentIndex }) => currentIndex)
      .slice(0, 3);
  // The areas are still apart, so only area 1 turns. Once joined they share an `areaFixId`, by
  // which `onHandlePageAction` picks what turns, and a turn of area 2 gives [1, 1, 0].
  actions.onHandlePageAction(1, true);
  expect(readPages()).toEqual([1, 0, 0]);
  expect(retype(2, Area.screen)).toEqual([[1, Area.screen], ...rest]);
  expect(readPages()).toEqual([0, 0, 0]);
  actions.onHandlePageAction(2, true);
  expect(readPages()).toEqual([1, 1, 0]);
  expect(retype(2, Area.custom)).toEqual([[1, Area.screen], [2, Area.custom], ...rest]);

  // Makes sure that area 2 shows its first page before the drops; on page 0 already, the call does
  // nothing.
  actions.onHandlePageAction(2, false);
  drop(item(Key.swap), 32);
  drop(item(Key.multipleOperations), 33);
  expect(retype(1, Area.custom)).toEqual([[1, Area.custom], ...rest]);
  expect(onDesk(32)).toMatchObject({ keyMode: Key.swap });
  expect(retype(2, Area.layer)).toEqual([[1, Area.custom], [2, Area.layer], ...rest]);
  expect(findKeyConfig(onDesk(33), draft())).toMatchObject({ keyMode: Key.layer, isMulKey: false });
});

test('an area keeps its functions, macros and switches while its neighbour joins it and parts again', () => {
  const [MACRO_KEY, DARK_KEY] = [105, 106];
  drop(item(Key.multipleOperations), MACRO_KEY);
  // Macro, funcId and switch are set in one edit. The second update has to start from `running`,
  // or the funcId would be lost.
  actions.changeDraft((config) => {
    const macro = { funcId: 'm', operation: 2, pressTime: 300, cmdList: [] };
    const running = updateKeyAttr({ ...config, customFuncs: [macro] }, onDesk(MACRO_KEY), { funcId: 'm' });
    return updateKeyAttr(running, onDesk(DARK_KEY), { open: false });
  });
  // `onAreaTypeChange` hands the default configuration on to `changeAreaType`, and `open` leaves
  // it at its initial value.
  CustomConfigStore.setState({ defaultConfig: draft() });
  // Includes the macros, so that one lost from the list shows up even if its key still names it.
  const readArea = (areaId: number) => {
    const keys = read().keyBoardData.find(({ screenId }) => screenId === areaId)?.children ?? [];
    return [draft().customFuncs, ...keys.map((key) => findKeyConfig(key, draft()))];
  };
  // In the first two rows a neighbour takes the type of the area and then its own again. In the
  // last, area 3 itself changes and comes back.
  for (const [areaId, neighbour, other, own] of [
    [11, 12, Area.screen, Area.custom],
    [3, 4, Area.input, Area.preset],
    [3, 3, Area.layer, Area.input],
  ] as const) {
    const before = readArea(areaId);
    retype(neighbour, other);
    retype(neighbour, own);
    expect(readArea(areaId)).toEqual(before);
  }
});

test('the second page of an area outlives the joining and the parting with its neighbour', () => {
  retype(1, Area.custom);
  actions.onHandlePageAction(1, true);
  drop(item(Key.frz), 1);
  // Leaves the key index in, because it depends on the joining: key 1 has 17 while its area is
  // alone and 32 while joined. A change that kept the old index would fail here.
  const readSecondPage = () =>
    draft().areaList.flatMap(({ areaFixId, keyList }) =>
      keyList.flatMap(({ pageIndex, ...key }) => (pageIndex === 1 ? [[areaFixId, key.keyCode, key.keyIndex]] : [])),
    );
  expect(readSecondPage()).toEqual([[1, 1, 17]]);
  retype(2, Area.custom);
  expect(readSecondPage()).toEqual([[1, 1, 32]]);
  retype(2, Area.screen);
  expect(readSecondPage()).toEqual([[1, 1, 17]]);
  // Names page 1 outright, so the lookup does not depend on the page that the area shows now.
  expect(findKeyConfig({ ...onDesk(1), pageIndex: 1 }, draft())).toMatchObject({ keyMode: Key.frz });
  retype(1, Area.layer);
  expect(readSecondPage()).toEqual([]);
});

const event = (id: number, midiPreCondition: number): FunctionItem => ({
  id,
  keyMode: id,
  name: '',
  midiPreCondition,
  functionType: Group.layerParamAdjustment,
});
const [FIRST_KNOB, SECOND_FADER] = [{ index: 0 }, { index: 5 }];

test('functions that count in the same place conflict until one of them has gone', () => {
  const listEvents = () => findCustomBind(0, ControlKind.knob, draft())?.bindEventList;
  // The second function may be bound although its place 310 clashes with 312. A conflict is
  // recorded on the later event, as the id of the earlier one, and does not forbid the binding.
  for (const one of [event(1, 312), event(2, 310)]) {
    expect(actions.canKnobBind(one, FIRST_KNOB, ControlKind.knob)).toBe(true);
    actions.onKnobBind(one, FIRST_KNOB);
  }
  for (const one of [event(3, 311), event(4, 310)]) actions.onPushBind(one, SECOND_FADER);
  expect(listEvents()).toEqual([
    { event: 1, midiPreCondition: 312, conflictIds: [] },
    { event: 2, midiPreCondition: 310, conflictIds: [1] },
  ]);
  expect(conflicts.listConflicts(draft().customBinds)).toEqual({ knokMidiList: '1', pushMidiList: '2' });
  actions.onPushUnbind(SECOND_FADER);
  // Takes the first event away but leaves `conflictIds: [1]` on the second. The list must still
  // come out empty, so it cannot rest on the stored ids alone.
  actions.changeDraft((config) => ({
    ...config,
    customBinds: config.customBinds.map((bind) => ({ ...bind, bindEventList: bind.bindEventList.slice(1) })),
  }));
  expect(conflicts.listConflicts(draft().customBinds)).toEqual({ knokMidiList: '', pushMidiList: '' });
  expect(conflicts.stripConflictIds(draft().customBinds)[0]?.bindEventList).toEqual([
    { event: 2, midiPreCondition: 310 },
  ]);
});

// Order can matter: 201 added to 211 overlaps, 211 added to 201 does not. 300 and 311 overlap
// either way.
test.for([
  [211, 201, true],
  [201, 211, false],
  [311, 312, false],
  [300, 311, true],
  [311, 300, true],
  [121, 310, false],
])('a function for %i and a new one for %i overlap: %s', ([existing, added, expected]) => {
  expect(conflicts.preconditionsOverlap(existing as number, added as number)).toBe(expected);
});

test('a function lies on one control, which is said once in a drag', async () => {
  const told: unknown[] = [];
  // `subscribe` returns the function that ends the subscription, which runs when the test is over.
  onTestFinished(toastStore.subscribe(({ newest }) => told.push(newest?.text)));
  actions.onKnobBind(event(1, 312), FIRST_KNOB);
  const dragged = event(1, 312);
  for (const _drag of [1, 2]) {
    onDraging(dragged);
    for (const index of [4, 5, 6]) expect(actions.canKnobBind(dragged, { index }, ControlKind.pushRod)).toBe(false);
    // The message is queued as a microtask, so it has to run before the drag ends and the next
    // begins.
    await Promise.resolve();
    onStopDrag();
  }
  // Two drags with three refusals each give two messages, not six.
  expect(told).toHaveLength(2);
  // This item has no `functionType`, which `canKnobBind` demands of everything but the entry that
  // frees.
  expect(actions.canKnobBind(item(Key.swap), FIRST_KNOB, ControlKind.knob)).toBe(false);
  expect(actions.canKnobBind(FREE, FIRST_KNOB, ControlKind.knob)).toBe(true);
});

test('a function gets no place in which another control has it already', () => {
  actions.onKnobBind(event(1, 312), FIRST_KNOB);
  actions.onPushBind(event(1, 311), SECOND_FADER);
  const find = () => findCustomBind(5, ControlKind.pushRod, draft()) ?? expect.unreachable();
  // Looks the control up before and after the move, since a successful move replaces the draft.
  // `movePrecondition` leaves this control out of its search, so only the knob can stand in the
  // way.
  const moveTo = (place: number) => {
    actions.movePrecondition(find(), 0, place);
    return find().bindEventList[0]?.midiPreCondition;
  };
  // Clears what earlier tests may have shown, or the first check would see an old message.
  toastStore.setState({ newest: undefined });
  expect([moveTo(310), toastStore.getState().newest]).toEqual([310, undefined]);
  // The knob has function 1 at 312 already, so the fader's stays at 310.
  expect([moveTo(312), toastStore.getState().newest?.kind]).toEqual([310, 'error']);
});
