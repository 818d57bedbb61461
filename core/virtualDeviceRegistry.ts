import { appLog } from './log';
import { isRecord } from './packagedConfig';

export interface VirtualDeviceRecord {
  sn: string;
  ip?: string;
  port?: number;
  deviceName?: string;
  modelId?: number;
  /** The base address of the server that plays the device. */
  connectUrl?: string;
  /** The process id of the server, where this shell has started it. No page can change it. */
  childPid?: number;
  executableName?: string;
  serverDirName?: string;
  launchedAt?: number;
  /** When the page has written its entry. */
  timeNow?: number;
  [key: string]: unknown;
}

/** Every virtual device that this console uses, in the order in which it learned of them. */
const launchedDevices = new Map<string, VirtualDeviceRecord>();

export const getLaunchedVirtualDevices = () => structuredClone([...launchedDevices.values()]);

/** Whether a serial number is safe to use: it becomes part of paths and command lines. */
export const isSafeVirtualDeviceSn = (sn: unknown): sn is string =>
  typeof sn === 'string' && /^[A-Za-z0-9_-]{1,128}$/.test(sn);

export const buildConnectUrl = ({ connectUrl, port }: Pick<VirtualDeviceRecord, 'connectUrl' | 'port'>) =>
  connectUrl || (port === undefined || port === null ? undefined : `http://127.0.0.1:${port}`);

export type LaunchedDevice = Pick<
  VirtualDeviceRecord,
  'sn' | 'ip' | 'port' | 'deviceName' | 'modelId' | 'connectUrl' | 'childPid' | 'executableName' | 'serverDirName'
>;

/** Notes a server that this shell has just started, and gives the whole list. */
export function registerLaunchedVirtualDevice(launched: LaunchedDevice, now = Date.now()): VirtualDeviceRecord[] {
  const sn = String(launched.sn ?? '');
  if (!isSafeVirtualDeviceSn(sn)) {
    appLog.warn(`[虚拟设备登记]跳过: sn非法, sn=${launched.sn ?? ''}`);
    return getLaunchedVirtualDevices();
  }
  const { ip, port, deviceName, modelId, childPid, connectUrl, executableName, serverDirName } = launched;
  const given = Object.entries({ ip, port, deviceName, modelId, childPid }).filter(([, value]) => value != null);
  const filled = Object.entries({ connectUrl, executableName, serverDirName }).filter(([, value]) => value);
  const record = { ...launchedDevices.get(sn), ...Object.fromEntries([...given, ...filled]), sn, launchedAt: now };
  launchedDevices.set(sn, record);
  const facts = `sn=${sn}, ip=${record.ip ?? ''}, pid=${record.childPid ?? ''}, connectUrl=${record.connectUrl ?? ''}`;
  appLog.info(`[虚拟设备登记]已登记, ${facts}, 当前数量=${launchedDevices.size}`);
  return getLaunchedVirtualDevices();
}

/** Takes in the pages' list of online virtual devices. A device that has left the list stays registered. */
export function mergeRendererVirtualDevices(entries: unknown): VirtualDeviceRecord[] {
  if (!Array.isArray(entries)) {
    appLog.warn(`[虚拟设备同步]跳过合并: 传入不是数组, actualType=${typeof entries}`);
    return getLaunchedVirtualDevices();
  }
  for (const entry of entries) {
    const sn = isRecord(entry) ? String(entry.sn ?? '') : '';
    if (sn) launchedDevices.set(sn, mergeEntry(sn, launchedDevices.get(sn), entry));
  }
  appLog.info(`[虚拟设备同步]合并完成, 传入数量=${entries.length}, 登记数量=${launchedDevices.size}`);
  return getLaunchedVirtualDevices();
}

function mergeEntry(
  sn: string,
  known: VirtualDeviceRecord | undefined,
  entry: Partial<VirtualDeviceRecord>,
): VirtualDeviceRecord {
  const isNewer = !known?.connectUrl || (Number(entry.timeNow) || 0) >= (Number(known.timeNow) || 0);
  return {
    ...known,
    ...entry,
    sn,
    childPid: known?.childPid,
    launchedAt: known?.launchedAt,
    executableName: known?.executableName || entry.executableName,
    serverDirName: known?.serverDirName || entry.serverDirName,
    connectUrl: (isNewer && entry.connectUrl) || known?.connectUrl,
    port: (isNewer ? entry.port : undefined) ?? known?.port,
  };
}

/** Notes that a server has ended. It no longer answers, so the quit must not ask it to close. */
export function noteServerEnd(sn: string, pid: number): void {
  const record = launchedDevices.get(sn);
  // A later server may play the same device by now.
  if (record?.childPid === pid) launchedDevices.set(sn, { ...record, connectUrl: undefined });
}

export const clearVirtualDevices = () => launchedDevices.clear();

export const toShutdownLogData = (devices: unknown) =>
  Array.isArray(devices)
    ? devices.map(
        ({ sn, ip, port, connectUrl, deviceName, modelId, childPid, serverDirName }: VirtualDeviceRecord) => ({
          sn,
          ip,
          port,
          connectUrl,
          deviceName,
          modelId,
          childPid,
          serverDirName,
        }),
      )
    : [];
