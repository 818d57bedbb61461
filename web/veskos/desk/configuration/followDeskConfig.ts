import * as v from 'valibot';
import { id } from '../../api/contract/fields';
import { withBody } from '../../device/reports/readReport';
import { listenToServiceReports } from '../../device/reports/reportBus';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { getDeskModel, handleConfigFileChangeReport } from './activeConfig';
import { handleActiveHabitChange } from './activeHabit';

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
