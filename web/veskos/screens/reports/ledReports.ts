import type { ReportHandlers, SignedReport } from '../../device/reports/reportBus';
import type { ScreenControlMode } from '../../foundation/enums/device';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import type { DeviceScreenInfo } from '../../foundation/types/screen';
import { fetchLedScreenList } from '../led/loadLedScreens';
import { rereadScreens } from '../model/loadScreens';
import { applyScreenNameReport } from './lifecycleReports';
import { type EntryReport, patchShares } from './screenEntries';

type General = Partial<Pick<DeviceScreenInfo, 'lowDelayEnable' | 'lowDelayInfo' | 'layout' | 'general'>> & {
  mode?: ScreenControlMode;
};

const writeGeneral = patchShares(({ mode, lowDelayEnable, lowDelayInfo, layout }: General, { ledScreenBaseInfo }) => ({
  screenWorkMode: mode,
  ledScreenBaseInfo: ledScreenBaseInfo && { mode },
  lowDelayEnable,
  lowDelayInfo,
  layout,
}));

const writePortBackup = patchShares(({ enableType }: DeviceScreenInfo['netportBackup']) => ({
  netportBackup: { enableType },
}));

export const ledHandlers: ReportHandlers = {
  [Tag.ledScreenGeneralTag](report: EntryReport<General>) {
    applyScreenNameReport(report);
    writeGeneral(report);
  },
  [Tag.netportBackupTag](report: Parameters<typeof writePortBackup>[0]) {
    writePortBackup(report);
    return fetchLedScreenList();
  },
  [Tag.subScreenWindowTag]: fetchLedScreenList,
  [Tag.canvasCabinetRectTag]: rereadWall,
  [Tag.cabinetMoveTag]: rereadWall,
};

/** These reports tell a part only: port loads, sub-screens and the screen's window change with the cabinets. */
function rereadWall({ protocolHeader: { sn } }: SignedReport<unknown>) {
  return Promise.all([fetchLedScreenList(), rereadScreens(sn)]);
}
