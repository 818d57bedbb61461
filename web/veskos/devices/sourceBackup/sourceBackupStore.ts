import { useMemo } from 'react';
import { repeatChange } from '../../api/changes/repeatChange';
import { tellRefusal } from '../../api/changes/tellRefusal';
import type { Failure } from '../../api/client/serviceReply';
import { putSystemCtrlSourceBackup } from '../../api/endpoints/system';
import { ownedBy } from '../../api/stores/owners';
import { deviceManager } from '../../device/core/DeviceManager';
import { DEVICE_REPORT_CHANNEL, deviceReportBus, isOwnReport } from '../../device/reports/reportBus';
import { describeBackupRefusal } from '../../device/sources/describeBackupRefusal';
import { type BackupChange, REPORT_WAIT_MS, SourceBackupQueue } from '../../device/sources/SourceBackupQueue';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { tagSequence } from '../../foundation/ids/tagSequence';
import { logger } from '../../foundation/logging/logger';
import { createAtom } from '../../foundation/stores/atom';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { getSourceBackup } from '../../foundation/stores/readDeviceSections';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import type { SourceBackupSetting } from '../../foundation/types/sourceBackup';

/** The queues of unanswered changes, by serial number. */
const queues = ownedBy('device', new Map<string, SourceBackupQueue>());

/** A number that rises with every step of a queue, so that views follow them. */
const queueStepsAtom = createAtom('source-backup-steps', 0);

/**
 * Listens for the report that answers a request or a later one. Those of earlier requests may still be on their way.
 */
function listenForReport(sn: string, seq: number) {
  let stop = () => {};
  const heard = new Promise<boolean>((resolve) => {
    stop = deviceReportBus.on(DEVICE_REPORT_CHANNEL, ({ tag, protocolHeader: header }) => {
      const isOfDevice = tag === DeviceReportTag.sourceBackupTag && header?.sn === sn;
      if (isOfDevice && isOwnReport(header) && Number(header.seq) >= seq) resolve(true);
    });
  });
  const giveUpLater = () => new Promise<boolean>((resolve) => setTimeout(resolve, REPORT_WAIT_MS, false));
  return { stop, isHeard: () => Promise.race([heard, giveUpLater()]).finally(stop) };
}

function getQueue(sn: string): SourceBackupQueue {
  const known = queues.get(sn);
  if (known) return known;
  let report: ReturnType<typeof listenForReport> | undefined;
  const queue: SourceBackupQueue = new SourceBackupQueue({
    // What still waits when the project of the device is over finds nothing to change.
    read: () => (queues.get(sn) === queue ? getSourceBackup(sn) : undefined),
    async send(setting) {
      const seq = tagSequence.next(DeviceReportTag.sourceBackupTag);
      report = listenForReport(sn, seq);
      const failure = await repeatChange(() => putSystemCtrlSourceBackup(setting, { sn }, seq));
      if (failure && !failure.isInDoubt) report.stop();
      return failure;
    },
    async untilTold() {
      if (!(await report?.isHeard())) await deviceManager.reloadSections(sn, [DeviceStoreKey.sourceBackup]);
    },
    onChange: () => queueStepsAtom.set(queueStepsAtom.get() + 1),
  });
  queues.set(sn, queue);
  return queue;
}

export const useSourceBackupData = (sn: string): { sourceBackupData: SourceBackupSetting | undefined } => ({
  sourceBackupData: useDeviceSection(sn, DeviceStoreKey.sourceBackup)?.sourceBackup,
});

/** Gives the setting of a device with the changes that it has not answered yet. A refused change disappears again. */
export function useSourceBackupAhead(sn: string): SourceBackupSetting | undefined {
  const { sourceBackupData } = useSourceBackupData(sn);
  const step = useAtomValue(queueStepsAtom);
  // The queue depends on the device's setting and on the number of its steps.
  return useMemo(() => getQueue(sn).readAhead(), [sn, sourceBackupData, step]);
}

/** Saves a change. Gives the refusal, for a dialog to show. */
export const saveSourceBackup = (sn: string, change: BackupChange): Promise<Failure | undefined> =>
  getQueue(sn).save(change);

/** Saves a change that was made without a dialog, and tells the operator of a refusal. True when it was taken. */
export async function changeSourceBackup(sn: string, change: BackupChange): Promise<boolean> {
  const failure = await saveSourceBackup(sn, change);
  if (!failure) return true;
  logger.error('设置源备份失败', failure);
  tellRefusal(sn, failure, describeBackupRefusal(failure));
  return false;
}
