/*
 * Checks how key and knob functions are listed, cleared and bound anew, with the simulator's
 * default layouts as the starting point. The tests prepare a case by writing straight into key
 * entries, then compare the returned configuration with an untouched one. That works only while
 * each `createConfig` call yields entries of its own. Macros need care throughout, because one
 * lives in two places: the key's entry and `customFuncs`, joined by `funcId`.
 */
import { beforeEach, expect, test } from 'vitest';
import { createDefaultLayout } from '../../../../simulator/model/desk/defaultLayouts';
import {
  ControlKind,
  ConsoleFunctionType as Group,
  ConsoleKeyCode as Key,
  UiContextArea,
} from '../../foundation/enums/desk';
import { AreaCombination, ConsoleDeviceModel, ConsoleType } from '../../foundation/enums/deskConfig';
import { formatMessage } from '../../foundation/messages/lookup';
import type { CustomConfig, KeyConfig } from '../../foundation/types/deskConfig';
import { buildFunctionGroups } from '../areas/functionGroups';
import { NULL_BINDING_ENTRY } from '../constants';
import { keyDefinitionTable } from '../keys/definitions';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import * as bindings from './functionBindings';

/**
 * Begins without macros, so whatever a test finds in `customFuncs` was put there by itself or by
 * the function it checks.
 */
function createConfig(deviceModel = ConsoleDeviceModel.skelda): CustomConfig {
  const { areaList, keyFuncList = [], customBinds = [] } = createDefaultLayout(deviceModel);
  const header = { configID: 5, configName: 'Show', isDefault: false, deviceModel };
  return { ...header, areaList, keyFuncList, customBinds, customFuncs: [], musicMIDIInfos: [] };
}

beforeEach(() => useConsoleConfigStore.setState({ consoleType: ConsoleType.skelda }));

/**
 * Gives key codes in the order of areas and their lists, one for each matching entry, so tests can
 * compare positions as well as counts.
 */
const keysWith = ({ areaList }: CustomConfig, ...modes: Key[]) =>
  areaList.flatMap(({ keyList }) => keyList.flatMap((key) => (modes.includes(key.keyMode) ? key.keyCode : [])));
/**
 * Returns the entry itself, not a copy, so that `Object.assign` on it changes the configuration.
 */
const findKey = ({ areaList }: CustomConfig, code: number) =>
  areaList.flatMap(({ keyList }) => keyList).find(({ keyCode }) => keyCode === code) as KeyConfig;

/** Makes a configuration whose key 75 runs a macro. */
function createMacroConfig(): CustomConfig {
  // The `funcId` on the key and in `customFuncs` must agree, or clearing the key would not find
  // its macro.
  const config = createConfig();
  Object.assign(findKey(config, 75), { keyMode: Key.multipleOperations, isMulKey: true, funcId: 'm' });
  return { ...config, customFuncs: [{ funcId: 'm', operation: 2, pressTime: 300, cmdList: [] }] };
}

test('a list begins with the entry that frees a key, and says how many keys have each function', () => {
  const groups = buildFunctionGroups(
    [...keyDefinitionTable].filter(([, { functionType }]) => functionType === Group.system),
    formatMessage,
    ConsoleType.skelda,
  );
  const [{ list = [] } = {}] = bindings.listKeyFunctions(groups, createMacroConfig().areaList);
  expect(list[0]).toBe(NULL_BINDING_ENTRY);
  const describe = (mode: Key) => {
    const { state, bindNumber } = list.find(({ keyMode }) => keyMode === mode) ?? {};
    return [state, bindNumber];
  };
  // The pairs are state and number of keys. `pageUp` has state 1 with no key at all, whereas
  // `matchPGM` with none has 0.
  expect([Key.pageUp, Key.pageDown, Key.ftb, Key.matchPGM, Key.multipleOperations].map(describe)).toEqual([
    ...[
      [1, 0],
      [1, 4],
      [1, 1],
    ],
    ...[
      [0, 0],
      [1, 1],
    ],
  ]);
  expect(bindings.listKeyFunctions(undefined, undefined)).toEqual([]);
});

test('a key with a macro counts for that alone, whatever function it had before', () => {
  const config = createMacroConfig();
  // Only the mode changes, and `isMulKey` stays true. Key 75 must therefore count as a macro and
  // not raise the number for `swap` above that of the default layout.
  Object.assign(findKey(config, 75), { keyMode: Key.swap });
  const groups = buildFunctionGroups([...keyDefinitionTable], formatMessage, ConsoleType.skelda);
  const items = bindings.listKeyFunctions(groups, config.areaList).flatMap(({ list }) => list);
  const count = (mode: Key) => items.find(({ keyMode }) => keyMode === mode)?.bindNumber;
  expect([count(Key.multipleOperations), count(Key.swap)]).toEqual([1, keysWith(createConfig(), Key.swap).length]);
});

test('a cleared function goes from its keys alone, and a macro goes with its key', () => {
  const config = createMacroConfig();
  const withoutFtb = bindings.unbindKeyModes(config, [Key.ftb]);
  // The macro on key 75 stays, as only FTB was cleared.
  expect([keysWith(withoutFtb, Key.ftb), withoutFtb.customFuncs.length]).toEqual([[], 1]);

  const free = { keyMode: Key.unbind, isMulKey: false };
  const withoutMacros = bindings.unbindKeyModes(config, [Key.multipleOperations]);
  expect([findKey(withoutMacros, 75), withoutMacros.customFuncs]).toMatchObject([free, []]);
  // Clearing the whole group takes FRZ away, but CUT and TAKE keep their keys 125 and 127.
  expect(keysWith(bindings.clearKeyFunctions(config, Group.system), Key.frz, Key.cut, Key.take)).toEqual([125, 127]);
});

test('an area of objects keeps its last page key for each way, and so do two joined areas together', () => {
  // This layout has four `pageDown` keys and no `pageUp`. Asking to clear both still leaves all
  // four, each being the last of its area.
  const small = bindings.unbindKeyModes(createConfig(), [Key.pageUp, Key.pageDown]);
  expect(keysWith(small, Key.pageDown)).toHaveLength(4);
  const switches = [Key.deviceSwitch, Key.inputSwitch];
  expect(keysWith(bindings.clearKeyFunctions(small, Group.system), ...switches)).toHaveLength(2);

  const large = createConfig(ConsoleDeviceModel.orlanpro);
  const [screens] = large.areaList;
  expect(screens?.combination).toBe(AreaCombination.combination);
  // Puts a page key for each way at the front of the joined areas, ahead of those that follow in
  // the list.
  const [first, second] = screens?.keyList ?? [];
  Object.assign(first ?? {}, { keyMode: Key.pageDown });
  Object.assign(second ?? {}, { keyMode: Key.pageUp });
  const own = { ...large, areaList: large.areaList.slice(0, 1) };
  const before = keysWith(own, Key.pageUp, Key.pageDown);
  // Of all page keys in the joined areas the last two in list order stay, so the pair is kept once
  // and not for each half.
  expect(keysWith(bindings.unbindKeyModes(own, [Key.pageUp, Key.pageDown]), Key.pageUp, Key.pageDown)).toEqual(
    before.slice(-2),
  );
});

test('a group that is bound anew lies where the default configuration has it', () => {
  const config = createMacroConfig();
  const standard = createConfig();
  // Adds an FTB key that the default lacks, which has to go again when the group is bound anew.
  Object.assign(findKey(config, 77), { keyMode: Key.ftb });
  const rebound = bindings.rebindKeyFunctions(config, Group.system, standard);
  expect(keysWith(rebound, Key.ftb, Key.matchPGM)).toEqual(keysWith(standard, Key.ftb, Key.matchPGM));
  // Macros belong to the same group, so key 75 loses its macro, and the default configuration has
  // none to put back.
  expect([findKey(rebound, 75).isMulKey, rebound.customFuncs]).toEqual([false, []]);
  // Without a default configuration, the functions are only cleared.
  expect(bindings.rebindKeyFunctions(config, Group.system, undefined)).toEqual(
    bindings.clearKeyFunctions(config, Group.system),
  );
});

test('a macro of the default configuration comes back with its commands', () => {
  const standard = createMacroConfig();
  // The starts are a key without a macro, one whose macro was cleared, and one that still has it.
  // The last must not end up with the macro twice.
  for (const config of [createConfig(), bindings.clearKeyFunctions(standard, Group.system), standard]) {
    const rebound = bindings.rebindKeyFunctions(config, Group.system, standard);
    expect(findKey(rebound, 75)).toEqual(findKey(standard, 75));
    expect(rebound.customFuncs).toEqual(standard.customFuncs);
  }
});

test('functions of knobs are bound anew behind those of other groups', () => {
  const config = createConfig();
  // The two events lie on one knob but belong to different groups: 464 is to be left alone, 102 to
  // be replaced.
  const opacity = { event: 464, midiPreCondition: UiContextArea.layerAttrEffect };
  const contrast = { event: 102, midiPreCondition: UiContextArea.inputInterface };
  const draft = {
    ...config,
    customBinds: [{ midiType: ControlKind.knob, midiIndex: 0, open: true, bindEventList: [opacity, contrast] }],
  };
  expect(bindings.listBoundEvents(draft.customBinds)).toEqual([464, 102]);

  const rebound = bindings.rebindControlFunctions(draft, Group.inputParamAdjustment, config).customBinds;
  // 464 moves to the front, then come 102, 120 and 140 from the default configuration. That 102
  // was replaced shows in its place, which goes from `inputInterface` to `inputAttrEffect`.
  expect(rebound[0]?.bindEventList.map(({ event }) => event)).toEqual([464, 102, 120, 140]);
  expect(rebound[0]?.bindEventList[1]?.midiPreCondition).toBe(UiContextArea.inputAttrEffect);
  // The draft had only the knob with index 0, so the other six controls were created from the
  // default.
  expect(rebound.map(({ midiIndex }) => midiIndex)).toEqual([0, 1, 2, 3, 4, 5, 6]);
});
