// Shows the objects of an area page by page on its keys. The functions that take keys of a configuration change them.
import { ConsoleKeyCode } from '../../foundation/enums/desk';
import { AreaCombination, ConsoleType } from '../../foundation/enums/deskConfig';
import { KeyLight } from '../../foundation/enums/deskKeys';
import { CommandCategory } from '../../foundation/enums/keyArea';
import type { FormatMessage } from '../../foundation/messages/lookup';
import type { CustomConfig, KeyAreaConfig, KeyConfig } from '../../foundation/types/deskConfig';
import type { KeyArea, KeyButton } from '../../foundation/types/deskKeys';
import { AREA_KEY_MODES, AREA_KEY_TYPES, AREA_TITLE_IDS } from '../constants';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { isPageKeyMode, isSwitchKeyMode } from './definitions';
import { SCREEN_AREA_KEY_POSITIONS } from './layouts';

/**
 * The place of the key that turns forward. `BACK_STEP` is that of the key that turns back when two areas are joined.
 */
const FORWARD_STEP = 16;
const BACK_STEP = 24;

const OBJECT_AREA_TYPES = [
  ...[CommandCategory.screen, CommandCategory.device, CommandCategory.input, CommandCategory.layer],
  ...[CommandCategory.preset, CommandCategory.galleryBkg, CommandCategory.bkg, CommandCategory.logo],
  ...[CommandCategory.screenPgm, CommandCategory.companion],
];

/** Gives the mode of the keys that show the objects of an area. */
export function defaultKeyModeForArea(areaType: CommandCategory): ConsoleKeyCode {
  if (areaType === CommandCategory.custom) return ConsoleKeyCode.unbind;
  // Anything that is no such area is a mode already.
  if (!OBJECT_AREA_TYPES.includes(areaType)) return areaType as number;
  return AREA_KEY_MODES[AREA_KEY_TYPES[areaType] ?? ''] ?? ConsoleKeyCode.input;
}

/** Numbers the keys of an area of a new type. `offset` is the number of keys of the area that it is joined to. */
export function assignAreaKeyModes(keys: KeyConfig[], areaType: CommandCategory, offset = 0): KeyConfig[] {
  if (useConsoleConfigStore.getState().consoleType === ConsoleType.orlanmini) return keys;
  keys.forEach((key, place) => {
    key.keyIndex = offset + place + 1;
    if (key.keyIndex % FORWARD_STEP === 0) key.keyMode = ConsoleKeyCode.pageDown;
    else if (offset && key.keyIndex % BACK_STEP === 0) key.keyMode = ConsoleKeyCode.pageUp;
    else key.keyMode = defaultKeyModeForArea(areaType);
  });
  return keys;
}

/** Takes the page key from the first of two joined areas, which needs none of its own. */
export function resetLastKeyMode(keys: KeyConfig[], areaType: CommandCategory): KeyConfig[] {
  const last = keys.at(-1);
  if (last) last.keyMode = defaultKeyModeForArea(areaType);
  return keys;
}

/** Gives the id of the area with which this one can be joined. */
export const pairedAreaId = (areaFixId: number): number => (areaFixId % 2 === 0 ? areaFixId - 1 : areaFixId + 1);

export const isAreaJoined = (area: Pick<KeyAreaConfig, 'combination'> | undefined): boolean =>
  area?.combination === AreaCombination.combination;

// The key numbers of an area. This and the functions below use those of the large panel, which its areas of objects
// share with the small one.
export const getAreaKeyNumbers = (areaFixId: number | undefined): readonly number[] =>
  SCREEN_AREA_KEY_POSITIONS.find(({ screenId }) => screenId === areaFixId)?.keys ?? [];

export const getSiblingKeyNumbers = (key: number): readonly number[] =>
  SCREEN_AREA_KEY_POSITIONS.find(({ keys }) => keys.includes(key))?.keys ?? [];

export const getAreaIdOfKey = (key: number): number | undefined =>
  SCREEN_AREA_KEY_POSITIONS.find(({ keys }) => keys.includes(key))?.screenId;

type AnyKey = Pick<KeyButton, 'keyMode' | 'isBar'>;

const hasControlMode = ({ keyMode }: AnyKey) => isPageKeyMode(keyMode) || isSwitchKeyMode(keyMode);

/** Whether a key never shows an object. */
export const isControlKey = (key: AnyKey): boolean => key.isBar === true || hasControlMode(key);

export const controlKeyNumbers = (keys: readonly KeyButton[]): number[] =>
  keys.filter(hasControlMode).map(({ key }) => key);

export const hasPageKeys = (keys: readonly AnyKey[]): boolean => keys.some(({ keyMode }) => isPageKeyMode(keyMode));

/**
 * Gives the position that a key shows on a page, counted over all pages from 1, or -1 for a bar. Of two joined areas,
 * `area` is the odd one with the keys of both.
 */
export function keyIndexOnPage(
  { screenId, pageSize, isMixScreen }: Pick<KeyArea, 'screenId' | 'pageSize' | 'isMixScreen'>,
  controlKeys: readonly number[],
  { key, index }: Pick<KeyButton, 'key' | 'index'>,
  page: number,
): number {
  if (index < 0) return -1;
  const skipped = controlKeys.filter((control) => control < key).length + page * controlKeys.length;
  if (!isMixScreen) return page * pageSize + index - skipped;
  const ofPartner = getAreaKeyNumbers(screenId).includes(key) ? 0 : pageSize;
  return page * pageSize * 2 + ofPartner + index - skipped;
}

/** Gives the keys of an area, emptied for a page. The area keeps its own. */
export function resetAreaPage(area: KeyArea, controlKeys: readonly number[], page: number): KeyButton[] {
  return area.children.map(({ businessID: _object, linkInfo: _link, ...key }) =>
    isControlKey(key)
      ? { ...key, pageIndex: page }
      : {
          ...key,
          keyIndex: keyIndexOnPage(area, controlKeys, key, page),
          pageIndex: page,
          text: '',
          state: KeyLight.dark,
        },
  );
}

/** Writes the name of the area on its bar. */
export function fillAreaBarKey(
  bar: KeyButton,
  { areaType, areaFixId }: Pick<KeyAreaConfig, 'areaType' | 'areaFixId'>,
  formatMessage: FormatMessage,
): void {
  if (!bar.isBar) return;
  const id = AREA_TITLE_IDS[areaType];
  Object.assign(bar, { areaType, areaFixId, type: AREA_KEY_TYPES[areaType], text: id ? formatMessage({ id }) : '' });
}

/** Finds what the configuration says of a key on a page. A page or switch key is the same on every page. */
export const findAreaKeyConfig = (
  { keyList }: Pick<KeyAreaConfig, 'keyList'>,
  key: number,
  page = 0,
): KeyConfig | undefined =>
  keyList.find((entry) => entry.keyCode === key && (entry.pageIndex === page || isControlKey(entry)));

/** Finds the same for a key that has been rendered, and so knows its area and page. */
export function findKeyConfig(
  { key, areaFixId, pageIndex }: Pick<KeyButton, 'key' | 'areaFixId' | 'pageIndex'>,
  config: Pick<CustomConfig, 'areaList'> | undefined,
): KeyConfig | undefined {
  const area = config?.areaList.find((one) => one.areaFixId === areaFixId);
  return area && findAreaKeyConfig(area, key, pageIndex);
}
