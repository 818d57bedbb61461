import { toast } from '../../../kit/toast/toast';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { findKnownDevice } from '../../foundation/instances/currentDevice';
import { formatMessage } from '../../foundation/messages/lookup';
import { getBusyTip } from '../client/busyTips';
import type { Failure } from '../client/serviceReply';
import { toReason } from '../client/toReason';

/** Says which device did not take a change, and why. */
export function tellRefusal(sn: string, reply: Failure, reason = describeRefusal(reply)): void {
  if (getBusyTip(reply)) return;
  const deviceName = findKnownDevice(sn)?.deviceName;
  toast.error(deviceName ? `${deviceName}: ${reason}` : reason);
}

/** Says why something was refused. The text asks the operator to try again only where that can help. */
export function describeRefusal(failure: Failure): string {
  const { code } = failure;
  if (code === ReplyCode.busy) return formatMessage({ id: getBusyTip(failure) ?? 'device-is-busy' });
  if (code === ReplyCode.failure) return formatMessage({ id: 'http-code-data-timeout-error' });
  const isPassing = code === ReplyCode.galleryLoading || code === ReplyCode.cancelled;
  return formatMessage({ id: isPassing ? 'operation-failed-tip' : 'operation-refused' }, { reason: toReason(failure) });
}
