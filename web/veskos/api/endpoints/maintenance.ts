import type { UpgradeTarget } from '../../foundation/types/deviceMaintenance';
import { type DeviceTarget, type ListedDevice, send } from '../client/send';
import type { Body } from '../contract/index';

/** Starts the upgrade of several devices with a package that lies on this computer. */
export function postDeviceUpgrade(deviceConfigList: UpgradeTarget[], packPath: string) {
  const body = new FormData();
  body.append('deviceConfigList', JSON.stringify(deviceConfigList));
  body.append('packPath', packPath);
  return send('POST vexhub/device/upgrade', { body });
}

export function postDeviceUpgradeSubcardStream(
  { deviceConfigList, file }: { deviceConfigList: UpgradeTarget[]; file: Blob },
  protocol: string,
) {
  const body = new FormData();
  body.append('deviceConfigList', JSON.stringify(deviceConfigList));
  body.append('file', file);
  return send('POST vexhub/device/upgrade-subcard/stream', { body, headers: { protocol, isLoading: true } });
}

export const postNodeFactoryReset = (body: Body<'POST node/factory-reset'>, device: ListedDevice) =>
  send('POST node/factory-reset', { body, target: device });

export const getNodeAccount = (target?: DeviceTarget) => send('GET node/account', { target });

export const postNodeAccount = (body: Body<'POST node/account'>, device: ListedDevice) =>
  send('POST node/account', { body, target: device });

export const putNodeLoginControl = (body: Body<'PUT node/login-control'>, device: ListedDevice) =>
  send('PUT node/login-control', { body, target: device });
