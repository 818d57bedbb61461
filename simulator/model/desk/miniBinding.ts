import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { refuse } from '../Refusal';
import type { DeviceState } from '../state';
import type { Step } from '../transact';

export const getMiniBinding = ({ miniBinding, baseInfo }: DeviceState) =>
  miniBinding ?? refuse(`${baseInfo.sn} is no small console`);

/** Refuses a computer for which the small console does not work. */
export function requireBoundClient(device: DeviceState, uuid: string | undefined): void {
  const bound = getMiniBinding(device).uuid;
  if (bound && bound !== uuid) refuse('bound to another client');
}

export const toClientBinding = (device: DeviceState) => ({ sn: device.baseInfo.sn, uuid: getMiniBinding(device).uuid });

export const toSwitcherBinding = (device: DeviceState) => ({
  videoStationSn: device.baseInfo.sn,
  deviceSn: getMiniBinding(device).switcherSn,
});

/** Binds a small console to this switcher, or to none when the serial number is empty. */
export function bindSwitcher({ getDevice, report }: Step, console: DeviceState, deviceSn: string): void {
  getMiniBinding(console).switcherSn = deviceSn && getDevice(deviceSn).baseInfo.sn;
  report(console, DeviceReportTag.miniSwitcherBindingTag, toSwitcherBinding(console));
}
