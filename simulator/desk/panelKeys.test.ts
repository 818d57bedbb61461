/*
 * Checks how key presses on a simulated desk turn into commands, and what the keys show. Each test
 * builds a fresh model through startPanel, so no state passes between tests. The helpers it
 * returns send key events, move the simulated time and filter the resulting reports down to
 * commands, while KeyLights supplies the state of each key.
 */
import { expect, test } from 'vitest';
import { DESK_SNAPSHOT } from '../../tests/support/deskSnapshot';
import { startModel } from '../../tests/support/modelBench';
import {
  FuncCommandCode as Func,
  LayerCommandCode,
  PresetCommandCode,
  PtzKeyCode,
  ScreenCommandCode,
} from '../../web/veskos/foundation/enums/commands';
import { ConsoleKeyCode as Key } from '../../web/veskos/foundation/enums/desk';
import {
  ConfigAddType,
  ConsoleDeviceModel,
  KeyOperationKind as Kind,
} from '../../web/veskos/foundation/enums/deskConfig';
import { KeyStateCode } from '../../web/veskos/foundation/enums/deskKeys';
import { CommandCategory } from '../../web/veskos/foundation/enums/keyArea';
import { DeviceReportTag } from '../../web/veskos/foundation/enums/reportTags';
import type { CustomConfig } from '../../web/veskos/foundation/types/deskConfig';
import type { KeyBizState } from '../../web/veskos/foundation/types/deskKeys';
import { KeyLights } from './KeyLights';

/** The first key number of each area on the small panel. */
const [SCREEN, LAYER, SOURCE, PRESET, PRESET_PAGE] = [0, 32, 64, 96, 119];
const FTB = 73;
const FREEZE = 74;
const DEL = 90;
const LOCK_TBAR = 77;
const LOCK = 78;
/**
 * Longer than the hold that LAYER and DEL need for their second command.
 */
const HELD_MS = 700;

/**
 * Steps run in a fixed order: an altered configuration, if asked for, is saved and made active
 * before the snapshot arrives, so the snapshot is laid onto the keys under that configuration.
 */
function startPanel(change?: (config: CustomConfig) => void) {
  const model = startModel();
  const { send, advance } = model;
  const lights = new KeyLights(model.service);
  if (change) {
    const deviceModel = ConsoleDeviceModel.orlan;
    const original = send('GET vexhub/video-station/key/active-custom', { query: { deviceModel } }).data;
    // The deep copy lets change edit nested lists without touching the configuration that the
    // model returned.
    const own = { ...structuredClone(original), addType: ConfigAddType.saveAs, configName: 'Own' };
    change(own);
    // Saving gives the copy its own configID, which the next request needs to make it active.
    const { configID } = send('POST vexhub/video-station/key/custom', { body: own }).data;
    send('PUT vexhub/video-station/key/active-custom-config', { body: { configID, deviceModel } });
  }
  send('PUT vexhub/video-station/data-change', { body: DESK_SNAPSHOT });
  // State 0 means the key goes down and 1 that it comes up, so a key can stay down across other
  // requests.
  const act = (key: number, state: 0 | 1) => send('PUT vexhub/video-station/key/action', { body: [{ key, state }] });
  // Reports with other tags, such as changes of key states, are dropped. An empty result therefore
  // means that no desk command left, not that nothing was reported.
  const readCommands = (reports: ReturnType<typeof advance>) =>
    reports.flatMap(({ tag, body }) =>
      tag === DeviceReportTag.deskKeyTag ? (body as { command: number }).command : [],
    );
  /** Presses a key for a time and gives the commands that come of it. */
  const press = (key: number, forMs = 0) => {
    // Time passes between down and up, so commands that fire during a hold are collected in order,
    // before those of the release.
    const reports = act(key, 0).reports;
    if (forMs) reports.push(...advance(forMs));
    return readCommands([...reports, ...act(key, 1).reports]);
  };
  const readKey = (key: number) => {
    // Reports with a serial number in the header belong to other consoles, whose key numbers may
    // overlap with these, so they are skipped.
    const states = lights.greet().flatMap(({ header, body }) => (header.sn ? [] : (body as KeyBizState[])));
    return states.find((state) => state.key === key) ?? expect.fail(`no key ${key}`);
  };
  return { ...model, lights, press, act, readKey, readCommands };
}

test.for([
  [SCREEN, ScreenCommandCode.screenUnselect, 0],
  [SCREEN + 1, ScreenCommandCode.screenCreate, 0],
  [SCREEN + 2, ScreenCommandCode.screenSelect, 0],
  [LAYER, LayerCommandCode.layerSelect, 0],
  [LAYER, LayerCommandCode.layerEnable, HELD_MS],
  [PRESET + 1, PresetCommandCode.playPreset, 0],
  [FREEZE, Func.screenFreeze, 0],
  [DEL, Func.switchDel, 0],
  [DEL, Func.switchMutiDel, HELD_MS],
  [PRESET + 7, undefined, 0],
] as const)('key %i becomes command %i once, held for %i ms', ([key, command, forMs]) => {
  // The whole list is compared, so DEL held for 700 ms must give switchMutiDel alone, without a
  // switchDel on release.
  expect(startPanel().press(key, forMs)).toEqual(command === undefined ? [] : [command]);
});

test('a key tells what lies on it, and only what changes is told again', () => {
  const { send, readKey, press, advance } = startPanel();
  expect([SCREEN, SCREEN + 1, SCREEN + 2, 64, PRESET, PRESET + 1, FREEZE, FTB, PRESET_PAGE].map(readKey)).toMatchObject(
    [
      { state: 3, businessID: 'main', text: 'Main', page: 0 },
      { state: 5, businessID: '', text: '' },
      { state: 2, businessID: 'side' },
      { state: 8, text: 'Slides' },
      { state: 7, businessID: 11 },
      { state: 6, businessID: 12 },
      { state: 8 },
      { state: 2 },
      { state: 10, page: 0 },
    ],
  );
  // Preset 13 moves to position 20, which is beyond the first page, so its old key falls empty.
  const presets = DESK_SNAPSHOT.presets.map((preset) => (preset.id === 13 ? { ...preset, index: [20] } : preset));
  const { reports } = send('PUT vexhub/video-station/data-change', { body: { ...DESK_SNAPSHOT, presets } });
  // Array lengths must match here too, so the one entry proves that no other key was told again.
  expect(reports).toMatchObject([{ tag: DeviceReportTag.keysStateTag, body: [{ key: PRESET + 2, state: 5 }] }]);

  // The area has fifteen keys a page, so the twentieth object lies on the fifth key of the next page.
  expect(press(PRESET_PAGE)).toEqual([]);
  // Pages count from 0. Position 20 less the 15 keys of page 0 leaves 5, which is PRESET + 4, or
  // key 100.
  expect(readKey(PRESET + 4)).toMatchObject({ businessID: 13, page: 1 });
  expect(press(PRESET + 4)).toEqual([PresetCommandCode.playPreset]);
  // With two pages in use, turning on from the last one leads back to page 0.
  press(PRESET_PAGE);
  expect(readKey(PRESET)).toMatchObject({ businessID: 11, page: 0 });
  advance(0);
});

test('a programme on a key hides its preset, which then can neither be loaded nor deleted', () => {
  const { send, service, press, readKey } = startPanel();
  send('PUT vexhub/media/key-bind', { body: [{ serverId: 1, programId: 2, key: PRESET, programName: '' }] });
  expect(readKey(PRESET)).toMatchObject({ state: KeyStateCode.cueIdle, text: 'Opening film', businessID: '' });
  // The press starts the programme instead of leaving as a desk command, which is why the list is
  // empty although the state changes.
  expect(press(PRESET)).toEqual([]);
  expect(readKey(PRESET).state).toBe(KeyStateCode.cuePlaying);
  // DEL goes first, so the next press would delete the preset if the programme did not cover it.
  press(DEL);
  expect(press(PRESET)).toEqual([]);

  service.cause('SIM30006A', 'mediaServer', { serverId: 1, state: 0 });
  expect(readKey(PRESET).state).toBe(KeyStateCode.cueFault);
  // Unbinding brings preset 11 back, so the programme had covered it, not replaced it.
  send('PUT vexhub/media/key-unbind', { body: [{ serverId: 1, key: PRESET }] });
  expect(readKey(PRESET)).toMatchObject({ state: 7, businessID: 11 });
});

test('the default habit leaves the sources to the desk, and another one lies with the operator', () => {
  const { send, readKey } = startPanel();
  // One input keeps a position and the rest have none, which makes the two habits give different
  // results.
  const inputs = DESK_SNAPSHOT.inputs.map((input, place) => ({ ...input, index: place === 1 ? [1] : [] }));
  send('PUT vexhub/video-station/data-change', { body: { ...DESK_SNAPSHOT, inputs } });
  const readSources = () => [0, 1, 2, 3].map((place) => readKey(SOURCE + place).text);
  // Under the default habit, inputs without a position still fill the keys after the placed one.
  expect(readSources()).toEqual(['Camera', 'Slides', 'Close-up', 'Far camera']);

  const { configID } = send('GET vexhub/video-station/key/active-custom', {
    query: { deviceModel: ConsoleDeviceModel.orlan },
  }).data;
  const { usingHabits } = send('GET vexhub/video-station/habit/list', { query: { configId: configID } }).data;
  // The first habit not marked as default is taken. If there is none, the test fails here instead
  // of sending an undefined id.
  const habitId = usingHabits.find(({ defaultHabit }) => !defaultHabit)?.id ?? expect.unreachable();
  send('PUT vexhub/video-station/habit/active', { body: { configId: configID, habitId } });
  // Now the position alone decides: the placed input keeps key 1, and the others get no key.
  expect(readSources()).toEqual(['Camera', '', '', '']);
});

test('while key response is off, pages turn and no command leaves', () => {
  const { send, press, act, advance, readKey, readCommands } = startPanel();
  // Position 16 is the first key of the second page, so the preset shows on key PRESET once the
  // page has turned.
  const presets = [{ ...DESK_SNAPSHOT.presets[0], index: [16] }] as typeof DESK_SNAPSHOT.presets;
  send('PUT vexhub/video-station/data-change', { body: { ...DESK_SNAPSHOT, presets } });
  // Both keys go down while response is still on, to show that switching it off also silences
  // presses already under way.
  for (const key of [LAYER, DEL]) act(key, 0);
  send('PUT vexhub/video-station/key/response-state', { body: { state: 0 } });
  // DEL is released at once, but LAYER stays down for 700 ms, so neither its hold command nor its
  // release may send anything.
  expect(readCommands([...act(DEL, 1).reports, ...advance(HELD_MS), ...act(LAYER, 1).reports])).toEqual([]);
  // PRESET_PAGE is pressed here as well. It sends no command, yet the next line finds page 1.
  expect([FREEZE, LAYER, PRESET_PAGE].flatMap((key) => press(key))).toEqual([]);
  expect(readKey(PRESET)).toMatchObject({ page: 1, text: 'Opening' });
  send('PUT vexhub/video-station/key/response-state', { body: { state: 1 } });
  expect(press(FREEZE)).toEqual([Func.screenFreeze]);
});

test('a locked panel hears only its lock, and a locked T-bar moves nothing', () => {
  const { press, readKey, cause } = startPanel();
  // Gives the number of reports that the move causes, so 0 means the T-bar was ignored.
  const moveTbar = (percent: number) => cause('SIM30006A', 'moveTbar', { percent }).length;
  expect(press(LOCK_TBAR)).toEqual([Func.TbarLock]);
  expect([moveTbar(20), readKey(LOCK_TBAR).state]).toEqual([0, 3]);
  // The same key unlocks the T-bar again, without which the next move would give 0.
  press(LOCK_TBAR);
  expect(moveTbar(30)).toBe(1);

  expect(press(LOCK)).toEqual([Func.lockPanel]);
  // The entries run from left to right, all while the panel is locked. LOCK itself still tells its
  // state.
  expect([press(FREEZE), press(SCREEN), moveTbar(40), readKey(LOCK).state]).toEqual([[], [], 0, 3]);
  expect([press(LOCK), press(FREEZE)]).toEqual([[Func.unlockPanel], [Func.screenFreeze]]);
});

test('a key acts on what lay there when it was pressed', () => {
  const { send, act, advance, readCommands } = startPanel();
  act(LAYER, 0);
  send('PUT vexhub/video-station/data-change', { body: { ...DESK_SNAPSHOT, layers: [] } });
  // Layer 9 is gone from the snapshot by now, but the release still selects it, because the target
  // was fixed when the key went down.
  expect(act(LAYER, 1).reports).toMatchObject([
    { body: { command: LayerCommandCode.layerSelect, payload: { id: 9, deviceSN: 'A' } } },
  ]);
  // The release also ends the hold, so no layerEnable follows later.
  expect(readCommands(advance(HELD_MS))).toEqual([]);
});

test('a configuration gives keys macros, double clicks and nothing at all', () => {
  const { press, advance, readCommands, readKey } = startPanel((config) => {
    const keys = config.areaList.flatMap(({ keyList }) => keyList);
    // A key code that is not found changes an empty object and raises no error, so a wrong number
    // shows up only in the expectations below.
    const change = (keyCode: number, fields: object) =>
      Object.assign(keys.find((key) => key.keyCode === keyCode) ?? {}, fields);
    // The funcId links the key to the entry of customFuncs with the same id, set below.
    change(FTB, { keyMode: Key.multipleOperations, isMulKey: true, funcId: 'm' });
    change(FREEZE, { open: false });
    change(DEL, { keyMode: Key.up });
    // Cut gets a delay of 0 ms and take one of 500 ms.
    const cmdList = [Func.cut, Func.take].map((command, place) => ({ command, delayTime: place * 500 }));
    config.customFuncs = [{ funcId: 'm', operation: Kind.shortPress, pressTime: 300, cmdList }];
    const swap = config.keyFuncList.find(({ keyMode }) => keyMode === Key.swap) ?? expect.fail();
    swap.eventCmdList = [
      { command: Func.swap, operation: Kind.shortPress, pressTime: 300 },
      { command: Func.mvr, operation: Kind.doubleClick, pressTime: 300 },
    ];
  });
  // Cut leaves with the press. After 400 ms take is not yet due, and after 600 ms in all it has
  // left.
  expect([press(FTB), readCommands(advance(400)), readCommands(advance(200))]).toEqual([[Func.cut], [], [Func.take]]);
  expect([press(FREEZE), readKey(FREEZE).state]).toEqual([[], 4]);
  // A camera key moves for as long as it is down: ptzUp leaves on the press and ptzStop on the
  // release.
  expect(press(DEL, 50)).toEqual([PtzKeyCode.ptzUp, PtzKeyCode.ptzStop]);

  const SWAP = 91;
  // A key with a double click must wait 300 ms to see whether a second press comes, so swap is
  // absent at first and arrives within the next 400 ms.
  expect([press(SWAP), readCommands(advance(400))]).toEqual([[], [Func.swap]]);
  // The second press falls within the wait, so mvr leaves at once and the pending swap is dropped.
  expect([press(SWAP), press(SWAP), readCommands(advance(400))]).toEqual([[], [Func.mvr], []]);
  // Another key in between does not stop the single press of the first.
  expect([press(SWAP), press(LOCK_TBAR), readCommands(advance(400))]).toEqual([[], [Func.TbarLock], [Func.swap]]);
});

test('a small console finds the presets and sources of its switcher by its habit', () => {
  const { send, cause, service, lights } = startPanel();
  const [sn, switcher] = ['SIM29711A', 'SIM30006A'];
  // The binding comes first, because the positions and names below are those of this switcher.
  cause(sn, 'bindSwitcher', { deviceSn: switcher });
  const { desk } = service.state.devices[sn] ?? {};
  const habitId = desk?.habits[0]?.id ?? 0;
  const range = { configId: desk?.configs[0]?.configID ?? 0, habitId, projectId: 'PRJ1', originId: switcher };
  const place = (areaType: CommandCategory, id: number, keyPosition: number) =>
    send('POST vexhub/video-station/position/singleBinding', {
      sn,
      body: { ...range, areaType, keyPosition, businessObjects: [{ id, originId: switcher }] },
    });
  place(CommandCategory.input, 2, 3);
  place(CommandCategory.preset, 1, 1);
  // Inputs and presets are left out of the snapshot, so their keys must be filled from the
  // switcher's own lists.
  const { inputs: _none, presets: _neither, ...told } = DESK_SNAPSHOT;
  send('PUT vexhub/video-station/data-change', { sn, body: told, headers: { proxy: '1' } });

  // Position 3 of the sources is key 30, two after the first at 28. Position 1 of the presets is
  // key 42.
  const [INPUT, FIRST_PRESET] = [28 + 2, 42];
  const states = lights.greet().find(({ header }) => header.sn === sn)?.body as KeyBizState[];
  const { interfaceList = [], presetList = [] } = service.state.devices[switcher] ?? {};
  expect([INPUT, FIRST_PRESET].map((key) => states.find((state) => state.key === key)?.text)).toEqual([
    interfaceList.find(({ interfaceId }) => interfaceId === 2)?.general.name,
    presetList.find(({ serial }) => serial === 1)?.name,
  ]);
  const general = { name: 'Roof camera' };
  // Renaming the input on the switcher must reach the console bound to it, and just the one key
  // that shows it.
  const { reports } = send('PUT interface/general', { sn: switcher, body: [{ interfaceId: 2, general }] });
  expect(reports.filter(({ tag }) => tag === DeviceReportTag.keysStateTag)).toMatchObject([
    { header: { sn }, body: [{ key: INPUT, text: 'Roof camera' }] },
  ]);
  // The small console loads the preset itself. The switcher reports that too, so only the desk's own reports are kept.
  const press = (key: number) =>
    send('PUT vexhub/video-station/key/action', { sn, body: [{ key, state: 0 }] }).reports.filter(
      ({ tag }) => tag === DeviceReportTag.miniDeskKeyTag,
    );
  const TAKE = 82;
  expect([press(INPUT), press(FIRST_PRESET), press(TAKE)]).toMatchObject([
    [{ tag: DeviceReportTag.miniDeskKeyTag, header: { sn }, body: { command: 300, payload: { id: 2 } } }],
    [{ body: { command: 401, payload: { id: 1, deviceSN: switcher } } }],
    [{ body: { command: Func.take, payload: { deviceSN: switcher } } }],
  ]);
});

test('the keys of another model are told whole, and mean what they mean there', () => {
  const { send, press } = startPanel();
  const deviceModel = ConsoleDeviceModel.orlanpro;
  const query = { deviceModel };
  const { configID } = send('GET vexhub/video-station/key/active-custom', { query }).data;
  const activate = () => send('PUT vexhub/video-station/key/active-custom-config', { body: { configID, deviceModel } });
  const countKeys = () =>
    activate().reports.flatMap(({ tag, body }) =>
      tag === DeviceReportTag.keysStateTag ? (body as object[]).length : [],
    );
  // Activating the same configuration twice reports all 203 keys both times, whereas a new
  // snapshot reports just the keys that changed.
  expect([countKeys(), countKeys()]).toEqual([[203], [203]]);
  expect(press(255)).toEqual([Func.take]);
});
