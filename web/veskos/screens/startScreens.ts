import { listenToReports, listenToServiceReports } from '../device/reports/reportBus';
import { stopAll } from '../foundation/utils/stopAll';
import { followSeams } from './blending/selectSeams';
import { followOutputSelection } from './editor/outputSelection';
import { keepLedScreensLoaded } from './led/loadLedScreens';
import { restoreScreenOrder } from './list/screenOrder';
import { followEditorScreens } from './model/followEditorScreens';
import { followOutputs } from './model/followOutputs';
import { followScreens } from './model/followScreens';
import { keepScreensLoaded } from './model/loadScreens';
import { followScreenSelection } from './model/screenSelection';
import { followControlScreenList } from './page/controlScreenList';
import { ledHandlers } from './reports/ledReports';
import { lifecycleHandlers, superScreenRereads } from './reports/lifecycleReports';
import { settingHandlers } from './reports/settingReports';
import { foreignSelectionHandlers, showHandlers } from './reports/showReports';

/** Loads the screens of the open project and keeps them true. Gives the function that ends it. */
export function startScreens(): () => void {
  restoreScreenOrder();
  return stopAll(
    followScreens(),
    // The editor's screens come before the selection, which can only name screens that the editor has.
    followEditorScreens(),
    followScreenSelection(),
    followControlScreenList(),
    followOutputs(),
    followOutputSelection(),
    followSeams(),
    keepScreensLoaded(),
    keepLedScreensLoaded(),
    listenToReports({ ...lifecycleHandlers, ...showHandlers, ...settingHandlers, ...ledHandlers }),
    listenToReports(superScreenRereads),
    listenToServiceReports(foreignSelectionHandlers),
  );
}
