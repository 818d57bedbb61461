import { isEqual } from '../../../common/isEqual';
import { DEVICE_PORT } from '../../api/contract/endpoint';
import { DEVICE } from '../../api/contract/records/deviceShapes';
import { makeWhole } from '../../api/contract/records/shape';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { ConfigManage, VIRTUAL_DEVICE_HOST } from '../../foundation/config/runtimeConfig';
import { DeviceBusinessState, DeviceOnlineState, type ModelId } from '../../foundation/enums/device';
import { DBManager } from '../../foundation/storage/dbManager';
import { createAtom } from '../../foundation/stores/atom';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import type { DeviceRecord } from '../../foundation/types/device';

/** The storage key of the list. Requests look addresses up under this key too. */
const STORAGE_KEY = 'virtualDevice';

/** How many virtual devices may run at once. Each console of a machine has as many ports of its own. */
const PORT_COUNT = 40;
const LAST_HOST = 254;

/** The last known record of a virtual device. */
interface VirtualDevice extends DeviceRecord {
  /** The project that a new device joins at its first start. Later only the device knows whether it is in one. */
  joins?: string;
}

/** The virtual devices that were made on this console, whether they are on or not. @owner page */
export const virtualDevicesAtom = createAtom<readonly VirtualDevice[]>('virtual-devices', []);

let loading: Promise<readonly VirtualDevice[]> | undefined; // @owner page

/** Reads the stored list when it is first needed. */
export function loadVirtualDevices(): Promise<readonly VirtualDevice[]> {
  loading ??= DBManager.getInstance()
    .getItem(STORAGE_KEY)
    .then((stored) => {
      // A device may have been added while the database was slow, and is kept.
      const known = virtualDevicesAtom.get();
      const missing = listMissing(stored, known);
      if (missing.length > 0) virtualDevicesAtom.set([...missing, ...known]);
      return virtualDevicesAtom.get();
    });
  return loading;
}

/** Lists the stored devices that are not among the known ones. */
const listMissing = (stored: unknown, known: readonly VirtualDevice[]): VirtualDevice[] =>
  Array.isArray(stored) ? stored.filter((device) => device?.sn && !known.some(({ sn }) => sn === device.sn)) : [];

export const findVirtualDevice = (sn: string) => virtualDevicesAtom.get().find((device) => device.sn === sn);

export async function changeVirtualDevices(
  change: (list: readonly VirtualDevice[]) => readonly VirtualDevice[],
): Promise<void> {
  await loadVirtualDevices();
  const [old, list] = [virtualDevicesAtom.get(), change(virtualDevicesAtom.get())];
  if (isEqual(old, list)) return;
  virtualDevicesAtom.set(list);
  // What is stored but not known here could not be read at the start. It stays, since the shows of these devices exist.
  await DBManager.getInstance().changeItem(STORAGE_KEY, (stored) => [...listMissing(stored, old), ...list]);
}

/** The record of a virtual device that is off. The service forgets such a device, but the page still lists it. */
export function toSwitchedOff(device: DeviceRecord): DeviceRecord {
  const { port } = device;
  const state = { online: DeviceOnlineState.offline, status: DeviceBusinessState.businessFree, subStatus: [] };
  return { ...(readDeviceBaseInfo(device.sn) ?? device), port, ...state };
}

/** Makes a new device with a serial number, an address and a port that no other has. */
export function createVirtualDevice(modelId: ModelId, deviceName: string, identify: string): VirtualDevice {
  const known = [...virtualDevicesAtom.get(), ...useDeviceListStore.getState().allDeviceList];
  // The addresses come from a range in which no real device has one.
  const hosts = Array.from({ length: LAST_HOST }, (_, index) => `127.1.0.${index + 1}`);
  const ip = hosts.find((host) => !known.some((device) => device.ip === host)) ?? '127.1.1.1';
  const port = choosePort();
  const record = {
    sn: `VD${Date.now()}`,
    ip,
    port,
    modelId,
    deviceName,
    general: { name: deviceName },
    nodeId: 1,
    protocol: 'http',
    connectUrl: toConnectUrl(port),
    projectInfo: { identify },
  };
  return { ...toSwitchedOff(makeWhole(DEVICE, record) as DeviceRecord), joins: identify };
}

export const toConnectUrl = (port: number) => `http://${VIRTUAL_DEVICE_HOST}:${port}`;

/** Finds the next port after this one that no other device uses, as far as the page knows. */
export function choosePort(after?: number): number {
  const first = ConfigManage.getCfg()?.virtualDevicePort ?? 30_000;
  const start = after === undefined ? 0 : after - first + 1;
  const ports = Array.from({ length: PORT_COUNT }, (_, index) => first + ((start + index) % PORT_COUNT));
  const taken = [...virtualDevicesAtom.get(), ...useDeviceListStore.getState().allDeviceList].map(({ port }) => port);
  return ports.find((port) => port !== DEVICE_PORT && !taken.includes(port)) ?? first;
}
