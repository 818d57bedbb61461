import { expect, test } from 'vitest';
import { startModel } from '../../../../tests/support/modelBench';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { ScreenCombinationType, ScreenType } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import type { DeviceRecord } from '../../foundation/types/device';
import type { DeviceScreenInfo, NormalScreenGroup } from '../../foundation/types/screen';
import type { LedScreenShare } from '../../foundation/types/topology';
import { findKeyLayerPoint } from '../placement/keyLayerPoint';
import { FIRST_LAYER_CREATE_OFFSET } from '../placement/layerCreateOffset';
import { toScreenListItem } from './screenList';
import { hasOutputDeviceModeMismatch, mergeDeviceScreens, mergeSuperScreens } from './screenRecords';

const [A, B] = ['SIM30006A', 'SIM30006B'];

type BySn<Value> = Record<string, Partial<Value>>;

function setUp(devices: BySn<DeviceRecord> = {}, shares: BySn<DeviceScreenInfo> = {}) {
  const model = startModel();
  const baseInfos = [A, B].map((sn) => ({
    sn,
    data: { ...model.send('GET node/list-detail', { sn, query: { nodeId: 1 } }).data, ...devices[sn] } as DeviceRecord,
  }));
  const withChanges = (screen: NormalScreenGroup) => ({
    ...screen,
    deviceList: screen.deviceList.map(({ sn, screenInfo }) => ({ sn, screenInfo: { ...screenInfo, ...shares[sn] } })),
  });
  const { list } = model.send('GET vexhub/screen/normal-screen').data;
  const records = list.flatMap((screen) => mergeDeviceScreens(withChanges(screen), baseInfos) ?? []);
  const [main] = records;
  if (!main) throw new Error('The simulator has no screens.');
  return { baseInfos, records, main };
}

const onBoth = (share: Partial<DeviceScreenInfo>) => ({ [A]: share, [B]: share });
const size = (enable: 0 | 1) => ({ physicalSize: { enable, width: 1280, height: 540 } });

test.for<[string, BySn<DeviceRecord>, BySn<DeviceScreenInfo>, object]>([
  ['addresses count as numbers', { [A]: { ip: '10.0.0.10' }, [B]: { ip: '10.0.0.9' } }, {}, { sn: B }],
  [
    'the earliest known time counts',
    {},
    { [A]: { createTime: undefined }, [B]: { createTime: 500 } },
    { createTime: 500 },
  ],
  [
    'the mode of an offline device does not count',
    {
      [A]: { online: 0, mode: { workMode: 1 } } as Partial<DeviceRecord>,
      [B]: { mode: { workMode: 3 } } as Partial<DeviceRecord>,
    },
    {},
    {
      sn: B,
      deviceList: [
        { sn: A, workMode: 3 },
        { sn: B, workMode: 3 },
      ],
    },
  ],
  [
    'a size that was never set scales nothing',
    {},
    onBoth({ physicalSize: { enable: 1, width: 0, height: 540 } }),
    { physicalSize: { scale: { width: 1, height: 0.5 } } },
  ],
  ['a size that is off scales nothing', {}, onBoth(size(0)), { physicalSize: { scale: { width: 1, height: 1 } } }],
  [
    'no device gives the size or the grid for another one that differs',
    {},
    { [A]: size(1), [B]: size(0) },
    { physicalSize: undefined, mosaic: { splice: { row: 1, column: 1 } } },
  ],
])('the record of a screen over two devices: %s', ([, devices, shares, expected]) => {
  expect(setUp(devices, shares).main).toMatchObject(expected);
});

test('a super screen has the outputs of its own members in their order, and needs its first member', () => {
  const { records, baseInfos } = setUp({ [B]: { status: 2 } });
  const merge = (...guids: string[]) =>
    mergeSuperScreens({ guid: 's', name: 'S', normalScreenList: guids.map((guid) => ({ guid })) }, records, baseInfos);
  const stage = merge(`${B}-2`, `${A}-1`);
  expect(stage).toMatchObject({ sn: B, snList: [B, A], isSuperScreen: true, screenStatus: [{ deviceSn: B }] });
  expect(stage?.mosaic.outputs.map(({ sn, interfaceId }) => sn + interfaceId)).toEqual([
    `${B}102`,
    `${A}101`,
    `${B}101`,
  ]);
  expect(merge('gone', `${A}-1`)).toBeUndefined();
});

test('a row marks a held device and an output that is pulled out', () => {
  const { main, baseInfos } = setUp();
  const devices = baseInfos.map((one) => ({ ...one, description: undefined, isHeld: one.sn === B, progress: 0 }));
  const outputs = main.mosaic.outputs.map((output) => ({ ...output, interfaceOnline: Number(output.sn === A) }));
  expect(toScreenListItem(main, devices, [], false).haveAbnormalInterface).toBe(false);
  expect(toScreenListItem({ ...main, mosaic: { ...main.mosaic, outputs } }, devices, [], false)).toMatchObject({
    haveAbnormalInterface: true,
    deviceList: [{ appender: [] }, { appender: [{ key: 'lock-icon' }] }],
  });
});

test('a wall over two devices has the canvases of both, and a new layer starts on those of its own device', () => {
  const shareAt = (x: number): Partial<DeviceScreenInfo> => {
    const canvas = { canvasID: 1, canvasPosition: { x, y: 0 }, canvasSize: { canvasWidth: 1000, canvasHeight: 500 } };
    const mosaic = { window: { x, y: 0, width: 1000, height: 500 }, outputs: [] };
    return { canvasInfoList: [canvas], mosaic } as unknown as DeviceScreenInfo;
  };
  const { main } = setUp({}, { [A]: shareAt(0), [B]: shareAt(1000) });
  expect(main.mosaic.window).toEqual({ x: 0, y: 0, width: 2000, height: 500 });
  expect(main.canvasInfoList?.map(({ sn, canvasPosition }) => [sn, canvasPosition.x])).toEqual([
    [A, 0],
    [B, 1000],
  ]);
  const place = { interfaces: [], sceneType: RegionFlag.PVW, freeSlots: [], enabledLayers: [] };
  const source = { sn: B, sourceId: 1, sourceType: LayerSourceType.input, name: '', width: 0, height: 0 };
  expect(findKeyLayerPoint({ ...place, source, screen: main, last: FIRST_LAYER_CREATE_OFFSET }).point.x).toBe(1000);
});

test('outputs must fit the chosen device', () => {
  const { main, baseInfos } = setUp({ [B]: { version: '9.9' } });
  const outputList = main.mosaic.outputs;
  expect([A, B].map((sn) => hasOutputDeviceModeMismatch({ sn, outputList }, baseInfos))).toEqual([false, true]);
});

test('an LED screen on one device can be deleted once it has no cabinets', () => {
  const { main } = setUp();
  const deviceList = main.deviceList.map((share) => ({
    ...share,
    screenInfo: { ...share.screenInfo, combinationType: ScreenCombinationType.default },
  }));
  const screen = { ...main, type: ScreenType.LED, deviceList, screenStatus: [] };
  const canDelete = (...topologyLists: object[][]) => {
    const canvasInfoList = topologyLists.map((topologyList) => ({ topologyList, isOnline: true }));
    const shares = topologyLists.length > 0 ? [{ guid: main.guid, canvasInfoList } as unknown as LedScreenShare] : [];
    return toScreenListItem(screen, [], shares, false).allowDelete;
  };
  expect([canDelete(), canDelete([], []), canDelete([], [{ cabinetID: 1 }])]).toEqual([false, true, false]);
});
