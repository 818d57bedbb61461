import { current, isDraft } from 'immer';
import { DEVICE_BLOCKING_STATES, DeviceBusinessState } from '../../web/veskos/foundation/enums/device';
import { ReplyCode } from '../../web/veskos/foundation/enums/replyCodes';
import { DeviceReportTag } from '../../web/veskos/foundation/enums/reportTags';
import { refuse } from './Refusal';
import { type DeviceState, toDeviceRecord } from './state';
import type { Step } from './transact';

const refuseAsBusy = () => refuse(`device busy-${DeviceBusinessState.isBusy}`, ReplyCode.busy);

export function requireOnline(device: DeviceState): DeviceState {
  return device.baseInfo.online ? device : refuse('device offline');
}

/** Refuses a change while the device is blocked. A take or a preset load does not stand in the way. */
export function requireWritable(device: DeviceState): DeviceState {
  return DEVICE_BLOCKING_STATES.includes(requireOnline(device).baseInfo.status) ? refuseAsBusy() : device;
}

const FREE_STATES = [DeviceBusinessState.businessFree, DeviceBusinessState.isTimeConsuming];

/** Refuses cut, take and other long work while one runs. Only time-consuming work may run beside it. */
export function requireFree(device: DeviceState): DeviceState {
  return FREE_STATES.includes(requireOnline(device).baseInfo.status) ? device : refuseAsBusy();
}

/** Reports the record of a device. It holds all connectors, which are slow to read one by one from a draft. */
export function reportBaseInfo({ report }: Step, device: DeviceState): void {
  report(device, DeviceReportTag.deviceBaseInfoTag, toDeviceRecord(isDraft(device) ? current(device) : device));
}

export function setStatus(
  step: Step,
  device: DeviceState,
  status: DeviceBusinessState,
  subStatus: DeviceBusinessState[] = [],
): void {
  Object.assign(device.baseInfo, { status, subStatus });
  step.report(device, DeviceReportTag.BLOCK_STATUS_TAG, { sn: device.baseInfo.sn, status, subStatus });
  step.report(device, DeviceReportTag.blockStateInfoTag, {
    deviceStatus: status,
    deviceSubStatus: subStatus,
    progress: 0,
    status,
  });
  reportBaseInfo(step, device);
}

/** Holds a free device in a state for a while. It is free again afterwards, also when `finish` is refused. */
export function workFor(
  step: Step,
  device: DeviceState,
  status: DeviceBusinessState,
  durationMs: number,
  finish?: (step: Step, device: DeviceState) => void,
  subStatus?: DeviceBusinessState[],
): void {
  const { sn } = requireFree(device).baseInfo;
  setStatus(step, device, status, subStatus);
  if (finish) step.later(durationMs, (then) => finish(then, then.getDevice(sn)));
  step.later(durationMs, (then) => {
    // A state that an incident has set meanwhile stays.
    const held = then.getDevice(sn);
    if (held.baseInfo.status === status) setStatus(then, held, DeviceBusinessState.businessFree);
  });
}
