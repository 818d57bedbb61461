import type { UDiskEntry } from '../../../../core/back/files/fileRequests';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { logger } from '../../foundation/logging/logger';
import { send } from '../client/send';
import type { Body } from '../contract/index';

export type { UDiskEntry };

export interface UDiskAnswer {
  code: number;
  data: UDiskEntry[];
}

export const putLogexportStream = (body: Body<'PUT vexhub/logexport/stream'>) =>
  send('PUT vexhub/logexport/stream', { body });

export const putSoftwareLog = (exportPath: string, productName: string) =>
  send('PUT vexhub/software-log', { body: { exportPath, productName } });

export const putSoftwareLogEnable = (body: Body<'PUT vexhub/software-log/enable'>) =>
  send('PUT vexhub/software-log/enable', { body });

export const getVideoStationFileList = (dirPath: string) =>
  send('GET vexhub/video-station/file/list', { query: { dirPath } });

/** Lists the removable disks. It never rejects: without a shell, or one that can tell, it gives a failure. */
export async function fetchUDiskList(): Promise<UDiskAnswer> {
  const { desktopBridge } = globalThis as Pick<Window, 'desktopBridge'>;
  try {
    if (desktopBridge) return await desktopBridge.getUDiskPathName();
  } catch (error) {
    logger.warn('[fetchUDiskList] the shell did not list the disks', error);
  }
  return { code: ReplyCode.failure, data: [] };
}
