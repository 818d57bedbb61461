import { afterEach, expect, test } from 'vitest';
import { ConfigManage } from '../../foundation/config/runtimeConfig';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { LocaleId } from '../../foundation/messages/localeId';
import { failedReply } from '../client/serviceReply';
import { toReason } from '../client/toReason';
import { describeRefusal } from './tellRefusal';

const { enUS, zhCN } = LocaleId;
const config = ConfigManage.getInstance();
const before = config.getInitLang();
afterEach(() => config.setInitLang(before));

test.for([
  [enUS, ReplyCode.badParameter, 'the name is taken', 'This was refused: the name is taken (8210)'],
  [enUS, ReplyCode.badParameter, '名称重复', 'This was refused: 8210'],
  [zhCN, ReplyCode.badParameter, '名称重复', '操作被拒绝：名称重复 (8210)'],
  [enUS, ReplyCode.galleryLoading, '', 'The operation failed. Please try again.'],
] as const)('in %s, code %i with "%s" reads "%s"', ([language, code, message, text]) => {
  config.setInitLang(language);
  expect(describeRefusal({ code, message, data: '' })).toBe(text);
});

test('a request without an answer is told in the language of the page', () => {
  config.setInitLang(enUS);
  expect(toReason(failedReply())).toBe('no answer (500)');
});
