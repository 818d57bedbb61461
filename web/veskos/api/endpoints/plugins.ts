import { PluginKind, PluginState } from '../../foundation/enums/plugins';
import { deviceDirectory } from '../../foundation/instances/currentDevice';
import type { DeviceRequestHeaders } from '../client/deviceHeaders';
import { type ListedDevice, send } from '../client/send';
import { isSuccess } from '../client/serviceReply';
import type { Body } from '../contract/index';

export { PluginState };

export interface PluginDevice extends Omit<DeviceRequestHeaders, 'token'> {
  sn: string;
  hasPlugIn?: boolean;
  /** The state as a `PluginState`. The plug-in manager uses a state of its own while the plug-in starts. */
  isStart?: number;
  progressStatus?: PluginState;
}

export const postPluginUpgrade = (form: FormData, controller?: AbortController) =>
  send('POST vexhub/plugin/upgrade', {
    body: form,
    headers: { PluginType: PluginKind.companion },
    signal: controller?.signal,
  });

export const getAssessPlugin = (device: ListedDevice) => send('GET node/assess-plugin', { target: device });

export const getPluginDetails = (target: DeviceRequestHeaders | ListedDevice, pluginType: PluginKind) =>
  send('GET plugin/details', { query: { pluginType }, target });

export const postPluginPower = (body: Body<'POST vexhub/plugin/power'>, target: DeviceRequestHeaders | ListedDevice) =>
  send('POST vexhub/plugin/power', { body, target });

export const postPluginPowerBatch = (body: Body<'POST vexhub/plugin/power'>) =>
  send('POST vexhub/plugin/power', { body });

export const postPluginUpgradeCancel = (
  body: Body<'POST plugin/upgrade/cancel'>,
  target: DeviceRequestHeaders | ListedDevice,
) => send('POST plugin/upgrade/cancel', { body, target });

/**
 * Adds the state of the companion plug-in to the records of devices. It writes into them, so they must be the caller's
 * own copies. A record whose request fails stays as it is.
 */
export function fetchCompanionPluginStatus<Device extends PluginDevice>(
  snList: readonly string[],
  devices: readonly Device[],
): Promise<Device[]> {
  const picked = devices.flatMap((device) => snList.filter((sn) => sn === device.sn).map(() => device));
  return Promise.all(picked.map(fillPluginFields));
}

async function fillPluginFields<Device extends PluginDevice>(device: Device): Promise<Device> {
  const { sn, ip, port, protocol } = device;
  // A device without an address is left out, because the current device would answer in its place.
  if (!ip) return device;
  const token = await deviceDirectory.getDeviceToken(sn);
  const reply = await getPluginDetails({ ip, port, protocol, token }, PluginKind.companion);
  if (!isSuccess(reply)) return device;

  const status = reply.data?.plugins?.find(({ type }) => type === PluginKind.companion)?.status;
  const hasPlugIn = status !== undefined && status !== PluginState.noPlugin;
  return Object.assign(device, { hasPlugIn, isStart: status, progressStatus: status });
}
