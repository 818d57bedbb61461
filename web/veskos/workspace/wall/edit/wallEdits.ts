// The changes of a wall. Each is drawn at once, sent at once, and taken back with the reason when a device refuses.

import type { Point } from '../../../../common/geometry/shapes';
import { isEqual } from '../../../../common/isEqual';
import { toast } from '../../../../kit/toast/toast';
import { changeOrTell } from '../../../api/changes/changeOrTell';
import { confirmChange } from '../../../api/changes/confirmChange';
import { findRefuser, tellRefusal } from '../../../api/changes/tellRefusal';
import type { ChangeReply } from '../../../api/client/serviceReply';
import {
  getScreenTopology,
  postScreenQuickTopology,
  postScreenUpdateTopology,
  putScreenCanvasMapping,
} from '../../../api/endpoints/screens';
import {
  postScreenCabinetRotation,
  postScreenCabinetsTopology,
  postScreenDeleteTopology,
  postScreenTopologySend,
  sendCanvasTopologyList,
} from '../../../api/endpoints/topology';
import { useLedScreenStore } from '../../../api/stores/ledScreenStore';
import { getOverloadedNetPorts } from '../../../device/cabinets/overloadedNetPorts';
import type { QuickTopologyType } from '../../../foundation/enums/cabinets';
import { ReplyCode } from '../../../foundation/enums/replyCodes';
import { DeviceReportTag } from '../../../foundation/enums/reportTags';
import { tagSequence } from '../../../foundation/ids/tagSequence';
import { formatMessage } from '../../../foundation/messages/lookup';
import { keepOverReload } from '../../../foundation/storage/keepOverReload';
import { createAtom } from '../../../foundation/stores/atom';
import { getCurrentProjectId, readDeviceCanvasList } from '../../../foundation/stores/readDeviceSections';
import type { CanvasInfo, LedScreenShare, PlacedCabinet } from '../../../foundation/types/topology';
import { changeCanvases, changeWalls, fetchLedScreenList, readWalls } from '../../../screens/led/loadLedScreens';
import { findWallGuid, findWallObstacle } from '../../../screens/led/wallObstacle';
import { rereadScreens } from '../../../screens/model/loadScreens';
import { readScreen } from '../../../screens/stores/screenStore';

/** The ids of cabinets, by the serial number of their device. */
export type CabinetIds = ReadonlyMap<string, readonly number[]>;

/** One canvas of a device. */
export interface CanvasTarget {
  deviceSn: string;
  canvasId: number;
}

/** A canvas whose cables are yet to be sent. Each project has canvases of its own under the same ids. */
interface UnsentCanvas extends CanvasTarget {
  projectId: string | undefined;
}

const nameUnsent = ({ projectId, deviceSn, canvasId }: UnsentCanvas) => `${projectId}&${deviceSn}&${canvasId}`;

/**
 * The canvases whose cables have changed since the topology was last sent, by name. Those of a closed project are kept
 * until it is open again. @owner page
 */
export const unsentCanvasesAtom = createAtom<ReadonlyMap<string, UnsentCanvas>>('unsent-canvases', new Map());

export const restoreUnsentCanvases = keepOverReload(
  'unsent-canvases',
  unsentCanvasesAtom,
  (stored, now) => new Map([...stored, ...now]),
);

const noteUnsent = (canvases: readonly UnsentCanvas[]) =>
  unsentCanvasesAtom.set(
    new Map([...unsentCanvasesAtom.get(), ...canvases.map((one) => [nameUnsent(one), one] as const)]),
  );

/** Lists what has changed on a device in the open project, also canvases that have gone with their card since. */
const listChanged = (unsent: ReadonlyMap<string, UnsentCanvas>, sn: string) =>
  [...unsent.values()].filter(({ projectId, deviceSn }) => deviceSn === sn && projectId === getCurrentProjectId());

/** Lists the changed canvases that this device still has. */
export function listUnsentCanvases(unsent: ReadonlyMap<string, UnsentCanvas>, sn: string): CanvasTarget[] {
  const canvasIds = readDeviceCanvasList(sn).map(({ canvasID }) => canvasID);
  return listChanged(unsent, sn).filter(({ canvasId }) => canvasIds.includes(canvasId));
}

/** Gives cabinets as the `list` of a request, device by device. */
export const toTopologyList = (ids: CabinetIds) =>
  [...ids].map(([sn, cabinetIDs]) => ({ sn, cabinetIDs: [...cabinetIDs], netPortIDs: [], canvasIDs: [] }));

const selectionOf = (ids: CabinetIds) => ({ guidList: [], list: toTopologyList(ids) });

/** Lists the canvases that hold any of these cabinets. */
function listCanvasesOf(ids: CabinetIds): CanvasTarget[] {
  const shares = useLedScreenStore.getState().ledScreenList;
  return [...ids].flatMap(([sn, cabinetIds]) => {
    const wanted = new Set(cabinetIds);
    return shares
      .filter((share) => share.sn === sn)
      .flatMap(({ canvasInfoList }) => canvasInfoList)
      .filter(({ topologyList }) => topologyList.some(({ cabinetID }) => wanted.has(cabinetID)))
      .map(({ canvasID }) => ({ deviceSn: sn, canvasId: canvasID }));
  });
}

/** Lists how these cabinets lie on the wall, in a fixed order. */
const listPlacesOf = (ids: CabinetIds, shares: readonly LedScreenShare[]) =>
  shares
    .flatMap(({ sn, canvasInfoList }) =>
      canvasInfoList.flatMap(({ canvasID, topologyList }) =>
        topologyList.flatMap(({ cabinetID, cabinetPosition: { x, y }, angle }) =>
          ids.get(sn)?.includes(cabinetID) ? { name: `${sn} ${cabinetID}`, canvasID, x, y, angle } : [],
        ),
      ),
    )
    .toSorted((a, b) => a.name.localeCompare(b.name));

/** Describes where these canvases are and how the cabinets lie on them, by the shares of all screens. */
const describePlaces = (targets: readonly CanvasTarget[], shares: readonly LedScreenShare[]) =>
  targets.map(({ deviceSn, canvasId }) =>
    shares
      .flatMap(({ sn, canvasInfoList }) => (sn === deviceSn ? canvasInfoList : []))
      .filter(({ canvasID }) => canvasID === canvasId)
      .map(({ canvasIndex, topologyList }) => [
        canvasIndex,
        ...topologyList
          .map(({ cabinetID, cabinetPosition: { x, y }, angle = 0 }) => [cabinetID, x, y, angle].join())
          .toSorted(),
      ]),
  );

/** Says why a canvas must stay as it is now. Another console may lock its wall while cabinets are dragged here. */
function findCanvasObstacle({ deviceSn, canvasId }: CanvasTarget): string | undefined {
  const wall = readScreen(findWallGuid(deviceSn, canvasId));
  return wall && findWallObstacle(wall, deviceSn);
}

/** What a change is to bring about: `draw` shows it ahead. Of one that cannot be drawn so, `isDone` finds it. */
interface Outcome {
  draw?(): void;
  isDone?(shares: readonly LedScreenShare[]): boolean;
}

/**
 * Makes a change, and waits until the devices have taken it. The places that they tell are then to be those that it has
 * drawn.
 */
async function settle(
  sn: string,
  touched: readonly CanvasTarget[],
  send: () => Promise<ChangeReply>,
  { draw, isDone }: Outcome,
): Promise<boolean> {
  const [obstacle] = touched.flatMap((canvas) => findCanvasObstacle(canvas) ?? []);
  if (obstacle) {
    toast.info(obstacle);
    return false;
  }
  const projectId = getCurrentProjectId();
  const snList = touched.map(({ deviceSn }) => deviceSn);
  const answer = changeWalls(snList, send, draw);
  const { ledScreenList } = useLedScreenStore.getState();
  const guids = [...new Set(ledScreenList.map(({ guid }) => guid))];
  const shown = describePlaces(touched, ledScreenList);
  const failure = await confirmChange(
    answer,
    () => getScreenTopology({ guids }),
    // An empty answer tells nothing.
    (shares) => (shares?.length ? (isDone?.(shares) ?? isEqual(describePlaces(touched, shares), shown)) : undefined),
    () => readWalls(snList),
  );
  // A change that nobody knows of may have been made too, and its cables are then to be sent.
  if (!failure || failure.code === ReplyCode.failure) noteUnsent(touched.map((one) => ({ ...one, projectId })));
  if (!failure) return true;
  tellRefusal(sn, failure);
  // The devices' own state is read again, which takes back what was drawn ahead.
  await readWalls(snList);
  return false;
}

const changePlaces = (ids: CabinetIds, change: (place: PlacedCabinet) => PlacedCabinet | undefined) => {
  for (const [sn, cabinetIds] of ids) {
    const wanted = new Set(cabinetIds);
    changeCanvases(sn, (canvas) =>
      canvas.topologyList.some(({ cabinetID }) => wanted.has(cabinetID))
        ? {
            ...canvas,
            topologyList: canvas.topologyList.flatMap((place) =>
              wanted.has(place.cabinetID) ? (change(place) ?? []) : place,
            ),
          }
        : canvas,
    );
  }
};

/** Gives those of the chosen cabinets that are on a wall. Another console may have hung the others elsewhere since. */
export function listHanging(guid: string, chosen: CabinetIds): CabinetIds {
  const own = useLedScreenStore.getState().ledScreenList.filter((share) => share.guid === guid);
  const names = new Set(listPlacesOf(chosen, own).map(({ name }) => name));
  return new Map(
    [...chosen]
      .map(([sn, list]) => [sn, list.filter((id) => names.has(`${sn} ${id}`))] as const)
      .filter(([, list]) => list.length > 0),
  );
}

/** Changes those of the chosen cabinets that still hang on their wall. */
async function changeHanging(
  guid: string,
  chosen: CabinetIds,
  send: (ids: CabinetIds) => Promise<ChangeReply>,
  toOutcome: (ids: CabinetIds) => Outcome,
): Promise<boolean> {
  const ids = listHanging(guid, chosen);
  if (ids.size === 0) return true;
  return settle(findRefuser(ids.keys()), listCanvasesOf(ids), () => send(ids), toOutcome(ids));
}

/** Moves cabinets on their wall. */
export async function moveWallCabinets(guid: string, chosen: CabinetIds, by: Point): Promise<boolean> {
  const relativePosition = { x: Math.round(by.x), y: Math.round(by.y) };
  if (relativePosition.x === 0 && relativePosition.y === 0) return true;
  const toNewPlace = ({ cabinetPosition: { x, y }, ...place }: PlacedCabinet) => ({
    ...place,
    cabinetPosition: { x: x + relativePosition.x, y: y + relativePosition.y },
  });
  return changeHanging(
    guid,
    chosen,
    (ids) =>
      postScreenUpdateTopology([{ ...selectionOf(ids), relativePosition }], {
        seq: tagSequence.next(DeviceReportTag.cabinetMoveTag),
      }),
    (ids) => ({ draw: () => changePlaces(ids, toNewPlace) }),
  );
}

/** Takes cabinets off their wall. They stay connected and can be placed again. */
export const takeOffCabinets = (guid: string, chosen: CabinetIds): Promise<boolean> =>
  changeHanging(
    guid,
    chosen,
    (ids) => postScreenDeleteTopology(selectionOf(ids)),
    (ids) => ({ draw: () => changePlaces(ids, () => undefined) }),
  );

/** The cabinets that come onto one canvas. */
export interface CanvasPlaces {
  canvasId: number;
  places: readonly PlacedCabinet[];
}

/** Puts cabinets on canvases of their device, wherever they were before. The device takes all of it or nothing. */
export async function placeCabinets(sn: string, lists: readonly CanvasPlaces[]): Promise<boolean> {
  const filled = lists.filter(({ places }) => places.length > 0);
  if (filled.length === 0) return true;
  const ids = new Map([[sn, filled.flatMap(({ places }) => places.map(({ cabinetID }) => cabinetID))]]);
  const touched = [...filled.map(({ canvasId }) => ({ deviceSn: sn, canvasId })), ...listCanvasesOf(ids)];
  const wanted = new Set(ids.get(sn));
  const place = (canvas: CanvasInfo): CanvasInfo => {
    const others = canvas.topologyList.filter(({ cabinetID }) => !wanted.has(cabinetID));
    const added = filled.filter(({ canvasId }) => canvasId === canvas.canvasID).flatMap(({ places }) => places);
    if (added.length > 0) return { ...canvas, topologyList: [...others, ...added] };
    return others.length === canvas.topologyList.length ? canvas : { ...canvas, topologyList: others };
  };
  const body = filled.map(({ canvasId, places }) => ({
    sn,
    canvasIDs: [canvasId],
    topologyList: places.map(({ cabinetID, cabinetPosition }) => ({ cabinetID, cabinetPosition })),
  }));
  return settle(sn, touched, () => postScreenCabinetsTopology(body, { sn }), { draw: () => changeCanvases(sn, place) });
}

export type Angle = 0 | 90 | 180 | 270;

/**
 * Turns cabinets. The angle is that of the first one, a quarter turn on. The device works for a while before it
 * reports.
 */
export const rotateCabinets = (guid: string, chosen: CabinetIds, angle: Angle): Promise<boolean> =>
  changeHanging(
    guid,
    chosen,
    (ids) => postScreenCabinetRotation({ ...selectionOf(ids), angle }),
    (ids) => ({ isDone: (shares) => listPlacesOf(ids, shares).every((place) => (place.angle ?? 0) === angle) }),
  );

/** Wires cabinets anew, which also gives them new places. Nobody but the device knows which. */
export async function rewireCabinets(
  guid: string,
  chosen: CabinetIds,
  quickTopologyType: QuickTopologyType,
): Promise<boolean> {
  const { ledScreenList } = useLedScreenStore.getState();
  const isTaken = await changeHanging(
    guid,
    chosen,
    (ids) => postScreenQuickTopology({ ...selectionOf(ids), quickTopologyType }),
    (ids) => ({ isDone: (shares) => !isEqual(listPlacesOf(ids, shares), listPlacesOf(ids, ledScreenList)) }),
  );
  if (isTaken) await fetchLedScreenList();
  return isTaken;
}

/** Has canvases take the places of one another, in the order of the list. */
export async function swapCanvasMapping(sn: string, canvases: readonly CanvasInfo[]): Promise<boolean> {
  const data = canvases.map(({ canvasID }) => ({ canvasId: canvasID }));
  const touched = data.map(({ canvasId }) => ({ deviceSn: sn, canvasId }));
  const isDone = (shares: readonly LedScreenShare[]) => {
    const all = shares.flatMap((share) => (share.sn === sn ? share.canvasInfoList : []));
    const places = data.map(({ canvasId }) => all.find(({ canvasID }) => canvasID === canvasId)?.canvasIndex ?? -1);
    return places.every((place, at) => at === 0 || place > (places[at - 1] ?? -1));
  };
  const isTaken = await settle(sn, touched, () => putScreenCanvasMapping([{ sn, data }]), { isDone });
  // The device reports nothing of this.
  if (isTaken) await Promise.all([fetchLedScreenList(), rereadScreens(sn)]);
  return isTaken;
}

/** Sends the cables of these canvases. Each is an entry of its own, also among those of one device. */
export async function sendCanvasTargets(targets: readonly CanvasTarget[] | undefined): Promise<boolean> {
  if (!targets?.length) return true;
  const entries = targets.map(({ deviceSn, canvasId }) => ({ sn: deviceSn, canvasIDs: [canvasId] }));
  return changeOrTell(findRefuser(targets.map(({ deviceSn }) => deviceSn)), () => sendCanvasTopologyList(entries));
}

/** Has the changed canvases wired as they are drawn. They count as unsent until all of it has succeeded. */
export async function sendTopology(sn: string): Promise<boolean> {
  const unsent = unsentCanvasesAtom.get();
  const changed = new Set(listChanged(unsent, sn));
  if (!(await sendCanvasTargets(listUnsentCanvases(unsent, sn)))) return false;
  if (!(await changeOrTell(sn, () => postScreenTopologySend({ sn })))) return false;
  // A canvas that has changed again meanwhile was noted anew, and is still to be sent.
  unsentCanvasesAtom.set(new Map([...unsentCanvasesAtom.get()].filter(([, canvas]) => !changed.has(canvas))));
  const sent = formatMessage({ id: 'wall-topology-sent' });
  const [overloaded] = getOverloadedNetPorts([sn]);
  if (!overloaded) toast.success(sent);
  else {
    const { name, result } = overloaded;
    toast.warning(`${sent} ${formatMessage({ id: 'wall-ports-overloaded' }, { name, ports: result.join(', ') })}`);
  }
  return true;
}
