import { repeatChange } from '../../api/changes/repeatChange';
import { tellRefusal } from '../../api/changes/tellRefusal';
import type { ChangeReply } from '../../api/client/serviceReply';
import { lasting } from '../../api/stores/terms';
import type { DeviceReportTag } from '../../foundation/enums/reportTags';
import { tagSequence } from '../../foundation/ids/tagSequence';
import { DEVICE_REPORT_CHANNEL, deviceReportBus, isOwnReport } from '../reports/reportBus';

/**
 * Changes fields of a device that also have settings, by a request of another kind, such as a reset. It tells the
 * operator of a refusal, and gives true when the change was made. Without an answer it is sent again, but not once
 * somebody has set such a field: that would be lost, on air too. The fields are named by the tags of their reports.
 */
export async function changeFields(
  sn: string,
  tags: readonly DeviceReportTag[],
  send: () => Promise<ChangeReply>,
): Promise<boolean> {
  const isSame = lasting(sn);
  const findNewest = () => Math.max(...tags.map(tagSequence.current));
  const newest = findNewest();
  let isSetElsewhere = false;
  const stop = deviceReportBus.on(DEVICE_REPORT_CHANNEL, ({ tag, protocolHeader: header }) => {
    if (!header?.source || isOwnReport(header) || header.sn !== sn) return;
    isSetElsewhere ||= tags.some((one) => one === tag);
  });
  const isStillMeant = () => isSame() && !isSetElsewhere && findNewest() === newest;
  const failure = await repeatChange(send, { isStillMeant }).finally(stop);
  if (failure) tellRefusal(sn, failure);
  return !failure;
}
