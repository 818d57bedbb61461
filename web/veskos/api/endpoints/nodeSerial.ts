import type { UpgradeTarget } from '../../foundation/types/deviceMaintenance';
import { send } from '../client/send';
import type { Body } from '../contract/index';

export const getDeviceSerialCom = () => send('GET device/serial-com');

export const putDeviceSerialCom = (body: Body<'PUT device/serial-com'>) => send('PUT device/serial-com', { body });

export const getDeviceCentralCmd = () => send('GET device/central-cmd');

export const postDeviceCentralCmd = (body: Body<'POST device/central-cmd'>) =>
  send('POST device/central-cmd', { body });

export const putDeviceCentralCmd = (body: Body<'PUT device/central-cmd'>) => send('PUT device/central-cmd', { body });

export const deleteDeviceCentralCmd = (ids: number[]) => send('DELETE device/central-cmd', { body: { ids } });

export const postDeviceCentralCmdApply = (ids: number[]) =>
  send('POST device/central-cmd-apply', { body: ids.length > 0 ? ids.map((cmdId) => ({ cmdId })) : undefined });

export function postDeviceUpgradeSubcardStream(
  { deviceConfigList, file }: { deviceConfigList: UpgradeTarget[]; file: Blob },
  protocol: string,
) {
  const body = new FormData();
  body.append('deviceConfigList', JSON.stringify(deviceConfigList));
  body.append('file', file);
  return send('POST vexhub/device/upgrade-subcard/stream', { body, headers: { protocol, isLoading: true } });
}
