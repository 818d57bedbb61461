// Renders the whole desk as a configuration has it.
import { ConsoleType } from '../../foundation/enums/deskConfig';
import { CommandCategory } from '../../foundation/enums/keyArea';
import { OnOff } from '../../foundation/enums/screen';
import type { FormatMessage } from '../../foundation/messages/lookup';
import type { CustomConfig, KeyAreaConfig } from '../../foundation/types/deskConfig';
import type { KeyArea } from '../../foundation/types/deskKeys';
import { applyFixedKeys, renderCustomArea, renderPairedArea } from '../areas/renderKeys';
import { isPageKeyMode } from '../keys/definitions';
import { MINI_LAST_BUSINESS_AREA_ID, type PanelLayout } from '../keys/layouts';
import { isAreaJoined } from '../keys/paging';
import { useBizModelStore } from '../stores/bizModelStore';

const LAST_MAIN_AREA_ID = 8;

export interface KeyboardLook {
  formatMessage: FormatMessage;
  consoleType: ConsoleType | undefined;
  /** The folder of the configuration's key pictures. */
  resourceDir?: string;
  /** Whether the keys get the looks and functions of the configuration. */
  usesKeyList: boolean;
  /** The small console whose keys are shown. */
  miniSn?: string;
}

/** Makes a copy of the layout with everything that the configuration says of its keys. */
export function renderKeyboard(
  layout: PanelLayout,
  config: Pick<CustomConfig, 'areaList' | 'resourceDir'> | undefined,
  look: Omit<KeyboardLook, 'usesKeyList' | 'resourceDir'>,
): KeyArea[] {
  const keyboard = structuredClone(layout) as KeyArea[];
  for (const area of config?.areaList ?? []) {
    if (area.areaType === CommandCategory.printing) continue;
    applyConfiguredArea(area, keyboard, { ...look, resourceDir: config?.resourceDir, usesKeyList: true });
  }
  return keyboard;
}

/** Renders one area of the configuration, with its partner when the two are joined. Changes the keyboard. */
export function applyConfiguredArea(area: KeyAreaConfig, keyboard: KeyArea[], look: KeyboardLook): void {
  const { areaFixId } = area;
  const { formatMessage, consoleType, resourceDir, usesKeyList, miniSn } = look;
  restoreAreaPageFromConfig(area, keyboard, consoleType, miniSn);
  const ownArea = keyboard.find(({ screenId }) => screenId === areaFixId);
  if (!ownArea) return;

  if (!isMainArea(areaFixId, consoleType)) {
    renderCustomArea(area, ownArea, formatMessage, resourceDir, usesKeyList);
    applyFixedKeys(area, ownArea, formatMessage);
    return;
  }
  for (const areaId of listAreaIds(area, consoleType)) {
    renderPairedArea(area, keyboard, areaId, formatMessage, resourceDir, usesKeyList);
  }
}

const isMainArea = (areaFixId: number, consoleType: ConsoleType | undefined) =>
  areaFixId <= (consoleType === ConsoleType.orlanmini ? MINI_LAST_BUSINESS_AREA_ID : LAST_MAIN_AREA_ID);

/** Lists the areas of the panel that an area of the configuration covers. */
export const listAreaIds = (area: KeyAreaConfig, consoleType: ConsoleType | undefined): number[] =>
  isAreaJoined(area) && consoleType !== ConsoleType.orlanmini ? [area.areaFixId, area.areaFixId + 1] : [area.areaFixId];

/** Has an area show the page on which it was left, if the small console keeps that. */
export function restoreAreaPageFromConfig(
  { areaFixId, keyList }: KeyAreaConfig,
  keyboard: readonly KeyArea[],
  consoleType: ConsoleType | undefined,
  miniSn = '',
): void {
  if (consoleType !== ConsoleType.orlanmini) return;
  if (useBizModelStore.getState().miniFeatureXmlMap[miniSn]?.PageSave?.Support !== OnOff.on) return;
  const page = keyList.find(({ keyMode }) => isPageKeyMode(keyMode))?.pageIndex ?? -1;
  const area = keyboard.find(({ screenId }) => screenId === areaFixId);
  if (area && page >= 0) area.currentIndex = page;
}
