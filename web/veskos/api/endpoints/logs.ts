import type { UDiskEntry } from '../../../../core/back/files/fileRequests';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { logger } from '../../foundation/logging/logger';
import { to } from '../client/send';

export type { UDiskEntry };

export interface UDiskAnswer {
  code: number;
  data: UDiskEntry[];
}

export const putLogexportStream = to('PUT vexhub/logexport/stream');
export const putLogexport = to('PUT vexhub/logexport');
export const putSoftwareLog = to('PUT vexhub/software-log');
export const putSoftwareLogEnable = to('PUT vexhub/software-log/enable');
export const getVideoStationFileList = to('GET vexhub/video-station/file/list');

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

/** Lists the disks for the desk's own panel. The shell's answer goes to the log, because nobody is there to see it. */
export async function getPanelUDiskPath(): Promise<UDiskAnswer> {
  const answer = await fetchUDiskList();
  const { code, data } = answer;
  logger.debug('[log-export] get panel udisk path', {
    hasResponse: code !== ReplyCode.failure,
    code,
    count: Array.isArray(data) ? data.length : undefined,
  });
  return answer;
}
