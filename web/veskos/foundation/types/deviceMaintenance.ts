import type { PLUGIN_DETAILS } from '../../api/contract/nodes/plugins';
import type { FIRMWARE_PART, NODE_STATUS, POWER_SUPPLY, SELF_CHECK } from '../../api/contract/records/deviceShapes';
import type { Of } from '../../api/contract/records/shape';
import type {
  LAYER_MODE_PROGRESS,
  LOG_EXPORT_PROGRESS,
  PROJECT_IMPORT_PROGRESS,
  UPGRADE_ITEM,
} from '../../api/contract/records/taskShapes';
import type { AccountAccess } from '../enums/device';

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

export type UpgradeProgressItem = Of<typeof UPGRADE_ITEM>;
export type LayerModeProgress = Of<typeof LAYER_MODE_PROGRESS>;
export type ProjectImportProgress = Of<typeof PROJECT_IMPORT_PROGRESS>;
export type LogExportProgress = Of<typeof LOG_EXPORT_PROGRESS>;
export type FirmwarePart = Of<typeof FIRMWARE_PART>;

/** The software version of a card. */
export type FirmwarePartVersion = Pick<FirmwarePart, 'slotId' | 'modelId' | 'version'>;

export type SelfCheckSection = SelfCheckInfo['parts'][number]['section'][number];
export type SelfCheckInfo = Of<typeof SELF_CHECK>;
export type PowerSupply = Of<typeof POWER_SUPPLY>;
export type NodeStatus = Of<typeof NODE_STATUS>;
export type PluginDetails = Of<typeof PLUGIN_DETAILS>;
