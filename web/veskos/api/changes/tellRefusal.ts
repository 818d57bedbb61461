import { toast, toastStore } from '../../../kit/toast/toast';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { findKnownDevice } from '../../foundation/instances/currentDevice';
import { colon } from '../../foundation/messages/colon';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import { getBusyTip } from '../client/busyTips';
import { cancelledReply, type Failure } from '../client/serviceReply';
import { toReason } from '../client/toReason';
import { lasting } from '../stores/terms';

/** Says which device has refused something, and why. */
export function nameRefusal(sn: string, reply: Failure, reason = describeRefusal(reply)): string {
  const deviceName = findKnownDevice(sn)?.deviceName;
  return deviceName ? `${deviceName}${colon()}${reason}` : reason;
}

/**
 * Asks each of these devices by itself, so that none keeps the others from it. Gives the reasons of those that have
 * refused or not answered. After the end of the project these concern nobody any more, and all counts as cancelled.
 */
export async function listRefusals(
  snList: readonly string[],
  ask: (sn: string) => Promise<Failure | undefined>,
): Promise<Failure | string | undefined> {
  const isOpen = lasting();
  const failures = await Promise.all(snList.map(ask));
  if (!isOpen()) return cancelledReply();
  const refusals = failures.flatMap((failure, at) => (failure ? nameRefusal(snList[at] ?? '', failure) : []));
  return refusals.join('\n') || undefined;
}

/**
 * Gives the device that has refused a request, or nothing when the request was for several: the reply does not say which
 * of them it was.
 */
export function findRefuser(snList: Iterable<string>): string {
  const [sn = '', ...others] = new Set(snList);
  return others.length > 0 ? '' : sn;
}

/** Refusals within this time are taken for those of one change. */
const TOGETHER_MS = 2000;

/** The refusals in the message that was shown last, by serial number. @owner page */
let told = { atMs: 0, text: '', lines: new Map<string, string>() };

/**
 * Says which device did not take a change, and why. When several devices refuse it, one message names them all: each
 * message replaces the one before it, and a device that is not named would pass for one that has taken the change.
 * Nobody is told of what was cancelled, such as by closing its project.
 */
export function tellRefusal(sn: string, reply: Failure, reason?: string): void {
  if (reply.code === ReplyCode.cancelled || getBusyTip(reply)) return;
  const atMs = performance.now();
  const isShown = toastStore.getState().newest?.text === told.text && atMs - told.atMs < TOGETHER_MS;
  const lines = new Map(isShown ? told.lines : []).set(sn, nameRefusal(sn, reply, reason));
  told = { atMs, text: [...new Set(lines.values())].join('\n'), lines };
  toast.error(told.text);
}

/** Tells of a refusal under the name of its subject. */
export const tellUnder = (titleId: MessageId) => (failure: Failure) =>
  tellRefusal('', failure, `${formatMessage({ id: titleId })}${colon()}${describeRefusal(failure)}`);

/** Says that a change may have been made all the same. Gives nothing for a plain refusal. */
export const describeInDoubt = ({ isInDoubt }: Failure) => isInDoubt && formatMessage({ id: 'change-in-doubt' });

/** Says why something was refused. The text asks the operator to try again only where that can help. */
export function describeRefusal(failure: Failure): string {
  const { code, isUnanswered } = failure;
  const doubt = describeInDoubt(failure);
  if (doubt) return doubt;
  if (code === ReplyCode.busy) return formatMessage({ id: getBusyTip(failure) ?? 'device-is-busy' });
  if (isUnanswered) return formatMessage({ id: 'http-code-data-timeout-error' });
  const isPassing = code === ReplyCode.failure || code === ReplyCode.galleryLoading || code === ReplyCode.cancelled;
  return formatMessage({ id: isPassing ? 'operation-failed-tip' : 'operation-refused' }, { reason: toReason(failure) });
}
