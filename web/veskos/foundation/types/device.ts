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

/** An interface in the list of its card. */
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
  /** The state of the synchronisation. This field and the next two are measured, and cannot be set. */
  syncStatus: PtpSyncStatus;
  masterClockId: string;
  /** The time difference in nanoseconds. */
  timeDiff: number;
}

export interface SubcardRecord {
  slotId: number;
  /** The model of the card, which may be missing in `BoardModelId`. */
  modelId: number;
  name: string;
  cardType: SubcardType;
  online: SubcardOnlineState;
  boardId?: number;
  /** The version of the card's software. Missing while it is that of the device. */
  version?: string;
  mode?: number;
  connectors?: SubcardConnector[];
  /** The PTP settings. Only cards that carry IP streams have this field and the next three. */
  ptpInfo?: PtpGroup[];
  nmos?: { controlInterface: number | string; registerMode: number | string };
  fecEnable?: OnOff;
  igmpVersion?: IgmpVersion;
}

/** Whether a card is still applying a setting. */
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
  /** The place of the port. Older devices report neither this field nor the next. */
  position?: UsbPosition;
  /** The state of the test in the factory. */
  machineTestState?: MachineTestState;
}

export interface FiberPort {
  fiberPortId: number;
  fiberPortIdObj: { slotId: number; connectorId: number };
  state: FiberState;
  loopSwitch: OnOff;
  workMode: PortWorkMode;
}

/** A group of devices that share their inputs. Every member has the whole record. */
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
  /** The type of the device. The small device has no type, sort or work mode. */
  type?: DeviceType;
  sort?: DeviceSort;
  mode?: { workMode: DeviceWorkMode };
  layerMode: LayerMode;
  version: string;
  /** The version of the device's database. */
  dataVersion?: string;
  versionMatching: { serverVersion: string; minMatchingVersion: string };
  status: DeviceBusinessState;
  subStatus: DeviceBusinessState[];
  online: DeviceOnlineState;
  /** The project to which the device belongs. The id is empty without one. */
  projectInfo: { identify: string };
  mac: string;
  ethernet: { ethernet: { infos: { mac: string }[] } };
  network: NetworkPortLink[];
  /** The USB ports. They are read separately, because the device's own record lacks them. */
  usb?: UsbLink[];
  /** The name under which the device is sold. It is read separately, too. */
  neutral?: NeutralEntry;
  subcards: SubcardRecord[];
  /** Whether the outputs show their own names. */
  location: OnOff;
  deviceBeacon: OnOff;
  /** Whether the cabinets show their numbers. Not every device reports this field and the next two. */
  mapping?: OnOff;
  freeze?: OnOff;
  blackScreen?: OnOff;
  /** The conversion between HDR formats. */
  dynamicRangConversion?: { enable: OnOff };
  /** The settings for sending to LED cabinets. Only devices that do so have this field and the next three. */
  senderCapacityInfo?: { capacity?: number; topologyRouteMode: OnOff };
  bitRate?: number;
  yuvCompatibility?: OnOff;
  fibers?: FiberPort[];
  linkInfo?: DeviceLinkInfo;
  /** The state of each LINK port: 1 with a cable, 0 without one, and any other number for a fault. */
  linkIOStatus?: number[];
  deviceBackup?: { master: { sn: string }; slave: { sn: string }[] };
  /** The lever that a small console uses. */
  fadeLever?: FadeLever;
  /** The device's licence, kept as it was reported. */
  authorInfo?: Record<string, unknown>;
}

export interface BlockStateInfo {
  deviceStatus: DeviceBusinessState;
  deviceSubStatus: DeviceBusinessState[];
  /** The progress of an upgrade, in per cent. */
  progress?: number;
  /** The result code of the running operation. */
  status?: number;
}

export interface ProjectRecord {
  identify: string;
  name: string;
  snList: string[];
}
