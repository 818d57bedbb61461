// The requests that lay an object on a key.
import type { Body } from '../../api/contract/index';
import { BindingWay, ConsoleType } from '../../foundation/enums/deskConfig';
import { CommandCategory } from '../../foundation/enums/keyArea';
import type { CustomConfig, KeyAreaConfig } from '../../foundation/types/deskConfig';
import type { KeyButton } from '../../foundation/types/deskKeys';
import { bindableItemsOf, bindingOriginId } from '../areas/bindableItems';
import { INPUT_AREA_TYPES } from '../constants';
import { isControlKey } from '../keys/paging';
import { useBizModelStore } from '../stores/bizModelStore';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';

export interface BindingItem {
  id: string | number;
  type?: number;
  parentId?: number;
}

export type KeyBindingBody = Body<'POST vexhub/video-station/position/singleBinding'>;

type BoundKey = Pick<KeyButton, 'areaType' | 'areaFixId' | 'keyIndex' | 'pageIndex'>;
type Config = Pick<CustomConfig, 'areaList'> | undefined;

/**
 * Builds the request that lays an object on a key. Gives nothing without a project or a habit in which the binding
 * could be kept.
 */
export function buildKeyBindingBody(key: BoundKey, item: BindingItem, config: Config): KeyBindingBody | undefined {
  const place = describePlace(key, config);
  const businessObjects = buildBusinessObjects(item, place?.areaType);
  return place && { ...place, businessObjects, bindingWay: BindingWay.selfBinding };
}

/** Builds the request for an object of which only the id is known. */
export function buildKeyPositionBody(
  key: BoundKey,
  businessId: string | number,
  config: Config,
): KeyBindingBody | undefined {
  const place = describePlace(key, config);
  const businessObjects = buildBusinessObjects({ id: businessId }, place?.areaType);
  return place && { ...place, businessObjects, originId: bindingOriginId(place.areaType) };
}

/**
 * Describes the key for a request. The binding goes into the habit that is shown, which may be another than the one in
 * use.
 */
function describePlace({ areaType, areaFixId, keyIndex, pageIndex = 0 }: BoundKey, config: Config) {
  const { activeHabitConfig, selectedHabitConfig: habit = activeHabitConfig } = useConsoleConfigStore.getState();
  const { engineData } = useBizModelStore.getState();
  if (!habit?.configId || !areaType || keyIndex === undefined || !engineData?.identify) return undefined;
  const area = config?.areaList.find((one) => one.areaFixId === areaFixId);
  return {
    configId: habit.configId,
    habitId: habit.id,
    areaType,
    keyPosition: keyIndex,
    areaId: area?.id,
    currentPage: pageIndex,
    currentPagePos: countOnPage(keyIndex, area),
    projectId: String(engineData.identify),
  };
}

/** Counts a position from the first key of its page. Positions go on through all pages. */
function countOnPage(keyIndex: number, area: KeyAreaConfig | undefined): number {
  const perPage = new Set(area?.keyList.filter((key) => !isControlKey(key)).map(({ keyCode }) => keyCode)).size;
  return perPage > 0 ? ((keyIndex - 1) % perPage) + 1 : keyIndex;
}

/** Names an object for a binding. The id of a source alone could also mean another one. */
export function buildBusinessObjects(item: BindingItem, areaType: CommandCategory | undefined) {
  const id = String(item.id);
  const originId = bindingOriginId(areaType);
  if (!INPUT_AREA_TYPES.includes(areaType)) return [{ id, originId }];

  const agrees = (field: 'type' | 'parentId', known: BindingItem) =>
    item[field] === undefined || known[field] === undefined || item[field] === known[field];
  const found = bindableItemsOf(areaType).find(
    (known) =>
      String(known.id) === id &&
      (areaType !== CommandCategory.input || (agrees('type', known) && agrees('parentId', known))),
  );
  const isMini = useConsoleConfigStore.getState().consoleType === ConsoleType.orlanmini;
  const type = isMini ? (item.type ?? found?.type) : found?.type;
  return [{ id, type, parentId: found?.parentId, originId }];
}
