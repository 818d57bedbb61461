import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { toastStore } from '../../../kit/toast/toast';
import { ConfigManage } from '../../foundation/config/runtimeConfig';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { LocaleId } from '../../foundation/messages/localeId';
import { failedReply } from '../client/serviceReply';
import { toReason } from '../client/toReason';
import { describeRefusal, tellRefusal } from './tellRefusal';

const { enUS, zhCN } = LocaleId;
const config = ConfigManage.getInstance();
const before = config.getInitLang();
afterEach(() => config.setInitLang(before));

test.for([
  [enUS, ReplyCode.badParameter, 'the name is taken', 'Request refused: the name is taken (8210)'],
  [enUS, ReplyCode.badParameter, '名称重复', 'Request refused: 8210'],
  [zhCN, ReplyCode.badParameter, '名称重复', '操作被拒绝：名称重复 (8210)'],
  [enUS, ReplyCode.failure, 'Internal Server Error', 'The operation failed. Please try again.'],
  [enUS, ReplyCode.galleryLoading, '', 'The operation failed. Please try again.'],
] as const)('in %s, code %i with "%s" reads "%s"', ([language, code, message, text]) => {
  config.setInitLang(language);
  expect(describeRefusal({ code, message, data: '' })).toBe(text);
});

test('a request without an answer is told in the language of the page', () => {
  config.setInitLang(enUS);
  expect(toReason(failedReply())).toBe('no answer (500)');
});

test('devices that refuse the same change are named together, and each with its newest reason', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const refuse = (sn: string, reason: string) => tellRefusal(sn, failedReply(), `${sn} ${reason}`);
  const readText = () => toastStore.getState().newest?.text;
  refuse('A', 'is busy');
  refuse('B', 'is busy');
  refuse('A', 'is locked');
  expect(readText()).toBe('A is locked\nB is busy');
  vi.advanceTimersByTime(5000);
  refuse('B', 'is locked');
  expect(readText()).toBe('B is locked');
});
