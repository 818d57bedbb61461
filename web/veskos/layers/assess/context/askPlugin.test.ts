import { expect, onTestFinished, test, vi } from 'vitest';
import { DeviceXmlConsumeReader } from '../../../device/utils/xml/readers';
import { AssessCacheType, AssessResultCode, LayerTypeBit, RegionFlag } from '../../../foundation/enums/deviceData';
import { OnOff, ScreenType } from '../../../foundation/enums/screen';
import { GlobalInstances } from '../../../foundation/instances/globalInstances';
import type { DeviceSections } from '../../../foundation/stores/deviceSections';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { DeviceManagerBase } from '../../../foundation/stores/deviceStores';
import { setIncludePVWSceneLayersInAssess } from '../caches/layerCache';
import { AssessPluginRegistry } from '../plugin/AssessPluginRegistry';
import type { ModuleCall } from '../plugin/openModule';
import { assessScene, isPluginReady, readSlotResource, runLayerAssess } from './askPlugin';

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
  guid,
  enable,
  screenId: 1,
  screenIdObj: { type: ScreenType.normal },
  mosaic: { type: 0, outputs: [] },
});

const store = <Key extends DeviceStoreKey>(key: Key, value: unknown) =>
  void deviceManager.updateDeviceStoreByKey('A', key, value as DeviceSections[Key]);
const ask = async (...layers: object[]) => (await runLayerAssess({ sn: 'A', layers })).code;

/** Gives the device another module, which notes what it is told. */
function plugIn() {
  const told: [cache: number, ids: unknown[]][] = [];
  const initAssessParam = vi.fn((_text: string) => '{"code":0}');
  const updateResourceCache = vi.fn((text: string, cache: number) => {
    told.push([
      cache,
      JSON.parse(text).map((entry: { layerId?: number; guid?: string }) => entry.layerId ?? entry.guid),
    ]);
  });
  const assessLayersResource = vi.fn((_text: string) => '{"code":0,"data":[]}');
  const getSlotResource = vi.fn();
  const functions = { initAssessParam, updateResourceCache, assessLayersResource, getSlotResource };
  const call = async (...calls: ModuleCall[]) =>
    calls.map(([name, ...args]) => Reflect.get(functions, name)(...args)).at(-1);
  const module = { methods: Object.keys(functions), call, isOpen: () => true, stop() {} };
  Object.assign(AssessPluginRegistry.getInstance().createDevice('A'), { pluginEnable: true, wasmInstance: module });
  return { ...functions, takeTold: () => told.splice(0) };
}

function start() {
  setIncludePVWSceneLayersInAssess(true);
  deviceManager.registerDevice('A');
  onTestFinished(() => {
    deviceManager.removeDevice('A');
    AssessPluginRegistry.getInstance().clearAll();
  });
  store(xml, new DeviceXmlConsumeReader({}));
  store(layerList, [layer(1)]);
  store(screenList, [screen('S')]);
  store(baseInfo, { projectInfo: { identify: 'P' } });
  return plugIn();
}

test('a module is told everything before its first question, and then only what has changed since the last', async () => {
  const { initAssessParam, assessLayersResource, getSlotResource, takeTold } = start();
  expect(await ask(layer(1))).toBe(success);
  const payload = JSON.parse(initAssessParam.mock.lastCall?.[0] ?? '');
  expect(payload).toMatchObject({ layers: [{ layerId: 1 }], screens: [{ guid: 'S' }] });

  store(layerList, [layer(1), layer(2)]);
  store(layerList, [layer(1), layer(3)]);
  store(screenList, [screen('S'), screen('T'), screen('U', OnOff.off)]);
  expect(takeTold()).toEqual([]);
  expect(await ask(layer(1))).toBe(success);
  const news = [
    [layerCache, [1, 3]],
    [screenCache, ['S', 'T']],
  ];
  expect(takeTold()).toEqual(news);

  store(layerList, [layer(1), layer(3)]);
  expect(await ask(layer(1))).toBe(success);
  expect(takeTold()).toEqual([]);
  store(layerList, [layer(1)]);
  await readSlotResource('A');
  expect(takeTold()).toEqual([[layerCache, [1]]]);
  expect(await ask(layer(1))).toBe(success);
  expect(takeTold()).toEqual([]);
  expect([initAssessParam, assessLayersResource, getSlotResource].map(({ mock }) => mock.calls.length)).toEqual([
    1, 4, 1,
  ]);
});

test('another module, and another project, are told everything anew', async () => {
  start();
  expect(await ask(layer(1))).toBe(success);
  const { initAssessParam } = plugIn();
  expect(await ask(layer(1))).toBe(success);
  expect(initAssessParam).toHaveBeenCalledTimes(1);
  store(baseInfo, { projectInfo: { identify: 'Q' } });
  expect(await ask(layer(1))).toBe(success);
  expect(initAssessParam).toHaveBeenCalledTimes(2);
});

test('a device whose data have not come is not judged, and neither is one without a module', async () => {
  const { initAssessParam } = start();
  store(baseInfo, undefined);
  expect(await ask(layer(1))).toBe(pluginNotReady);
  expect(initAssessParam).not.toHaveBeenCalled();
  store(baseInfo, { projectInfo: { identify: 'P' } });
  expect(await ask(layer(1))).toBe(success);
  AssessPluginRegistry.getInstance().getDevice('A')?.cleanup();
  expect(await ask(layer(1))).toBe(pluginNotReady);
});

test('a module that fails while it is told something gives no verdict, and is told every cache again', async () => {
  const { updateResourceCache, assessLayersResource, takeTold } = start();
  await ask(layer(1));
  assessLayersResource.mockClear();
  store(layerList, [layer(2)]);
  updateResourceCache.mockImplementationOnce(() => {
    throw new Error('no memory');
  });
  expect(await ask(layer(1))).toBe(pluginRuntimeError);
  expect(assessLayersResource).not.toHaveBeenCalled();
  expect(await ask(layer(1))).toBe(success);
  expect(takeTold()).toEqual(
    expect.arrayContaining([
      [layerCache, [2]],
      [screenCache, ['S']],
    ]),
  );
});

test('a plug-in that refuses the state of its device costs a drag one attempt a second', async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  const { initAssessParam } = start();
  initAssessParam.mockReturnValueOnce('{"code":5}').mockReturnValueOnce('{"code":5}');
  expect([await ask(layer(1)), await ask(layer(1))]).toEqual([pluginNotReady, pluginNotReady]);
  expect(initAssessParam).toHaveBeenCalledTimes(1);
  vi.setSystemTime(Date.now() + 1000);
  expect([await ask(layer(1)), await ask(layer(1))]).toEqual([pluginNotReady, pluginNotReady]);
  expect(isPluginReady('A')).toBe(false);
  vi.setSystemTime(Date.now() + 1000);
  expect(await ask(layer(1))).toBe(success);
  expect(isPluginReady('A')).toBe(true);
  expect(initAssessParam).toHaveBeenCalledTimes(3);
});

/** Has a module answer its next starts only when it is told to. */
function holdStarts(initAssessParam: ReturnType<typeof plugIn>['initAssessParam'], count: number) {
  const answers: ((text: string) => void)[] = [];
  const answerLater = () => new Promise<string>((resolve) => answers.push(resolve)) as never;
  for (let left = count; left > 0; left--) initAssessParam.mockImplementationOnce(answerLater);
  return (text: string) => answers.shift()?.(text);
}

test('a module that is slow to take in the state of its device holds up one question, and then judges', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const { initAssessParam } = start();
  const answerStart = holdStarts(initAssessParam, 2);
  const first = ask(layer(1));
  await vi.advanceTimersByTimeAsync(1000);
  expect([await first, await ask(layer(1))]).toEqual([pluginNotReady, pluginNotReady]);
  answerStart('{"code":5}');
  await vi.advanceTimersByTimeAsync(0);
  expect(await ask(layer(1))).toBe(pluginNotReady);
  answerStart('{"code":0}');
  await vi.advanceTimersByTimeAsync(0);
  expect(await ask(layer(1))).toBe(success);
  expect(initAssessParam).toHaveBeenCalledTimes(2);
});

test('a scene that has waited for a start is not judged after the next one, which knows nothing of it', async () => {
  const { initAssessParam, takeTold } = start();
  const answerStart = holdStarts(initAssessParam, 1);
  const scene = assessScene({ sn: 'A', layers: [layer(9)] });
  store(baseInfo, { projectInfo: { identify: 'Q' } });
  expect(await ask(layer(1))).toBe(success);
  answerStart('{"code":0}');
  expect((await scene).code).toBe(pluginNotReady);
  expect(await ask(layer(1))).toBe(success);
  expect(takeTold()).toEqual([]);
});

test('layers of screens that the device lacks are refused, and those of multiviewers are not judged', async () => {
  const { assessLayersResource } = start();
  store(screenList, [screen('S'), { ...screen('M'), screenId: 2, screenIdObj: { type: ScreenType.MVR } }]);
  const askText = async (...layers: object[]) => (await runLayerAssess({ sn: 'A', layers })).message;
  expect([await askText(), await askText(layer(1, 1, PGM, 'M')), await askText(layer(1, 1, PGM, 'X'))]).toEqual([
    'ok',
    'ok',
    'invalid layer screen reference',
  ]);
  expect(assessLayersResource).not.toHaveBeenCalled();
  await ask(layer(1), layer(2, 2, PGM, 'X'), { ...layer(3), layerIdObj: undefined });
  const [text = ''] = assessLayersResource.mock.lastCall ?? [];
  expect(JSON.parse(text).map(({ layerId }: { layerId: number }) => layerId)).toEqual([1, 3]);
});

test('a layer that comes without its chosen source is judged by the one that it shows', async () => {
  const { assessLayersResource, updateResourceCache } = start();
  const shown = { sourceType: 2, sourceId: 5 };
  const layers = [{ ...layer(1), source: { general: shown, primary: { sourceType: 0, sourceId: 0 } } }];
  await assessScene({ sn: 'A', layers });
  for (const { mock } of [assessLayersResource, updateResourceCache]) {
    expect(JSON.parse(mock.lastCall?.[0] ?? '')).toMatchObject([{ source: { primary: shown } }]);
  }
});

test('a scene takes the place of the layers that it replaces for one question', async () => {
  const { takeTold, assessLayersResource } = start();
  store(layerList, [layer(1), layer(5, 1, PVW), layer(6, 2, PVW)]);
  await ask(layer(1));
  takeTold();
  await assessScene({ sn: 'A', layers: [layer(6, 1, PVW), layer(9, 2, PVW)], removedLayerIds: [5] });
  expect(takeTold()).toEqual([[layerCache, [1, 6, 9]]]);
  expect(JSON.parse(assessLayersResource.mock.lastCall?.[0] ?? '')).toMatchObject([{ layerId: 6 }, { layerId: 9 }]);
  await ask(layer(1));
  expect(takeTold()).toEqual([[layerCache, [1, 5, 6]]]);
});
