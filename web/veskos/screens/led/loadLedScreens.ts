import { keepIfEqual } from '../../../common/isEqual';
import { type Failure, isSuccess } from '../../api/client/serviceReply';
import { getScreenTopology } from '../../api/endpoints/screens';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { useLedScreenStore } from '../../api/stores/ledScreenStore';
import { atEnd } from '../../api/stores/owners';
import { deviceManager } from '../../device/core/DeviceManager';
import { isDeviceAcceptedForLoading } from '../../device/project/projectMembers';
import { changeEach, keepSame } from '../../device/reports/listChanges';
import { NewestValues } from '../../device/reports/NewestValues';
import { findReportUnderWay } from '../../device/reports/reportBus';
import { findUnanswered, holdRereadsUntil, untilAnswered } from '../../device/reread/drawnAhead';
import { DeviceType } from '../../foundation/enums/device';
import { ScreenType } from '../../foundation/enums/screen';
import { tagSequence } from '../../foundation/ids/tagSequence';
import type { DeviceSections } from '../../foundation/stores/deviceSections';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { watchFields, writeChangedFields } from '../../foundation/stores/storeFields';
import type { DeviceRecord } from '../../foundation/types/device';
import type { CanvasInfo, LedScreenShare, PlacedCabinet } from '../../foundation/types/topology';
import { stopAll } from '../../foundation/utils/stopAll';
import { changeScreenShares } from '../model/changeScreenShares';
import { rereadScreens } from '../model/loadScreens';
import { ReloadedData } from '../model/ReloadedData';
import { useScreenStore } from '../stores/screenStore';

/** Asks for the canvases that belong to no screen, in place of a screen's guid. A device lists them among its own. */
const NO_SCREEN = '';

let freeShares: readonly LedScreenShare[] = []; // @owner stores

const ledScreens = new ReloadedData({ load, clear });

export const fetchLedScreenList = () => ledScreens.reload();

const listShares = () => [...useLedScreenStore.getState().ledScreenList, ...freeShares];

const walls = new NewestValues<readonly LedScreenShare[]>({
  read: listShares,
  write: store,
  ask: () => atRest('', readSettledWalls),
  findUnanswered: () => Math.min(...listWallDevices().map((sn) => findUnanswered(sn) ?? Infinity)),
});

const listWallDevices = () => [...new Set(useLedScreenStore.getState().ledScreenList.map(({ sn }) => sn))];

/** Draws a change of the walls of these devices, and sends it. Until the answer no reading takes back what is drawn. */
export function changeWalls<Reply>(
  snList: readonly string[],
  send: () => Promise<Reply>,
  draw?: () => void,
): Promise<Reply> {
  // The request gets its number only after the drawing, which is thus known to be as new.
  const answer = Promise.resolve().then(send);
  holdRereadsUntil(snList, answer);
  draw?.();
  return answer;
}

/** Reads the walls as they are after all changes that are under way. Gives the reason when it has failed. */
export async function readSettledWalls(): Promise<Failure | undefined> {
  await untilAnswered(listWallDevices());
  return fetchLedScreenList();
}

/** Reads the walls anew, and the screens of these devices, whose records hold the canvases too. */
export const readWalls = (snList: readonly string[]) =>
  Promise.all([fetchLedScreenList(), ...[...new Set(snList)].map(rereadScreens)]);

const REST_MS = 400;
const restTimers = new Map<string, ReturnType<typeof setTimeout>>();

atEnd('device', (sn) => clearTimeout(restTimers.get(sn)));
// The next project or a backup may have another sub-screen by the same names, which would then be dimmed in place of its wall.
atEnd('project', () => useLedScreenStore.setState({ selectedSubScreens: new Map() }));
atEnd('contents', (sn) =>
  useLedScreenStore.setState(({ selectedSubScreens, ledScreenList }) => {
    const replaced = ledScreenList.filter((share) => share.sn === sn).map(({ guid }) => guid);
    return { selectedSubScreens: new Map([...selectedSubScreens].filter(([guid]) => !replaced.includes(guid))) };
  }),
);

function atRest(name: string, read: () => unknown): void {
  clearTimeout(restTimers.get(name));
  restTimers.set(name, setTimeout(read, REST_MS));
}

/** Reads the walls of a device once its reports have come to rest, however many there were. */
export const rereadWallAtRest = (sn: string): void => atRest(sn, () => readWalls([sn]));

/**
 * Keeps the LED screens loaded: reads them, and again when an LED screen or one of its devices comes or goes. Gives the
 * function that ends it.
 */
export function keepLedScreensLoaded(): () => void {
  let shown = describeLedScreens();
  function reloadIfChanged(): void {
    const before = shown;
    shown = describeLedScreens();
    if (shown === before) return;
    store(listShares());
    void fetchLedScreenList();
  }
  return stopAll(ledScreens.start(), watchFields(useScreenStore, ['screenList'], reloadIfChanged), () => {
    for (const timer of restTimers.values()) clearTimeout(timer);
    restTimers.clear();
  });
}

/** Changes the shares that this device has of LED screens. What is stored per device follows. */
export const changeLedShares = (sn: string, change: (share: LedScreenShare) => LedScreenShare): void =>
  walls.change(
    (shares) => changeEach(shares, (share) => (share.sn === sn && share.guid !== NO_SCREEN ? change(share) : share)),
    findReportUnderWay(),
  );

/** Changes the canvases of this device. The records of its screens hold them too. */
export function changeCanvases(sn: string, change: (canvas: CanvasInfo) => CanvasInfo): void {
  const changeAll = <Share extends { canvasInfoList?: CanvasInfo[] }>(share: Share): Share => {
    const { canvasInfoList = [] } = share;
    const changed = changeEach(canvasInfoList, change);
    return changed === canvasInfoList ? share : { ...share, canvasInfoList: [...changed] };
  };
  changeLedShares(sn, changeAll);
  changeScreenShares(sn, changeAll);
}

const listLedScreens = () =>
  useScreenStore.getState().screenList.filter(({ type, isSuperScreen }) => type === ScreenType.LED && !isSuperScreen);

const describeLedScreens = () =>
  JSON.stringify(listLedScreens().map(({ id, deviceList }) => [id, deviceList.map(({ sn, online }) => [sn, online])]));

async function load(_projectId: string, isCurrent: () => boolean): Promise<Failure | undefined> {
  const guids = listLedScreens().map(({ id }) => id);
  if (guids.length === 0 && !useDeviceListStore.getState().deviceList.some(mayDriveCabinets)) return undefined;
  const takeIn = walls.beginReading(tagSequence.next());
  const reply = await getScreenTopology({ guids: [...guids, NO_SCREEN] });
  if (!isSuccess(reply)) return reply;
  if (isCurrent()) takeIn(reply.data ?? []);
  return undefined;
}

function clear(): void {
  const had = freeShares;
  store([]);
  for (const { sn } of had) storeSection(sn, DeviceStoreKey.canvasList, []);
}

/** The shares of a screen that has been deleted meanwhile are left out. */
function store(shares: readonly LedScreenShare[]): void {
  const old = useLedScreenStore.getState().ledScreenList;
  const screens = listLedScreens();
  freeShares = shares.filter(({ guid }) => guid === NO_SCREEN);
  const ledScreenList = shares
    .filter(({ guid, sn }) => screens.some(({ id, deviceList }) => id === guid && deviceList.some((d) => d.sn === sn)))
    .map((share) =>
      keepIfEqual(
        old.find(({ guid, sn }) => guid === share.guid && sn === share.sn),
        share,
      ),
    );
  for (const sn of new Set([...old, ...ledScreenList, ...freeShares].map((share) => share.sn))) {
    const own = [...ledScreenList, ...freeShares].filter((share) => share.sn === sn);
    storeSection(
      sn,
      DeviceStoreKey.canvasList,
      own.flatMap(({ canvasInfoList }) => canvasInfoList),
    );
    storeSection(
      sn,
      DeviceStoreKey.subScreenList,
      own.flatMap(({ subScreenList }) => subScreenList),
    );
    if (own[0]) storeSection(sn, DeviceStoreKey.netPortList, own[0].netPortList);
    placeCabinets(sn, own);
  }
  writeChangedFields(useLedScreenStore, { ledScreenList: keepSame(old, ledScreenList) });
}

/** Whether a device may have cabinets. A switcher has no ports for them. */
const mayDriveCabinets = ({ type }: Pick<DeviceRecord, 'type'>) =>
  type === DeviceType.control || type === DeviceType.controlMerge;

function storeSection<Key extends DeviceStoreKey>(sn: string, key: Key, value: DeviceSections[Key]): void {
  if (!isDeviceAcceptedForLoading(sn)) return;
  const old = deviceManager.getDeviceStoreByKey(sn, key) as DeviceSections[Key] | undefined;
  deviceManager.updateDeviceStoreByKey(sn, key, keepIfEqual(old, value));
}

/**
 * Writes into the records of a device's cabinets where they are placed. A cabinet that is on no canvas has no place.
 */
function placeCabinets(sn: string, shares: readonly LedScreenShare[]): void {
  if (!isDeviceAcceptedForLoading(sn)) return;
  const places = new Map<number, PlacedCabinet>();
  for (const { canvasInfoList } of shares) {
    for (const { topologyList } of canvasInfoList) for (const place of topologyList) places.set(place.cabinetID, place);
  }
  deviceManager.deriveSection(sn, DeviceStoreKey.cabinetList, (list) =>
    'bcpList' in list
      ? list
      : changeEach(list, (cabinet) => {
          const { cabinetPosition, cabinetSize, angle, ...unplaced } = cabinet;
          const place = places.get(cabinet.cabinetID);
          if (!place) return cabinetPosition ? unplaced : cabinet;
          return keepIfEqual(cabinet, { ...cabinet, ...place });
        }),
  );
}
