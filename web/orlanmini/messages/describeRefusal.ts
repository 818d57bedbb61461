import type { Failure } from '../../veskos/api/client/serviceReply';
import { ReplyCode } from '../../veskos/foundation/enums/replyCodes';
import { formatMessage } from './lookup';

const CHINESE = /\p{Script=Han}/u;

/** Says why a request was refused, for the place where the operator has asked. */
export function describeRefusal({ code, message, isUnanswered, isInDoubt }: Failure): string {
  if (isInDoubt) return formatMessage({ id: 'change-in-doubt' });
  if (code === ReplyCode.busy) return formatMessage({ id: 'device-is-busy' });
  if (isUnanswered) return formatMessage({ id: 'http-code-data-timeout-error' });
  if (code === ReplyCode.failure) return formatMessage({ id: 'operation-failed-tip' });
  if (code === ReplyCode.sourceAgainstCutFill) return formatMessage({ id: 'backup-cut-fill-for-source-tip' });
  // The service's own words are what the maker's support asks for. Chinese ones say nothing to whoever reads the page in
  // another language.
  const isPageChinese = CHINESE.test(formatMessage({ id: 'operation-refused' }));
  const isReadable = message && (isPageChinese || !CHINESE.test(message));
  return formatMessage({ id: 'operation-refused' }, { reason: isReadable ? `${message} (${code})` : String(code) });
}
