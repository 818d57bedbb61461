import type { AccountAccess, DeviceBusinessState, ModelId } from '../enums/device';
import type { SelfCheckType, SelfTestState } from '../enums/diagnostics';
import type { InterfaceType } from '../enums/interface';
import type { PluginKind, PluginState } from '../enums/plugins';
import type {
  DeviceOperateResult,
  LayerModeSwitchResult,
  LogExportStatus,
  TransferStatus,
  TransferType,
} from '../enums/tasks';

/** A device that gets an upgrade package. */
export interface UpgradeTarget {
  sn: string;
  ip?: string;
  port?: number | string;
  /** The slots of the cards to upgrade. Without them, all cards are upgraded. */
  slotIds?: number[];
}

/** An account for logging in to a device. Its password is never read back. */
export interface DeviceAccount {
  username: string;
  access: AccountAccess;
}

export interface UpgradeProgressItem {
  /** The slot of the card. Missing in the first item, which stands for the whole device. */
  slotId?: number;
  result: DeviceOperateResult;
  /** The progress in per cent. */
  rate: number;
}

export interface LayerModeProgress {
  /** The progress in per cent. */
  rate: number;
  /** The result of the switch. Missing while it runs. */
  result?: LayerModeSwitchResult;
}

export interface ProjectImportProgress {
  percent: number;
  state: TransferStatus;
  type: TransferType;
}

export interface LogExportProgress {
  nodeId: number;
  /** The progress in per cent. */
  progress: number;
  status: LogExportStatus;
}

export interface FirmwarePart {
  slotId: number;
  modelId: number;
  version: string;
  section: { version: string }[];
}

/** The software version of a card. */
export type FirmwarePartVersion = Pick<FirmwarePart, 'slotId' | 'modelId' | 'version'>;

/** One item that a device checks on a card. */
export interface SelfCheckSection {
  type: number;
  index: number;
  name: string;
  state: SelfTestState;
  /** The measured value, if there is a number. */
  value?: string;
}

export interface SelfCheckInfo {
  checkType: SelfCheckType;
  modelId: ModelId;
  parts: { slotId: number; section: SelfCheckSection[] }[];
}

export interface PowerSupply {
  customId: string;
  index: number;
  /** Whether the power supply has mains power: 1 if so. */
  iSignal: number;
  voltage: SelfTestState;
}

export interface NodeStatus {
  status: DeviceBusinessState;
  subStatus: DeviceBusinessState[];
  devicestateInfo: {
    slotId: number;
    status: { type: InterfaceType; index: number; value: number; state: SelfTestState }[];
  }[];
  monitorStatus: { powers: PowerSupply[] };
  netports: { netPortId: number; fiberPortId: number; linkState: number; backupState: number }[];
}

export interface PluginDetails {
  /** The plug-ins of the device. `rate` is the progress of an upgrade, in per cent. */
  plugins: { type: PluginKind; status: PluginState; rate?: number }[];
}
