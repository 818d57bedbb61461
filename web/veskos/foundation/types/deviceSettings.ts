import type {
  CENTRAL_COMMAND,
  DANTE,
  GENLOCK_INFO,
  LINK_STATUS,
  SERIAL_PORT,
  UNIFORM_CONTROL,
  VPU_RELATION,
} from '../../api/contract/records/deviceShapes';
import type { Of } from '../../api/contract/records/shape';
import type { FanMode, ModelId, NeutralConfigMode } from '../enums/device';
import type { AutoDnsMode, DhcpMode } from '../enums/ports';
import type { OnOff } from '../enums/screen';

export interface NetworkAddress {
  dhcp: OnOff;
  ip: string;
  netmask: string;
  gateway: string;
}

/** The network port by which a device is reached. */
export interface DevicePort extends Omit<NetworkAddress, 'dhcp'> {
  mac: string;
  dhcp: DhcpMode;
  autoDNS: AutoDnsMode;
  /** The preferred server and the alternate one. */
  dns: string[];
}

/** The name of a device that is not sold under its maker's name. */
export interface NeutralEntry {
  mode: NeutralConfigMode;
  /** The model name that the owner has set, or an empty text. */
  modelName: string;
}

/** The settings of a device that only its settings page needs. A value that the device did not give is missing. */
export interface NodeSettings {
  fanMode?: FanMode;
  /** Whether the device's own preference is on: 1 if so. */
  preference?: number;
  antiStatic?: AntiStatic;
}

/** Whether an input keeps its last picture when static electricity disturbs its signal, and for how many seconds. */
export interface AntiStatic {
  enable: OnOff;
  duration: number;
}

export type Genlock = GenlockInfo['genlock'];
export type GenlockInfo = Of<typeof GENLOCK_INFO>;
export type DeviceLinkStatus = Of<typeof LINK_STATUS>;

/** Whether the devices of one model in a project switch at the same time, and which of them leads. */
export interface UniformControl {
  modelId: ModelId;
  enable: number;
  /** The serial number of the leading device, or an empty text. */
  masterDevice?: string;
}

export type OneCtrlMultiEntry = Of<typeof UNIFORM_CONTROL>;
export type VpuBorrowRelation = Of<typeof VPU_RELATION>;

export interface ScreenBackup {
  screenId: number;
  slave: { sn: string; screenId: number };
}

export type DanteInfo = Of<typeof DANTE>;
export type SerialPortSettings = Of<typeof SERIAL_PORT>;
export type CentralCommand = Of<typeof CENTRAL_COMMAND>;
