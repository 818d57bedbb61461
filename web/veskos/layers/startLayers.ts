import { listenToReports } from '../device/reports/reportBus';
import { stopAll } from '../foundation/utils/stopAll';
import { followDeviceLayers } from './followDeviceLayers';
import { followSourceUse } from './followSourceUse';
import { forgetOwnEdits } from './ownEdits';
import { editorScreenReportHandlers } from './reports/editorScreenReports';
import { hotBackupMutexHandlers, restoreHotBackupMutexData } from './reports/hotBackupMutex';
import { layerFieldReportHandlers } from './reports/layerFieldReports';
import { layerFreezeReportHandlers } from './reports/layerFreezeReports';
import { layerListReportHandlers } from './reports/layerListReports';
import { layerSourceReportHandlers } from './reports/layerSourceReports';
import { osdReportHandlers } from './reports/osdReports';
import { followScreenResources } from './screenResources';

/** Keeps the devices' layers true, and the editor's store in step with them. Gives the function that ends it. */
export function startLayers(): () => void {
  restoreHotBackupMutexData();
  return stopAll(
    followDeviceLayers(),
    followSourceUse(),
    followScreenResources(),
    listenToReports({
      ...layerListReportHandlers,
      ...layerFieldReportHandlers,
      ...layerSourceReportHandlers,
      ...layerFreezeReportHandlers,
      ...osdReportHandlers,
      ...editorScreenReportHandlers,
      ...hotBackupMutexHandlers,
    }),
    forgetOwnEdits,
  );
}
