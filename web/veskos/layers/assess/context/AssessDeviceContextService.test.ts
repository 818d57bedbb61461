import { expect, onTestFinished, test, vi } from 'vitest';
import { createDescriptionReader } from '../../../device/utils/xml/readers';
import { AssessCacheType, AssessResultCode, LayerTypeBit, RegionFlag } from '../../../foundation/enums/deviceData';
import { ScreenType } from '../../../foundation/enums/screen';
import type { DeviceSections } from '../../../foundation/stores/deviceSections';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { DeviceManagerBase } from '../../../foundation/stores/deviceStores';
import { AssessPluginRegistry } from '../plugin/AssessPluginRegistry';
import { AssessDeviceContextService } from './AssessDeviceContextService';

vi.mock('../../../foundation/logging/logger');

const { layerList, screenList, baseInfo, xml } = DeviceStoreKey;
const { layerCache, screenCache } = AssessCacheType;
const { PVW, PGM } = RegionFlag;

const layer = (layerId: number, serial = layerId, sceneType = PGM, screenGuid = 'S') => ({
  sn: 'A',
  layerId,
  serial,
  layerIdObj: { type: LayerTypeBit.normal, sceneType, screenGuid },
  source: { general: { sourceType: 2, sourceId: 1 } },
});
const screen = (guid: string) => ({
  guid,
  screenId: 1,
  screenIdObj: { type: ScreenType.normal },
  mosaic: { type: 0, outputs: [] },
});

function start() {
  const devices = new DeviceManagerBase();
  const registry = new AssessPluginRegistry();
  const service = new AssessDeviceContextService(devices, registry);
  service.setIncludePVWSceneLayersInAssess(true);
  onTestFinished(() => service.clearDevices());
  devices.registerDevice('A');
  const store = <Key extends DeviceStoreKey>(key: Key, value: unknown) =>
    void devices.updateDeviceStoreByKey('A', key, value as DeviceSections[Key]);

  /** Gives the device another module, which notes what it is told. */
  function plugIn() {
    const told: [cache: number, ids: unknown[]][] = [];
    let caches: unknown[] = [];
    const note = (cache: number, list: { layerId?: number; guid?: string }[]) => {
      if (cache === layerCache) caches = list;
      told.push([cache, list.map(({ layerId, guid }) => layerId ?? guid)]);
    };
    const wasm = {
      methods: new Map(),
      initAssessParam: vi.fn((text: string) => {
        const { layers, screens } = JSON.parse(text);
        note(layerCache, layers);
        note(screenCache, screens);
        return '{"code":0}';
      }),
      updateResourceCache: (text: string, cache: number) => note(cache, JSON.parse(text)),
      assessLayersResource: vi.fn((_text: string) => '{"code":0,"data":[]}'),
      getCacheParam: () => JSON.stringify(JSON.stringify({ layerCache: caches })),
    };
    const plugin = registry.createDevice('A');
    Object.assign(plugin, { pluginEnable: true, wasmInstance: wasm });
    return { wasm, takeTold: () => told.splice(0) };
  }
  const fill = () => {
    store(xml, createDescriptionReader('A', {}));
    store(layerList, [layer(1)]);
    store(screenList, [screen('S')]);
    store(baseInfo, { projectInfo: { identify: 'P' } });
  };
  return { service, devices, registry, store, plugIn, fill };
}

test('a plug-in is told everything once it and the data are there, and then each change once', () => {
  const { service, store, plugIn, fill } = start();
  service.registerDevice('A');
  const { wasm, takeTold } = plugIn();
  expect(service.runLayerAssess({ sn: 'A', layers: [layer(1)] }).code).toBe(AssessResultCode.pluginNotReady);
  fill();
  expect(wasm.initAssessParam).toHaveBeenCalledTimes(1);
  takeTold();
  store(layerList, [layer(1), layer(2)]);
  store(layerList, [layer(1), layer(2)]);
  expect(takeTold()).toEqual([[layerCache, [1, 2]]]);

  service.syncScreenCache('A', [screen('S'), screen('T')]);
  store(screenList, []);
  expect(takeTold()).toEqual([[screenCache, ['S', 'T']]]);
});

test('another module, and another project, are told everything anew', () => {
  const { service, store, plugIn, fill } = start();
  service.registerDevice('A');
  plugIn();
  fill();
  const { wasm } = plugIn();
  expect(service.runLayerAssess({ sn: 'A', layers: [layer(1)] }).code).toBe(0);
  expect(wasm.initAssessParam).toHaveBeenCalledTimes(1);
  store(baseInfo, { projectInfo: { identify: 'Q' } });
  expect(wasm.initAssessParam).toHaveBeenCalledTimes(2);
  service.markPluginFailed('A', 'gone');
  expect(service.runLayerAssess({ sn: 'A', layers: [layer(1)] }).code).toBe(AssessResultCode.pluginNotReady);
  service.markPluginReady('A');
  expect(service.runLayerAssess({ sn: 'A', layers: [layer(1)] }).code).toBe(0);
});

test('a plug-in that refuses the state of its device costs a drag one attempt a second', () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  const { service, store, plugIn, fill } = start();
  service.registerDevice('A');
  const { wasm } = plugIn();
  wasm.initAssessParam.mockReturnValueOnce('{"code":5}').mockReturnValueOnce('{"code":5}');
  fill();
  const assess = () => service.runLayerAssess({ sn: 'A', layers: [layer(1)] }).code;
  store(layerList, [layer(1), layer(2)]);
  expect([assess(), assess()]).toEqual([AssessResultCode.pluginNotReady, AssessResultCode.pluginNotReady]);
  expect(wasm.initAssessParam).toHaveBeenCalledTimes(1);
  vi.setSystemTime(Date.now() + 1000);
  expect([assess(), assess()]).toEqual([AssessResultCode.pluginNotReady, AssessResultCode.pluginNotReady]);
  vi.setSystemTime(Date.now() + 1000);
  expect(assess()).toBe(AssessResultCode.success);
  expect(wasm.initAssessParam).toHaveBeenCalledTimes(3);
});

test('a device that leaves takes its plug-in along', () => {
  const { service, devices, registry, plugIn } = start();
  service.registerDevice('A');
  plugIn();
  devices.removeDevice('A');
  expect(registry.hasDevice('A')).toBe(false);
});

test('layers of screens that the device lacks are refused, and those of multiviewers are not judged', () => {
  const { service, store, plugIn, fill } = start();
  const { wasm } = plugIn();
  fill();
  store(screenList, [screen('S'), { ...screen('M'), screenId: 2, screenIdObj: { type: ScreenType.MVR } }]);
  const assess = (...layers: object[]) => service.runLayerAssess({ sn: 'A', layers }).message;
  expect([assess(), assess(layer(1, 1, PGM, 'M')), assess(layer(1, 1, PGM, 'X'))]).toEqual([
    'ok',
    'ok',
    'invalid layer screen reference',
  ]);
  expect(wasm.assessLayersResource).not.toHaveBeenCalled();
  assess(layer(1), layer(2, 2, PGM, 'X'), { ...layer(3), layerIdObj: undefined });
  const [text = ''] = wasm.assessLayersResource.mock.lastCall ?? [];
  expect(JSON.parse(text).map(({ layerId }: { layerId: number }) => layerId)).toEqual([1, 3]);
});

test('a layer that comes without its chosen source is judged by the one that it shows', () => {
  const { service, plugIn, fill } = start();
  const { wasm } = plugIn();
  const told = vi.spyOn(wasm, 'updateResourceCache');
  fill();
  const shown = { sourceType: 2, sourceId: 5 };
  const layers = [{ ...layer(1), source: { general: shown, primary: { sourceType: 0, sourceId: 0 } } }];
  service.runLayerAssess({ sn: 'A', layers });
  service.syncSceneLayerCache({ sn: 'A', layers });
  for (const [text] of [wasm.assessLayersResource.mock.calls[0] ?? [''], told.mock.lastCall ?? ['']]) {
    expect(JSON.parse(text)).toMatchObject([{ source: { primary: shown } }]);
  }
});

test('a scene takes the place of the layers that it replaces, until the layers of the device are restored', () => {
  const { service, store, plugIn, fill } = start();
  const { takeTold } = plugIn();
  fill();
  store(layerList, [layer(1), layer(5, 1, PVW), layer(6, 2, PVW), layer(7, 1, PVW, 'T')]);
  service.registerDevice('A');
  service.initAssessParam('A');
  const sync = (more: object) => {
    service.restoreLayerCache('A');
    takeTold();
    service.syncSceneLayerCache({ sn: 'A', layers: [layer(9, 1, PVW)], replaceAll: false, assess: false, ...more });
    return takeTold().map(([, ids]) => ids);
  };
  expect(sync({ mode: 'absolute', targetGuids: ['S'] })).toEqual([[1, 7, 9]]);
  expect(sync({ mode: 'relative', removedLayerIds: [5] })).toEqual([[1, 6, 7, 9]]);
  expect(sync({ replaceAll: true })).toEqual([[9]]);
  service.restoreLayerCache('A');
  expect(takeTold()).toEqual([[layerCache, [1, 5, 6, 7]]]);
});
