import { isSuccess } from '../../api/client/serviceReply';
import { getNodeSecurityInfo } from '../../api/endpoints/deviceList';
import { DEFAULT_NODE_ID } from '../../foundation/config/defaultNodeId';
import { DeviceOnlineState } from '../../foundation/enums/device';
import type { DeviceRecord } from '../../foundation/types/device';
import { getCachedDeviceToken } from '../core/accessToken';

type UsedDevice = Partial<Pick<DeviceRecord, 'sn' | 'online' | 'nodeId'>>;

/**
 * Whether a device has been set up for use by one of its modes. It is not asked while the operator is logged in to it,
 * nor before the console has a token.
 */
export async function checkDeviceUseMode(
  { sn, online, nodeId = DEFAULT_NODE_ID }: UsedDevice,
  loginData: readonly { sn: string }[] = [],
): Promise<boolean> {
  if (!sn || online !== DeviceOnlineState.online || loginData.some((login) => login.sn === sn)) return false;
  if (!getCachedDeviceToken(sn)) return false;
  const reply = await getNodeSecurityInfo({ nodeId }, { sn });
  return isSuccess(reply) && Boolean(reply.data?.securityInfo?.deviceUseMode);
}
