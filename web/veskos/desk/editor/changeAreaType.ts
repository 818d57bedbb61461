import { produce } from 'immer';
import { ConsoleKeyCode } from '../../foundation/enums/desk';
import { ConsoleType } from '../../foundation/enums/deskConfig';
import { CommandCategory } from '../../foundation/enums/keyArea';
import type { CustomConfig, KeyAreaConfig } from '../../foundation/types/deskConfig';
import type { KeyArea } from '../../foundation/types/deskKeys';
import { joinWithNextArea, joinWithPreviousArea, splitCombinedArea } from '../areas/joinAreas';
import { isPageKeyMode } from '../keys/definitions';
import { isAreaJoined, pairedAreaId } from '../keys/paging';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { clearMacroOfKey } from './keyEdits';

export interface AreaSettings {
  /** The id of the area in the configuration. For the even one of two joined areas it is that of the odd one. */
  areaFixId: number;
  areaType: CommandCategory;
}

/**
 * Has an area of the panel show other objects. It is joined with its partner when both then show the same, and parted
 * from it when they no longer do. The small console joins none.
 */
export const changeAreaType = (
  config: CustomConfig,
  { areaFixId, areaType }: AreaSettings,
  { screenId, children }: KeyArea,
  keyboard: readonly KeyArea[],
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
    const functions = new Map([area, partner].flatMap((one) => (one ? takeFunctions(one, draft) : [])));
    const changed = { key: children.find(({ isBar }) => !isBar)?.key ?? 0, areaType };
    if (isAreaJoined(area)) areaList.splice(areaList.indexOf(area), 1, ...splitCombinedArea(area, changed, screenId));
    else if (screenId % 2 === 0) joinWithPreviousArea(keyboard, changed, areaList, area, screenId);
    else joinWithNextArea(keyboard, changed, areaList, area, screenId);

    const pair = areaList.filter((one) => [areaFixId, partnerId].includes(one.areaFixId));
    for (const one of pair) putFunctionsBack(one, functions, draft);
  });

/**
 * Takes the functions of an area out, by their keys, before all of its keys are numbered for objects. Functions on
 * further pages are dropped.
 */
function takeFunctions(area: KeyAreaConfig, config: CustomConfig): [keyCode: number, ConsoleKeyCode][] {
  for (const entry of area.keyList) if (entry.pageIndex > 0) clearMacroOfKey(entry, config);
  area.keyList = area.keyList.filter(({ pageIndex }) => pageIndex === 0);
  if (area.areaType !== CommandCategory.custom) return [];
  return area.keyList
    .filter(({ keyMode }) => !isPageKeyMode(keyMode))
    .map(({ keyCode, keyMode }) => [keyCode, keyMode]);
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
    if (areaType === CommandCategory.custom && entry.keyMode === ConsoleKeyCode.unbind) entry.keyMode = keyMode;
    else {
      clearMacroOfKey(entry, config);
      Object.assign(entry, { isMulKey: false, open: true });
    }
  }
}
