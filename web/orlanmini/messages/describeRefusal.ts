import type { Failure } from '../../veskos/api/client/serviceReply';
import { ReplyCode } from '../../veskos/foundation/enums/replyCodes';
import { formatMessage } from './lookup';

/** Says why a request was refused, for the place where the operator has asked. */
export function describeRefusal({ code, message }: Failure): string {
  if (code === ReplyCode.busy) return formatMessage({ id: 'device-is-busy' });
  if (code === ReplyCode.failure) return formatMessage({ id: 'http-code-data-timeout-error' });
  if (code === ReplyCode.sourceAgainstCutFill) return formatMessage({ id: 'backup-cut-fill-for-source-tip' });
  return formatMessage({ id: 'operation-refused' }, { reason: `${message} (${code})` });
}
