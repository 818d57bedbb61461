import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { type Endpoints, requireText } from '../endpoint';
import { toDeviceRecord } from '../state';

export const nodeEndpoints: Endpoints = {
  /** Without a device it is the discovery: every device that the service knows. */
  'GET node/list-detail': ({ state, command, getDevice }) =>
    command.headers.ip ? toDeviceRecord(getDevice()) : { list: Object.values(state.devices).map(toDeviceRecord) },

  'GET node/summary'({ getDevice }) {
    const { version, status, nodeId } = getDevice().baseInfo;
    return { version, database: { version }, status, nodeId };
  },

  'PUT node/general'({ command, getDevice, report }) {
    const device = getDevice();
    const name = requireText(command.body, 'general', 'name');
    device.baseInfo.deviceName = name;
    report(device, DeviceReportTag.renameDeviceTag, { deviceName: name, general: { name } });
  },
};
