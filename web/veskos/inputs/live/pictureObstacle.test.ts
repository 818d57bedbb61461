import { expect, onTestFinished, test } from 'vitest';
import { readEcho } from '../../../../simulator/model/nodes/echo';
import { startLiveReports } from '../../../../tests/support/liveReports';
import { A, B } from '../../../../tests/support/showBench';
import { isLinked } from '../../device/connectors/inputGroups';
import { findPictureOrigin } from '../../device/connectors/pictureOrigin';
import { getEchoUrlByIp } from '../../device/echo/echoUrl';
import { findWindowInStream } from '../../device/echo/echoWindow';
import { DeviceType } from '../../foundation/enums/device';
import { InterfaceType } from '../../foundation/enums/interface';
import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import {
  currentDeviceManager,
  getCurrentProjectId,
  readDeviceInterfaceList,
} from '../../foundation/stores/readDeviceSections';
import { setDeviceEchoSwitch, setProjectEchoSwitch } from './echoSwitches';
import { findPictureObstacle, startVideoEchoes } from './VideoEchoManager';

const CAMERA = { sourceType: LayerSourceType.input, sourceId: 1 };

test.each([
  ['/echo/1', 'http', DeviceType.switch, 'ws://10.0.0.5:8088/echo/1'],
  ['cam:9000/live', 'http', DeviceType.switch, 'ws://10.0.0.5:9000/live'],
  ['/echo/1', 'https', DeviceType.switch, 'wss://10.0.0.5:8088/echo/1'],
  ['wss://there/live', 'http', DeviceType.controlMerge, 'wss://there/live'],
  ['/echo/1', 'http', DeviceType.controlMerge, undefined],
])('the stream %s of a device with %s and of type %i is at %s', (url, protocol, type, address) => {
  expect(getEchoUrlByIp(url, { ip: '10.0.0.5', port: 8088, protocol, type })).toBe(address);
});

test('a source without a live picture says why, and the switches outlast the data of the device', async () => {
  const { service } = await startLiveReports();
  onTestFinished(startVideoEchoes());
  const read = (sn = A) => findPictureObstacle(sn, CAMERA);
  await expect.poll(read).toBe('live-picture-late');
  expect(findPictureObstacle(A, { ...CAMERA, sourceId: 999 })).toBe('live-picture-none');

  const project = getCurrentProjectId() ?? '';
  setProjectEchoSwitch(project, OnOff.off);
  expect([A, B].map(read)).toEqual(['input-echo-closed', 'input-echo-closed']);
  setProjectEchoSwitch(project, OnOff.on);
  setDeviceEchoSwitch(A, OnOff.off);
  currentDeviceManager()?.updateDeviceStoreByKey(A, DeviceStoreKey.sourceEchoSwitch, OnOff.on);
  expect([A, B].map(read)).toEqual(['input-echo-closed', 'live-picture-late']);
  setDeviceEchoSwitch(A, OnOff.on);

  service.cause(A, 'condition', { online: OnOff.off });
  await expect.poll(read).toBe('offline');
});

test('the picture of a shared input, and of a crop of it, comes from the device into which it is plugged', async () => {
  const { send } = await startLiveReports();
  send(B, 'PUT interface/link-share', [{ interfaceId: 6, sn: A }]);
  const findLinked = () => readDeviceInterfaceList(A).find(isLinked);
  await expect.poll(findLinked).toBeDefined();
  const sourceId = findLinked()?.interfaceId ?? 0;
  const crop = { xRatio: 0, yRatio: 0, widthRatio: 50_000, heightRatio: 50_000 };
  send(A, 'POST interface/crop-source', { cropIdObj: { sourceId }, name: 'Corner', crop });
  await expect.poll(() => findLinked()?.crops).toHaveLength(1);

  const origin = { sn: B, source: { sourceType: LayerSourceType.input, sourceId: 6 } };
  expect(findPictureOrigin(A, { sourceType: LayerSourceType.input, sourceId })).toEqual(origin);
  const cropId = findLinked()?.crops[0]?.cropId ?? 0;
  expect(findPictureOrigin(A, { sourceType: LayerSourceType.crop, sourceId: cropId })).toEqual({ ...origin, crop });
});

test('a device lists the picture that it makes itself as an internal source', async () => {
  const { device } = await startLiveReports();
  const interfaceList = structuredClone(device(A).interfaceList);
  for (const { auxiliaryInfo } of interfaceList) auxiliaryInfo.connectorInfo.type = InterfaceType.InterSource;
  currentDeviceManager()?.updateDeviceStoreByKey(A, DeviceStoreKey.interfaceList, interfaceList);
  const { source } = findPictureOrigin(A, CAMERA);
  expect(source).toEqual({ ...CAMERA, sourceType: LayerSourceType.internal });
  expect(findPictureOrigin(A, source)).toEqual({ sn: A, source });
  const [stream] = readEcho({ ...device(A), interfaceList }).list;
  expect(findWindowInStream(stream?.echoLayout ?? [], source)).toBeDefined();
});
