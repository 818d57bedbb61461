import type {
  IgmpVersion,
  SubcardOnlineState,
  SubcardSettingStatus,
  SubcardSettingType,
  SubcardType,
} from '../enums/cards';
import type { FadeLever } from '../enums/deskConfig';
import type {
  DeviceBusinessState,
  DeviceOnlineState,
  DeviceSeriesType,
  DeviceSort,
  DeviceType,
  DeviceWorkMode,
  LayerMode,
  LinkMode,
  ModelId,
} from '../enums/device';
import type { ConnectorBackupRole } from '../enums/deviceData';
import type { MachineTestState, UsbLinkState, UsbPosition } from '../enums/diagnostics';
import type { InterfaceType, LinkState } from '../enums/interface';
import type { FiberState, PortWorkMode } from '../enums/ports';
import type { OnOff } from '../enums/screen';
import type { PtpSyncStatus } from '../enums/synchronisation';
import type { NeutralEntry } from './deviceSettings';
import type { InterfaceRecord } from './interface';

/** An interface as its card lists it. */
export interface SubcardConnector
  extends Pick<InterfaceRecord, 'interfaceId' | 'interfaceIdObj' | 'general' | 'auxiliaryInfo' | 'state'> {
  slotId: number;
  /** The `connectorId` of the interface. */
  index: number;
  type: InterfaceType;
  workMode: ConnectorBackupRole;
}

export interface PtpGroup {
  groupId: number;
  syncEnable: OnOff;
  /** The PTP domain. */
  region: number;
  masterSlaveSetup: number | string;
  notifyMessageInterval: number;
  syncMessageInterval: number;
  delayMessageInterval: number;
  /** This and the next two are measured, not set. */
  syncStatus: PtpSyncStatus;
  masterClockId: string;
  /** In nanoseconds. */
  timeDiff: number;
}

export interface SubcardRecord {
  slotId: number;
  /** Devices report more cards than `BoardModelId` names. */
  modelId: number;
  name: string;
  cardType: SubcardType;
  online: SubcardOnlineState;
  boardId?: number;
  /** Absent while the card runs the version of its device. */
  version?: string;
  mode?: number;
  connectors?: SubcardConnector[];
  /** This and the next three only on cards that carry IP streams. */
  ptpInfo?: PtpGroup[];
  nmos?: { controlInterface: number | string; registerMode: number | string };
  fecEnable?: OnOff;
  igmpVersion?: IgmpVersion;
}

/** Whether a card is still taking on a setting. */
export interface SubcardSettingState {
  slotId: number;
  modelId: number;
  status: SubcardSettingStatus;
  type?: SubcardSettingType;
}

export interface NetworkPortLink {
  networkportIdObj: { slotId: number; connectorId: number };
  linkState: LinkState;
}

export interface UsbLink {
  usbIdObj: { slotId: number; connectorId: number; type: InterfaceType };
  linkState: UsbLinkState;
  /** Older devices do not tell this and the next. */
  position?: UsbPosition;
  /** Of the test in the factory. */
  machineTestState?: MachineTestState;
}

export interface FiberPort {
  fiberPortId: number;
  fiberPortIdObj: { slotId: number; connectorId: number };
  state: FiberState;
  loopSwitch: OnOff;
  workMode: PortWorkMode;
}

/** A group of devices that share their inputs. Every member carries the whole of it. */
export interface DeviceLinkInfo {
  linkId: string;
  mode: LinkMode;
  groupInfo: {
    linkName: string;
    groupDevices: Pick<DeviceRecord, 'sn' | 'modelId' | 'version' | 'deviceName' | 'ip'>[];
    linkCardBoardId: number;
  };
}

/** A device as the service lists it. */
export interface DeviceRecord {
  sn: string;
  ip: string;
  port: number;
  protocol: string;
  /** The base address of the device's own service. */
  connectUrl: string;
  deviceName: string;
  general: { name: string };
  modelId: ModelId;
  nodeId: number;
  seriesType: DeviceSeriesType;
  /** The small device has no type, sort or work mode. */
  type?: DeviceType;
  sort?: DeviceSort;
  mode?: { workMode: DeviceWorkMode };
  layerMode: LayerMode;
  version: string;
  /** Of the device's database. */
  dataVersion?: string;
  versionMatching: { serverVersion: string; minMatchingVersion: string };
  status: DeviceBusinessState;
  subStatus: DeviceBusinessState[];
  online: DeviceOnlineState;
  /** Empty for a device that belongs to no project. */
  projectInfo: { identify: string };
  mac: string;
  ethernet: { ethernet: { infos: { mac: string }[] } };
  network: NetworkPortLink[];
  /** Read by itself: the device's own record lacks it. */
  usb?: UsbLink[];
  /** Read by itself, like the links above. */
  neutral?: NeutralEntry;
  subcards: SubcardRecord[];
  /** The outputs show their own names. */
  location: OnOff;
  deviceBeacon: OnOff;
  /** The cabinets show their numbers. Not every device tells this and the next two. */
  mapping?: OnOff;
  freeze?: OnOff;
  blackScreen?: OnOff;
  /** The conversion between HDR formats. */
  dynamicRangConversion?: { enable: OnOff };
  /** This and the next three only on devices that send to LED cabinets. */
  senderCapacityInfo?: { capacity?: number; topologyRouteMode: OnOff };
  bitRate?: number;
  yuvCompatibility?: OnOff;
  fibers?: FiberPort[];
  linkInfo?: DeviceLinkInfo;
  /** Of each LINK port: 1 while it is cabled, 0 while it is not, and anything else for a fault. */
  linkIOStatus?: number[];
  deviceBackup?: { master: { sn: string }; slave: { sn: string }[] };
  /** Only of a small console. */
  fadeLever?: FadeLever;
  /** The device's licence, kept as it was reported. */
  authorInfo?: Record<string, unknown>;
}

export interface BlockStateInfo {
  deviceStatus: DeviceBusinessState;
  deviceSubStatus: DeviceBusinessState[];
  /** Of an upgrade, in per cent. */
  progress?: number;
  /** The result code of the running operation. */
  status?: number;
}

export interface ProjectRecord {
  identify: string;
  name: string;
  snList: string[];
}
