import type { DeviceRecord } from '../../web/veskos/foundation/types/device';
import type { BenchSections, BenchServiceSections } from './bench/sections';
import type { DeskSections, DeskServiceSections } from './desk/sections';
import type { InterfaceSections } from './interfaces/sections';
import type { LayerSections } from './layers/sections';
import type { LedSections, LedServiceSections } from './led/sections';
import type { NodeSections, NodeServiceSections } from './nodes/sections';
import { withConnectors } from './nodes/withConnectors';
import type { PictureSections } from './pictures/sections';
import type { PresetSections, PresetServiceSections } from './presets/sections';
import type { ScreenSections, ScreenServiceSections } from './screens/sections';
import type { SystemSections } from './system/sections';

/** The address at which virtual devices answer, whatever address they show. */
export const VIRTUAL_DEVICE_HOST = '127.0.0.1';

interface KeptSettings {
  /** The settings that are only stored; see `keptSettings.ts`. */
  kept: Record<string, unknown>;
}

/** One device. Its sections carry the names of the console's per-device stores. */
export interface DeviceState
  extends NodeSections,
    InterfaceSections,
    ScreenSections,
    PictureSections,
    LayerSections,
    PresetSections,
    SystemSections,
    LedSections,
    DeskSections,
    BenchSections,
    KeptSettings {}

/** All that the service and its devices know. It is plain JSON and is never changed in place. */
export interface ServiceState
  extends NodeServiceSections,
    ScreenServiceSections,
    LedServiceSections,
    DeskServiceSections,
    BenchServiceSections,
    PresetServiceSections,
    KeptSettings {
  /** The devices by serial number. */
  devices: Record<string, DeviceState>;
}

export function toDeviceRecord({ baseInfo, subcardList, interfaceList, isVirtual }: DeviceState): DeviceRecord {
  const { protocol, ip, port, deviceName, mac } = baseInfo;
  const host = isVirtual ? VIRTUAL_DEVICE_HOST : ip;
  return {
    dataVersion: baseInfo.version,
    ...baseInfo,
    connectUrl: `${protocol}://${host}:${port}`,
    general: { name: deviceName },
    ethernet: { ethernet: { infos: [{ mac }] } },
    subcards: withConnectors(subcardList, interfaceList),
  };
}
