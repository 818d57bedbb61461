// The changes of the habit that is shown. Each is sent at once.
import { createQueue } from '../../../common/createQueue';
import { repeatChange } from '../../api/changes/repeatChange';
import type { RequestOptions } from '../../api/client/send';
import { type ChangeReply, cancelledReply, type Failure, failedReply, isSuccess } from '../../api/client/serviceReply';
import {
  deleteVideoStationPositionDeleteBinding,
  emptyPositionBinding,
  fetchHabitPositions,
  postVideoStationPositionAnewBinding,
  postVideoStationPositionClearBinding,
  postVideoStationPositionMulBinding,
  postVideoStationPositionSingleBinding,
} from '../../api/endpoints/stationRequests';
import { BindingWay } from '../../foundation/enums/deskConfig';
import type { CommandCategory } from '../../foundation/enums/keyArea';
import type { CustomConfig } from '../../foundation/types/deskConfig';
import type { KeyButton } from '../../foundation/types/deskKeys';
import { areaItemsOf, bindingOriginId, getTabOfArea, isBindingOf } from '../areas/bindableItems';
import { getDeskAddressee } from '../configuration/deskAddressee';
import { INPUT_AREA_TYPES } from '../constants';
import { buildBusinessObjects, buildKeyBindingBody, buildKeyPositionBody } from '../keyboard/keyBindings';
import { filterKeyPositions } from '../keys/businessItems';
import { useBizModelStore } from '../stores/bizModelStore';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import type { BusinessItem } from '../stores/modelTags';
import { getShownMini, refreshHabitPositions } from './refreshHabitPositions';

/** An object as a request names it. */
export interface BusinessObjectRef {
  id: string;
  type?: number;
  originId: string;
}

const NOTHING_OPEN = failedReply('no habit of a project is open');

type Config = Pick<CustomConfig, 'areaList'> | undefined;

/** Describes an area for a request. Gives nothing without a habit and a project in which a change could be kept. */
function describeArea(areaType: CommandCategory) {
  const { selectedHabitConfig: habit } = useConsoleConfigStore.getState();
  const { engineData } = useBizModelStore.getState();
  if (!habit?.configId || !engineData?.identify) return undefined;
  return { configId: habit.configId, habitId: habit.id, areaType, projectId: String(engineData.identify) };
}

/** Sends one change at a time, so that a key keeps the object that was laid on it last. */
const inTurn = createQueue();

/** Sends a change, and reads the keys again. */
async function change<Body extends { habitId: number; projectId: string }>(
  body: Body | undefined,
  send: (body: Body, desk: RequestOptions | undefined) => Promise<ChangeReply>,
): Promise<Failure | undefined> {
  if (!body) return NOTHING_OPEN;
  // The desk is noted now, as another one may be chosen before the change has its turn.
  const [desk, miniSn] = [getDeskAddressee(), getShownMini()];
  const read = () => refreshHabitPositions(body.habitId, body.projectId, miniSn);
  return inTurn(() => repeatChange(() => send(body, desk)).finally(read));
}

/**
 * Lays an object on a key. Another object that lay there leaves it. Without an answer the key is read before a repetition,
 * which would take it back from what another console has laid there since. The page may show another habit by then.
 */
export function layOnKey(item: BusinessItem, key: KeyButton, config: Config): Promise<Failure | undefined> {
  const before = findObjectOnKey(key);
  let expected: (BusinessItem | undefined)[] | undefined;
  return change(buildKeyBindingBody(key, item, config), async (body, desk): Promise<ChangeReply> => {
    if (expected) {
      const reply = await fetchHabitPositions({ habitId: body.habitId, projectId: body.projectId }, desk);
      if (!isSuccess(reply)) return reply;
      const [origin, tab] = [body.businessObjects[0]?.originId, item.signalType ?? getTabOfArea(body.areaType)];
      const lying = filterKeyPositions(body.areaType, reply.data, tab, origin).find(
        ({ originId, positions }) => originId === origin && positions?.includes(body.keyPosition),
      );
      if (lying && !expected.some((one) => one && isBindingOf(lying, one))) return cancelledReply();
    }
    // A change that was made while this one waited may have laid something there.
    expected ??= [item, before, findObjectOnKey(key)];
    return postVideoStationPositionSingleBinding(body, desk);
  });
}

/**
 * Finds the object that the habit has on a key. In a default habit, others may be shown there that have no place of
 * their own.
 */
export const findObjectOnKey = ({ areaType, keyIndex = -1 }: Pick<KeyButton, 'areaType' | 'keyIndex'>) =>
  areaItemsOf(areaType).find(({ keyPosition }) => keyPosition.includes(keyIndex));

/** Takes the object from this key alone. */
export function freeKey(key: KeyButton, config: Config): Promise<Failure | undefined> {
  const item = findObjectOnKey(key);
  const body = item && buildKeyPositionBody(key, item.id, config);
  return change(body && { ...body, businessObjects: buildBusinessObjects(item, key.areaType) }, (named, desk) =>
    deleteVideoStationPositionDeleteBinding(named, desk),
  );
}

/** Takes these objects from all of their keys. */
export function clearObjects(areaType: CommandCategory, businessObjects: BusinessObjectRef[]) {
  const area = describeArea(areaType);
  return change(area && { ...area, businessObjects, unbindingWay: 1 as const }, (body, desk) =>
    postVideoStationPositionClearBinding(body, desk),
  );
}

export const toObjectRef = ({ id, type }: BusinessItem, areaType: CommandCategory): BusinessObjectRef => ({
  id: String(id),
  originId: bindingOriginId(areaType),
  // The type is needed because the ids of sources repeat from kind to kind.
  ...(INPUT_AREA_TYPES.includes(areaType) && { type }),
});

function nameObjects(areaType: CommandCategory, items: readonly BusinessItem[]) {
  const area = describeArea(areaType);
  const isOfSources = INPUT_AREA_TYPES.includes(areaType);
  const businessObjects = items.map((item) => ({
    ...toObjectRef(item, areaType),
    ...(isOfSources && { parentId: item.parentId }),
  }));
  return area && { ...area, businessObjects, originId: bindingOriginId(areaType) };
}

/** Takes all objects of a kind from their keys. */
export const emptyAreaBinding = (areaType: CommandCategory, items: readonly BusinessItem[]) =>
  change(nameObjects(areaType, items), (body, desk) => emptyPositionBinding(body, desk));

/** Lays the objects on the first keys of their area, in their order. */
export const layOutAnew = (areaType: CommandCategory, items: readonly BusinessItem[]) =>
  change(nameObjects(areaType, items), (body, desk) => postVideoStationPositionAnewBinding(body, desk));

export interface PlacedObject {
  item: BusinessItem;
  keyPosition: number;
}

/** Lays each object on its key, all with one request. */
export function layOnKeys(areaType: CommandCategory, originId: string, placed: readonly PlacedObject[]) {
  const area = describeArea(areaType);
  if (!area) return Promise.resolve(NOTHING_OPEN);
  const body = placed.map(({ item: { id, type, parentId }, keyPosition }) => ({
    ...area,
    keyPosition,
    bindingWay: BindingWay.selfBinding,
    businessObjects: [{ id: String(id), originId, ...(INPUT_AREA_TYPES.includes(areaType) && { type, parentId }) }],
  }));
  return change(area, (_, desk) => postVideoStationPositionMulBinding(body, desk));
}
