import { isSuccess, type ServiceReply } from '../../api/client/serviceReply';
import { getVideoStationBinding, getVideoStationClientBinding } from '../../api/endpoints/stationRequests';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { OrlanMiniControlModel } from '../../api/stores/miniControlStore';
import { serviceConnectionAtom } from '../../api/stores/serviceConnection';
import { DeviceInspection } from '../../api/stores/taskProgress';
import { ConfigManage } from '../../foundation/config/runtimeConfig';
import { DeviceBusinessState, DeviceOnlineState, ModelId } from '../../foundation/enums/device';
import { logger } from '../../foundation/logging/logger';
import type { DeviceRecord } from '../../foundation/types/device';
import { stopAll } from '../../foundation/utils/stopAll';
import type { MiniBindingConfig } from '../../worker/modelTypes';
import { Retry } from '../core/Retry';

const { businessFree } = DeviceBusinessState;

type SmallDevice = Pick<DeviceRecord, 'sn' | 'online'>;

const listSmallDevices = (devices: readonly DeviceRecord[] = useDeviceListStore.getState().allDeviceList) =>
  devices.filter(({ modelId }) => modelId === ModelId.OrlanMini);

/** The binding of a small console to a computer. An empty id means nobody, also while this computer has none itself. */
export const toPcBinding = (sn: string, uuid: string): NonNullable<MiniBindingConfig['pcBinding']> => ({
  sn,
  uuid,
  bindingStatus: uuid !== '' && uuid === ConfigManage.getInstance().getPCUUID(),
});

/**
 * Reads for whom the small consoles work: on every connection to the service, and whenever one of them comes online or
 * has ended what kept it busy, such as a reset. Until then their keys do nothing. Gives the function that ends it.
 */
export function followSmallDevices(): () => void {
  const retry = new Retry();
  /** The serial numbers of the consoles that have to be read again. They may have failed at different times. */
  const unread = new Set<string>();
  async function handle(devices: readonly SmallDevice[]): Promise<void> {
    const failed = await handleMiniDeviceOnlineOffline(devices);
    for (const { sn } of devices) unread.delete(sn);
    for (const { sn } of failed) unread.add(sn);
    if (failed.length > 0) retry.later(() => handle(listSmallDevices().filter(({ sn }) => unread.has(sn))));
  }
  return stopAll(
    () => retry.reset(),
    serviceConnectionAtom.subscribe(({ state }) => {
      retry.reset();
      if (state === 'connected') void handle(listSmallDevices());
    }),
    useDeviceListStore.subscribe(({ allDeviceList }, { allDeviceList: before }) => {
      if (allDeviceList === before || serviceConnectionAtom.get().state !== 'connected') return;
      const known = new Map(before.map((device) => [device.sn, device]));
      const devices = listSmallDevices(allDeviceList);
      const moved = devices.filter(({ sn, online }) => known.get(sn)?.online !== online);
      const freed = devices.filter(
        ({ sn, status }) => status === businessFree && known.get(sn)?.status !== businessFree,
      );
      // One that is only free again may have just checked itself, and the operator wants to see what it has found.
      DeviceInspection.getInstance().removeInspection(moved.map(({ sn }) => sn));
      const changed = [...new Set([...moved, ...freed])];
      if (changed.length > 0) void handle(changed);
    }),
  );
}

/**
 * Reads the bindings of small consoles that have come or are free again, one after the other. A failure does not hold up
 * the next. Gives those that failed.
 */
async function handleMiniDeviceOnlineOffline(devices: readonly SmallDevice[]): Promise<SmallDevice[]> {
  const failed: SmallDevice[] = [];
  for (const device of devices) {
    if (!device.sn || device.online === DeviceOnlineState.offline) continue;
    try {
      await refreshPcBinding(device.sn);
      await storeReply(device.sn, 'switcherBinding', getVideoStationBinding(toTarget(device.sn)), ({ deviceSn }) => ({
        videoStationSn: device.sn,
        deviceSn: deviceSn ?? '',
      }));
    } catch (error) {
      failed.push(device);
      logger.error('[orlanmini] handle online/offline failed', { sn: device.sn }, error);
    }
  }
  return failed;
}

/** Reads the bindings of one small console anew, after a report that does not say all. */
export const rereadBindings = (sn: string) =>
  handleMiniDeviceOnlineOffline(listSmallDevices().filter((device) => device.sn === sn));

const refreshes = new Map<string, Promise<void>>(); // @owner request

/**
 * Reads anew which computers the small devices are bound to, as after a change of this computer's own id. A device that
 * is being read already is not read twice. Ends when all have answered, successfully or not.
 */
export async function refreshSmallDevicePcBindings(): Promise<void> {
  if (ConfigManage.getCfg()?.runtime?.toLowerCase() !== 'pc') return;
  const online = listSmallDevices().filter(({ sn, online }) => sn && online !== DeviceOnlineState.offline);
  await Promise.allSettled(online.map(({ sn }) => joinRefresh(sn)));
}

function joinRefresh(sn: string): Promise<void> {
  const running = refreshes.get(sn) ?? refreshPcBinding(sn).finally(() => refreshes.delete(sn));
  refreshes.set(sn, running);
  return running;
}

const toTarget = (sn: string) => ({ sn, headers: { Proxy: 1, 'Content-Type': 'application/json' } });

const refreshPcBinding = (sn: string) =>
  storeReply(sn, 'pcBinding', getVideoStationClientBinding(toTarget(sn)), ({ uuid }) => toPcBinding(sn, uuid ?? ''));

/** Stores the answer about a binding, unless a newer one has been reported since the request left. */
async function storeReply<Key extends keyof MiniBindingConfig, Data>(
  sn: string,
  key: Key,
  answer: Promise<ServiceReply<Data>>,
  toBinding: (data: Data) => MiniBindingConfig[Key],
): Promise<void> {
  const read = () => OrlanMiniControlModel.getState().miniBindingConfigMap[sn]?.[key];
  const before = read();
  const reply = await answer;
  if (!isSuccess(reply)) throw new Error(reply.message);
  if (read() === before) OrlanMiniControlModel.getState().setMiniBindingConfig(sn, { [key]: toBinding(reply.data) });
}
