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

/** How a device is named where it is not sold under its maker's name. */
export interface NeutralEntry {
  mode: NeutralConfigMode;
  /** Empty unless its owner has set one. */
  modelName: string;
}

/** Settings of a device that nothing but their own page needs. What the device has refused to tell is missing. */
export interface NodeSettings {
  fanMode?: FanMode;
  /** 1 while the device's own preference is on. */
  preference?: number;
}

/** Whether an input shows its last picture, and for how many seconds, when static has disturbed its signal. */
export interface AntiStatic {
  enable: OnOff;
  duration: number;
}

export interface Genlock {
  type: GenlockSourceKind;
  /** The internal rate, in hundredths of a hertz. */
  frame: number;
  /** Kept as the form sends it. */
  phase?: unknown;
  /** The input that gives the beat, where the type is `interface`. */
  interfaceId?: number;
}

export interface GenlockInfo {
  genlock: Genlock;
  /** The rate at the genlock input. 0 is no signal. */
  extGenlock: { frame: number };
  /** The device passes its beat on at the genlock output. Not every device tells it. */
  genlockOut?: OnOff;
}

/** How a device is cascaded with others, as it says itself. */
export interface DeviceLinkStatus {
  sn: string;
  ptpStatus: PtpStatus;
  /** The addresses of the devices from which it takes its timing. */
  previousDeviceIps: string[];
}

/** Whether the devices of one model in a project switch in step, and which of them leads. */
export interface UniformControl {
  modelId: ModelId;
  enable: number;
  /** A serial number, or empty. */
  masterDevice?: string;
}

/** The same, as one device sees it. */
export interface OneCtrlMultiEntry {
  modelId: ModelId;
  nodeId: number;
  updateTime: number;
  advanceCtrl: { enable: number; master: string }[];
  /** Where it is absent, the description of the model says it. */
  isSupportSelectMaster?: OnOff;
}

export interface VpuBorrowRelation {
  slotId: number;
  mode: VpuBorrowMode;
  relatedSlotId: number;
  /** Only the device says so. */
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

/** What the device can send to other equipment through its serial port. */
export interface CentralCommand {
  id: number;
  name: string;
  type: CommandContentType;
  cmd: string;
  comOutInfo?: unknown;
}
