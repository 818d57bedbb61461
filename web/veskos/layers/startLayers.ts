import { listenToReports } from '../device/reports/reportBus';
import { watchFields } from '../foundation/stores/storeFields';
import { stopAll } from '../foundation/utils/stopAll';
import { dropSelectionElsewhere } from './actions/activateScreen';
import { cancelOpenGesture } from './actions/layerWindows';
import { followInputChanges } from './actions/sourceChanges';
import { followAssessPlugins } from './assess/plugin/followAssessPlugins';
import { followDeviceLayers } from './followDeviceLayers';
import { followSourceUse } from './followSourceUse';
import { followLayerHistory } from './history/followLayerHistory';
import { useEditorStore } from './layerEditorStore';
import { followScreenLiveBkgs } from './liveBkg/followScreenLiveBkgs';
import { followInterlacedLiveBkgs } from './liveBkg/interlacedLiveBkgs';
import { followLostSources } from './lostSources';
import { followServiceClock } from './osd/serviceClock';
import { followLayerPresets } from './presets/layerPresetList';
import { editorScreenReportHandlers } from './reports/editorScreenReports';
import { hotBackupMutexHandlers, restoreHotBackupMutexData } from './reports/hotBackupMutex';
import { layerFieldReportHandlers } from './reports/layerFieldReports';
import { layerFreezeReportHandlers } from './reports/layerFreezeReports';
import { layerListReportHandlers } from './reports/layerListReports';
import { layerSourceReportHandlers } from './reports/layerSourceReports';
import { osdReportHandlers } from './reports/osdReports';
import { followScreenResources } from './screenResources';

/**
 * Keeps the stored layers of all devices up to date, and the editor's store in step with them. Gives the function that
 * ends this.
 */
export function startLayers(): () => void {
  restoreHotBackupMutexData();
  return stopAll(
    followDeviceLayers(),
    followSourceUse(),
    followInputChanges(),
    followLostSources(),
    followScreenLiveBkgs(),
    followInterlacedLiveBkgs(),
    followScreenResources(),
    followLayerPresets(),
    followAssessPlugins(),
    followLayerHistory(),
    followServiceClock(),
    watchFields(useEditorStore, ['activatedScreen'], dropSelectionElsewhere),
    cancelOpenGesture,
    listenToReports({
      ...layerListReportHandlers,
      ...layerFieldReportHandlers,
      ...layerSourceReportHandlers,
      ...layerFreezeReportHandlers,
      ...osdReportHandlers,
      ...editorScreenReportHandlers,
      ...hotBackupMutexHandlers,
    }),
  );
}
