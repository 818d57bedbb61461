/*
 * Checks which sentence the operator gets for a failed request, depending on the page's language,
 * the service's own words and whether an answer came. The texts come from the kit's settings,
 * which are shared state, so each test sets its language before it asks for a sentence.
 */
import { expect, test } from 'vitest';
import { configureKit } from '../../kit/config/kitSettings';
import { failedReply, unansweredReply } from '../../veskos/api/client/serviceReply';
import { ReplyCode } from '../../veskos/foundation/enums/replyCodes';
import { describeRefusal } from './describeRefusal';
import { PAGE_MESSAGES_EN_US, PAGE_MESSAGES_KO_KR, PAGE_MESSAGES_ZH_CN } from './dictionaries';

// Chinese words are repeated on the Chinese page alone. Elsewhere the code 8210 stands in for
// them, as it does for an empty message, which would otherwise leave a gap before the brackets.
test.for([
  [PAGE_MESSAGES_EN_US, 'the name is taken', 'Request refused: the name is taken (8210)'],
  [PAGE_MESSAGES_EN_US, '名称重复', 'Request refused: 8210'],
  [PAGE_MESSAGES_KO_KR, '名称重复', '거부되었습니다: 8210'],
  [PAGE_MESSAGES_ZH_CN, '名称重复', '操作被拒绝：名称重复 (8210)'],
  [PAGE_MESSAGES_EN_US, '', 'Request refused: 8210'],
] as const)('the words of a refusal are repeated only to whoever can read them: %#', ([messages, message, text]) => {
  configureKit({ messages });
  expect(describeRefusal({ code: ReplyCode.badParameter, message, data: '' })).toBe(text);
});

test('only a request that got no answer is said to have timed out', () => {
  configureKit({ messages: PAGE_MESSAGES_EN_US });
  expect([unansweredReply(), failedReply()].map(describeRefusal)).toEqual([
    'Device response timed out. Please try again later.',
    'The operation failed. Please retry.',
  ]);
});
