import { ConfigManage } from '../../foundation/config/runtimeConfig';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { LocaleId } from '../../foundation/messages/localeId';
import { formatMessage } from '../../foundation/messages/lookup';
import type { Failure } from './serviceReply';

const CHINESE = [LocaleId.zhCN, LocaleId.zhTW];

/**
 * Gives the reason of a failure, for the middle of a sentence. The service's own words are what the maker's support
 * asks for, but Chinese ones say nothing to an operator who reads the page in English.
 */
export function toReason({ code, message }: Failure): string {
  const isPageChinese = CHINESE.includes(ConfigManage.getInstance().getInitLang());
  const isReadable = isPageChinese || !/\p{Script=Han}/u.test(message);
  const words = isReadable ? message : code === ReplyCode.failure && formatMessage({ id: 'service-no-answer' });
  return words ? `${words} (${code})` : String(code);
}
