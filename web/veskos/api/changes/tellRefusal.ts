import { toast } from '../../../kit/toast/toast';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { findKnownDevice } from '../../foundation/instances/currentDevice';
import { formatMessage } from '../../foundation/messages/lookup';
import { hasBusyTip } from '../client/busyTips';
import type { Failure } from '../client/serviceReply';

/** Says which device did not take a change, and why. */
export function tellRefusal(sn: string, reply: Failure, reason = describeRefusal(reply)): void {
  if (hasBusyTip(reply)) return;
  const deviceName = findKnownDevice(sn)?.deviceName;
  toast.error(deviceName ? `${deviceName}: ${reason}` : reason);
}

export function describeRefusal({ code, message }: Failure): string {
  if (code === ReplyCode.busy) return formatMessage({ id: 'device-is-busy' });
  if (code === ReplyCode.failure) return formatMessage({ id: 'http-code-data-timeout-error' });
  // The device's own words are not translated, but they are what the maker's support asks for.
  return `${formatMessage({ id: 'operation-failed-tip' })} (${[code, message].filter(Boolean).join(', ')})`;
}
