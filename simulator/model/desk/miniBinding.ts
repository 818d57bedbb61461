import { refuse } from '../Refusal';
import type { DeviceState } from '../state';

export const getMiniBinding = ({ miniBinding, baseInfo }: DeviceState) =>
  miniBinding ?? refuse(`${baseInfo.sn} is no small console`);

/** A small console that works for a computer listens to no other. */
export function requireBoundClient(device: DeviceState, uuid: string | undefined): void {
  const bound = getMiniBinding(device).uuid;
  if (bound && bound !== uuid) refuse('bound to another client');
}

export const toClientBinding = (device: DeviceState) => ({ sn: device.baseInfo.sn, uuid: getMiniBinding(device).uuid });

export const toSwitcherBinding = (device: DeviceState) => ({
  videoStationSn: device.baseInfo.sn,
  deviceSn: getMiniBinding(device).switcherSn,
});
