import { expect, onTestFinished, test, vi } from 'vitest';
import { createDescriptionReader } from '../../../device/utils/xml/readers';
import { AssessCacheType, AssessResultCode, LayerTypeBit, RegionFlag } from '../../../foundation/enums/deviceData';
import { OnOff, ScreenType } from '../../../foundation/enums/screen';
import { GlobalInstances } from '../../../foundation/instances/globalInstances';
import type { DeviceSections } from '../../../foundation/stores/deviceSections';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { DeviceManagerBase } from '../../../foundation/stores/deviceStores';
import { AssessPluginRegistry } from '../plugin/AssessPluginRegistry';
import { assessScene, readScreenResources, runLayerAssess } from './askPlugin';

vi.mock('../../../foundation/logging/logger');

const { layerList, screenList, baseInfo, xml } = DeviceStoreKey;
const { layerCache, screenCache } = AssessCacheType;
const { success, pluginNotReady, pluginRuntimeError } = AssessResultCode;
const { PVW, PGM } = RegionFlag;

const deviceManager = new DeviceManagerBase();
GlobalInstances.getInstance().setDeviceManager(deviceManager);

const layer = (layerId: number, serial = layerId, sceneType = PGM, screenGuid = 'S') => ({
  sn: 'A',
  layerId,
  serial,
  layerIdObj: { type: LayerTypeBit.normal, sceneType, screenGuid },
  source: { general: { sourceType: 2, sourceId: 1 } },
});
const screen = (guid: string, enable = OnOff.on) => ({
  ...{ guid, enable, screenId: 1 },
  screenIdObj: { type: ScreenType.normal },
  mosaic: { type: 0, outputs: [] },
});

const store = <Key extends DeviceStoreKey>(key: Key, value: unknown) =>
  void deviceManager.updateDeviceStoreByKey('A', key, value as DeviceSections[Key]);
const ask = (...layers: object[]) => runLayerAssess({ sn: 'A', layers }).code;

/** Gives the device another module, which notes what it is told. */
function plugIn() {
  const told: [cache: number, ids: unknown[]][] = [];
  const wasm = {
    methods: new Map(),
    initAssessParam: vi.fn((_text: string) => '{"code":0}'),
    updateResourceCache: vi.fn((text: string, cache: number) => {
      told.push([
        cache,
        JSON.parse(text).map((entry: { layerId?: number; guid?: string }) => entry.layerId ?? entry.guid),
      ]);
    }),
    assessLayersResource: vi.fn((_text: string) => '{"code":0,"data":[]}'),
    getSlotResource: vi.fn(),
  };
  Object.assign(AssessPluginRegistry.getInstance().createDevice('A'), { pluginEnable: true, wasmInstance: wasm });
  return { ...wasm, takeTold: () => told.splice(0) };
}

function start() {
  deviceManager.registerDevice('A');
  onTestFinished(() => {
    deviceManager.removeDevice('A');
    AssessPluginRegistry.getInstance().clearAll();
  });
  store(xml, createDescriptionReader('A', {}));
  store(layerList, [layer(1)]);
  store(screenList, [screen('S')]);
  store(baseInfo, { projectInfo: { identify: 'P' } });
  return plugIn();
}

test('a module is told everything before its first question, and then only what has changed since the last', () => {
  const { initAssessParam, assessLayersResource, getSlotResource, takeTold } = start();
  expect(ask(layer(1))).toBe(success);
  const payload = JSON.parse(initAssessParam.mock.lastCall?.[0] ?? '');
  expect(payload).toMatchObject({ layers: [{ layerId: 1 }], screens: [{ guid: 'S' }] });

  store(layerList, [layer(1), layer(2)]);
  store(layerList, [layer(1), layer(3)]);
  store(screenList, [screen('S'), screen('T'), screen('U', OnOff.off)]);
  expect(takeTold()).toEqual([]);
  expect(ask(layer(1))).toBe(success);
  const news = [
    [layerCache, [1, 3]],
    [screenCache, ['S', 'T']],
  ];
  expect(takeTold()).toEqual(news);

  store(layerList, [layer(1), layer(3)]);
  expect(ask(layer(1))).toBe(success);
  expect(takeTold()).toEqual([]);
  store(layerList, [layer(1)]);
  readScreenResources({ sn: 'A' });
  expect(takeTold()).toEqual([[layerCache, [1]]]);
  expect([initAssessParam, assessLayersResource, getSlotResource].map(({ mock }) => mock.calls.length)).toEqual([
    1, 3, 1,
  ]);
});

test('another module, and another project, are told everything anew', () => {
  start();
  expect(ask(layer(1))).toBe(success);
  const { initAssessParam } = plugIn();
  expect(ask(layer(1))).toBe(success);
  expect(initAssessParam).toHaveBeenCalledTimes(1);
  store(baseInfo, { projectInfo: { identify: 'Q' } });
  expect(ask(layer(1))).toBe(success);
  expect(initAssessParam).toHaveBeenCalledTimes(2);
});

test('a device whose data have not come is not judged, and neither is one without a module', () => {
  const { initAssessParam } = start();
  store(baseInfo, undefined);
  expect(ask(layer(1))).toBe(pluginNotReady);
  expect(initAssessParam).not.toHaveBeenCalled();
  store(baseInfo, { projectInfo: { identify: 'P' } });
  expect(ask(layer(1))).toBe(success);
  AssessPluginRegistry.getInstance().getDevice('A')?.cleanup();
  expect(ask(layer(1))).toBe(pluginNotReady);
});

test('a module that fails while it is told something gives no verdict, and is told every cache again', () => {
  const { updateResourceCache, assessLayersResource, takeTold } = start();
  ask(layer(1));
  assessLayersResource.mockClear();
  store(layerList, [layer(2)]);
  updateResourceCache.mockImplementationOnce(() => {
    throw new Error('no memory');
  });
  expect(ask(layer(1))).toBe(pluginRuntimeError);
  expect(assessLayersResource).not.toHaveBeenCalled();
  expect(ask(layer(1))).toBe(success);
  expect(takeTold()).toEqual(
    expect.arrayContaining([
      [layerCache, [2]],
      [screenCache, ['S']],
    ]),
  );
});

test('a plug-in that refuses the state of its device costs a drag one attempt a second', () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  const { initAssessParam } = start();
  initAssessParam.mockReturnValueOnce('{"code":5}').mockReturnValueOnce('{"code":5}');
  expect([ask(layer(1)), ask(layer(1))]).toEqual([pluginNotReady, pluginNotReady]);
  expect(initAssessParam).toHaveBeenCalledTimes(1);
  vi.setSystemTime(Date.now() + 1000);
  expect([ask(layer(1)), ask(layer(1))]).toEqual([pluginNotReady, pluginNotReady]);
  vi.setSystemTime(Date.now() + 1000);
  expect(ask(layer(1))).toBe(success);
  expect(initAssessParam).toHaveBeenCalledTimes(3);
});

test('layers of screens that the device lacks are refused, and those of multiviewers are not judged', () => {
  const { assessLayersResource } = start();
  store(screenList, [screen('S'), { ...screen('M'), screenId: 2, screenIdObj: { type: ScreenType.MVR } }]);
  const askText = (...layers: object[]) => runLayerAssess({ sn: 'A', layers }).message;
  expect([askText(), askText(layer(1, 1, PGM, 'M')), askText(layer(1, 1, PGM, 'X'))]).toEqual([
    'ok',
    'ok',
    'invalid layer screen reference',
  ]);
  expect(assessLayersResource).not.toHaveBeenCalled();
  ask(layer(1), layer(2, 2, PGM, 'X'), { ...layer(3), layerIdObj: undefined });
  const [text = ''] = assessLayersResource.mock.lastCall ?? [];
  expect(JSON.parse(text).map(({ layerId }: { layerId: number }) => layerId)).toEqual([1, 3]);
});

test('a layer that comes without its chosen source is judged by the one that it shows', () => {
  const { assessLayersResource, updateResourceCache } = start();
  const shown = { sourceType: 2, sourceId: 5 };
  const layers = [{ ...layer(1), source: { general: shown, primary: { sourceType: 0, sourceId: 0 } } }];
  assessScene({ sn: 'A', layers });
  for (const { mock } of [assessLayersResource, updateResourceCache]) {
    expect(JSON.parse(mock.lastCall?.[0] ?? '')).toMatchObject([{ source: { primary: shown } }]);
  }
});

test('a scene takes the place of the layers that it replaces for one question', () => {
  const { takeTold } = start();
  const device = [layer(1), layer(5, 1, PVW), layer(6, 2, PVW), layer(7, 1, PVW, 'T')];
  store(layerList, device);
  store(screenList, [screen('S'), screen('T')]);
  const sceneOf = (more: object) => {
    ask(layer(1));
    takeTold();
    assessScene({ sn: 'A', layers: [layer(9, 1, PVW)], replaceAll: false, ...more });
    return takeTold();
  };
  expect(sceneOf({ mode: 'absolute', targetGuids: ['S'] })).toEqual([[layerCache, [1, 7, 9]]]);
  expect(sceneOf({ mode: 'relative', removedLayerIds: [5] })).toEqual([[layerCache, [1, 6, 7, 9]]]);
  expect(sceneOf({ replaceAll: true })).toEqual([[layerCache, [9]]]);
  expect(sceneOf({ assess: false })).toEqual([]);
  ask(layer(1));
  expect(takeTold()).toEqual([]);
});
