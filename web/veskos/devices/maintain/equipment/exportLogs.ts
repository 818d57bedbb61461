import { toast } from '../../../../kit/toast/toast';
import { sendOnce } from '../../../api/changes/confirmChange';
import { describeRefusal } from '../../../api/changes/tellRefusal';
import { putLogexportStream, putSoftwareLog } from '../../../api/endpoints/logs';
import { chooseFolder, chooseTarget } from '../../../api/files/chooseFiles';
import type { MaintainDeviceRow } from '../../../api/stores/deviceMaintain';
import { DeviceLogExportProgress } from '../../../api/stores/taskProgress';
import { ConfigManage } from '../../../foundation/config/runtimeConfig';
import { formatMessage } from '../../../foundation/messages/lookup';

const EXTENSION = 'log';

/** Splits a path into its folder and the name of its file without the extension. */
function splitPath(path: string): { exportPath: string; fileName: string } {
  const end = Math.max(path.lastIndexOf('/'), path.lastIndexOf('\\')) + 1;
  return { exportPath: path.slice(0, end), fileName: path.slice(end).replace(/\.log$/i, '') };
}

const getProductName = () => ConfigManage.getCfg()?.productName ?? '';

/** Exports the logs of devices. Each writes a file of its own, whose name begins as the operator has chosen. */
export const exportDeviceLogs = (rows: readonly MaintainDeviceRow[], onBegun?: () => void) =>
  chooseTarget(
    {
      titleId: 'device-log-export-title',
      snList: [],
      name: `${getProductName()}-device`,
      extension: EXTENSION,
      toFiles: (path) => rows.map(({ sn }) => `${splitPath(path).fileName}-${sn}.${EXTENSION}`),
    },
    async (path) => {
      const snList = rows.map(({ sn }) => sn);
      const exporting = DeviceLogExportProgress.getInstance();
      const exportId = exporting.begin(snList);
      onBegun?.();
      // The answer is not awaited: the request may stay open until the last device is done, and the devices tell how it
      // goes on.
      void sendOnce(putLogexportStream({ snList, ...splitPath(path) })).then((failure) => {
        if (failure) exporting.refuse(exportId, describeRefusal(failure), failure.isInDoubt);
      });
      return undefined;
    },
  );

/** Exports the log of the software. The service names the file after the product. */
export const exportSoftwareLog = () =>
  chooseFolder(
    { titleId: 'software-log-export', snList: [], names: [`${getProductName()}-service`], extension: EXTENSION },
    async (folder) => {
      const failure = await sendOnce(putSoftwareLog({ exportPath: folder, productName: getProductName() }));
      if (failure) return `${formatMessage({ id: 'log-export-fail' })} ${describeRefusal(failure)}`;
      toast.success(formatMessage({ id: 'log-export-success' }));
      return undefined;
    },
  );
