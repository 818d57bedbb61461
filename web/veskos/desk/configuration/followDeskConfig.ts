import * as v from 'valibot';
import { id } from '../../api/contract/fields';
import { withBody } from '../../device/reports/readReport';
import { listenToServiceReports } from '../../device/reports/reportBus';
import { ConsoleType } from '../../foundation/enums/deskConfig';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { fetchActiveConfig, getDeskModel, handleConfigFileChangeReport, hasActiveConfigChanged } from './activeConfig';
import { handleActiveHabitChange } from './activeHabit';
import { rememberDesk } from './deskAddressee';
import { refreshActiveHabit } from './selectedHabit';

/**
 * Keeps the desk's configuration and habit as the service has them. Reports about the desk of another model, or about a
 * configuration that is not in use, concern other consoles and pages. Gives the function that ends it.
 */
export const followDeskConfig = (): (() => void) =>
  listenToServiceReports({
    [DeviceReportTag.deskConfigTag]: withBody(
      v.object({ configID: id, deviceModel: v.optional(id) }),
      ({ configID, deviceModel = getDeskModel() }, sn) => {
        if (deviceModel === getDeskModel()) void handleConfigFileChangeReport(configID, { sn });
      },
    ),
    [DeviceReportTag.activeHabitTag]: withBody(
      v.object({ configId: v.optional(id), habitId: id }),
      ({ configId, habitId }, sn) => {
        const { activeConfig } = useConsoleConfigStore.getState();
        if (configId && activeConfig && configId !== activeConfig.configID) return;
        void handleActiveHabitChange(habitId, { sn });
      },
    ),
  });

/**
 * Reads again which configuration and habit the desk has in use, as after a lost connection, when nobody has heard its
 * reports. Gives false when that has failed.
 */
export async function readDeskAgain(): Promise<boolean> {
  const { activeConfig, consoleType, orlanminiSelectedSn } = useConsoleConfigStore.getState();
  // A page that knows nothing of the desk yet is still loading all of it.
  if (!activeConfig) return true;
  const isSameDesk = rememberDesk();
  const inUse = await fetchActiveConfig();
  if (!isSameDesk()) return true;
  if ('code' in inUse) return false;
  const sn = consoleType === ConsoleType.orlanmini ? orlanminiSelectedSn : undefined;
  // A report that has come since is newer than the answer.
  if (!hasActiveConfigChanged()) await handleConfigFileChangeReport(inUse.configID, { sn });
  await refreshActiveHabit();
  return true;
}
