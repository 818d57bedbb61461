// The reports about something long that goes on. Nobody asks for these again, so the end of a task must not get lost
// because its percentage is 0 and was left out.
import type {
  DeviceOperateResult,
  LayerModeSwitchResult,
  LogExportStatus,
  TransferStatus,
  TransferType,
} from '../../../foundation/enums/tasks';
import { optional, shapeOf } from './shape';

export const UPGRADE_ITEM = shapeOf({
  /** The slot of the card. Missing in the first item, which stands for the whole device. */
  slotId: optional(0),
  result: 0 as DeviceOperateResult,
  /** The progress in per cent. */
  rate: 0,
});

export const UPGRADE_PROGRESS = shapeOf({ list: [UPGRADE_ITEM] });

export const LAYER_MODE_PROGRESS = shapeOf({
  /** The progress in per cent. */
  rate: 0,
  /** The result of the switch. Missing while it runs. */
  result: optional(0 as LayerModeSwitchResult),
});

export const LOG_EXPORT_PROGRESS = shapeOf({
  nodeId: 0,
  /** The progress in per cent. */
  progress: 0,
  status: 0 as LogExportStatus,
});

export const PROJECT_IMPORT_PROGRESS = shapeOf({ percent: 0, state: 0 as TransferStatus, type: 0 as TransferType });
