import type { DeviceRecord, ProjectRecord, SubcardRecord } from '../../web/veskos/foundation/types/device';

/** One device. Its sections carry the names of the console's per-device stores. */
export interface DeviceState {
  /** What can be worked out from other fields is not kept here; `toDeviceRecord` adds it. */
  baseInfo: Omit<DeviceRecord, 'general' | 'subcards' | 'connectUrl' | 'ethernet'>;
  subcardList: SubcardRecord[];
}

/** All that the service and its devices know. It is plain JSON and is never changed in place. */
export interface ServiceState {
  /** By serial number. */
  devices: Record<string, DeviceState>;
  /** A device names its project itself. */
  projects: Omit<ProjectRecord, 'snList'>[];
}

export function toDeviceRecord({ baseInfo, subcardList }: DeviceState): DeviceRecord {
  const { protocol, ip, port, deviceName, mac } = baseInfo;
  return {
    ...baseInfo,
    connectUrl: `${protocol}://${ip}:${port}`,
    general: { name: deviceName },
    ethernet: { ethernet: { infos: [{ mac }] } },
    subcards: subcardList,
  };
}
