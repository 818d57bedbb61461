import { DeviceOperateResult, DeviceOperateType, FactoryResetStatus } from '../../../foundation/enums/tasks';
import { changeProgress, setProgress, useDeviceMaintainStore } from '../deviceMaintain';

/** How the progress of a reset is estimated. Times are in milliseconds, and the step is in per cent. */
export const RESTORE_PROGRESS_SETTINGS = { intervalTime: 2000, rateStep: 2, restoreMaxTime: 240_000 } as const;

/** The messages that list what a reset keeps, by the kind of device. */
export const RESTORE_RETAIN_MESSAGE_IDS = { default: 'restore-device-retain-data' } as const;

/** The highest rate that is estimated. Only the device can say that its reset is done. */
const LAST_ESTIMATED_RATE = 99;

let instance: RestoreFactoryProgress | undefined;

/**
 * Follows the factory resets of devices. A device tells only that its reset runs or has ended, so the rate in between
 * is estimated from the time.
 */
export class RestoreFactoryProgress {
  static getInstance = () => (instance ??= new RestoreFactoryProgress());

  private readonly timers = new Map<string, ReturnType<typeof setInterval>>();

  applyRestoreFactoryProgressFromProtocol({ sn }: { sn: string }, { status }: { status: FactoryResetStatus }): void {
    if (status === FactoryResetStatus.running) this.follow(sn);
    else this.finish(sn, status === FactoryResetStatus.success);
  }

  private follow(sn: string): void {
    if (this.timers.has(sn)) return;
    const { intervalTime, rateStep, restoreMaxTime } = RESTORE_PROGRESS_SETTINGS;
    let steps = 0;
    const timer = setInterval(() => {
      steps += 1;
      if (steps * intervalTime >= restoreMaxTime) this.finish(sn, false);
      else show(sn, DeviceOperateResult.UPGRADING, Math.min(steps * rateStep, LAST_ESTIMATED_RATE));
    }, intervalTime);
    this.timers.set(sn, timer);
    show(sn, DeviceOperateResult.UPGRADING, 0);
  }

  /** Hides the reset of a device that has ended it without a word. Nobody knows whether it was done. */
  abandon(sn: string): void {
    this.stop(sn);
    changeProgress((draft) => void delete draft[sn]);
  }

  private stop(sn: string): void {
    clearInterval(this.timers.get(sn));
    this.timers.delete(sn);
  }

  private finish(sn: string, isDone: boolean): void {
    const reached = this.timers.has(sn) ? useDeviceMaintainStore.getState().upgradeProgress[sn]?.rate : 0;
    this.stop(sn);
    if (isDone) show(sn, DeviceOperateResult.SUCCESS, 100);
    else show(sn, DeviceOperateResult.ERROR, reached ?? 0);
  }
}

function show(sn: string, result: DeviceOperateResult, rate: number): void {
  changeProgress((draft) => setProgress(draft, sn, { operateType: DeviceOperateType.RESTORE, result, rate }));
}
