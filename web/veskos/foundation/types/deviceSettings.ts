import type { DanteMode, DanteNetCapability, DanteStatus } from '../enums/audio';
import type { VpuBorrowMode, VpuValidity } from '../enums/cards';
import type { FanMode, ModelId, NeutralConfigMode } from '../enums/device';
import type { AutoDnsMode, CommandContentType, DhcpMode } from '../enums/ports';
import type { OnOff } from '../enums/screen';
import type { GenlockSourceKind, PtpStatus } from '../enums/synchronisation';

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

export interface Genlock {
  type: GenlockSourceKind;
  /** The internal rate in hundredths of a hertz. */
  frame: number;
  /** The phase, in the form in which the settings page sends it. */
  phase?: unknown;
  /** The input that gives the reference signal, if the type is `interface`. */
  interfaceId?: number;
}

export interface GenlockInfo {
  genlock: Genlock;
  /** The rate at the genlock input. 0 means no signal. */
  extGenlock: { frame: number };
  /** Whether the device passes its reference signal on at the genlock output. Not every device reports this. */
  genlockOut?: OnOff;
}

/** The connections of a device with others in a cascade, as it reports them. */
export interface DeviceLinkStatus {
  sn: string;
  ptpStatus: PtpStatus;
  /** The addresses of the devices from which this one takes its timing. */
  previousDeviceIps: string[];
}

/** Whether the devices of one model in a project switch at the same time, and which of them leads. */
export interface UniformControl {
  modelId: ModelId;
  enable: number;
  /** The serial number of the leading device, or an empty text. */
  masterDevice?: string;
}

/** The state of the common switching, as one device reports it. */
export interface OneCtrlMultiEntry {
  modelId: ModelId;
  nodeId: number;
  updateTime: number;
  advanceCtrl: { enable: number; master: string }[];
  /** Whether the leading device can be chosen. If this is missing, the description of the model decides. */
  isSupportSelectMaster?: OnOff;
}

export interface VpuBorrowRelation {
  slotId: number;
  mode: VpuBorrowMode;
  relatedSlotId: number;
  /** Whether the loan is valid. Only the device reports this, so requests leave it out. */
  valid?: VpuValidity;
}

export interface ScreenBackup {
  screenId: number;
  slave: { sn: string; screenId: number };
}

export interface DanteInfo {
  danteStatus: DanteStatus;
  danteId: string;
  danteVersion: string;
  softwareVersion: string;
  bootVersion: string;
  danteMode: DanteMode;
  netCapability: DanteNetCapability;
}

export interface SerialPortSettings {
  baudRate: number;
  dataBits: number;
  parity: number;
  stopBits: number;
  waitTime: number;
}

/** The commands that the device can send to other equipment through its serial port. */
export interface CentralCommand {
  id: number;
  name: string;
  type: CommandContentType;
  cmd: string;
  comOutInfo?: unknown;
}
