import type { MenuProps } from 'antd';
import { getBoundingRect, isPointInRect } from '../../../../common/geometry/rectangles';
import type { Rectangle } from '../../../../common/geometry/shapes';
import { hasPart } from '../../../../common/isEqual';
import { toast } from '../../../../kit/toast/toast';
import { changeAndRead } from '../../../api/changes/confirmChange';
import { createOnce } from '../../../api/changes/createOnce';
import { tellRefusal } from '../../../api/changes/tellRefusal';
import type { ChangeReply, Failure } from '../../../api/client/serviceReply';
import { putScreenCabinetGroup } from '../../../api/endpoints/screens';
import {
  deleteScreenCabinetGroup,
  deleteScreenView,
  postScreenCabinetGroup,
  postScreenViewCreate,
  putScreenCabinetGroupRemove,
  putScreenLock,
} from '../../../api/endpoints/topology';
import { lasting } from '../../../api/stores/terms';
import { deviceManager } from '../../../device/core/DeviceManager';
import { findDeviceObstacle } from '../../../device/settings/deviceRules';
import { valueSetting } from '../../../device/settings/valueSetting';
import { nextUniqueName } from '../../../device/texts/names';
import { CabinetDisplayMode } from '../../../foundation/enums/cabinets';
import { OnOff } from '../../../foundation/enums/screen';
import { formatMessage, type MessageId } from '../../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { readDeviceScreenList } from '../../../foundation/stores/readDeviceSections';
import type { DeviceKey } from '../../../foundation/types/deviceKey';
import type { CabinetGroupRecord } from '../../../foundation/types/topology';
import { cabinetGroupsAtom, loadCabinetGroups } from '../../../screens/led/cabinetGroups';
import { setCabinetDisplayMode } from '../../../screens/led/cabinetSettings';
import { fetchLedScreenList } from '../../../screens/led/loadLedScreens';
import { changeScreenShares } from '../../../screens/model/changeScreenShares';
import { readScreen } from '../../../screens/stores/screenStore';
import type { WallHit } from '../diagram/WallDiagram';
import { findSubScreen, isEmptyPlace, type WallCabinet, type WallCanvas, type WallScene } from '../diagram/wallScene';
import { cabinetModelsAtom, changeCabinetModel, nameCabinetModel } from '../edit/cabinetModel';
import { createEmptyPlaces, removeEmptyPlaces } from '../edit/emptyPlaces';
import { mayTakeOff, type WallPart } from '../edit/mayChangeWall';
import {
  type Angle,
  type CanvasPlaces,
  placeCabinets,
  rotateCabinets,
  swapCanvasMapping,
  takeOffCabinets,
} from '../edit/wallEdits';
import { selectOnWall, toCabinetIds } from '../edit/wallSelection';
import type { OpenWall } from './useOpenWall';

/** The names of what can be done with cabinets. */
export enum TopologyEditOperation {
  selectOfBoxs = 'select-of-boxs',
  changeBoxModel = 'change-box-model',
  selectTypeBoxs = 'select-type-boxs',
  blackScreen = 'black-screen',
  freeze = 'freeze',
  changePosition = 'change-position',
  boxCombination = 'box-combination',
  ungroup = 'ungroup',
  addToGroup = 'add-to-group',
  delete = 'delete',
  deleteConnection = 'deleteConnection',
  copy = 'copy',
  paste = 'paste',
}

const Operation = TopologyEditOperation;
const QUARTER_TURN = 90;
const FULL_TURN = 360;
const GROUP_COLOURS = ['#3D8BFF', '#00B3A4', '#B36BFF', '#FF8A3D', '#FF5C93', '#8BC34A'];

/** The rectangles of the copied cabinets, relative to the corner of them all. @owner page */
let copied: readonly Rectangle[] = [];

export function copyCabinets(cabinets: readonly WallCabinet[]): void {
  const { x, y } = getBoundingRect(cabinets);
  copied = cabinets.map((one) => ({ x: one.x - x, y: one.y - y, width: one.width, height: one.height }));
}

/**
 * Pastes the copied cabinets as empty places, since a cabinet itself cannot be copied. Without a point they go to the
 * right of the wall.
 */
export async function pasteCabinets({ guid, scene }: OpenWall, at?: WallHit['point']): Promise<void> {
  const canvas = (at && scene.canvases.find((one) => isPointInRect(at, one))) ?? scene.canvases[0];
  if (!canvas || copied.length === 0) return;
  const used = getBoundingRect(scene.cabinets);
  const corner = at ?? (scene.cabinets.length > 0 ? { x: used.x + used.width, y: used.y } : canvas);
  const offset = { x: Math.round(corner.x - canvas.x), y: Math.round(corner.y - canvas.y) };
  await createEmptyPlaces(
    guid,
    canvas.key,
    copied.map((rect) => ({ ...rect, x: rect.x + offset.x, y: rect.y + offset.y })),
  );
}

/** Asks before cabinets leave a wall that the audience sees. Empty places show nothing and need no question. */
const mayDelete = (wall: WallPart, cabinets: readonly WallCabinet[]): Promise<boolean> =>
  mayTakeOff(wall, cabinets.filter((one) => !isEmptyPlace(one)).length);

export async function deleteSelected(wall: WallPart, selected: readonly WallCabinet[]) {
  if (!(await mayDelete(wall, selected))) return;
  selectOnWall([]);
  await removeEmptyPlaces(selected.filter(isEmptyPlace).map(({ key }) => key));
  await takeOffCabinets(wall.guid, toCabinetIds(selected));
}

/** Takes a cabinet and all behind it on the cable off the wall. Their places stay behind empty. */
async function cutChain(wall: OpenWall, cabinet: WallCabinet): Promise<void> {
  const { guid, scene } = wall;
  const chain = scene.chains.find(({ cabinets }) => cabinets.includes(cabinet))?.cabinets ?? [];
  const rest = chain.slice(chain.indexOf(cabinet));
  if (!(await mayDelete(wall, rest)) || !(await takeOffCabinets(guid, toCabinetIds(rest)))) return;
  for (const canvas of scene.canvases) {
    const places = rest.filter(({ canvasKey }) => canvasKey === canvas.key);
    if (places.length > 0)
      await createEmptyPlaces(
        guid,
        canvas.key,
        places.map((one) => relativeTo(one, canvas)),
      );
  }
}

const relativeTo = ({ x, y, width, height }: Rectangle, canvas: WallCanvas): Rectangle => ({
  width,
  height,
  x: x - canvas.x,
  y: y - canvas.y,
});

/** Has two cabinets of a device exchange their places. */
async function swapPlaces({ scene }: OpenWall, [first, second]: readonly WallCabinet[]): Promise<void> {
  if (!first || !second) return;
  const put = ({ cabinetID, width, height, angle }: WallCabinet, place: WallCabinet): CanvasPlaces[] => {
    const canvas = scene.canvases.find(({ key }) => key === place.canvasKey);
    if (!canvas || cabinetID === undefined) return [];
    const { x, y } = relativeTo(place, canvas);
    const placed = { cabinetID, angle, cabinetPosition: { x, y }, cabinetSize: { width, height } };
    return [{ canvasId: canvas.canvasID, places: [placed] }];
  };
  await placeCabinets(first.sn, [...put(first, second), ...put(second, first)]);
}

/** Confirms a change of what nobody reports, reads that again, and tells why when the change was not made. */
async function changeUnreported(
  sn: string,
  answer: Promise<ChangeReply>,
  read: () => Promise<Failure | undefined>,
  isDone: () => boolean,
): Promise<void> {
  const failure = await changeAndRead(answer, read, isDone);
  if (failure) tellRefusal(sn, failure);
}

const findShare = ({ sn, id }: DeviceKey<string>) => readDeviceScreenList(sn).find(({ guid }) => guid === id);

/** Changes the lock of a wall on one device, by the guid of the screen. */
const changeWallLock = valueSetting<OnOff, string>({
  source: DeviceStoreKey.screenList,
  read: (key) => findShare(key) && (findShare(key)?.lock ?? OnOff.off),
  draw(edits) {
    for (const { sn, id, value: lock } of edits)
      changeScreenShares(sn, (share) => (share.guid === id ? { ...share, lock } : share));
  },
  isSentAlone: true,
  send: ([{ id, value: lock }], { sn }) =>
    putScreenLock({ screenId: findShare({ sn, id })?.screenId ?? 0, lock }, { sn, screenGuid: id }),
});

/** Locks or unlocks a wall. Each device locks its own part only, so all of them are told. */
export const toggleWallLock = ({ guid, isLocked }: Pick<OpenWall, 'guid' | 'isLocked'>) =>
  changeWallLock(
    (readScreen(guid)?.deviceList ?? []).map(({ sn }) => ({ sn, id: guid })),
    () => (isLocked ? OnOff.off : OnOff.on),
  );

interface Command {
  key: string;
  labelId: MessageId;
  isOffered: boolean;
  /** What bars the command, or an empty text. Left out where all that bars changes of the wall does. */
  ownObstacle?: string;
  run(): unknown;
}

/**
 * What a menu was opened on, by key. By the time of the click a report may have come, and the same point of the wall
 * then shows something else.
 */
export interface MenuPlace extends Pick<WallHit, 'point'> {
  cabinetKey?: string;
  subScreenKey?: string;
  canvasKey?: string;
}

export const toMenuPlace = (scene: WallScene, { point, cabinet }: Pick<WallHit, 'point' | 'cabinet'>): MenuPlace => ({
  point,
  cabinetKey: cabinet?.key,
  subScreenKey: findSubScreen(scene, point)?.key,
  canvasKey: scene.canvases.find((one) => isPointInRect(point, one))?.key,
});

/** Lists what can be done with the selected cabinets, and with what the menu was opened on. */
export function listWallCommands(
  wall: OpenWall,
  selected: readonly WallCabinet[],
  { point, cabinetKey = '', subScreenKey, canvasKey }: MenuPlace,
): MenuProps['items'] {
  const { guid, sn, scene, obstacle } = wall;
  const cabinet = scene.find(cabinetKey);
  const cabinets = selected.filter((one) => !isEmptyPlace(one));
  const ids = cabinets.flatMap(({ cabinetID }) => cabinetID ?? []);
  const record = cabinet?.record;
  // One without power or cable has no record, and says nothing of what the others show.
  const records = cabinets.flatMap((one) => one.record ?? []);
  const isOn = (mode: CabinetDisplayMode) =>
    records.length > 0 && records.every(({ cabinetDisplayParam }) => cabinetDisplayParam.displayMode === mode);
  // Each device numbers its own cabinets and groups.
  const isOwnGroup = (group: CabinetGroupRecord) => group.guid === guid && group.deviceSn === sn;
  const isTouched = (group: CabinetGroupRecord) => group.cabinetIDs.some((id) => ids.includes(id));
  const holdsAll = (group: CabinetGroupRecord) => ids.every((id) => group.cabinetIDs.includes(id));
  const groups = wall.groups.filter(isOwnGroup);
  const touched = groups.filter(isTouched);
  const others = groups.filter((group) => !touched.includes(group));
  const chain = scene.chains.find((one) => cabinet && one.cabinets.includes(cabinet))?.cabinets ?? [];
  const canvas = scene.canvases.find(({ key }) => key === canvasKey);
  const subScreen = scene.areas.find(({ key }) => key === subScreenKey);
  /** Changes groups as the device has them now. Another console may have changed them, and no report tells of that. */
  async function regroup(
    isDone: (all: readonly CabinetGroupRecord[]) => boolean,
    request: (all: readonly CabinetGroupRecord[]) => Promise<ChangeReply> | undefined,
  ): Promise<void> {
    const isSame = lasting(sn);
    const read = () => loadCabinetGroups(guid);
    const listOwn = () => cabinetGroupsAtom.get().filter(isOwnGroup);
    const failure = await read();
    if (failure) return tellRefusal(sn, failure);
    const answer = isSame() ? request(listOwn()) : undefined;
    if (answer) await changeUnreported(sn, answer, read, () => isDone(listOwn()));
  }
  const listSubScreens = () => deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.subScreenList) ?? [];
  const cardOf = ({ canvasKey, sn: owner }: WallCabinet) =>
    `${owner} ${scene.canvases.find(({ key }) => key === canvasKey)?.slotID}`;
  const setMode = (mode: CabinetDisplayMode) => () =>
    setCabinetDisplayMode(records, sn, isOn(mode) ? CabinetDisplayMode.Normal : mode);

  // The lock keeps the layout, and not what the cabinets show.
  const deviceObstacleId = findDeviceObstacle('rescue', sn);
  const deviceObstacle = deviceObstacleId ? formatMessage({ id: deviceObstacleId }) : '';

  const commands: (Command | undefined)[] = [
    {
      key: Operation.selectOfBoxs,
      labelId: 'led-screen-selector-port',
      isOffered: chain.length > 0,
      ownObstacle: '',
      run: () => selectOnWall(chain),
    },
    {
      key: Operation.selectTypeBoxs,
      labelId: 'led-screen-selector-model',
      isOffered: Boolean(record),
      ownObstacle: '',
      run: () =>
        selectOnWall(
          scene.cabinets.filter((one) => one.record?.cabinetBaseInfo.modelName === record?.cabinetBaseInfo.modelName),
        ),
    },
    undefined,
    {
      key: Operation.blackScreen,
      isOffered: cabinets.length > 0,
      run: setMode(CabinetDisplayMode.Black),
      ownObstacle: deviceObstacle,
      labelId: isOn(CabinetDisplayMode.Black) ? 'wall-end-black' : 'screen-led-cabinet-screen-blank',
    },
    {
      key: Operation.freeze,
      isOffered: cabinets.length > 0,
      run: setMode(CabinetDisplayMode.Frozen),
      ownObstacle: deviceObstacle,
      labelId: isOn(CabinetDisplayMode.Frozen) ? 'wall-end-freeze' : 'top-toolbar-freeze',
    },
    {
      key: 'rotate',
      labelId: 'screen-led-cabinet-rotate',
      isOffered: cabinets.length > 0,
      run: () =>
        rotateCabinets(guid, toCabinetIds(cabinets), (((cabinets[0]?.angle ?? 0) + QUARTER_TURN) % FULL_TURN) as Angle),
    },
    {
      key: Operation.changePosition,
      labelId: 'wall-swap-places',
      isOffered: cabinets.length === 2 && new Set(cabinets.map(cardOf)).size === 1,
      run: () => swapPlaces(wall, cabinets),
    },
    undefined,
    {
      key: Operation.boxCombination,
      labelId: 'wall-group',
      isOffered: cabinets.length > 0,
      run: () =>
        regroup(
          (all) => all.some((one) => one.cabinetIDs.length === ids.length && holdsAll(one)),
          () => {
            const all = cabinetGroupsAtom.get().filter((group) => group.guid === guid);
            const color = GROUP_COLOURS[all.length % GROUP_COLOURS.length] ?? '';
            const name = nextUniqueName(all, 'name', formatMessage({ id: 'screen-led-cabinet-group' }), ' ');
            return postScreenCabinetGroup([{ deviceSn: sn, guid, name, color, cabinetIDs: ids }], { sn });
          },
        ),
    },
    {
      key: Operation.ungroup,
      labelId: 'wall-ungroup',
      isOffered: touched.length > 0,
      run: () =>
        regroup(
          (all) => !all.some(isTouched),
          (all) => {
            const now = all.filter(isTouched);
            const isWhole = now.every((group) => group.cabinetIDs.every((id) => ids.includes(id)));
            if (now.length === 0) return undefined;
            if (isWhole) {
              return deleteScreenCabinetGroup(
                now.map(({ groupId }) => ({ groupId })),
                { sn },
              );
            }
            const leaving = now.map(({ groupId, cabinetIDs }) => ({
              groupId,
              cabinetIDs: cabinetIDs.filter((id) => ids.includes(id)),
            }));
            return putScreenCabinetGroupRemove(leaving, { sn });
          },
        ),
    },
    undefined,
    {
      key: 'sub-screen-add',
      labelId: 'sub-screen-add',
      isOffered: cabinets.length > 0,
      async run() {
        const corner = getBoundingRect(scene.canvases);
        const area = getBoundingRect(cabinets);
        const window = { ...area, x: area.x - corner.x, y: area.y - corner.y };
        const known = listSubScreens().map(({ id }) => id);
        const isMade = () => listSubScreens().some((one) => !known.includes(one.id) && hasPart(one.window, window));
        const send = () => postScreenViewCreate({ screenGuid: guid, window }, { sn, screenGuid: guid });
        const what = `${sn} ${guid} ${JSON.stringify(window)}`;
        const { failure } = await createOnce(what, send, fetchLedScreenList, isMade);
        if (failure) tellRefusal(sn, failure);
      },
    },
    {
      key: 'sub-screen-delete',
      labelId: 'wall-delete-sub-screen',
      isOffered: Boolean(subScreen),
      async run() {
        const id = Number(subScreen?.key.split('&')[1]);
        const isGone = () => listSubScreens().every((one) => one.id !== id);
        await changeUnreported(sn, deleteScreenView({ id }, { sn, screenGuid: guid }), fetchLedScreenList, isGone);
      },
    },
    {
      key: 'swap-canvases',
      labelId: 'wall-swap-canvases',
      isOffered: Boolean(canvas) && scene.canvases.length > 1,
      run() {
        const inOrder = wall.shares
          .flatMap(({ canvasInfoList }) => canvasInfoList)
          .toSorted((a, b) => a.canvasIndex - b.canvasIndex);
        const at = inOrder.findIndex(({ canvasID }) => canvasID === canvas?.canvasID);
        const next = inOrder[(at + 1) % inOrder.length];
        const own = inOrder[at];
        // The canvases are named in the order of the places that they take.
        return own && next && swapCanvasMapping(sn, at + 1 < inOrder.length ? [next, own] : [own, next]);
      },
    },
    undefined,
    {
      key: Operation.deleteConnection,
      labelId: 'top-toolbar-disconnectLink',
      isOffered: Boolean(record),
      run: () => cabinet && cutChain(wall, cabinet),
    },
    {
      key: Operation.copy,
      labelId: 'top-toolbar-copy',
      isOffered: selected.length > 0,
      ownObstacle: '',
      run: () => copyCabinets(selected),
    },
    {
      key: Operation.paste,
      labelId: 'wall-paste',
      isOffered: copied.length > 0,
      run: () => pasteCabinets(wall, point),
    },
    {
      key: Operation.delete,
      labelId: 'common-delete',
      isOffered: selected.length > 0,
      run: () => deleteSelected(wall, selected),
    },
  ];
  const items = commands.flatMap((command, at): NonNullable<MenuProps['items']> => {
    if (!command) return [{ type: 'divider', key: `divider-${at}` }];
    const { key, labelId, isOffered, ownObstacle: title = obstacle, run } = command;
    if (!isOffered) return [];
    const label = formatMessage({ id: labelId });
    return [{ key, label, title: title || undefined, disabled: Boolean(title), onClick: () => void run() }];
  });
  const toGroup = others.map((group) => ({
    key: `${Operation.addToGroup} ${group.groupId}`,
    label: group.name,
    // The request takes whole groups. One without its name and colour might lose them.
    onClick: () =>
      void regroup(
        (all) => all.some((one) => one.groupId === group.groupId && holdsAll(one)),
        (all) => {
          const now = all.find(({ groupId }) => groupId === group.groupId) ?? group;
          return putScreenCabinetGroup([{ ...now, cabinetIDs: [...new Set([...now.cabinetIDs, ...ids])] }], { sn });
        },
      ),
  }));
  if (toGroup.length > 0 && ids.length > 0) {
    const at = items.findIndex((item) => item?.key === Operation.boxCombination) + 1;
    items.splice(at, 0, {
      key: Operation.addToGroup,
      label: formatMessage({ id: 'wall-add-to-group' }),
      disabled: Boolean(obstacle),
      children: toGroup,
    });
  }
  const models = cabinetModelsAtom.get().filter((entry) => entry.sn === sn);
  if (models.length > 0 && ids.length > 0) {
    const targets = ids.map((cabinetID) => ({ sn, cabinetID }));
    items.splice(items.findIndex((item) => item?.key === Operation.selectTypeBoxs) + 1, 0, {
      key: Operation.changeBoxModel,
      label: formatMessage({ id: 'wall-change-model' }),
      disabled: Boolean(obstacle),
      children: models.map((entry) => ({
        key: `${Operation.changeBoxModel} ${entry.id}`,
        label: nameCabinetModel(entry),
        onClick: () => void changeCabinetModel(entry, targets, guid),
      })),
    });
  }
  return withoutLooseDividers(items);
}

/** Leaves out the dividers that do not stand between two entries. */
function withoutLooseDividers(items: NonNullable<MenuProps['items']>): MenuProps['items'] {
  const isDivider = (item: (typeof items)[number] | undefined) =>
    item !== null && item !== undefined && 'type' in item && item.type === 'divider';
  const first = items.findIndex((item) => !isDivider(item));
  return items.filter(
    (item, at) => !isDivider(item) || (at > first && at < items.length - 1 && !isDivider(items[at + 1])),
  );
}

export const tellNoPortGroup = () => toast.info(formatMessage({ id: 'connect-info' }));
