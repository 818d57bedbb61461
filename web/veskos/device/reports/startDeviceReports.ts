import { atEnd } from '../../api/stores/owners';
import { keepRunningTasks } from '../../api/stores/tasks/keepRunningTasks';
import { stopAll } from '../../foundation/utils/stopAll';
import { keyFrameStatusAtom } from '../core/modelStores';
import { audioReportHandlers } from './audioReports';
import { cabinetReportHandlers } from './cabinetReports';
import { cardReportHandlers } from './cardReports';
import { consoleReportHandlers } from './consoleReports';
import { deviceStateReportHandlers } from './deviceStateReports';
import { failoverReportHandlers } from './failoverCases';
import { followLayerModes } from './followLayerModes';
import { followLogExports } from './followLogExports';
import { followRestarts } from './followRestarts';
import { followUpgrades } from './followUpgrades';
import { interfaceReportHandlers } from './interfaceReports';
import { keepLatestReports } from './latestReports';
import { liveBkgReportHandlers } from './liveBkgReports';
import { miniBindingReportHandlers } from './miniBindingReports';
import { pictureReportHandlers } from './pictureReports';
import { followPresetLists, presetReportHandlers } from './presetReports';
import { progressReportHandlers } from './progressReports';
import { followInterfaces } from './repeatOnCards';
import { listenToReports, listenToServiceReports } from './reportBus';
import { serialReportHandlers } from './serialReports';
import { sourceReportHandlers } from './sourceReports';
import { thermalAlarmHandlers } from './thermalAlarms';
import { timecodeReportHandlers } from './timecodeReports';

/**
 * Keeps the stored data of the devices up to date with their reports, except for screens and layers, which have
 * handlers of their own. Returns a function that stops this.
 */
export const startDeviceReports = () =>
  stopAll(
    listenToReports({
      ...interfaceReportHandlers,
      ...audioReportHandlers,
      ...sourceReportHandlers,
      ...pictureReportHandlers,
      ...presetReportHandlers,
      ...cardReportHandlers,
      ...cabinetReportHandlers,
      ...deviceStateReportHandlers,
      ...serialReportHandlers,
      ...thermalAlarmHandlers,
      ...failoverReportHandlers,
    }),
    listenToServiceReports({
      ...liveBkgReportHandlers,
      ...progressReportHandlers,
      ...consoleReportHandlers,
      ...timecodeReportHandlers,
      ...miniBindingReportHandlers,
    }),
    followInterfaces(),
    keepLatestReports(),
    keepRunningTasks(),
    followUpgrades(),
    followRestarts(),
    followLayerModes(),
    followPresetLists(),
    followLogExports(),
    // Whether its devices run key frames they tell only when that changes.
    atEnd('project', () => keyFrameStatusAtom.set(undefined)),
  );
