/*
 * Follows a judgement through the page against a simulated device service: a plug-in is loaded for
 * a device, told of its state, asked, and given up when it fails. Most tests begin with `start`,
 * load a plug-in directly or through `needAssessPlugins`, and read the verdict with `judge`. The
 * registry and the device manager are shared by the page's code and the tests, which is why state
 * is changed through them and the registry is cleared after each test. Faults are set at the
 * simulated service, so loading and judging run through the page's own code.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { createRandom } from '../../../../simulator/createRandom';
import { startLiveReports } from '../../../../tests/support/liveReports';
import { rect } from '../../../../tests/support/rect';
import { serviceConnectionAtom } from '../../api/stores/serviceConnection';
import { deviceManager } from '../../device/core/DeviceManager';
import { AssessResultCode, LayerTypeBit, RegionFlag } from '../../foundation/enums/deviceData';
import { InterfaceCategory } from '../../foundation/enums/interface';
import { OnOff } from '../../foundation/enums/screen';
import { AssessCheckResult, LayerSourceType } from '../../foundation/enums/source';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { getCurrentProjectId, readDeviceLayerList } from '../../foundation/stores/readDeviceSections';
import { hasAssessPlugin } from './assessDeviceLayers';
import { type AssessRequest, toAssessResult } from './assessResult';
import { assessScene, runLayerAssess } from './context/askPlugin';
import { assessKeyframe } from './keyFrames/assessKeyframe';
import { AssessPluginRegistry } from './plugin/AssessPluginRegistry';
import { needAssessPlugins } from './plugin/followAssessPlugins';
import { loadAssessPlugin } from './plugin/loadAssessPlugin';

// Vitest lifts this call above the imports, so the modules that load a plug-in already receive the
// test support's module thread when they are first evaluated.
vi.mock('./plugin/moduleFrame', () => import('../../../../tests/support/moduleThread'));

const [A, SENDER, LAST] = ['SIM30006A', 'SIM25116A', 'SIM25116B'];
const MAIN = `${A}-1`;
const { PGM, PVW } = RegionFlag;
const { Output } = InterfaceCategory;

async function start() {
  const page = await startLiveReports();
  // Code that reads `location.origin` gets the address of the simulator and so finds its files
  // there.
  vi.stubGlobal('location', { origin: page.simulator.httpUrl });
  // The registry is a singleton that outlives a test. A plug-in left in it would make the next
  // test's device look ready before anything was loaded.
  onTestFinished(() => {
    AssessPluginRegistry.getInstance().clearAll();
    vi.unstubAllGlobals();
  });
  return page;
}

/**
 * Describes a layer that is not on the device yet, and so has no id. The verdict then counts it on
 * top of the layers the device already has.
 */
const newLayer = (sceneType: RegionFlag, sourceId: number, window = rect(0, 0, 640, 360), screenGuid = MAIN) => ({
  layerIdObj: { type: LayerTypeBit.normal, sceneType, screenGuid },
  source: { general: { sourceId, sourceType: LayerSourceType.input } },
  enable: OnOff.on,
  window,
});

/**
 * Gives the verdict, or the code as text when there was none. A failed assessment still carries
 * the state "pass", so reading the state alone would let a missing plug-in look like approval.
 */
const judge = async (layers: object[], sn = A) => {
  const { code, data } = await runLayerAssess({ sn, layers });
  return code === AssessResultCode.success ? data.state : `code ${code}`;
};

test('a device is judged by its plug-in, without a request, and by every change that the page learns of', async () => {
  const { service, untilReported } = await start();
  expect(await judge([newLayer(PVW, 1)])).toBe(`code ${AssessResultCode.pluginNotReady}`);
  expect([await loadAssessPlugin(A), await loadAssessPlugin(SENDER)]).toEqual([true, true]);
  // Loading has made requests of its own. They are cleared here, so the check below speaks only of
  // the judgements.
  const answer = vi.spyOn(service, 'answer').mockClear();
  expect(await judge([newLayer(PVW, 1)])).toBe(AssessCheckResult.pass);
  expect(await judge([newLayer(PGM, 1, undefined, `${SENDER}-1`)], SENDER)).toBe(AssessCheckResult.pass);

  // Fifteen layers are just too many beside those already in the preview: once a single one of
  // these is removed below, the same fifteen pass.
  const many = Array.from({ length: 15 }, () => newLayer(PVW, 4));
  const over = await runLayerAssess({ sn: A, layers: many });
  expect(over.data).toMatchObject({ state: AssessCheckResult.countOverLimit, interfaces: [{ interfaceId: 101 }] });
  expect(answer).not.toHaveBeenCalled();

  const { layerId = 0 } =
    deviceManager
      .getDeviceStoreByKey(A, DeviceStoreKey.layerList)
      ?.find(({ layerIdObj, serial }) => layerIdObj.screenGuid === MAIN && layerIdObj.sceneType === PVW && serial) ??
    {};
  // Only the page's store is changed. The verdict can turn to "pass" only if the plug-in has been
  // told of it, since the question itself stays the same.
  deviceManager.changeDeviceSection(A, DeviceStoreKey.layerList, (layers) =>
    layers.filter((layer) => layer.layerId !== layerId),
  );
  expect(await judge(many)).toBe(AssessCheckResult.pass);
  await untilReported(A);
});

test('the plug-in of a shown device is there after every connection, and knows the screens of the editor', async () => {
  const { service, answer } = await start();
  const countAsked = () => answer.mock.calls.filter(([{ name }]) => name === 'GET node/assess-plugin').length;
  serviceConnectionAtom.set({ state: 'connected' });
  needAssessPlugins([A]);
  // Asking for the same device twice must not load its plug-in twice, which the count of one
  // request confirms.
  needAssessPlugins([A]);
  // `needAssessPlugins` returns no promise to wait for, so the verdict is polled until the plug-in
  // has arrived.
  await expect.poll(() => judge([newLayer(PVW, 1)])).toBe(AssessCheckResult.pass);
  expect(countAsked()).toBe(1);

  const many = Array.from({ length: 30 }, () => newLayer(PVW, 1));
  expect(await judge(many)).toBe(AssessCheckResult.mainOverLimit);
  // Without outputs in its mosaics a screen occupies nothing on the device, so the thirty layers
  // that were too many now pass.
  deviceManager.changeDeviceSection(A, DeviceStoreKey.screenList, (screens) =>
    screens.map((screen) => ({ ...screen, mosaic: { ...screen.mosaic, outputs: [] } })),
  );
  await expect.poll(() => judge(many)).toBe(AssessCheckResult.pass);

  // The fault concerns the plug-in that the next connection brings. It loads, but panics at the
  // first question, after which the device counts as having none.
  service.cause(A, 'assessPlugin', { fault: 'throwing' });
  serviceConnectionAtom.set({ state: 'lost' });
  serviceConnectionAtom.set({ state: 'connected' });
  // The polling itself sets off the panic. A first round may still read another code; later ones
  // settle on "not ready".
  await expect.poll(() => judge([newLayer(PVW, 1)])).toBe(`code ${AssessResultCode.pluginNotReady}`);
  // One request for each of the two connections: the panic must not lead to a third.
  expect(countAsked()).toBe(2);
});

test('a device that was away while its project was closed gets its plug-in anew when it is shown again', async () => {
  const { answer } = await start();
  const project = getCurrentProjectId();
  const countAsked = () => answer.mock.calls.filter(([{ name }]) => name === 'GET node/assess-plugin').length;
  serviceConnectionAtom.set({ state: 'connected' });
  needAssessPlugins([A]);
  await expect.poll(() => hasAssessPlugin(A)).toBe(true);

  // The connection is lost and made again while no project is open. Showing the device afterwards
  // has to bring a new plug-in, though one was registered before.
  deviceManager.currentProjectIdentify = undefined;
  serviceConnectionAtom.set({ state: 'lost' });
  serviceConnectionAtom.set({ state: 'connected' });
  deviceManager.currentProjectIdentify = project;
  needAssessPlugins([A]);
  await expect.poll(countAsked).toBe(2);
});

test('a device that did not answer is asked for its plug-in again', async () => {
  const { service } = await start();
  serviceConnectionAtom.set({ state: 'connected' });
  // Just the first request is cut off. As `needAssessPlugins` is called once, the second attempt
  // has to come from the page's own code.
  service.faults.add({ kind: 'disconnect', endpoint: 'GET node/assess-plugin', times: 1 });
  needAssessPlugins([A]);
  await expect.poll(() => judge([newLayer(PVW, 1)])).toBe(AssessCheckResult.pass);
});

test('a scene that is about to be loaded is judged, and then the layers of the device again', async () => {
  await start();
  await loadAssessPlugin(A);
  // The ids start at 9000 to keep clear of the device's own layers, and the serials at 1. Unlike
  // those of `newLayer`, these layers have an id, as stored ones do.
  const scene = Array.from({ length: 16 }, (_, id) => ({ ...newLayer(PVW, 4), layerId: 9000 + id, serial: id + 1 }));
  const removedLayerIds = readDeviceLayerList(A)
    .filter(({ layerIdObj }) => layerIdObj.screenGuid === MAIN && layerIdObj.sceneType === PVW)
    .map(({ layerId }) => layerId);
  // The state is read without the code, which is enough here because the first verdict is not
  // "pass" and so cannot stem from a failure.
  const judgeScene = async (more?: object) => (await assessScene({ sn: A, layers: scene, ...more })).data.state;
  // The sixteen layers are too many beside those already in the region. With the old ones named as
  // removed, they fit.
  expect(await judgeScene()).toBe(AssessCheckResult.countOverLimit);
  expect(await judgeScene({ removedLayerIds })).toBe(AssessCheckResult.pass);
  // The scene was only supposed. If its layers stayed in the plug-in's state, later questions
  // would be judged against a scene that was not loaded.
  expect(await judge([newLayer(PVW, 4)])).toBe(AssessCheckResult.pass);
});

test.for(['missing', 'altered', 'incomplete'] as const)(
  'a plug-in that is %s leaves the judging to the service, until a sound one comes',
  async (fault) => {
    const { service } = await start();
    service.cause(A, 'assessPlugin', { fault });
    expect([await loadAssessPlugin(A), await loadAssessPlugin(LAST)]).toEqual([false, false]);
    // The exact code does not matter: `assessChange` turns to the service at any code but success.
    expect((await runLayerAssess({ sn: A, layers: [newLayer(PVW, 1)] })).code).not.toBe(AssessResultCode.success);
    service.cause(A, 'assessPlugin', { fault: null });
    // A failed load is not final. Once the service delivers a sound file, the same device can load
    // it without further preparation.
    expect(await loadAssessPlugin(A)).toBe(true);
    expect(await judge([newLayer(PVW, 1)])).toBe(AssessCheckResult.pass);
  },
);

test('a plug-in that panics costs one question, and the same file is not started again', async () => {
  const { service } = await start();
  service.cause(A, 'assessPlugin', { fault: 'throwing' });
  // This fault does not show while loading, but only when the plug-in is asked. That is why the
  // load still reports success.
  expect(await loadAssessPlugin(A)).toBe(true);
  expect(await judge([newLayer(PVW, 1)])).toBe(`code ${AssessResultCode.pluginRuntimeError}`);
  // After the panic the device counts as having no plug-in, so `assessChange` goes to the service
  // without trying it again.
  expect(hasAssessPlugin(A)).toBe(false);
  // The service still offers the same file. Starting it again would only lead to the next panic,
  // so the load is refused.
  expect(await loadAssessPlugin(A)).toBe(false);
});

test('a load that fails late leaves the plug-in of a newer one alone', async () => {
  const { answer, readSent } = await start();
  let refuse = () => {};
  // The executor runs at once, so `refuse` already holds the resolver when the older request
  // arrives.
  const late = new Promise<void>((resolve) => {
    refuse = resolve;
  });
  // Holds back the next request only. The newer load, which comes second, is answered normally and
  // overtakes the older one.
  answer.mockImplementationOnce(async () => {
    await late;
    return { reply: { code: 1, message: 'late', data: {} } };
  });
  const older = loadAssessPlugin(A);
  // The older load must have sent its request before the newer one starts, or the newer one would
  // receive the answer that is held back.
  await expect.poll(() => readSent('GET node/assess-plugin').length).toBe(1);
  expect(await loadAssessPlugin(A)).toBe(true);
  refuse();
  expect(await older).toBe(false);
  expect(await judge([newLayer(PVW, 1)])).toBe(AssessCheckResult.pass);
});

/** Has the downloads of plug-ins wait, and gives the addresses of those that have begun. */
function delayDownloads(wait: (signal?: AbortSignal | null) => Promise<void>): string[] {
  // The caller keeps this list while it is filled, and polls its length to learn that a download
  // is under way.
  const begun: string[] = [];
  // Has to be taken before the spy is set, since calling `fetch` from within the spy would lead
  // back into it without end.
  const fetchNow = globalThis.fetch;
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (address, options) => {
    if (String(address).includes('.wasm')) {
      begun.push(String(address));
      await wait(options?.signal);
    }
    return fetchNow(address, options);
  });
  return begun;
}

test('a download that stands still is given up, and the next load brings the plug-in', async () => {
  await start();
  const limit = new AbortController();
  // Puts the time limit into the hands of the test: aborting `limit` ends the download at once,
  // with no real waiting.
  vi.spyOn(AbortSignal, 'timeout').mockReturnValue(limit.signal);
  const begun = delayDownloads(
    (signal) =>
      new Promise((_resolve, reject) => {
        // A signal that is already aborted sends no further event, so without this line the
        // promise would stay open for good.
        if (signal?.aborted) reject(signal.reason);
        signal?.addEventListener('abort', () => reject(signal.reason));
      }),
  );
  const stuck = loadAssessPlugin(A);
  await expect.poll(() => begun.length).toBe(1);
  limit.abort();
  expect(await stuck).toBe(false);
  // Gives back both `fetch` and `AbortSignal.timeout`. Otherwise the next load would receive the
  // signal that is already aborted, and a download that stands still.
  vi.restoreAllMocks();
  expect(await loadAssessPlugin(A)).toBe(true);
});

test('a device that goes while its plug-in is loaded anew leaves no module behind', async () => {
  await start();
  let release = () => {};
  const held = new Promise<void>((resolve) => {
    release = resolve;
  });
  const begun = delayDownloads(() => held);
  const older = loadAssessPlugin(A);
  await expect.poll(() => begun.length).toBe(1);
  // Fetches the device's entry while the older load is held, so that the test can watch it and
  // still examine it after it has left the registry.
  const plugin = AssessPluginRegistry.getInstance().createDevice(A);
  const init = vi.spyOn(plugin, 'init');
  const newer = loadAssessPlugin(A);
  // Waits until the newer load has reached `init`. Only then is the device removed with both loads
  // under way.
  await expect.poll(() => init.mock.calls.length).toBe(1);
  AssessPluginRegistry.getInstance().unregisterDevice(A);
  release();
  await Promise.all([older, newer]);
  // Both loads have ended by now, and each could have put its module into the removed entry, where
  // nobody would clear it away.
  expect(plugin.getWasmInstance()).toBeNull();
});

test('a plug-in that is slow holds nothing up, and takes over when it is there', async () => {
  const { service } = await start();
  service.cause(A, 'assessPlugin', { fault: 'slow' });
  // Deliberately not awaited: the question below falls into the time of loading and must be
  // answered at once instead of waiting for the plug-in.
  const load = loadAssessPlugin(A);
  expect(await judge([newLayer(PVW, 1)])).toBe(`code ${AssessResultCode.pluginNotReady}`);
  expect(await load).toBe(true);
  expect(await judge([newLayer(PVW, 1)])).toBe(AssessCheckResult.pass);
});

test('plug-in and service agree on whatever is dropped', async () => {
  const { tryOther } = await start();
  await loadAssessPlugin(A);
  // The fixed seed yields the same layers at every run, so a round named in a failure can be
  // repeated.
  const random = createRandom(7);
  const below = (limit: number) => Math.floor(random() * limit);
  const seen = new Set<number>();
  for (let round = 0; round < 30; round++) {
    // The smallest window is 64 by 64, so no layer is empty. Positions and sizes vary enough for
    // windows to overlap and to cross the borders of outputs.
    const window = () => rect(below(3000), below(900), 64 + below(1200), 64 + below(700));
    // Goes through three screens in turn: rounds 0, 1 and 2 take the screens 1, 2 and 3, and round
    // 3 begins again with 1.
    const screen = `${A}-${1 + (round % 3)}`;
    // A region is full of layers before its units are used up only when most sources are small.
    const inputs = round % 2 ? [4, 8, 12] : [1, 2, 3, 4, 5, 6, 7];
    const layers = Array.from({ length: 1 + below(90) }, () =>
      newLayer(below(2) ? PVW : PGM, inputs[below(inputs.length)] ?? 0, window(), screen),
    );
    // Puts the same layers to the service, which gives one verdict for each of them, while the
    // plug-in gives one for all.
    const reply = tryOther('PUT system/auxiliary/assess/layers-create', { sn: A, body: layers });
    const states = (reply.data as { state: number }[]).map(({ state }) => state);
    for (const state of states) seen.add(state);
    // Reduces the service's verdicts to the gravest, in the order 3, 1, 2. The numbers are not
    // ranks: from 0, 2 and 1 comes 1, not 2.
    const expected = [3, 1, 2].find((state) => states.includes(state)) ?? 0;
    expect(await judge(layers), `round ${round}`).toBe(expected);
  }
  // Makes sure that each kind of verdict came up. Otherwise the two could agree through all rounds
  // merely because everything fitted.
  expect(seen).toEqual(new Set([0, 1, 2, 3]));
});

test('a travelling layer that shows a programme counts once on each card, for what that shows', async () => {
  await start();
  const [screen] = deviceManager.getDeviceStoreByKey(A, DeviceStoreKey.screenList) ?? [];
  const interfaces = deviceManager.getDeviceStoreByKey(A, DeviceStoreKey.interfaceList) ?? [];
  const outputs = interfaces.filter(({ auxiliaryInfo }) => auxiliaryInfo.connectorInfo.interfaceType === Output);
  const cards = new Set(outputs.map(({ interfaceIdObj }) => interfaceIdObj.slotId));
  // At least one card must carry several outputs. With one output each, counting by card and
  // counting by output would give the same number.
  expect(outputs.length).toBeGreaterThan(cards.size);

  const travelling = (layerId: number, sceneType: RegionFlag) => ({
    layerId,
    serial: 1,
    keyFrame: { enable: OnOff.on },
    layerIdObj: { ...newLayer(sceneType, 1).layerIdObj },
    source: { general: { sourceId: 2, sourceType: LayerSourceType.PGM } },
  });
  // The expected window follows from this: the crop begins 10 into a picture placed at 100, hence
  // 110, and it keeps the crop's size of 800 by 600.
  const place = { pos: rect(100, 0, 1920, 1080), crop: rect(10, 0, 800, 600) };
  // Answers "pass" without judging, because the test looks only at the layers that the question
  // contains.
  const assessLayer = vi.fn(async (_: AssessRequest) => toAssessResult({ code: 0, data: [] }));
  await assessKeyframe({
    sn: A,
    mode: 'preset',
    assessLayer,
    pvwLayers: [travelling(1, PVW)],
    pgmLayers: [travelling(2, PGM)],
    screenList: [{ ...screen, mosaic: { outputs: outputs.map(({ interfaceId }) => ({ interfaceId, ...place })) } }],
  });
  const { layers = [] } = assessLayer.mock.lastCall?.[0] ?? {};
  // Every output shows the same part, so each card needs it just once: as many equal windows as
  // there are cards, not as there are outputs.
  expect(layers.map(({ window }) => window)).toEqual(Array(cards.size).fill(rect(110, 0, 800, 600)));
});
