// Deletes the files of a virtual device, which is a program on this computer with its own folders for data and logs.
import { DeviceSeriesType } from '../../foundation/enums/device';
import { logger } from '../../foundation/logging/logger';
import { getModelSeries } from '../../foundation/tables/modelSeries';

/** The series whose virtual devices run in a server program of their own. */
const CORVALE_SERIES: readonly DeviceSeriesType[] = [DeviceSeriesType.Selm, DeviceSeriesType.Fyrn];
const SERVER_FOLDERS = { corvale: 'VeskoServer', others: 'bxserver' };

/** The name of the folder in which the server of a virtual device keeps its data. */
export function getVirtualDeviceServerDirName(device: { modelId?: number; seriesType?: DeviceSeriesType }): string {
  const series = device.seriesType ?? getModelSeries(device.modelId);
  if (series !== undefined) return CORVALE_SERIES.includes(series) ? SERVER_FOLDERS.corvale : SERVER_FOLDERS.others;
  logger.warn('[utils/index] getVirtualDeviceServerDirName 无法解析系列，回退至 veskoserver', device);
  return SERVER_FOLDERS.corvale;
}

/** Whether a serial number names a single folder. An empty one would name that with the data of all virtual devices. */
const namesOneFolder = (sn: string) => /^[\w.-]+$/.test(sn) && !/^\.+$/.test(sn);

/**
 * Deletes the data and logs of a virtual device, and tells whether nothing of them is left. `baseFolder` is the
 * console's folder for shared data.
 */
export async function removeVirtualDeviceFolders(sn: string, modelId: number, baseFolder: string): Promise<boolean> {
  if (!namesOneFolder(sn)) throw new Error(`"${sn}" is not the serial number of a virtual device.`);
  const serverDirName = getVirtualDeviceServerDirName({ modelId });
  logger.info('[设备列表移除] 虚拟设备删除，清理本地目录', { sn, serverDirName });
  const separator = baseFolder.includes('\\') ? '\\' : '/';
  const root = baseFolder.replace(/[\\/]+$/, '');
  const folders = ['data', 'log'].map((kind) => [root, kind, serverDirName, sn].join(separator));
  const results = await Promise.all(folders.map((folder) => window.desktopBridge?.deleteFolderRecursive(folder)));
  return results.every((result) => !result?.code);
}
