import { PluginKind, PluginState } from '../../foundation/enums/plugins';
import { type DeviceRequestHeaders, deviceDirectory } from '../../foundation/instances/currentDevice';
import { plain, to } from '../client/send';
import { isSuccess } from '../client/serviceReply';

export { PluginState };

export interface PluginDevice extends Omit<DeviceRequestHeaders, 'token'> {
  sn: string;
  hasPlugIn?: boolean;
  /** The state as a `PluginState`. The plug-in manager uses a state of its own while the plug-in starts. */
  isStart?: number;
  progressStatus?: PluginState;
}

export const postPluginUpgrade = to('POST vexhub/plugin/upgrade', { headers: { PluginType: PluginKind.companion } });
export const getAssessPlugin = plain('GET node/assess-plugin');
export const getPluginDetails = to('GET plugin/details');
export const postPluginPower = to('POST vexhub/plugin/power');
export const postPluginUpgradeCancel = to('POST plugin/upgrade/cancel');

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
  const reply = await getPluginDetails({ pluginType: PluginKind.companion }, { ip, port, protocol, token });
  if (!isSuccess(reply)) return device;

  const status = reply.data?.plugins?.find(({ type }) => type === PluginKind.companion)?.status;
  const hasPlugIn = status !== undefined && status !== PluginState.noPlugin;
  return Object.assign(device, { hasPlugIn, isStart: status, progressStatus: status });
}
