import { type Failure, failedReply } from '../../api/client/serviceReply';
import type { SourceBackupSetting } from '../../foundation/types/sourceBackup';

/** How long after its answer a device may take to report its new setting. */
export const REPORT_WAIT_MS = 1500;

/** How long after its press a change may still go out when the request before it has failed. */
const LONGEST_WAIT_MS = 1000;

/**
 * One change of a device's backup setting. It may be made once more on a newer setting that has it already, so it must
 * lead to the same again.
 */
export type BackupChange = (setting: SourceBackupSetting) => SourceBackupSetting;

interface QueueRules {
  /** Gives the setting as the device has told it last. */
  read(): SourceBackupSetting | undefined;
  /** Gives the failure, if there is one. */
  send(setting: SourceBackupSetting): Promise<Failure | undefined>;
  /** Resolves when `read` gives what the device has made of the setting that was sent last. */
  untilTold(sent: SourceBackupSetting): Promise<unknown>;
  /** Called when `readAhead` may give something else. */
  onChange?(): void;
}

/**
 * Saves the backup setting of one device. A request carries the whole setting, so one is under way at a time, and each
 * is built on the newest report: a quick second change undoes neither the first one nor a switch-over by the device.
 */
export class SourceBackupQueue {
  private waiting: BackupChange[] = [];
  private underWay: BackupChange[] = [];
  /** The changes that the device has taken without a report of the result. */
  private taken: BackupChange[] = [];
  private turn: Promise<Failure | undefined> | undefined;

  constructor(private readonly rules: QueueRules) {}

  /** Gives the setting as the device will have it if it takes every change. */
  readAhead(): SourceBackupSetting | undefined {
    return this.build([...this.taken, ...this.underWay, ...this.waiting]);
  }

  /**
   * Saves a change. Those that come while a request is under way share the next request, and are refused together. A
   * change that has waited long for a request which then fails is refused with it, since nobody expects a switch on air
   * any more seconds after its press.
   */
  async save(change: BackupChange): Promise<Failure | undefined> {
    const startedAt = performance.now();
    this.waiting.push(change);
    this.rules.onChange?.();
    while (this.turn && this.waiting.includes(change)) {
      const failure = await this.turn;
      const isLate = performance.now() - startedAt > LONGEST_WAIT_MS;
      if (!failure || !isLate || !this.waiting.includes(change)) continue;
      this.waiting = this.waiting.filter((other) => other !== change);
      this.rules.onChange?.();
      return failure;
    }
    return this.turn ?? this.startTurn();
  }

  private build(changes: readonly BackupChange[]): SourceBackupSetting | undefined {
    const setting = this.rules.read();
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
    const setting = this.build([...this.taken, ...changes]);
    const failure = setting ? await this.rules.send(setting).catch(() => failedReply()) : failedReply();
    this.underWay = [];
    if (!failure) this.taken = [...this.taken, ...changes];
    // Without an answer the device may have taken the changes all the same.
    if (setting && (!failure || failure.isInDoubt)) {
      void this.rules.untilTold(setting).finally(() => this.forget(changes));
    }
    this.rules.onChange?.();
    return failure;
  }

  private forget(changes: readonly BackupChange[]): void {
    this.taken = this.taken.filter((change) => !changes.includes(change));
    this.rules.onChange?.();
  }
}
