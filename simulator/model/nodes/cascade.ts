/*
 * Stores on a device just the link to its predecessor and finds the followers by searching all
 * devices for those that name it. The link is written before anything is reported, because the
 * description is read from the stored state.
 */
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { PtpStatus } from '../../../web/veskos/foundation/enums/synchronisation';
import type { DeviceState } from '../state';
import type { Step } from '../transact';
import { listProjectDevices } from './lookups';
import { followsCables, reportUniformControl } from './uniformControl';

interface Cable {
  previousSn: string | null;
  ptpStatus: PtpStatus;
}

export function setCascade(step: Step, device: DeviceState, { previousSn, ptpStatus }: Cable): void {
  if (previousSn === null) delete device.cascade;
  else device.cascade = { previousSn: step.getDevice(previousSn).baseInfo.sn, ptpStatus };
  step.report(device, DeviceReportTag.deviceLinkRelationTag, [describeCascade(step, device)]);
  // Members of the same project that follow the cables report again, as the new link may change
  // what they say.
  for (const member of listProjectDevices(step.state, device.baseInfo.projectInfo.identify)) {
    if (followsCables(member)) reportUniformControl(step, member);
  }
}

/** What a device says of its place in the cascade. */
export function describeCascade(step: Step, { baseInfo: { sn }, cascade }: DeviceState) {
  // Several devices may name this one: with two followers, one of them locked, `linkOutStatus` is
  // 1.
  const next = Object.values(step.state.devices).filter((other) => other.cascade?.previousSn === sn);
  return {
    sn,
    ptpStatus: cascade?.ptpStatus ?? PtpStatus.closed,
    linkOutStatus: next.some((other) => other.cascade?.ptpStatus === PtpStatus.locked) ? 1 : 0,
    nextDeviceIps: next.map(({ baseInfo }) => baseInfo.ip),
    previousDeviceIps: cascade ? [step.getDevice(cascade.previousSn).baseInfo.ip] : [],
  };
}
