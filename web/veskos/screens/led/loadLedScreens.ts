import { keepIfEqual } from '../../../common/isEqual';
import { type Failure, isSuccess } from '../../api/client/serviceReply';
import { getScreenTopology } from '../../api/endpoints/screens';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { useLedScreenStore } from '../../api/stores/ledScreenStore';
import { deviceManager } from '../../device/core/DeviceManager';
import { isDeviceAcceptedForLoading } from '../../device/project/projectMembers';
import { keepSame } from '../../device/reports/listChanges';
import { DeviceType } from '../../foundation/enums/device';
import { ScreenType } from '../../foundation/enums/screen';
import type { DeviceSections } from '../../foundation/stores/deviceSections';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { watchFields, writeChangedFields } from '../../foundation/stores/storeFields';
import type { DeviceRecord } from '../../foundation/types/device';
import type { LedScreenShare } from '../../foundation/types/topology';
import { stopAll } from '../../foundation/utils/stopAll';
import { ReloadedData } from '../model/ReloadedData';
import { useScreenStore } from '../stores/screenStore';

/** Asks for the canvases of all devices that belong to no screen. A device lists them among its own. */
const NO_SCREEN = '';

const ledScreens = new ReloadedData({ load, clear: () => store([]) });

export const fetchLedScreenList = () => ledScreens.reload();

/** Also reads again when an LED screen or one of its devices comes or goes. Gives the function that ends it. */
export function keepLedScreensLoaded(): () => void {
  let shown = describeLedScreens();
  function reloadIfChanged(): void {
    const before = shown;
    shown = describeLedScreens();
    if (shown === before) return;
    store(useLedScreenStore.getState().ledScreenList);
    void fetchLedScreenList();
  }
  return stopAll(ledScreens.start(), watchFields(useScreenStore, ['screenList'], reloadIfChanged));
}

const listLedScreens = () =>
  useScreenStore.getState().screenList.filter(({ type, isSuperScreen }) => type === ScreenType.LED && !isSuperScreen);

const describeLedScreens = () =>
  JSON.stringify(listLedScreens().map(({ id, deviceList }) => [id, deviceList.map(({ sn, online }) => [sn, online])]));

async function load(_projectId: string, isCurrent: () => boolean): Promise<Failure | undefined> {
  const guids = listLedScreens().map(({ id }) => id);
  if (guids.length === 0 && !useDeviceListStore.getState().deviceList.some(mayDriveCabinets)) return undefined;
  const reply = await getScreenTopology({ guids: [...guids, NO_SCREEN] });
  if (!isSuccess(reply)) return reply;
  if (isCurrent()) store(reply.data ?? []);
  return undefined;
}

/** The shares of a screen that has been deleted meanwhile are left out. */
function store(shares: readonly LedScreenShare[]): void {
  const old = useLedScreenStore.getState().ledScreenList;
  const screens = listLedScreens();
  const freeShares = shares.filter(({ guid }) => guid === NO_SCREEN);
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
  }
  writeChangedFields(useLedScreenStore, { ledScreenList: keepSame(old, ledScreenList) });
}

/** A switcher has no ports for cabinets. */
const mayDriveCabinets = ({ type }: Pick<DeviceRecord, 'type'>) =>
  type === DeviceType.control || type === DeviceType.controlMerge;

function storeSection<Key extends DeviceStoreKey>(sn: string, key: Key, value: DeviceSections[Key]): void {
  if (!isDeviceAcceptedForLoading(sn)) return;
  const old = deviceManager.getDeviceStoreByKey(sn, key) as DeviceSections[Key] | undefined;
  deviceManager.updateDeviceStoreByKey(sn, key, keepIfEqual(old, value));
}
