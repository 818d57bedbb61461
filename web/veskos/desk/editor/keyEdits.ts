// The changes of a configuration when a function comes onto a key or goes from it.
import { produce } from 'immer';
import { ConsoleKeyCode } from '../../foundation/enums/desk';
import type { CustomConfig, KeyAreaConfig, KeyConfig, KeyFunc } from '../../foundation/types/deskConfig';
import type { KeyButton } from '../../foundation/types/deskKeys';
import type { FunctionItem } from '../areas/functionGroups';
import { isPageKeyMode } from '../keys/definitions';
import { defaultKeyModeForArea, findKeyConfig } from '../keys/paging';

/** A key as it has been drawn: it knows its area, and the page that the area shows. */
export type DrawnKey = Pick<KeyButton, 'key' | 'areaFixId' | 'pageIndex' | 'keyIndex' | 'keyMode'>;

type Areas = Pick<CustomConfig, 'areaList'>;
type Macros = Pick<CustomConfig, 'customFuncs'>;

export const keysOfArea = (areaFixId: number, config: Areas | undefined): KeyConfig[] =>
  config?.areaList.find((area) => area.areaFixId === areaFixId)?.keyList ?? [];

/** Finds what the configuration says of a key on exactly this page. For a key as it is drawn, use `findKeyConfig`. */
export const findKeyConfigOnPage = (
  { key, areaFixId, pageIndex }: Pick<DrawnKey, 'key' | 'areaFixId' | 'pageIndex'>,
  config: Areas | undefined,
): KeyConfig | undefined =>
  keysOfArea(areaFixId, config).find((entry) => entry.keyCode === key && entry.pageIndex === pageIndex);

/** The function that keys of this mode have, with all its actions. */
export const findKeyFunc = (
  { keyMode }: Pick<DrawnKey, 'keyMode'>,
  config: Partial<Pick<CustomConfig, 'keyFuncList'>> | undefined,
): KeyFunc | undefined => config?.keyFuncList?.find((one) => one.keyMode === keyMode);

/** Whether a key does something. */
export const isKeyBound = ({ keyMode, isMulKey }: Partial<Pick<KeyConfig, 'keyMode' | 'isMulKey'>>): boolean =>
  isMulKey === true || (keyMode !== undefined && keyMode !== ConsoleKeyCode.unbind);

/** Adds the entry of a key that has none. Changes the configuration. */
export function addKeyConfig(
  { key, areaFixId, keyIndex, pageIndex, keyMode = ConsoleKeyCode.unbind }: DrawnKey,
  config: Areas,
  others: Partial<KeyConfig> = {},
): void {
  const area = config.areaList.find((one) => one.areaFixId === areaFixId);
  if (!area || keyIndex === undefined || pageIndex === undefined) return;
  area.keyList.push({ keyCode: key, keyIndex, pageIndex, keyMode, ...others });
}

/** Changes the entry of a key, and adds one where the configuration has none. */
export const updateKeyAttr = (config: CustomConfig, key: DrawnKey, change: Partial<KeyConfig>): CustomConfig =>
  produce(config, (draft) => {
    const entry = findKeyConfig(key, draft);
    if (entry) Object.assign(entry, change);
    else addKeyConfig(key, draft, change);
  });

/** Changes the function that a key has. All keys with this function share it. */
export const updateKeyFuncAttr = (
  config: CustomConfig,
  { keyMode }: Pick<DrawnKey, 'keyMode'>,
  change: Partial<KeyFunc>,
): CustomConfig =>
  produce(config, (draft) => {
    const keyFunc = findKeyFunc({ keyMode }, draft);
    if (keyFunc) Object.assign(keyFunc, change);
  });

/**
 * Lays a function on a key. One that turns pages does so on all of them, and is kept with the first. The key then has
 * no other function anywhere. What takes the place of the last such key comes onto the first page too, as nothing would
 * lead to the others.
 */
export const bindKey = (config: CustomConfig, { keyMode }: Pick<FunctionItem, 'keyMode'>, key: DrawnKey) =>
  produce(config, (draft) => {
    const wasPageKey = isPageKeyMode(findKeyConfig(key, draft)?.keyMode);
    const isLastPageKey =
      wasPageKey &&
      !keysOfArea(key.areaFixId, draft).some((other) => isPageKeyMode(other.keyMode) && other.keyCode !== key.key);
    const place = isPageKeyMode(keyMode) || isLastPageKey ? { ...key, pageIndex: 0 } : key;
    const entry = findKeyConfigOnPage(place, draft);
    if (isPageKeyMode(keyMode) || wasPageKey) keepOnly(entry, key, draft);

    const isMulKey = keyMode === ConsoleKeyCode.multipleOperations;
    if (!entry) return addKeyConfig({ ...place, keyMode }, draft, { isMulKey, open: true });
    clearMacroOfKey(entry, draft);
    Object.assign(entry, { keyMode, isMulKey });
  });

/** Removes all entries of a key but one. */
function keepOnly(kept: KeyConfig | undefined, { key, areaFixId }: DrawnKey, config: Areas & Macros): void {
  const area = config.areaList.find((one) => one.areaFixId === areaFixId);
  if (!area) return;
  const others = area.keyList.filter((entry) => entry.keyCode === key && entry !== kept);
  for (const entry of others) clearMacroOfKey(entry, config);
  area.keyList = area.keyList.filter((entry) => !others.includes(entry));
}

export const unbindKey = (config: CustomConfig, key: DrawnKey): CustomConfig =>
  produce(config, (draft) => {
    const area = draft.areaList.find(({ areaFixId }) => areaFixId === key.areaFixId);
    const entry = findKeyConfig(key, draft);
    if (area && entry) freeKey(entry, area, draft);
  });

/**
 * Takes the function from a key, which keeps its look. In an area of objects the key shows one again, as an empty key
 * there would hide what lies on it. Changes the configuration.
 */
export function freeKey(entry: KeyConfig, { areaType }: Pick<KeyAreaConfig, 'areaType'>, config: Macros): void {
  clearMacroOfKey(entry, config);
  Object.assign(entry, { keyMode: defaultKeyModeForArea(areaType), isMulKey: false });
}

/** Removes the macro of a key. It belongs to that key alone. Changes the configuration. */
export function clearMacroOfKey(entry: KeyConfig, config: Macros): void {
  if (!entry.isMulKey) return;
  config.customFuncs = (config.customFuncs ?? []).filter(({ funcId }) => funcId !== entry.funcId);
  delete entry.funcId;
}
