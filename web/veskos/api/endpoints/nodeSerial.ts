import { type ListedDevice, onlyTo, send, type Target } from '../client/send';
import type { Body } from '../contract/index';

export const getDeviceSerialCom = (device?: ListedDevice) => send('GET device/serial-com', { target: device });

export const putDeviceSerialCom = (body: Body<'PUT device/serial-com'>, device?: ListedDevice) =>
  send('PUT device/serial-com', { body, target: device });

export const getDeviceCentralCmd = (device?: ListedDevice) => send('GET device/central-cmd', { target: device });

export const postDeviceCentralCmd = (body: Body<'POST device/central-cmd'>, device?: ListedDevice) =>
  send('POST device/central-cmd', { body, target: device });

export const putDeviceCentralCmd = (body: Body<'PUT device/central-cmd'>, device?: ListedDevice) =>
  send('PUT device/central-cmd', { body, target: device });

export const deleteDeviceCentralCmd = (ids: number[], ...device: Target<ListedDevice>) =>
  send('DELETE device/central-cmd', { body: { ids }, ...onlyTo(...device) });

export const postDeviceCentralCmdApply = (ids: number[], device?: ListedDevice) =>
  send('POST device/central-cmd-apply', {
    body: ids.length > 0 ? ids.map((cmdId) => ({ cmdId })) : undefined,
    target: device,
  });
