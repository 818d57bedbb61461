import { DeviceBusinessState, DeviceOnlineState } from '../../web/veskos/foundation/enums/device';
import { ALL_IN_ONE_BOX, type DeviceModel, LARGE_PROCESSOR, MAIN_SLOT, SMALL_DEVICE } from './deviceModels';
import type { DeviceState, ServiceState } from './state';

const DEVICE_PORT = 8088;
const FIRST_HOST = 11;

const DEVICES: [model: DeviceModel, letter: string, name: string, project: string][] = [
  [LARGE_PROCESSOR, 'A', 'Stage left', 'PRJ1'],
  [LARGE_PROCESSOR, 'B', 'Stage right', 'PRJ1'],
  [ALL_IN_ONE_BOX, 'A', 'Side wall', 'PRJ1'],
  [SMALL_DEVICE, 'A', 'Front of house', 'PRJ1'],
  [ALL_IN_ONE_BOX, 'B', 'Foyer wall', 'PRJ2'],
];

/** The state of a service that has never been used. Every device gets an address of its own in the network. */
export function createSeed(deviceNetwork: string): ServiceState {
  const devices = DEVICES.map(([model, letter, deviceName, identify], index): DeviceState => {
    const host = FIRST_HOST + index;
    return {
      baseInfo: {
        ...model.baseInfo,
        sn: `SIM${model.baseInfo.modelId}${letter}`,
        ip: `${deviceNetwork}.${host}`,
        port: DEVICE_PORT,
        protocol: 'http',
        deviceName,
        nodeId: 1,
        layerMode: 0,
        versionMatching: { serverVersion: '99.0', minMatchingVersion: '0.1' },
        status: DeviceBusinessState.businessFree,
        subStatus: [],
        online: DeviceOnlineState.online,
        projectInfo: { identify },
        mac: `02:00:00:00:00:${host}`,
        network: [{ networkportIdObj: { slotId: MAIN_SLOT, connectorId: 0 }, linkState: 1 }],
        location: 0,
        deviceBeacon: 0,
      },
      subcardList: model.subcardList,
    };
  });
  return {
    devices: Object.fromEntries(devices.map((device) => [device.baseInfo.sn, device])),
    projects: [
      { identify: 'PRJ1', name: 'Main stage' },
      { identify: 'PRJ2', name: 'Foyer' },
    ],
  };
}
