import { expect, test, vi } from 'vitest';
import { emitReport } from '../../../../tests/support/liveReports';
import { type ServiceReply, unansweredReply } from '../../api/client/serviceReply';
import { SOURCE_ID } from '../../foundation/config/runtimeConfig';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { tagSequence } from '../../foundation/ids/tagSequence';
import { changeFields } from './changeFields';

const SN = 'SIM30006A';
const TAG = DeviceReportTag.interfaceHdrTag;
const TAKEN: ServiceReply = { code: 0, message: '', data: undefined };

test.for<[string, () => unknown, boolean]>([
  ['nobody has set the field since', () => {}, true],
  ['the device has reported the reset itself', () => emitReport(SN, TAG, {}, SOURCE_ID), true],
  ['another device was set', () => emitReport('SIM30006B', TAG, {}), true],
  ['this console has set the field since', () => tagSequence.next(TAG), false],
  ['another console has set the field since', () => emitReport(SN, TAG, {}), false],
])('a reset without an answer, when %s, is sent again: %s', async ([, happen, isRepeated]) => {
  const send = vi.fn(async () => {
    if (send.mock.calls.length > 1) return TAKEN;
    happen();
    return unansweredReply();
  });
  expect(await changeFields(SN, [TAG], send)).toBe(isRepeated);
  expect(send).toHaveBeenCalledTimes(isRepeated ? 2 : 1);
});
