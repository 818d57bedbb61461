import { expect } from 'vitest';
import { useProjectDeviceStore } from '../../../web/veskos/api/stores/projectDevices';
import { deviceManager } from '../../../web/veskos/device/core/DeviceManager';
import { setOccupySnList } from '../../../web/veskos/device/project/occupation';
import { renameProject } from '../../../web/veskos/device/project/projectActions';
import { toggleCrosspoint } from '../../../web/veskos/devices/audioMatrix/matrixCommands';
import { fiberLoopSection, fiberModeSection } from '../../../web/veskos/devices/fibres/fiberSettings';
import { changeBrightnessTable } from '../../../web/veskos/devices/schedule/settings/changeSettings';
import { antiStaticSection, findAntiStatic, loadAntiStatic } from '../../../web/veskos/devices/settings/antiStatic';
import { DeviceStoreKey as Key } from '../../../web/veskos/foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo, readDeviceInterfaceList } from '../../../web/veskos/foundation/stores/readDeviceSections';
import { applyOptPortNetwork } from '../../../web/veskos/inputs/streams/optPortNetwork';
import { A } from '../showBench';
import { type Acts, set } from './loseAnswers';
import { WALL_DEVICE } from './wallActs';

const findConnector = (sn: string, id: number) => {
  const found = readDeviceInterfaceList(sn).find(({ interfaceId }) => interfaceId === id);
  return { ...(found ?? expect.unreachable()), sn };
};
const findStream = () => findConnector(WALL_DEVICE, 5);
const findFibre = () => {
  const [port] = readDeviceBaseInfo(WALL_DEVICE)?.fibers ?? [];
  const support = { supportLoop: true, supportWorkMode: true, workModes: [0, 1] };
  return port ? [{ ...port, ...support, sn: WALL_DEVICE }] : [];
};

const audio = () => deviceManager.getDeviceStoreByKey(A, Key.audioMatrixData) ?? expect.unreachable();
const sensorOf = (sn: string) =>
  deviceManager.getDeviceStoreByKey(sn, Key.lightSensorList)?.[0] ?? expect.unreachable();

/** What the operator changes on the pages of the devices. */
export const DEVICE_ACTS = {
  'POST node/lock': () => setOccupySnList([A], true),
  'PUT vexhub/project': () =>
    renameProject(useProjectDeviceStore.getState().project?.name === 'Tour' ? 'Main stage' : 'Tour'),
  'POST node/anti-static': set(antiStaticSection, () => [findAntiStatic(WALL_DEVICE, 1) ?? expect.unreachable()]),
  'PUT node/sender-fiber/loop-switch': set(fiberLoopSection, findFibre),
  'PUT node/sender-fiber/mode': set(fiberModeSection, findFibre),
  'POST audio/matrix-mapping': async () => {
    const { rowHeader, columnHeader } = audio();
    await toggleCrosspoint(A, rowHeader[0] ?? '', columnHeader[0] ?? '');
  },
  'PUT interface/ip': () =>
    applyOptPortNetwork(
      { port: findStream(), other: undefined },
      { dhcp: 0, ip: '192.168.50.77', netmask: '255.255.255.0', gateway: '192.168.50.1' },
      () => undefined,
    ),
  'PUT vexhub/light-sensor': async () => {
    const { id, table } = sensorOf(WALL_DEVICE);
    await changeBrightnessTable([{ sn: WALL_DEVICE, id, value: { ...table } }]);
  },
} satisfies Acts;

export const DEVICE_VIEWS = [
  { read: () => findAntiStatic(WALL_DEVICE, 1)?.config.enable, load: () => loadAntiStatic(WALL_DEVICE, 1) },
  { read: () => undefined, load: () => deviceManager.reloadSections(A, [Key.audioMatrixData]) },
];
