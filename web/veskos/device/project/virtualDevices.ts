import { isEqual } from '../../../common/isEqual';
import { sendOnce } from '../../api/changes/confirmChange';
import { tellRefusal } from '../../api/changes/tellRefusal';
import { type Failure, failedReply } from '../../api/client/serviceReply';
import { postVirtualClose } from '../../api/endpoints/virtualDevices';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { useProjectDeviceStore } from '../../api/stores/projectDevices';
import { ConfigManage } from '../../foundation/config/runtimeConfig';
import { DeviceOnlineState, type ModelId } from '../../foundation/enums/device';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { logger } from '../../foundation/logging/logger';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import { createAtom } from '../../foundation/stores/atom';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import type { DeviceRecord } from '../../foundation/types/device';
import { deviceManager } from '../core/DeviceManager';
import { findDevices } from './findDevices';
import { addDevicesToProject } from './projectActions';
import { removeVirtualDeviceFolders } from './virtualDeviceFolders';
import {
  changeVirtualDevices,
  choosePort,
  createVirtualDevice,
  findVirtualDevice,
  loadVirtualDevices,
  toConnectUrl,
} from './virtualDeviceList';

/** How long a virtual device may take to answer after its program was started. */
const START_LIMIT_MS = 30_000;
const CLOSE_LIMIT_MS = 5000;
/** How often the list of devices is read meanwhile, because not every service reports a device that has just come. */
const LOOK_AGAIN_MS = 1000;

/** The serial numbers of the virtual devices that are being started. @owner request */
export const startingDevicesAtom = createAtom<readonly string[]>('starting-virtual-devices', []);

const isOnline = (sn: string) => readDeviceBaseInfo(sn)?.online === DeviceOnlineState.online;
const getDataFolder = () => ConfigManage.getCfg()?.productName ?? 'Vesko';

/**
 * Tells the shell which virtual devices are online, and keeps what is stored of them up to date. The shell ends their
 * programs when the console quits, also those that an earlier shell has started. Returns a function that stops this.
 */
export function followVirtualDevices(): () => void {
  let sent: object[] = [];

  function tellShell(devices: readonly DeviceRecord[]): void {
    const entries = devices
      // Another console of this machine may have given its own device the same address, and still needs it.
      .filter(({ sn, online }) => online === DeviceOnlineState.online && findVirtualDevice(sn))
      .map(({ sn, ip, port, deviceName, modelId }) => {
        return { sn, ip, port, deviceName, modelId, connectUrl: toConnectUrl(port) };
      });
    if (isEqual(sent, entries)) return;
    sent = entries;
    const timeNow = Date.now();
    window.desktopBridge
      ?.sendVirtualDevices(entries.map((entry) => ({ ...entry, timeNow })))
      .catch((error) => logger.error('[virtualDevices] the shell does not take the list', error));
  }

  // Virtual devices that are off are missing in the service's list, so the stored ones are added.
  void loadVirtualDevices().then((list) => list.length > 0 && void findDevices());
  return useDeviceListStore.subscribe(({ virtualDeviceList }, before) => {
    if (virtualDeviceList === before.virtualDeviceList) return;
    tellShell(virtualDeviceList);
    void changeVirtualDevices((list) => list.map((stored) => withNews(stored, virtualDeviceList)));
  });
}

/** Gives a stored record what is new. Only what the page shows of a device that is off counts. */
function withNews(stored: DeviceRecord, devices: readonly DeviceRecord[]): DeviceRecord {
  const now = devices.find(({ sn }) => sn === stored.sn);
  const isNews = now && (now.deviceName !== stored.deviceName || !isEqual(now.projectInfo, stored.projectInfo));
  return isNews ? { ...now, port: stored.port } : stored;
}

/** Makes a virtual device in the open project. It is listed at once, and starts. */
export async function addVirtualDevice(modelId: ModelId, name: string): Promise<Failure | undefined> {
  await loadVirtualDevices();
  const identify = useProjectDeviceStore.getState().project?.identify ?? '';
  const device = createVirtualDevice(modelId, name, identify);
  await changeVirtualDevices((list) => [...list, device]);
  const failure = await findDevices();
  if (failure) {
    // The failed device is removed, because a second try would make a second one.
    await changeVirtualDevices((list) => list.filter(({ sn }) => sn !== device.sn));
    return failure;
  }
  void startVirtualDevice(device.sn);
  return undefined;
}

/** Starts the program that plays a device, unless it runs. The operator is told when that fails. */
export async function startVirtualDevice(sn: string, limitMs = START_LIMIT_MS): Promise<boolean> {
  if (isOnline(sn)) return true;
  if (startingDevicesAtom.get().includes(sn)) return false;
  startingDevicesAtom.set([...startingDevicesAtom.get(), sn]);
  try {
    const obstacle = await launch(sn, limitMs);
    if (obstacle) tellRefusal(sn, failedReply(), formatMessage({ id: obstacle }));
    return !obstacle;
  } finally {
    startingDevicesAtom.set(startingDevicesAtom.get().filter((other) => other !== sn));
  }
}

async function launch(sn: string, limitMs: number): Promise<MessageId | undefined> {
  const device = findVirtualDevice(sn);
  if (!device) return 'virtual-device-no-program';
  const { ip, port, modelId, deviceName, joins } = device;
  const params = {
    modelId,
    sn,
    ip,
    port,
    deviceName,
    // Only a new device is given its project. Another console may have taken an older one out of it.
    ...(joins && { projectInfo: { identify: joins } }),
    connectUrl: toConnectUrl(port),
    dataPathPrefix: getDataFolder(),
  };
  const answer = await window.desktopBridge?.executeServerProgram({ params }).catch(() => undefined);
  if (answer?.code !== 0) return 'virtual-device-no-program';

  if (!(await untilOnline(sn, true, limitMs))) {
    // Another port is chosen, because something else may have this one.
    await changeVirtualDevices((list) =>
      list.map((known) => (known.sn === sn ? { ...known, port: choosePort(port) } : known)),
    );
    return 'virtual-device-no-answer';
  }
  // A new device is put into the project here as well, because not every server does so. When that project has been
  // closed meanwhile, a later start does it.
  const isElsewhere = readDeviceBaseInfo(sn)?.projectInfo.identify !== joins;
  const isOpen = useProjectDeviceStore.getState().project?.identify === joins;
  const later = isElsewhere && !isOpen ? joins : undefined;
  await changeVirtualDevices((list) => list.map((known) => (known.sn === sn ? { ...known, joins: later } : known)));
  if (joins && isElsewhere && isOpen) {
    const failure = await addDevicesToProject([sn]);
    if (failure) tellRefusal(sn, failure);
  }
  return undefined;
}

/** Shuts a virtual device down. It keeps its show for the next start. */
export async function closeVirtualDevice(sn: string): Promise<Failure | undefined> {
  const failure = await sendOnce(postVirtualClose({}, { sn }));
  if (failure && failure.code !== ReplyCode.failure) return failure;
  // Its program may end before it has answered, so whether it is off decides.
  return (await untilOnline(sn, false, CLOSE_LIMIT_MS)) ? undefined : (failure ?? failedReply('still online'));
}

/** Deletes a virtual device with its show. */
export async function deleteVirtualDevice(sn: string): Promise<Failure | undefined> {
  const device = findVirtualDevice(sn);
  if (!device) return undefined;
  const failure = isOnline(sn) ? await closeVirtualDevice(sn) : undefined;
  if (failure) return failure;
  const isClean = await removeVirtualDeviceFolders(sn, device.modelId, getDataFolder()).catch(() => false);
  await changeVirtualDevices((list) => list.filter((other) => other.sn !== sn));
  deviceManager.removeDevice(sn);
  if (!isClean) tellRefusal(sn, failedReply(), formatMessage({ id: 'virtual-device-not-deleted' }));
  return findDevices();
}

/** Waits until a device is online, or no longer is. Gives false when that takes too long. */
function untilOnline(sn: string, wanted: boolean, limitMs: number): Promise<boolean> {
  return new Promise((resolve) => {
    const look = () => isOnline(sn) === wanted && end(true);
    const stop = useDeviceListStore.subscribe(look);
    const timer = setInterval(() => void findDevices(), LOOK_AGAIN_MS);
    const limit = setTimeout(() => end(isOnline(sn) === wanted), limitMs);
    function end(isDone: boolean): void {
      stop();
      clearInterval(timer);
      clearTimeout(limit);
      resolve(isDone);
    }
    look();
  });
}
