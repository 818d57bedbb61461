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

/** A device that a package is for. */
export interface UpgradeTarget {
  sn: string;
  ip?: string;
  port?: number | string;
  /** For an upgrade of cards: which of them. Without it, all. */
  slotIds?: number[];
}

/** Somebody who may log in to a device. Its password is never read back. */
export interface DeviceAccount {
  username: string;
  access: AccountAccess;
}

export interface UpgradeProgressItem {
  /** Absent in the item of the device as a whole, which comes first. */
  slotId?: number;
  result: DeviceOperateResult;
  /** In per cent. */
  rate: number;
}

export interface LayerModeProgress {
  /** In per cent. */
  rate: number;
  /** Absent while the switch runs. */
  result?: LayerModeSwitchResult;
}

export interface ProjectImportProgress {
  percent: number;
  state: TransferStatus;
  type: TransferType;
}

export interface LogExportProgress {
  nodeId: number;
  /** In per cent. */
  progress: number;
  status: LogExportStatus;
}

export interface FirmwarePart {
  slotId: number;
  modelId: number;
  version: string;
  section: { version: string }[];
}

/** The version that runs on a card. */
export type FirmwarePartVersion = Pick<FirmwarePart, 'slotId' | 'modelId' | 'version'>;

/** One thing that a device checks on a card. */
export interface SelfCheckSection {
  type: number;
  index: number;
  name: string;
  state: SelfTestState;
  /** What was measured, where that is a number. */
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
  /** 1 while it has mains power. */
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
  /** `rate` is the progress of an upgrade, in per cent. */
  plugins: { type: PluginKind; status: PluginState; rate?: number }[];
}
