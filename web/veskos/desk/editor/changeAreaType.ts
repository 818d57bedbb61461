import { produce } from 'immer';
import { ConsoleKeyCode } from '../../foundation/enums/desk';
import { ConsoleType } from '../../foundation/enums/deskConfig';
import { CommandCategory } from '../../foundation/enums/keyArea';
import type { CustomConfig, KeyAreaConfig, KeyConfig } from '../../foundation/types/deskConfig';
import type { KeyArea } from '../../foundation/types/deskKeys';
import { joinWithNextArea, joinWithPreviousArea, splitCombinedArea } from '../areas/joinAreas';
import { isPageKeyMode, isSwitchKeyMode } from '../keys/definitions';
import { defaultKeyModeForArea, isAreaJoined, isControlKey, pairedAreaId } from '../keys/paging';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { clearMacroOfKey } from './keyEdits';

export interface AreaSettings {
  /** The id of the area in the configuration. For the even one of two joined areas it is that of the odd one. */
  areaFixId: number;
  areaType: CommandCategory;
}

/**
 * Has an area of the panel show other objects. It is joined with its partner when both then show the same, and parted
 * from it when they no longer do. The small console joins none. `standard` is the default configuration of the desk.
 */
export const changeAreaType = (
  config: CustomConfig,
  { areaFixId, areaType }: AreaSettings,
  { screenId, children }: KeyArea,
  keyboard: readonly KeyArea[],
  standard: Pick<CustomConfig, 'areaList'> | undefined,
): CustomConfig =>
  produce(config, (draft) => {
    const { areaList } = draft;
    const area = areaList.find((one) => one.areaFixId === areaFixId);
    if (!area) return;
    if (useConsoleConfigStore.getState().consoleType === ConsoleType.orlanmini) {
      area.areaType = areaType;
      return;
    }

    const partnerId = pairedAreaId(areaFixId);
    const partner = areaList.find((one) => one.areaFixId === partnerId && one.areaType === areaType);
    const taken = [area, partner].filter((one) => one !== undefined);
    const further = taken.flatMap(takeFurtherPages);
    const functions = new Map(taken.flatMap(listFunctions));
    const changed = { key: children.find(({ isBar }) => !isBar)?.key ?? 0, areaType };
    if (isAreaJoined(area)) areaList.splice(areaList.indexOf(area), 1, ...splitCombinedArea(area, changed, screenId));
    else if (screenId % 2 === 0) joinWithPreviousArea(keyboard, changed, areaList, area, screenId);
    else joinWithNextArea(keyboard, changed, areaList, area, screenId);

    const pair = areaList.filter((one) => [areaFixId, partnerId].includes(one.areaFixId));
    for (const one of pair) {
      putFunctionsBack(one, functions, draft);
      putSwitchKeysBack(one, standard);
      putFurtherPagesBack(one, further, draft);
    }
  });

/** An entry for a key on another page than the first, with what its area showed. */
interface FurtherKey {
  entry: KeyConfig;
  areaType: CommandCategory;
}

/** Takes the further pages out of an area, because joining and splitting number the keys of the first one only. */
function takeFurtherPages(area: KeyAreaConfig): FurtherKey[] {
  const { areaType, keyList } = area;
  area.keyList = keyList.filter(({ pageIndex }) => pageIndex === 0);
  return keyList.flatMap((entry) => (entry.pageIndex > 0 ? { entry, areaType } : []));
}

/** Lists the functions on the first page of an area by their keys, before all of these are numbered for objects. */
function listFunctions({ areaType, keyList }: KeyAreaConfig): [keyCode: number, ConsoleKeyCode][] {
  if (areaType !== CommandCategory.custom) return [];
  return keyList.filter(({ keyMode }) => !isPageKeyMode(keyMode)).map(({ keyCode, keyMode }) => [keyCode, keyMode]);
}

/** Gives the keys that still show functions theirs back. Keys that now show objects lose them. */
function putFunctionsBack(
  { areaType, keyList }: KeyAreaConfig,
  functions: ReadonlyMap<number, ConsoleKeyCode>,
  config: CustomConfig,
): void {
  for (const entry of keyList) {
    const keyMode = functions.get(entry.keyCode);
    if (keyMode === undefined) continue;
    // The first of two joined areas is not numbered anew, so its keys still have their functions.
    const isFree = [ConsoleKeyCode.unbind, keyMode].includes(entry.keyMode);
    if (areaType === CommandCategory.custom && isFree) entry.keyMode = keyMode;
    else {
      clearMacroOfKey(entry, config);
      Object.assign(entry, { isMulKey: false, open: true });
    }
  }
}

/**
 * Gives an area of sources the keys again that switch its device and the kind of its sources, where the default
 * configuration has them. Numbering makes plain keys of these, also next to the area that was changed, and no list
 * offers them to the operator.
 */
function putSwitchKeysBack(
  { areaType, keyList }: KeyAreaConfig,
  standard: Pick<CustomConfig, 'areaList'> | undefined,
): void {
  const alike = standard?.areaList.filter((one) => one.areaType === areaType) ?? [];
  const switches = alike.flatMap((one) => one.keyList).filter(({ keyMode }) => isSwitchKeyMode(keyMode));
  for (const { keyCode, keyMode } of switches) {
    const entry = keyList.find((one) => one.keyCode === keyCode);
    if (entry?.keyMode === defaultKeyModeForArea(areaType)) entry.keyMode = keyMode;
  }
}

/**
 * Gives the keys of an area that shows the same as before their further pages back. They are dropped where the area now
 * shows something else, and from a key that turns pages by now.
 */
function putFurtherPagesBack(area: KeyAreaConfig, further: readonly FurtherKey[], config: CustomConfig): void {
  const { areaType, keyList: firstPage } = area;
  const controlKeys = firstPage.filter(isControlKey);
  const kept = further.flatMap(({ entry, areaType: oldType }) => {
    const onFirst = firstPage.find(({ keyCode }) => keyCode === entry.keyCode);
    if (!onFirst) return [];
    if (oldType !== areaType || isControlKey(onFirst)) {
      clearMacroOfKey(entry, config);
      return [];
    }
    const skipped = controlKeys.filter(({ keyCode }) => keyCode < entry.keyCode).length;
    const perPage = firstPage.length - controlKeys.length;
    return { ...entry, keyIndex: onFirst.keyIndex - skipped + entry.pageIndex * perPage };
  });
  area.keyList = [...firstPage, ...kept];
}
