import { DEFAULT_NODE_ID } from '../../foundation/config/pageKeys';
import { type ListedDevice, plain, to } from '../client/send';
import { isSuccess } from '../client/serviceReply';

export const putNodeGeneral = to('PUT node/general');
export const putNodePower = to('PUT node/power');
export const putNodeMode = to('PUT node/mode');
export const putNodeStandbyMode = to('PUT node/standby-mode');

/** Logs in to a device. The client adds nothing of the current device, so no other device's token goes along. */
export const postSystemAuthLogin = to('POST system/auth/login', { client: 'whitelistApiClient' });
export const getNodeClock = to('GET node/clock');
export const putNodeClock = to('PUT node/clock');

/** Reads the name under which the device is sold. */
export const fetchCustomJson = plain('GET custom');
export const getNodeUsb = to('GET node/usb');
export const getNodeEchoStatus = to('GET node/echo-status');
export const getOsdTemplateList = plain('GET layers/osd/template-list');
export const getOsdFontList = plain('GET layers/osd/font-list');
export const postNodeLock = to('POST node/lock');
export const getNodeLock = plain('GET node/lock');
export const putNodeLayerMode = to('PUT node/layer-mode');
export const getNodeBackupScreen = to('GET node/backup/screen');
export const putNodeBackupScreen = to('PUT node/backup/screen');
export const putNodeBeacon = to('PUT node/beacon');
export const putNodeInterfaceLocation = to('PUT node/interface-location');
export const getNodeSummary = to('GET node/summary');
export const getNodeFirmwareVersion = to('GET node/firmware/version');
export const getNodeVersionNumber = to('GET node/version-number');

const getNodeConfigFile = to('GET node/config-file', { headers: { 'Content-Type': 'text/plain' } });

/** Reads the description of a device. Not every device knows `para` 1, so a failure is followed by a try with 0. */
export async function fetchDeviceConfigFiles(device: ListedDevice, nodeId = DEFAULT_NODE_ID) {
  const reply = await getNodeConfigFile({ nodeId, para: 1 }, device);
  return isSuccess(reply) ? reply : getNodeConfigFile({ nodeId, para: 0 }, device);
}

export const postNodeSelfcheck = to('POST node/selfcheck');
export const getNodeSelfcheck = to('GET node/selfcheck');
export const getNodeUpgradeProgress = to('GET node/upgrade/progress');
export const postNodePreference = to('POST node/preference');
export const getNodePreference = to('GET node/preference');
export const postNodeFanMode = to('POST node/fan/mode');
export const getNodeFanMode = to('GET node/fan/mode');
export const postNodeAntiStatic = to('POST node/anti-static');
export const getNodeAntiStatic = to('GET node/anti-static');
export const getNodeEthernet = to('GET node/ethernet');
export const getNodeVpuResource = plain('GET node/vpu/resource');
export const postNodeVpuResource = to('POST node/vpu/resource');
export const getNodeOneCtrlMultipleConfig = to('GET node/one-ctrl-multiple/config');
export const getNodeOneCtrlMultipleSyncSource = to('GET node/one-ctrl-multiple/sync-source');
export const postNodeOneCtrlMultipleSyncSource = to('POST node/one-ctrl-multiple/sync-source');
export const getNodeLinkStatus = to('GET node/link/status');
export const putNodeLinkGroup = to('PUT node/link/group');
export const deleteNodeLinkGroup = to('DELETE node/link/group');
export const getNodeGenlock = to('GET node/genlock');
