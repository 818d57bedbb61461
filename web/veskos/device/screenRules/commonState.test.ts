/*
 * Runs `sendToReached` for a screen with A present and B offline, so that two requests go out, one
 * without names and one for A alone. Each row gives both replies and the one that must come back.
 */
import { expect, test } from 'vitest';
import { A, B } from '../../../../tests/support/showBench';
import { failedReply, type ServiceReply, unansweredReply } from '../../api/client/serviceReply';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { sendToReached } from './commonState';

const done: ServiceReply = { code: ReplyCode.success, message: '', data: undefined };
const [refused, silent] = [failedReply('offline'), unansweredReply()];

test.each([
  ['is done where those that are there have done it', refused, done, done],
  ['is done by a device that is back as well', done, refused, done],
  ['is in doubt without their answer, though it was refused for all', refused, silent, silent],
  ['is refused by both', refused, failedReply('busy'), refused],
])('a press with one device away %s', async (_, ofAll, ofReached, outcome) => {
  const screen = { deviceList: [{ sn: A }, { sn: B, isOffline: true }] };
  const reply = await sendToReached([screen], async ({ snList }) => {
    if (snList) expect(snList).toEqual([A]);
    return snList ? ofReached : ofAll;
  });
  // The rows share these reply objects, so identity shows which of the two replies was chosen.
  expect(reply).toBe(outcome);
});
