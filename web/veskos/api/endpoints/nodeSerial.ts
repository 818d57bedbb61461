import { plain, to } from '../client/send';

export const getDeviceSerialCom = plain('GET device/serial-com');
export const putDeviceSerialCom = to('PUT device/serial-com');
export const getDeviceCentralCmd = plain('GET device/central-cmd');
export const postDeviceCentralCmd = to('POST device/central-cmd');
export const putDeviceCentralCmd = to('PUT device/central-cmd');
export const deleteDeviceCentralCmd = to('DELETE device/central-cmd');
export const postDeviceCentralCmdApply = to('POST device/central-cmd-apply');
