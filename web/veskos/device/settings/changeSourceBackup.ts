import { useMemo } from 'react';
import { repeatChange } from '../../api/changes/repeatChange';
import { tellRefusal } from '../../api/changes/tellRefusal';
import { cancelledReply, type Failure, failedReply, unansweredReply } from '../../api/client/serviceReply';
import { putSystemCtrlSourceBackup } from '../../api/endpoints/system';
import { ownedBy } from '../../api/stores/owners';
import { lasting } from '../../api/stores/terms';
import { REPORT_GRACE_MS } from '../../foundation/config/requestConstants';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { tagSequence } from '../../foundation/ids/tagSequence';
import { logger } from '../../foundation/logging/logger';
import { createAtom } from '../../foundation/stores/atom';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { getSourceBackup } from '../../foundation/stores/readDeviceSections';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import type { SourceBackupSetting } from '../../foundation/types/sourceBackup';
import { deviceManager } from '../core/DeviceManager';
import { useSourceBackupData } from '../hooks/useSourceBackupData';
import { DEVICE_REPORT_CHANNEL, deviceReportBus, isOwnReport } from '../reports/reportBus';
import { readMissed } from '../reread/rereadSection';
import { describeBackupRefusal } from '../sources/describeBackupRefusal';

/**
 * One change of a device's backup setting. It may be made once more on a newer setting that has it already, so it must
 * lead to the same again.
 */
export type BackupChange = (setting: SourceBackupSetting) => SourceBackupSetting;

/** How long after its press a change may still go out. Nobody expects a switch on air seconds later. */
const LONGEST_WAIT_MS = 2000;

/** A number that rises with every step of a queue, so that views follow them. */
const queueStepsAtom = createAtom('source-backup-steps', 0);
const tellStep = () => queueStepsAtom.set(queueStepsAtom.get() + 1);

/**
 * Saves the backup setting of one device, for its panel and for the keys of the desk. A request carries the whole
 * setting, so one is under way at a time, and each is built on the newest report: a quick second change undoes neither
 * the first one nor a switch-over by the device.
 */
class SourceBackupQueue {
  private waiting: BackupChange[] = [];
  private underWay: BackupChange[] = [];
  /** The changes that the device has taken without a report of the result. */
  private taken: BackupChange[] = [];
  private turn: Promise<Failure | undefined> | undefined;

  constructor(private readonly sn: string) {}

  /** Gives the setting as the device will have it if it takes every change. */
  readAhead(told?: SourceBackupSetting): SourceBackupSetting | undefined {
    return this.build([...this.taken, ...this.underWay, ...this.waiting], told);
  }

  /**
   * Saves a change. Those that come while a request is under way share the next request, and are refused together. One
   * that has waited too long for that is given up, however the request before it has ended.
   */
  async save(change: BackupChange): Promise<Failure | undefined> {
    const startedAt = performance.now();
    this.waiting.push(change);
    tellStep();
    while (this.turn && this.waiting.includes(change)) {
      await this.turn;
      const isLate = performance.now() - startedAt > LONGEST_WAIT_MS;
      if (!isLate || !this.waiting.includes(change)) continue;
      this.waiting = this.waiting.filter((other) => other !== change);
      tellStep();
      return unansweredReply();
    }
    return this.turn ?? this.startTurn();
  }

  private build(changes: readonly BackupChange[], told = getSourceBackup(this.sn)): SourceBackupSetting | undefined {
    // What still waits when the project of the device is over finds nothing to change.
    const setting = queues.get(this.sn) === this ? told : undefined;
    return setting && changes.reduce((changed, change) => change(changed), setting);
  }

  private startTurn(): Promise<Failure | undefined> {
    this.turn = this.sendWaiting().finally(() => {
      this.turn = undefined;
    });
    return this.turn;
  }

  private async sendWaiting(): Promise<Failure | undefined> {
    const changes = this.waiting;
    this.waiting = [];
    this.underWay = changes;
    // Another console's report may have come late, and would be written back.
    const isKnown = (await readMissed(this.sn, DeviceStoreKey.sourceBackup)) ?? true;
    if (!isKnown || !this.build(changes)) {
      this.underWay = [];
      tellStep();
      return isKnown ? failedReply() : unansweredReply();
    }
    const { sn } = this;
    const seq = tagSequence.next(DeviceReportTag.sourceBackupTag);
    const report = listenForReport(sn, seq);
    // A repetition is built anew, because the device may have switched over or have heard another console meanwhile.
    const send = async () => {
      const newest = this.build([...this.taken, ...changes]);
      return newest ? putSystemCtrlSourceBackup({ sourceBackup: newest }, { sn, seq }) : cancelledReply();
    };
    const failure = await repeatChange(send).catch(() => failedReply());
    this.underWay = [];
    if (!failure) this.taken = [...this.taken, ...changes];
    // Without an answer the device may have taken the changes all the same.
    if (!failure || failure.isInDoubt) void this.forgetOnceTold(changes, report);
    else report.stop();
    tellStep();
    return failure;
  }

  /** Leaves the changes to the device's own setting, once that has come by a report or a reading. */
  private async forgetOnceTold(changes: BackupChange[], { isHeard }: ReturnType<typeof listenForReport>) {
    const isMissing = !(await isHeard());
    // The next project of the device is read by itself.
    if (queues.get(this.sn) !== this) return;
    if (isMissing) await deviceManager.reloadSections(this.sn, [DeviceStoreKey.sourceBackup]);
    this.taken = this.taken.filter((change) => !changes.includes(change));
    tellStep();
  }
}

/** The queues of unanswered changes, by serial number. */
const queues = ownedBy('device', new Map<string, SourceBackupQueue>());

function getQueue(sn: string): SourceBackupQueue {
  const queue = queues.get(sn) ?? new SourceBackupQueue(sn);
  queues.set(sn, queue);
  return queue;
}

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
  const giveUpLater = () => new Promise<boolean>((resolve) => setTimeout(resolve, REPORT_GRACE_MS, false));
  return { stop, isHeard: () => Promise.race([heard, giveUpLater()]).finally(stop) };
}

/**
 * Gives the setting of a device, or the one that it had, with the changes that it has not answered yet. A refused change
 * disappears again.
 */
export const readSourceBackupAhead = (sn: string, told?: SourceBackupSetting): SourceBackupSetting | undefined =>
  getQueue(sn).readAhead(told);

export function useSourceBackupAhead(sn: string): SourceBackupSetting | undefined {
  const { sourceBackupData } = useSourceBackupData(sn);
  const step = useAtomValue(queueStepsAtom);
  // The queue depends on the device's setting and on the number of its steps.
  return useMemo(() => readSourceBackupAhead(sn), [sn, sourceBackupData, step]);
}

/**
 * Saves a change. Gives the refusal, for whoever asked for it to show. What the end of its device or project stops
 * counts as cancelled.
 */
export async function saveSourceBackup(sn: string, change: BackupChange): Promise<Failure | undefined> {
  const isOpen = lasting(sn);
  const failure = await getQueue(sn).save(change);
  return failure && !isOpen() ? cancelledReply() : failure;
}

/** Saves a change that was made without a dialog, and tells the operator of a refusal. True when it was taken. */
export async function changeSourceBackup(sn: string, change: BackupChange): Promise<boolean> {
  const failure = await saveSourceBackup(sn, change);
  if (!failure) return true;
  logger.error('设置源备份失败', failure);
  tellRefusal(sn, failure, describeBackupRefusal(failure));
  return false;
}
