// The reports about something long that goes on. Nobody asks for these again, so the end of a task must not get lost
// because its percentage is 0 and was left out.
import type {
  LayerModeProgress,
  LogExportProgress,
  ProjectImportProgress,
  UpgradeProgressItem,
} from '../../../foundation/types/deviceMaintenance';
import { optional, shapeOf } from './shape';

export const UPGRADE_PROGRESS = shapeOf<{ list: UpgradeProgressItem[] }>({
  list: [{ slotId: optional<number>(0), result: 0, rate: 0 }],
});

export const LAYER_MODE_PROGRESS = shapeOf<LayerModeProgress>({ rate: 0, result: optional<number>(0) });
export const LOG_EXPORT_PROGRESS = shapeOf<LogExportProgress>({ nodeId: 0, progress: 0, status: 0 });
export const PROJECT_IMPORT_PROGRESS = shapeOf<ProjectImportProgress>({ percent: 0, state: 0, type: 0 });
