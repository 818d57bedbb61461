import { tellRefusal } from '../../api/changes/tellRefusal';
import type { Failure } from '../../api/client/serviceReply';
import { putSystemCtrlSourceBackup } from '../../api/endpoints/system';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { logger } from '../../foundation/logging/logger';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { getSourceBackup } from '../../foundation/stores/readDeviceSections';
import type { SourceBackupSetting } from '../../foundation/types/sourceBackup';
import { deviceManager } from '../core/DeviceManager';
import { describeBackupRefusal } from '../sources/describeBackupRefusal';
import { valueSetting } from './valueSetting';

/**
 * One change of a device's backup setting. It may be made once more on a newer setting that has it already, so it must
 * lead to the same again.
 */
export type BackupChange = (setting: SourceBackupSetting) => SourceBackupSetting;

const change = valueSetting<SourceBackupSetting>({
  source: DeviceStoreKey.sourceBackup,
  tag: DeviceReportTag.sourceBackupTag,
  read: ({ sn }) => getSourceBackup(sn),
  draw(edits) {
    for (const { sn, value } of edits)
      deviceManager.changeDeviceSection(sn, DeviceStoreKey.sourceBackup, (old) => old && { sourceBackup: value });
  },
  send: ([{ value }], device) => putSystemCtrlSourceBackup({ sourceBackup: value }, device),
  isToldByCaller: true,
  // Nobody expects a switch on air seconds later.
  longestWaitMs: 2000,
});

/** Saves a change, which shows at once. Gives the refusal, for whoever asked for it to show. */
export const saveSourceBackup = (sn: string, made: BackupChange): Promise<Failure | undefined> =>
  change([{ sn, id: 0 }], made);

/** Saves a change that was made without a dialog, and tells the operator of a refusal. True when it was taken. */
export async function changeSourceBackup(sn: string, made: BackupChange): Promise<boolean> {
  const failure = await saveSourceBackup(sn, made);
  if (!failure) return true;
  logger.error('设置源备份失败', failure);
  tellRefusal(sn, failure, describeBackupRefusal(failure));
  return false;
}
