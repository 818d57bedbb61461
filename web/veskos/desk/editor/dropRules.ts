// The rules by which the editor lets a function be laid on a key. The functions of knobs and faders lie on no key.
import { ConsoleKeyCode as Key } from '../../foundation/enums/desk';
import { ConfigType, type ConsoleType } from '../../foundation/enums/deskConfig';
import { CommandCategory, ScreenNumber } from '../../foundation/enums/keyArea';
import { logger } from '../../foundation/logging/logger';
import type { CustomConfig } from '../../foundation/types/deskConfig';
import type { KeyArea, KeyButton } from '../../foundation/types/deskKeys';
import type { FunctionItem } from '../areas/functionGroups';
import { PARAM_ADJUSTMENT_FUNCTION_TYPES } from '../constants';
import { isPageKeyMode, keyDefinitionTable } from '../keys/definitions';
import { LARGE_PANEL_MODELS } from '../keys/layouts';
import { findKeyConfig } from '../keys/paging';
import { keysOfArea } from './keyEdits';

interface Desk {
  consoleType?: ConsoleType;
  configType: ConfigType;
  config: CustomConfig | undefined;
}

export const isUnbindItem = ({ id }: Pick<FunctionItem, 'id'>) => id === Key.unbind;

/** Whether a function is one of knobs and faders. Its code stands for something else among those of keys. */
export const isForControls = ({ functionType }: Pick<FunctionItem, 'functionType'>) =>
  functionType !== undefined && PARAM_ADJUSTMENT_FUNCTION_TYPES.includes(functionType);

/**
 * Whether no key of an area can be changed. Beside the T-bar lie CUT and TAKE, and on the large panels also a pad of
 * numbers, which stay as they are.
 */
const isClosedArea = (areaId: number | undefined, consoleType: ConsoleType | undefined): boolean =>
  areaId === ScreenNumber.screen13 ||
  (areaId === reservedCustomAreaId(consoleType) && !opensReservedCustomArea(consoleType));

export const reservedCustomAreaId = (consoleType: ConsoleType | undefined): ScreenNumber =>
  LARGE_PANEL_MODELS.includes(consoleType) ? ScreenNumber.screen11 : ScreenNumber.screen10;

export const opensReservedCustomArea = (consoleType: ConsoleType | undefined): boolean =>
  !LARGE_PANEL_MODELS.includes(consoleType);

/** Whether an area takes the dragged item. Without an item nothing is dragged, and no area looks closed. */
export function acceptsInArea(
  item: FunctionItem | undefined,
  { screenId, areaType }: Pick<KeyArea, 'screenId' | 'areaType'>,
  { consoleType }: Pick<Desk, 'consoleType'>,
): boolean {
  if (!item) return true;
  if (isForControls(item)) return isUnbindItem(item);
  if (isClosedArea(screenId, consoleType)) return false;
  return isUnbindItem(item) || isPageKeyMode(item.keyMode) || item.areaType === areaType;
}

export function acceptsOnKey(item: FunctionItem, key: KeyButton, desk: Desk): boolean {
  const { config, consoleType, configType } = desk;
  const isUnbind = isUnbindItem(item);
  if (!(isUnbind ? canFree(key, config) : isNewOnKey(item, key, config))) return false;
  if (!isUnbind && !isPageKeyMode(item.keyMode) && item.areaType !== key.areaType) {
    logger.info('不相同区域，不是解绑，不是翻页按键则不可拖拽');
    return false;
  }
  if (isForControls(item) || isClosedArea(key.areaFixId, consoleType)) return false;
  if (isUnbind && key.keyMode !== undefined && !isPageKeyMode(key.keyMode)) {
    // In a configuration, the keys that show objects count as free. In a habit, only they hold something.
    if (configType === (OBJECT_KEY_TYPES.includes(key.type) ? ConfigType.customConfig : ConfigType.useConfig)) {
      logger.info('切换器布局解绑只能给 notUnbind 的模块设置');
      return false;
    }
  }
  return canChange(key);
}

const OBJECT_KEY_TYPES = ['screen', 'input', 'layer', 'preset'];

/**
 * Whether a key can be freed. Without its last page key an area of objects would hide all that lies on its other pages.
 */
function canFree(key: KeyButton, config: CustomConfig | undefined): boolean {
  if (key.keyMode === undefined) return false;
  if (!isPageKeyMode(key.keyMode) || key.areaType === CommandCategory.custom) return true;
  return keysOfArea(key.areaFixId, config).filter(({ keyMode }) => isPageKeyMode(keyMode)).length > 1;
}

function isNewOnKey({ keyMode }: FunctionItem, key: KeyButton, config: CustomConfig | undefined): boolean {
  if (isPageKeyMode(keyMode)) return true;
  const entry = findKeyConfig(key, config);
  return entry?.keyMode !== keyMode && !(entry?.isMulKey && keyMode === Key.multipleOperations);
}

const CHANGEABLE = [
  ...[Key.SELLAYOUT1, Key.SELLAYOUT2, Key.SELLAYOUT3, Key.SELLAYOUT4],
  ...[Key.SELLAYOUT5, Key.SELLAYOUT6, Key.SELLAYOUT7, Key.SELLAYOUT8],
  Key.multipleOperations,
];

const canChange = ({ keyMode = Key.unbind }: Pick<KeyButton, 'keyMode'>) =>
  CHANGEABLE.includes(keyMode) || !keyDefinitionTable.get(keyMode)?.unsupportChange;
