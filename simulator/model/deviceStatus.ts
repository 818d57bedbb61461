import { current, isDraft } from 'immer';
import { DEVICE_BLOCKING_STATES, DeviceBusinessState, RENEWING_STATES } from '../../web/veskos/foundation/enums/device';
import { ReplyCode } from '../../web/veskos/foundation/enums/replyCodes';
import { DeviceReportTag } from '../../web/veskos/foundation/enums/reportTags';
import { refuse } from './Refusal';
import { type DeviceState, toDeviceRecord } from './state';
import type { Step } from './transact';

const refuseAsBusy = () => refuse(`device busy-${DeviceBusinessState.isBusy}`, ReplyCode.busy);

export function requireOnline(device: DeviceState): DeviceState {
  return device.baseInfo.online ? device : refuse('device offline');
}

const isBlocked = ({ isStrict, baseInfo }: DeviceState) =>
  (isStrict ? DEVICE_BLOCKING_STATES : RENEWING_STATES).includes(baseInfo.status);

/** Refuses a change while the device is blocked. A take or a preset load does not stand in the way. */
export const requireWritable = (device: DeviceState): DeviceState =>
  isBlocked(requireOnline(device)) ? refuseAsBusy() : device;

/** Gives the parts of a request that its devices can carry out. Where none can, or one is strict, the request is refused. */
export function listWritable<Part>(parts: Part[], deviceOf: (part: Part) => DeviceState): Part[] {
  const able = parts.filter((part) => deviceOf(part).baseInfo.online && !isBlocked(deviceOf(part)));
  const isWhole = able.length === 0 || parts.some((part) => deviceOf(part).isStrict);
  if (isWhole) for (const part of parts) requireWritable(deviceOf(part));
  return able;
}

const FREE_STATES = [DeviceBusinessState.businessFree, DeviceBusinessState.isTimeConsuming];
const isFree = ({ baseInfo }: DeviceState) => FREE_STATES.includes(baseInfo.status);

/**
 * Refuses long work while the device does other. Only time-consuming work may run beside it. Screens can be switched
 * meanwhile, but for those that are changing already.
 */
export function requireFree(device: DeviceState, screenIds: readonly number[] = []): DeviceState {
  if (device.isStrict || screenIds.length === 0) return isFree(requireOnline(device)) ? device : refuseAsBusy();
  const isChanging = device.works?.some((work) => work.screenIds.some((id) => screenIds.includes(id)));
  return isChanging ? refuseAsBusy() : requireWritable(device);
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

/**
 * Has a device work for a while, and tell so. It tells of the next work afterwards or is free again, also when `finish` is
 * refused.
 */
export function workFor(
  step: Step,
  device: DeviceState,
  status: DeviceBusinessState,
  durationMs: number,
  finish?: (step: Step, device: DeviceState) => void,
  subStatus: DeviceBusinessState[] = [],
  screenIds: number[] = [],
): void {
  const { sn } = requireFree(device, screenIds).baseInfo;
  const works = device.works ?? [];
  const id = Math.max(0, ...works.map((work) => work.id)) + 1;
  device.works = [...works, { id, status, subStatus, screenIds }];
  if (isFree(device)) setStatus(step, device, status, subStatus);
  if (finish) step.later(durationMs, (then) => finish(then, then.getDevice(sn)));
  step.later(durationMs, (then) => {
    // A state that an incident has set meanwhile stays.
    const held = then.getDevice(sn);
    held.works = held.works?.filter((work) => work.id !== id);
    const [next] = held.works ?? [];
    if (held.baseInfo.status !== status) return;
    setStatus(then, held, next?.status ?? DeviceBusinessState.businessFree, next?.subStatus);
  });
}
