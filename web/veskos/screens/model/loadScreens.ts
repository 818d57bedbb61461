import { type Failure, isSuccess } from '../../api/client/serviceReply';
import { getScreenNormalScreen, getScreenSuperScreen } from '../../api/endpoints/screens';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { deviceManager } from '../../device/core/DeviceManager';
import { isDeviceAcceptedForLoading } from '../../device/project/projectMembers';
import { tagSequence } from '../../foundation/ids/tagSequence';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useScreenStore } from '../stores/screenStore';
import { superScreens } from './changeScreenShares';
import { changeScreensAtOnce } from './followScreens';
import { ReloadedData } from './ReloadedData';

const screens = new ReloadedData({ load, clear });

export const keepScreensLoaded = () => screens.start();

export const fetchAllScreenList = () => screens.reload();

/** Reads the screens of one device again. */
export const rereadScreens = (sn: string) => deviceManager.reloadSections(sn, [DeviceStoreKey.screenList]);

async function load(projectId: string, isCurrent: () => boolean): Promise<Failure | undefined> {
  countFetches(1);
  try {
    return (await loadShares(projectId, isCurrent)) ?? (await loadSuperScreens(projectId, isCurrent));
  } finally {
    countFetches(-1);
  }
}

/** Each device gives its own shares too. But only the service knows those of a device that is offline or busy. */
async function loadShares(projectId: string, isCurrent: () => boolean): Promise<Failure | undefined> {
  const readings = useDeviceListStore
    .getState()
    .deviceList.map(({ sn }) => ({ sn, store: deviceManager.beginReading(sn, [DeviceStoreKey.screenList]) }));
  const reply = await getScreenNormalScreen({ projectId });
  if (!isSuccess(reply)) return reply;
  if (!isCurrent()) return undefined;
  const shares = reply.data.list.flatMap(({ deviceList }) => deviceList);
  changeScreensAtOnce(() => {
    for (const { sn, store } of readings.filter((reading) => isDeviceAcceptedForLoading(reading.sn))) {
      const own = shares.filter((share) => share.sn === sn).map(({ screenInfo }) => screenInfo);
      store({ screenList: own.sort((a, b) => a.screenId - b.screenId) });
    }
  });
  return undefined;
}

async function loadSuperScreens(projectId: string, isCurrent: () => boolean): Promise<Failure | undefined> {
  const takeIn = superScreens.beginReading(tagSequence.next());
  const reply = await getScreenSuperScreen({ projectId });
  if (!isSuccess(reply)) return reply;
  if (isCurrent()) takeIn(reply.data.list);
  return undefined;
}

/** Empties the lists that belong to no single device. The shares go with their devices. */
function clear(): void {
  useScreenStore.setState({ reportedSuperScreens: [], mosaicDrafts: {} });
}

const countFetches = (step: number) =>
  useScreenStore.setState((state) => ({ fetchingScreenListCount: state.fetchingScreenListCount + step }));
