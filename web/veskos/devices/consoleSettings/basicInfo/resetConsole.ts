import { pause } from '../../../../common/pause';
import { toast } from '../../../../kit/toast/toast';
import { sendOnce } from '../../../api/changes/confirmChange';
import { describeRefusal } from '../../../api/changes/tellRefusal';
import { type Failure, failedReply, isSuccess, unansweredReply } from '../../../api/client/serviceReply';
import { getSystemFactoryResetStatus, postSystemFactoryReset } from '../../../api/endpoints/videoStation';
import { RESTORE_PROGRESS_SETTINGS } from '../../../api/stores/taskProgress';
import { keptNetwork } from '../../../device/reports/serviceData';
import { FactoryResetStatus, type RestoreRetainMode } from '../../../foundation/enums/tasks';
import { formatMessage } from '../../../foundation/messages/lookup';

const { intervalTime, rateStep, restoreMaxTime } = RESTORE_PROGRESS_SETTINGS;
const LAST_ESTIMATED_PERCENT = 99;

/** The failure of a console that says itself that its reset has not worked. While it is silent, nobody knows. */
const RESET_FAILED = failedReply('the reset has failed');

export const describeResetFailure = (failure: Failure): string =>
  failure === RESET_FAILED ? formatMessage({ id: 'device-restore-fail' }) : describeRefusal(failure);

async function readStatus(): Promise<FactoryResetStatus | undefined> {
  const reply = await getSystemFactoryResetStatus();
  return isSuccess(reply) ? reply.data.status : undefined;
}

/**
 * Resets the console, and waits until that has ended. The service tells only the end, so the progress is estimated from
 * the time. The service may be away for a while, which does not count as an answer.
 */
export async function resetConsole(
  mode: RestoreRetainMode,
  onProgress: (percent: number) => void,
): Promise<Failure | undefined> {
  const failure = await sendOnce(postSystemFactoryReset({ mode }));
  // The answer alone may have got lost. A console that is at it says so, while any other tells the outcome of the last time.
  if (failure && !(failure.isInDoubt && (await readStatus()) === FactoryResetStatus.running)) return failure;
  for (let steps = 1; steps * intervalTime < restoreMaxTime; steps++) {
    await pause(intervalTime);
    onProgress(Math.min(steps * rateStep, LAST_ESTIMATED_PERCENT));
    const status = await readStatus();
    if (status === FactoryResetStatus.failed) return RESET_FAILED;
    if (status !== FactoryResetStatus.success) continue;
    toast.success(formatMessage({ id: 'device-info-reset-ok' }));
    await keptNetwork.read();
    return undefined;
  }
  return { ...unansweredReply(), isInDoubt: true };
}
