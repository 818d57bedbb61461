import { DeviceBusinessState, DeviceOnlineState } from '../../../web/veskos/foundation/enums/device';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { setStatus } from '../deviceStatus';
import { reportLiveBkgList } from '../interfaces/liveBackgrounds';
import type { DeviceState } from '../state';
import type { Step } from '../transact';

export const RESTART_MS = 10_000;
/** How long a device stays off. Nobody can press its switch, so it comes on again by itself. */
export const SWITCHED_OFF_MS = 60_000;

/** Takes a device out of the network for a while. Its state `loading` tells a later run that it is due back. */
export function goDown(step: Step, device: DeviceState, durationMs: number): void {
  const { sn } = device.baseInfo;
  setPresence(step, device, DeviceOnlineState.offline, DeviceBusinessState.loading);
  step.later(durationMs, (then) =>
    setPresence(then, then.getDevice(sn), DeviceOnlineState.online, DeviceBusinessState.businessFree),
  );
}

/** Reports all devices, after one has come or gone. */
export function reportDeviceList({ state, report }: Step): void {
  const list = Object.values(state.devices).map(({ baseInfo: { sn, modelId, online, deviceName, ip } }) => ({
    SN: sn,
    modelId,
    online: online === DeviceOnlineState.online,
    deviceName,
    ip,
  }));
  report(null, DeviceReportTag.smallDeviceListTag, list);
}

export function setPresence(
  step: Step,
  device: DeviceState,
  online: DeviceOnlineState,
  status: DeviceBusinessState,
): void {
  device.baseInfo.online = online;
  setStatus(step, device, status);
  reportLiveBkgList(step, device);
  reportDeviceList(step);
}
