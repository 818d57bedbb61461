// The lists of functions for the configuration that is edited: what they say, and what their buttons change in it.
import { produce } from 'immer';
import { ConsoleKeyCode, type ConsoleFunctionType as Type } from '../../foundation/enums/desk';
import { KeyBindState } from '../../foundation/enums/deskConfig';
import { CommandCategory, ScreenNumber } from '../../foundation/enums/keyArea';
import type { CustomBind, CustomConfig, CustomFunc, KeyAreaConfig, KeyConfig } from '../../foundation/types/deskConfig';
import { MIDI_FUNCTION_TABLE } from '../../sync/binding/midiFunctions';
import { loadDefaultBindEvents } from '../../sync/knobs/chooseControls';
import { countKeysBoundTo, modeOf } from '../areas/configQueries';
import type { DeskFunction, FunctionGroup, FunctionItem } from '../areas/functionGroups';
import { NULL_BINDING_ENTRY } from '../constants';
import { getKeyDefinitionsForModel, isPageKeyMode, isSwitchKeyMode, type KeyDefinitions } from '../keys/definitions';
import { isAreaJoined, pairedAreaId } from '../keys/paging';
import { findCustomBind } from './deskControls';
import { clearMacroOfKey, freeKey } from './keyEdits';

/** A group as the panel lists it. Its first entry frees a key, knob or fader. */
export type ListedFunctions = Omit<FunctionGroup, 'list'> & {
  list: (FunctionItem & { state?: KeyBindState })[];
};

const withStates = (
  groups: readonly FunctionGroup[] = [],
  describe: (entry: DeskFunction) => { isBound: boolean; bindNumber: number },
): ListedFunctions[] =>
  groups.map((group) => ({
    ...group,
    list: [
      NULL_BINDING_ENTRY,
      ...group.list.map((entry) => {
        const { isBound, bindNumber } = describe(entry);
        return { ...entry, state: isBound ? KeyBindState.bind : KeyBindState.unbind, bindNumber };
      }),
    ],
  }));

/** Says whether a function lies on a key of the function areas. */
const customKeyBindState = (mode: ConsoleKeyCode, config: Pick<CustomConfig, 'areaList'>): KeyBindState =>
  config.areaList.some((area) => isFunctionArea(area) && area.keyList.some((key) => modeOf(key) === mode))
    ? KeyBindState.bind
    : KeyBindState.unbind;

const isFunctionArea = ({ areaType }: KeyAreaConfig) => areaType === CommandCategory.custom;

export const listKeyFunctions = (
  groups: readonly FunctionGroup[] | undefined,
  areaList: KeyAreaConfig[] = [],
): ListedFunctions[] =>
  withStates(groups, ({ keyMode }) => ({
    isBound: isPageKeyMode(keyMode) || customKeyBindState(keyMode, { areaList }) === KeyBindState.bind,
    bindNumber: countKeysBoundTo(keyMode, { areaList }),
  }));

/** Lists the functions of all knobs and faders, each as often as it lies there. */
export const listBoundEvents = (customBinds: readonly CustomBind[] = []): number[] =>
  customBinds.flatMap(({ bindEventList }) => bindEventList.map(({ event }) => Number(event)));

export const listControlFunctions = (
  groups: readonly FunctionGroup[] | undefined,
  boundEvents: readonly number[],
): ListedFunctions[] =>
  withStates(groups, ({ id }) => {
    const bindNumber = boundEvents.filter((event) => event === id).length;
    return { isBound: bindNumber > 0, bindNumber };
  });

/** Lists the functions of keys in a group, by rising codes. */
const keyModesOfFunctionType = (definitions: KeyDefinitions, type: Type): ConsoleKeyCode[] =>
  [...definitions].filter(([, { functionType }]) => functionType === type).map(([mode]) => mode);

const eventsOfFunctionType = (type: Type): number[] =>
  Object.entries(MIDI_FUNCTION_TABLE).flatMap(([event, { functionType }]) =>
    functionType === type ? Number(event) : [],
  );

const BUSINESS_AREA_TYPES = [
  ...[CommandCategory.device, CommandCategory.screen, CommandCategory.input],
  ...[CommandCategory.layer, CommandCategory.preset],
];

/** The area of CUT and TAKE, which no list takes away. */
const FIXED_AREA = ScreenNumber.screen13;

/**
 * Takes functions from all keys. An area of objects keeps its last key for each direction of turning the page, and
 * those that switch its device or tab, since no list offers them again.
 */
export const unbindKeyModes = (config: CustomConfig, modes: readonly ConsoleKeyCode[]): CustomConfig =>
  produce(config, (draft) => {
    const isMeant = (key: KeyConfig) => modes.includes(modeOf(key));
    for (const area of draft.areaList) {
      if (isFunctionArea(area) && area.areaFixId !== FIXED_AREA) {
        for (const key of area.keyList.filter(isMeant)) freeKey(key, area, draft);
      } else if (BUSINESS_AREA_TYPES.includes(area.areaType)) {
        const kept = new Set<ConsoleKeyCode>();
        for (const key of listKeysOfPair(area, draft.areaList).filter(isMeant).reverse()) {
          if (isPageKeyMode(key.keyMode) && !kept.has(key.keyMode)) kept.add(key.keyMode);
          else if (!isSwitchKeyMode(key.keyMode)) freeKey(key, area, draft);
        }
      }
    }
  });

/** Lists the keys of an area. Two joined areas count as one, and the odd one stands for both. */
function listKeysOfPair(area: KeyAreaConfig, areaList: readonly KeyAreaConfig[]): KeyConfig[] {
  if (!isAreaJoined(area)) return area.keyList;
  if (area.areaFixId % 2 === 0) return [];
  const partner = areaList.find(
    (other) =>
      other.areaFixId === pairedAreaId(area.areaFixId) && isAreaJoined(other) && other.areaType === area.areaType,
  );
  return [...area.keyList, ...(partner?.keyList ?? [])];
}

const listModes = ({ deviceModel }: Pick<CustomConfig, 'deviceModel'>, type: Type) =>
  keyModesOfFunctionType(getKeyDefinitionsForModel(deviceModel), type);

export const clearKeyFunctions = (config: CustomConfig, type: Type): CustomConfig =>
  unbindKeyModes(config, listModes(config, type));

/** Lays the functions of a group where the default configuration has them. All its others go from their keys. */
export const rebindKeyFunctions = (
  config: CustomConfig,
  type: Type,
  defaultConfig: Pick<CustomConfig, 'areaList' | 'customFuncs'> | undefined,
): CustomConfig =>
  produce(clearKeyFunctions(config, type), (draft) => {
    const modes = listModes(config, type);
    for (const area of defaultConfig?.areaList ?? []) {
      const keyList = isFunctionArea(area) ? area.keyList.filter((key) => modes.includes(modeOf(key))) : [];
      if (keyList.length > 0) mergeArea(draft, { ...area, keyList });
    }
    restoreMacros(draft, defaultConfig?.customFuncs);
  });

function mergeArea(draft: CustomConfig, area: KeyAreaConfig): void {
  const { areaFixId, keyList } = area;
  const own = draft.areaList.find((one) => one.areaFixId === areaFixId);
  const isCovered = draft.areaList.some((one) => isAreaJoined(one) && pairedAreaId(one.areaFixId) === areaFixId);
  if (!own && !isCovered) draft.areaList.push({ ...area, keyList: [...keyList] });
  // The keys of the area may show objects by now.
  if (!own || !isFunctionArea(own)) return;
  for (const key of keyList) {
    const entry = own.keyList.find(({ keyCode, pageIndex }) => keyCode === key.keyCode && pageIndex === key.pageIndex);
    if (!entry) own.keyList.push(key);
    else {
      clearMacroOfKey(entry, draft);
      const isMulKey = modeOf(key) === ConsoleKeyCode.multipleOperations;
      Object.assign(entry, { keyMode: key.keyMode, isMulKey }, isMulKey && { funcId: key.funcId });
    }
  }
}

/** Gives a key that runs a macro again the commands of that. */
function restoreMacros(draft: CustomConfig, macros: readonly CustomFunc[] = []): void {
  const { areaList, customFuncs = [] } = draft;
  const wanted = areaList.flatMap(({ keyList }) => keyList.flatMap(({ isMulKey, funcId }) => (isMulKey ? funcId : [])));
  const isMissing = ({ funcId }: CustomFunc) =>
    wanted.includes(funcId) && !customFuncs.some((own) => own.funcId === funcId);
  draft.customFuncs = [...customFuncs, ...macros.filter(isMissing)];
}

/** Takes functions from all knobs and faders. */
export const unbindEvents = (config: CustomConfig, events: readonly number[]): CustomConfig =>
  produce(config, ({ customBinds = [] }) => {
    for (const bind of customBinds) {
      bind.bindEventList = bind.bindEventList.filter(({ event }) => !events.includes(Number(event)));
    }
  });

export const clearControlFunctions = (config: CustomConfig, type: Type): CustomConfig =>
  unbindEvents(config, eventsOfFunctionType(type));

/** Lays the functions of a group on the knobs and faders that have them by default. They go from all others. */
export const rebindControlFunctions = (
  config: CustomConfig,
  type: Type,
  defaultConfig: Pick<CustomConfig, 'customBinds'> | undefined,
): CustomConfig =>
  produce(clearControlFunctions(config, type), (draft) => {
    const events = eventsOfFunctionType(type);
    for (const { midiType, midiIndex, open, bindEventList } of listDefaultBinds(defaultConfig)) {
      const restored = bindEventList.filter(({ event }) => events.includes(Number(event)));
      if (restored.length === 0) continue;
      const own = findCustomBind(midiIndex, midiType, draft);
      if (own) own.bindEventList.push(...restored);
      else draft.customBinds.push({ midiType, midiIndex, open, bindEventList: restored });
    }
  });

/**
 * Lists what the knobs and faders do by default. The default configuration of the service names no functions for them.
 */
export const listDefaultBinds = (defaultConfig: Pick<CustomConfig, 'customBinds'> | undefined): CustomBind[] =>
  defaultConfig?.customBinds ? loadDefaultBindEvents(defaultConfig).customBinds : [];
