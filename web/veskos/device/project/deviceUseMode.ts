import { isSuccess } from '../../api/client/serviceReply';
import { getNodeSecurityInfo } from '../../api/endpoints/deviceList';
import { DEFAULT_NODE_ID } from '../../foundation/config/pageKeys';
import { VIRTUAL_DEVICE_HOST } from '../../foundation/config/runtimeConfig';
import { DeviceOnlineState } from '../../foundation/enums/device';
import type { DeviceRecord } from '../../foundation/types/device';
import { getCachedDeviceToken } from '../core/accessToken';
import { isVirtualDevice } from './projectMembers';

type UsedDevice = Partial<Pick<DeviceRecord, 'sn' | 'online' | 'ip' | 'port' | 'nodeId' | 'protocol'>>;

/**
 * Whether a device has been set up for use by one of its modes. It is not asked while the operator is logged in to it,
 * nor before the console has a token.
 */
export async function checkDeviceUseMode(
  { sn, online, ip, port, nodeId = DEFAULT_NODE_ID, protocol }: UsedDevice,
  loginData: readonly { sn: string }[] = [],
): Promise<boolean> {
  if (!sn || online !== DeviceOnlineState.online || loginData.some((login) => login.sn === sn)) return false;
  const token = getCachedDeviceToken(sn);
  if (!token) return false;
  const address = isVirtualDevice(sn) ? VIRTUAL_DEVICE_HOST : (ip ?? '');
  const reply = await getNodeSecurityInfo({ nodeId }, { ip: address, port, protocol, token });
  return isSuccess(reply) && Boolean(reply.data?.securityInfo?.deviceUseMode);
}
