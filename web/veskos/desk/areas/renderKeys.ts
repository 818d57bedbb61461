// Shows on the keys of an area what a configuration says of them. All functions here change the keys that they are
// given.

import { ConsoleKeyCode } from '../../foundation/enums/desk';
import type { ConfigType, ConsoleDeviceModel, ConsoleType } from '../../foundation/enums/deskConfig';
import { CommandCategory } from '../../foundation/enums/keyArea';
import { LayerSourceType } from '../../foundation/enums/source';
import type { FormatMessage } from '../../foundation/messages/lookup';
import type { KeyAreaConfig, KeyConfig, KeyPositionBinding } from '../../foundation/types/deskConfig';
import type { KeyArea, KeyBizState, KeyButton, KeyStateMap } from '../../foundation/types/deskKeys';
import { AREA_KEY_MODES, AREA_KEY_TYPES, CONSOLE_CONSTANTS } from '../constants';
import {
  applyCtrlKeyIcon,
  getDeviceModel,
  getKeyDefinitionsForModel,
  isPageKeyMode,
  type KeyDefinition,
} from '../keys/definitions';
import { parseKeyStyles } from '../keys/keyStyles';
import { fillAreaBarKey, findAreaKeyConfig, isAreaJoined, isControlKey, keyIndexOnPage } from '../keys/paging';
import { sourceKindTitle } from '../keys/sourceKindTitle';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { applyKeyLight, keyStateLabel, labelPage, switchOff } from './keyStates';

/** The area as the configuration has it. */
type Area = Pick<KeyAreaConfig, 'id' | 'areaFixId' | 'areaType' | 'combination' | 'keyList'>;

export interface FunctionKeyInput {
  keyBtn: KeyButton;
  /** The key as the configuration has it. Without one the key has no function, and is cleared. */
  keyListItem?: KeyConfig;
  area: Pick<Area, 'areaFixId' | 'areaType'>;
  formatMessage: FormatMessage;
  resourceDir: string | undefined;
  consoleType?: ConsoleType;
}

export function applyFunctionKey({ keyBtn, keyListItem, area, formatMessage, ...where }: FunctionKeyInput): void {
  applyArea(keyBtn, area);
  if (!keyListItem) {
    Object.assign(keyBtn, { keyMode: undefined, text: '', title: '', styles: {}, icon: '', isMixText: false });
    return;
  }
  const { keyMode, isMulKey, keyStyles } = keyListItem;
  const definitions = getKeyDefinitionsForModel(getDeviceModel(where.consoleType));
  const definition = definitions.get(isMulKey ? ConsoleKeyCode.multipleOperations : keyMode);
  const styles = parseKeyStyles(keyStyles, where.resourceDir);
  Object.assign(keyBtn, {
    keyMode,
    styles,
    title: styles.title,
    text: formatTitle(definition, formatMessage),
    icon: definition?.icon ?? '',
    isMixText: definition?.isMixText ?? false,
  });
  applyCtrlKeyIcon(keyBtn, where.consoleType);
}

const formatTitle = (definition: KeyDefinition | undefined, formatMessage: FormatMessage) =>
  definition?.title ? formatMessage({ id: definition.title }) : '';

const applyArea = (keyBtn: KeyButton, { areaType, areaFixId }: Pick<Area, 'areaFixId' | 'areaType'>) =>
  Object.assign(keyBtn, { areaType, areaFixId, type: AREA_KEY_TYPES[areaType] ?? '' });

/** Shows the reported state of a function on its key. The function keeps its own name and sign. */
export function renderCustomKey(input: FunctionKeyInput & { bizState?: KeyBizState; configType: ConfigType }): void {
  const { keyBtn, keyListItem, bizState, formatMessage, configType } = input;
  applyFunctionKey(input);
  if (!bizState) return;
  if (isControlKey(keyBtn)) keyBtn.text = keyStateLabel(bizState, keyBtn, formatMessage).text;
  else keyBtn.text ||= bizState.text ?? '';
  applyKeyLight(keyBtn, bizState, configType);
  if (keyListItem?.open === false) switchOff(keyBtn);
}

/** Prepares a key for an object. `shown` is the binding or the state that tells which one. */
export function applyBusinessKey(
  keyBtn: KeyButton,
  keyListItem: KeyConfig | undefined,
  area: Pick<Area, 'areaFixId' | 'areaType'>,
  resourceDir: string | undefined,
  shown?: { businessType?: number; businessDetailType?: number },
): void {
  applyArea(keyBtn, area);
  const styles = parseKeyStyles(keyListItem?.keyStyles, resourceDir);
  const isLink =
    area.areaType === CommandCategory.input &&
    [shown?.businessType, shown?.businessDetailType].includes(LayerSourceType.IPCSplice);
  Object.assign(keyBtn, {
    keyMode: AREA_KEY_MODES[keyBtn.type],
    text: '',
    icon: undefined,
    isMixText: false,
    styles,
    title: styles.title ?? '',
    linkInfo: isLink ? { isLink } : undefined,
  });
}

interface AreaPageInput {
  area: Area;
  screenKeyBoard: KeyArea;
  formatMessage: FormatMessage;
  consoleType: ConsoleType | undefined;
  resourceDir: string | undefined;
  /** Whether the configuration is being edited. The keys that turn pages then say which page it is. */
  isEdit: boolean;
  keysState?: KeyStateMap;
  keyPositions?: readonly (KeyPositionBinding & { areaId?: number })[];
}

/** Renders the page that an area shows. */
export function renderAreaPage(input: AreaPageInput): void {
  const { area, screenKeyBoard, formatMessage, consoleType, resourceDir, keysState, keyPositions = [] } = input;
  screenKeyBoard.areaType = area.areaType;
  const page = screenKeyBoard.currentIndex ?? 0;
  // A configuration may name such a key on each of its pages.
  const controlKeys = [...new Set(area.keyList.filter(isControlKey).map(({ keyCode }) => keyCode))];
  const ofArea = keyPositions.filter(({ areaId, businessType }) =>
    areaId === undefined ? businessType === area.areaType : areaId === area.id,
  );
  // The positions of two joined areas begin in the odd one, whose id the configuration keeps.
  const counted = { ...screenKeyBoard, screenId: area.areaFixId };
  const findBinding = (keyBtn: KeyButton) => {
    const position = keyIndexOnPage(counted, controlKeys, keyBtn, page);
    return ofArea.find(({ positions }) => positions?.includes(position));
  };

  for (const keyBtn of screenKeyBoard.children) {
    keyBtn.pageIndex = page;
    const keyListItem = findAreaKeyConfig(area, keyBtn.key, page);
    if (keyBtn.isBar) fillAreaBarKey(keyBtn, area, formatMessage);
    else if (keyListItem || area.areaType === CommandCategory.custom) {
      applyFunctionKey({ keyBtn, keyListItem, area, formatMessage, resourceDir, consoleType });
    } else {
      applyBusinessKey(keyBtn, undefined, area, resourceDir, keysState ? keysState[keyBtn.key] : findBinding(keyBtn));
    }
  }
  applyFixedKeysForEdit(area, screenKeyBoard, formatMessage, input.isEdit);
}

/**
 * Renders an area of objects, or one of functions in the place of such an area. With `usesKeyList` its keys have the
 * looks and functions that the configuration gives them.
 */
export function renderBusinessArea(
  area: Area,
  screenKeyBoard: KeyArea,
  formatMessage: FormatMessage,
  resourceDir: string | undefined,
  usesKeyList: boolean,
): void {
  const { areaType, areaFixId } = area;
  Object.assign(screenKeyBoard, { areaType, areaFixId, isMixScreen: isAreaJoined(area) });
  const { consoleType } = useConsoleConfigStore.getState();
  for (const keyBtn of screenKeyBoard.children) {
    const keyListItem = usesKeyList ? findAreaKeyConfig(area, keyBtn.key, screenKeyBoard.currentIndex) : undefined;
    if (areaType === CommandCategory.custom) {
      applyFunctionKey({ keyBtn, keyListItem, area, formatMessage, resourceDir, consoleType });
    } else {
      applyBusinessKey(keyBtn, keyListItem, area, resourceDir);
    }
    fillAreaBarKey(keyBtn, area, formatMessage);
  }
}

/** Renders an area of functions. Without `usesKeyList` its keys keep the functions that they have. */
export function renderCustomArea(
  area: Area,
  screenKeyBoard: KeyArea,
  formatMessage: FormatMessage,
  resourceDir: string | undefined,
  usesKeyList: boolean,
): void {
  const { areaType, areaFixId } = area;
  Object.assign(screenKeyBoard, { areaType, areaFixId });
  const { consoleType } = useConsoleConfigStore.getState();
  for (const keyBtn of screenKeyBoard.children) {
    applyArea(keyBtn, area);
    if (!usesKeyList) continue;
    const keyListItem = findAreaKeyConfig(area, keyBtn.key, screenKeyBoard.currentIndex);
    applyFunctionKey({ keyBtn, keyListItem, area, formatMessage, resourceDir, consoleType });
  }
}

/** Renders an area of objects with its bar. Two joined areas have one bar together, as wide as a row of keys. */
export function renderPairedArea(
  area: Area,
  areas: KeyArea[],
  areaId: number,
  formatMessage: FormatMessage,
  resourceDir: string | undefined,
  usesKeyList = false,
): void {
  const place = areas.findIndex(({ screenId }) => screenId === areaId);
  const screenKeyBoard = areas[place];
  if (!screenKeyBoard) return;
  renderBusinessArea(area, screenKeyBoard, formatMessage, resourceDir, usesKeyList);

  if (areaId % 2 === 0 && isAreaJoined(area)) {
    // The small console has no bars.
    const bar = areas[place - 1]?.children.at(-1);
    if (bar?.isBar) Object.assign(bar, { width: `${CONSOLE_CONSTANTS.MIX_BAR_WIDTH}px`, isMixBar: true });
    const ownBar = screenKeyBoard.children.findIndex(({ isBar }) => isBar);
    if (ownBar >= 0) screenKeyBoard.children.splice(ownBar, 1);
  }
  applyFixedKeys(area, screenKeyBoard, formatMessage);
}

/** Names the keys that turn pages or change what an area shows. They are the same on every page. */
export const applyFixedKeys = (
  area: Pick<Area, 'keyList'>,
  screenKeyBoard: KeyArea,
  formatMessage: FormatMessage,
  model?: ConsoleDeviceModel,
): void => labelControlKeys(area, screenKeyBoard, formatMessage, true, model);

/** Names these keys for the editor of a configuration, where a page key tells its function until pages are turned. */
export const applyFixedKeysForEdit = (
  area: Pick<Area, 'keyList'>,
  screenKeyBoard: KeyArea,
  formatMessage: FormatMessage,
  isEdit: boolean,
  model?: ConsoleDeviceModel,
): void => labelControlKeys(area, screenKeyBoard, formatMessage, isEdit, model);

function labelControlKeys(
  { keyList }: Pick<Area, 'keyList'>,
  { children, currentIndex }: KeyArea,
  formatMessage: FormatMessage,
  showsPage: boolean,
  model: ConsoleDeviceModel | undefined,
): void {
  const definitions = getKeyDefinitionsForModel(model);
  for (const { keyCode, keyMode } of keyList.filter(isControlKey)) {
    const keyBtn = children.find(({ key }) => key === keyCode);
    if (!keyBtn) continue;
    const definition = definitions.get(keyMode);
    Object.assign(keyBtn, { keyMode, icon: definition?.icon ?? '', isMixText: true });
    if (isPageKeyMode(keyMode) && showsPage) keyBtn.text = labelPage(currentIndex, formatMessage);
    else if (keyMode !== ConsoleKeyCode.inputSwitch) keyBtn.text = formatTitle(definition, formatMessage);
    else keyBtn.text = sourceKindTitle(useConsoleConfigStore.getState().currentAttrIndex, formatMessage);
  }
}
