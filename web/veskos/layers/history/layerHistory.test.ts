import { expect, onTestFinished, test, vi } from 'vitest';
import {
  A,
  B,
  drag,
  keyOf,
  MAIN,
  select,
  shown,
  startLiveLayers,
  untilSent,
} from '../../../../tests/support/liveLayers';
import { pause } from '../../../common/pause';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { deviceManager } from '../../device/core/DeviceManager';
import { DEVICE_REPORT_CHANNEL, deviceReportBus } from '../../device/reports/reportBus';
import { DeviceBusinessState, DeviceOnlineState } from '../../foundation/enums/device';
import { LayerTypeBit, RegionFlag } from '../../foundation/enums/deviceData';
import { LayerAspectRatio, LayerCopyType, LayerZOrderType } from '../../foundation/enums/layer';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import type { LayerRecord } from '../../foundation/types/layer';
import type { PageReport } from '../../foundation/types/pageReport';
import { chooseScreens } from '../../screens/model/chooseScreens';
import {
  followViewScreens,
  listDrawnScreens,
  screenPagingAtom,
  setFullscreenScreen,
} from '../../workspace/canvas/scene/screenPaging';
import { activateScreen } from '../actions/activateScreen';
import { copyLayers } from '../actions/copyLayers';
import { createLayers } from '../actions/createLayers';
import { clearScreenLayers, deleteLayers } from '../actions/deleteLayers';
import { enqueueLayerEdit } from '../actions/editsUnderWay';
import { orderSelectedLayer } from '../actions/orderLayer';
import { replaceLayerSource } from '../actions/replaceLayerSource';
import { cutFillSetting, cutPlaceSetting } from '../attributes/cutFill';
import { nameSetting } from '../attributes/layerNames';
import { useEditorStore } from '../layerEditorStore';
import { findCutLayer } from '../lookups/layerPicture';
import { layerHistoryAtom, redoLayerEdit, undoLayerEdit } from './layerHistory';

type Page = Awaited<ReturnType<typeof startLiveLayers>>;

const input = (sourceId: number) => ({ sourceId, sourceType: LayerSourceType.input });

const create = (name: string, attachScreenId = 1) =>
  createLayers(A, [
    {
      layerIdObj: { type: LayerTypeBit.normal, sceneType: RegionFlag.PVW, attachScreenId },
      general: { name },
      source: { general: input(2) },
      window: { x: 10, y: 10, width: 640, height: 360 },
    },
  ]);

const remove = (...names: string[]) => deleteLayers(names.map(shown).map(keyOf));

function order(name: string, params: LayerZOrderType): void {
  select(name);
  void orderSelectedLayer(params);
}

/**
 * Gives all layers that the devices hold of "Main", back to front. The numbers that devices give out themselves are
 * left out.
 */
const readLook = ({ device }: Page) =>
  [A, B].flatMap((sn) =>
    [RegionFlag.PGM, RegionFlag.PVW].map((region) =>
      device(sn)
        .layerList.filter(({ layerIdObj }) => layerIdObj.screenGuid === MAIN && layerIdObj.sceneType === region)
        .toSorted((a, b) => a.zorder - b.zorder || a.layerIdObj.type - b.layerIdObj.type)
        .map(withoutIds),
    ),
  );

const withoutIds = (layer: LayerRecord) => ({
  ...layer,
  layerId: 0,
  zorder: 0,
  layerIdObj: layer.layerIdObj.type,
  cutId: Boolean(layer.cutId),
  fillId: Boolean(layer.fillId),
});

test.each(['arrive', 'are lost'])(
  'every kind of step is undone and redone while the reports %s',
  async (reports) => {
    const page = await startLiveLayers();
    if (reports === 'are lost') page.service.faults.add({ kind: 'dropReports' });
    const steps = [
      () => drag(['Presenter'], 1000),
      () => create('Third'),
      () => create('Fourth'),
      () => order('Third', LayerZOrderType.Bottom),
      () => replaceLayerSource(keyOf(shown('Third')), input(5)),
      () => remove('Keynote', 'Third'),
      // The new layer gets the id that "Keynote" had.
      () => create('Fifth'),
      () => drag(['Fifth'], 50),
      () => remove('Presenter'),
      () => {
        select('Fifth', 'Panel');
        void copyLayers(LayerCopyType.horizontal);
      },
      clearScreenLayers,
    ];
    const looks = [readLook(page)];
    for (const step of steps) {
      void step();
      await untilSent();
      expect(readLook(page)).not.toEqual(looks.at(-1));
      looks.push(readLook(page));
    }

    for (const [travel, expected] of [
      [undoLayerEdit, looks.toReversed()],
      [redoLayerEdit, looks],
      [undoLayerEdit, looks.toReversed()],
    ] as const) {
      for (const look of expected.slice(1)) {
        expect(await travel()).toBe(true);
        expect(readLook(page)).toEqual(look);
      }
    }
    expect(layerHistoryAtom.get()).toEqual({ canUndo: false, canRedo: true });
    expect(page.toasts).toEqual([]);
    if (reports === 'arrive') await page.expectTruePicture();
  },
  90_000,
);

test('a read that passes between the drawing and the sending of a move does not spoil the next step', async () => {
  const page = await startLiveLayers();
  page.service.faults.add({ kind: 'dropReports' });
  const { x } = shown('Presenter').window;
  drag(['Presenter'], 1000);
  // Stores what a read would bring that left before the device got the move.
  const old = structuredClone(page.device(A).layerList);
  deviceManager.beginReading(A, [DeviceStoreKey.layerList])({ layerList: old });
  await enqueueLayerEdit(async () => true);
  expect(shown('Presenter').window.x).toBe(1000);
  await undoLayerEdit();
  expect(page.held('Presenter')?.window.x).toBe(x);
  await redoLayerEdit();
  expect(page.held('Presenter')?.window.x).toBe(1000);
});

test('no step outlives a device that leaves the project, since others may change its layers there', async () => {
  await startLiveLayers();
  drag(['Presenter'], 50);
  await untilSent();
  expect(layerHistoryAtom.get().canUndo).toBe(true);
  const { deviceList } = useDeviceListStore.getState();
  useDeviceListStore.setState({ deviceList: deviceList.filter(({ sn }) => sn !== A) });
  useDeviceListStore.setState({ deviceList });
  expect([await undoLayerEdit(), layerHistoryAtom.get().canUndo]).toEqual([false, false]);
});

test('a silent device holds up no undo on the screens of others', async () => {
  const page = await startLiveLayers();
  const before = readLook(page);
  expect(await remove('Keynote')).toBe(true);
  let isUndone = false;
  const silent = enqueueLayerEdit(() => vi.waitUntil(() => isUndone, 10_000), ['a silent device']);
  isUndone = await undoLayerEdit();
  expect(readLook(page)).toEqual(before);
  expect(await silent).toBe(true);
});

test('older steps find a layer that has come back under another id', async () => {
  const page = await startLiveLayers();
  await remove('Keynote');
  const { layerId } = shown('Presenter');
  drag(['Presenter'], 1000);
  void remove('Presenter');
  void undoLayerEdit();
  await undoLayerEdit();
  expect(shown('Presenter').layerId).not.toBe(layerId);
  expect(page.held('Presenter')).toMatchObject({ window: { x: 1240 }, serial: 2 });
  await page.expectTruePicture();
});

test('older steps find the cut layer of a layer that has come back', async () => {
  const page = await startLiveLayers();
  await cutFillSetting.set([shown('Presenter')], (old) => ({ ...old, enable: OnOff.on }));
  const readCut = () => findCutLayer(shown('Presenter'), useEditorStore.getState().layerList);
  await expect.poll(readCut).toBeDefined();
  const relative = { x: 10, y: 10, width: 50, height: 50 };
  await cutPlaceSetting.set([readCut() ?? expect.unreachable()], (old) => ({ ...old, relative }));
  const look = readLook(page);
  await remove('Keynote');
  await remove('Presenter');
  for (let count = 0; count < 4; count++) expect(await undoLayerEdit()).toBe(true);
  for (let count = 0; count < 2; count++) expect(await redoLayerEdit()).toBe(true);
  expect(readLook(page)).toEqual(look);
  await page.expectTruePicture();
});

test('a layer that was deleted just after its cut was switched comes back with the cut as it was then', async () => {
  const page = await startLiveLayers();
  const name = 'Presenter';
  const switchPair = (enable: OnOff) => cutFillSetting.set([shown(name)], (old) => ({ ...old, enable }));
  for (const enable of [OnOff.on, OnOff.off, OnOff.on]) {
    await switchPair(enable);
    await remove(name);
    expect(await undoLayerEdit()).toBe(true);
    expect(page.held(name)?.cutFill.enable).toBe(enable);
    await page.expectTruePicture();
  }
});

test('a layer that was renamed after its cut was made comes back without an end of the history', async () => {
  const page = await startLiveLayers();
  await cutFillSetting.set([shown('Presenter')], (old) => ({ ...old, enable: OnOff.on }));
  await page.expectTruePicture();
  const cut = findCutLayer(shown('Presenter'), useEditorStore.getState().layerList);
  await replaceLayerSource(keyOf(cut ?? expect.unreachable()), input(3));
  await nameSetting.set([shown('Presenter')], (general) => ({ ...general, name: 'Guest' }));
  await page.expectTruePicture();
  const look = readLook(page);
  await remove('Guest');
  expect(await undoLayerEdit()).toBe(true);
  await page.expectTruePicture();
  expect(readLook(page)).toEqual(look);
  expect(layerHistoryAtom.get()).toEqual({ canUndo: true, canRedo: true });
});

test('a source that a layer has already leaves nothing to undo', async () => {
  await startLiveLayers();
  const { source, window } = shown('Presenter');
  drag(['Presenter'], 1000);
  await replaceLayerSource(keyOf(shown('Presenter')), source.general);
  await undoLayerEdit();
  expect(shown('Presenter').window).toEqual(window);
});

test('a cleared look comes back with its settings, cut layer, lock and background', async () => {
  const page = await startLiveLayers();
  const { send, device, held } = page;
  const { layerId, border, crop, cutout } = shown('Keynote');
  const background = device(A).layerList.find(
    ({ layerIdObj: at }) => at.type === LayerTypeBit.bkg && at.sceneType === RegionFlag.PVW,
  );
  send(A, 'PUT layers/switch', [{ layerId: background?.layerId ?? 0, enable: OnOff.on }]);
  send(A, 'PUT layers/opacity', [{ layerId, opacity: 40 }]);
  send(A, 'PUT layers/border', [{ layerId, border: { ...border, enable: OnOff.on } }]);
  send(A, 'PUT layers/crop', [{ layerId, crop: { ...crop, enable: OnOff.on, widthRatio: 50_000 } }]);
  send(A, 'PUT layers/aspect-ratio', [{ layerId, aspectRatio: LayerAspectRatio.FourToThree, locked: OnOff.on }]);
  send(A, 'PUT layers/serial', [{ layerId, serial: 9 }]);
  const relative = { x: 10, y: 10, width: 50, height: 50 };
  send(A, 'PUT layers/cut-fill-switch', [{ layerId, cutFill: { enable: OnOff.on, relative } }]);
  send(A, 'PUT layers/source', [{ layerId: held('Keynote')?.cutId ?? 0, source: { general: input(2) } }]);
  send(A, 'PUT layers/lock', [{ layerId, isLock: OnOff.on }]);
  send(B, 'PUT layers/cutout', [{ layerId, cutout: { ...cutout, enable: OnOff.on } }]);
  await page.expectTruePicture();
  const look = readLook(page);

  expect(await clearScreenLayers()).toBe(true);
  const cleared = readLook(page);
  expect([cleared[1], cleared[3]]).toMatchObject([[{ enable: OnOff.off }], [{ enable: OnOff.off }]]);
  expect(await undoLayerEdit()).toBe(true);
  expect(readLook(page)).toEqual(look);
  await page.expectTruePicture();
  expect(await redoLayerEdit()).toBe(true);
  expect(readLook(page)).toEqual(cleared);
  expect(page.toasts).toEqual([]);

  page.service.faults.add({ kind: 'refusal', endpoint: 'PUT layers/opacity', code: ReplyCode.badParameter });
  await undoLayerEdit();
  expect(page.toasts.at(-1)).toContain('not all of its settings');
  await page.expectTruePicture();
});

test('what one device refuses of a step stays to be undone, without doubling the rest', async () => {
  const page = await startLiveLayers();
  const look = readLook(page);
  await remove('Keynote', 'Panel');
  page.service.faults.add({ kind: 'refusal', endpoint: 'PUT layers/create', sn: B, code: ReplyCode.busy, times: 1 });
  expect(await undoLayerEdit()).toBe(false);
  expect(page.held('Keynote')).toBeDefined();
  expect(layerHistoryAtom.get()).toEqual({ canUndo: true, canRedo: true });
  expect(await undoLayerEdit()).toBe(true);
  expect(readLook(page)).toEqual(look);

  drag(['Keynote'], 0);
  await untilSent();
  expect(layerHistoryAtom.get()).toEqual({ canUndo: true, canRedo: false });
});

test('a step waits while its screen is not chosen, and is brought into view when it is undone', async () => {
  const { held } = await startLiveLayers();
  onTestFinished(followViewScreens());
  const [wing, { x }] = [`${A}-2`, shown('Keynote').window];
  drag(['Keynote'], 0);
  await chooseScreens([wing]);
  await untilSent();
  expect(layerHistoryAtom.get().canUndo).toBe(false);
  await undoLayerEdit();
  expect(held('Keynote')?.window.x).toBe(0);

  await chooseScreens([wing, MAIN]);
  expect(layerHistoryAtom.get().canUndo).toBe(true);
  activateScreen({ guid: MAIN, sceneType: RegionFlag.PVW });
  setFullscreenScreen(wing);
  expect([await undoLayerEdit(), held('Keynote')?.window.x]).toEqual([true, x]);
  expect(listDrawnScreens(screenPagingAtom.get())).toContain(MAIN);
});

test('an edit of one screen leaves what can be done again on others that are out of view', async () => {
  await startLiveLayers();
  drag(['Keynote'], 0);
  await untilSent();
  await undoLayerEdit();
  for (const [inView, canRedo] of [
    [[`${A}-2`], true],
    [[`${A}-2`, MAIN], false],
  ] as const) {
    useEditorStore.setState({ viewScreenList: [...inView] });
    await create('Third', 2);
    useEditorStore.setState({ viewScreenList: [MAIN] });
    expect(layerHistoryAtom.get()).toEqual({ canUndo: false, canRedo });
  }
});

test('Undo goes by the screen of its step, whatever keeps edits from others in view', async () => {
  const { service, held } = await startLiveLayers();
  const [wall, { x }] = ['SIM25116A', shown('Keynote').window];
  drag(['Keynote'], 0);
  await untilSent();
  service.cause(wall, 'condition', { status: DeviceBusinessState.underUpgrade });
  await expect.poll(() => readDeviceBaseInfo(wall)?.status).toBe(DeviceBusinessState.underUpgrade);
  useEditorStore.setState({ viewScreenList: [`${wall}-1`, MAIN] });
  expect([await undoLayerEdit(), held('Keynote')?.window.x]).toEqual([true, x]);
});

test('echoes that come again, in any order, neither delete nor bring back a layer', async () => {
  const page = await startLiveLayers();
  const echoes: PageReport[] = [];
  const stop = deviceReportBus.on(DEVICE_REPORT_CHANNEL, (report) => echoes.push(report));
  await create('Third');
  order('Third', LayerZOrderType.Bottom);
  await replaceLayerSource(keyOf(shown('Presenter')), input(5));
  await remove('Keynote');
  for (let count = 0; count < 4; count++) await undoLayerEdit();
  await page.expectTruePicture();
  stop();

  for (const echo of echoes.toReversed()) deviceReportBus.emit(DEVICE_REPORT_CHANNEL, echo);
  expect(shown('Keynote')).toBeDefined();
  expect(() => shown('Third')).toThrow();
  await page.expectTruePicture();
  expect(layerHistoryAtom.get().canRedo).toBe(true);
});

test.for<[string, (page: Page) => unknown]>([
  ['a change of that layer', ({ send }) => send(A, 'PUT layers/opacity', [{ ...shown('Keynote'), opacity: 5 }])],
  [
    'a take by another console',
    ({ send }) =>
      send(A, 'POST vexhub/screen/take', [{ screenGuid: MAIN, switchEffect: { type: 1, time: 100 }, swapEnable: 1 }]),
  ],
  [
    'a backup that replaces the layers of a device',
    ({ service }) => service.cause(A, 'condition', { status: DeviceBusinessState.isApplyRestore }),
  ],
])('after %s Undo changes nothing, and says so once for all steps', async ([, happen]) => {
  const page = await startLiveLayers();
  drag(['Keynote'], 0);
  drag(['Keynote'], 10);
  await page.expectTruePicture();
  happen(page);
  // The page has heard of it, and is connected again.
  await pause(2000);
  page.toasts.length = 0;
  expect([await undoLayerEdit(), layerHistoryAtom.get().canUndo]).toEqual([false, false]);
  expect(page.toasts).toEqual([expect.stringContaining('Nothing was undone')]);
});

test('Undo outlives a lost device and a lost connection, but leaves alone what others have changed meanwhile', async () => {
  const page = await startLiveLayers();
  for (const x of [0, 10, 20]) drag(['Keynote'], x);
  await page.expectTruePicture();
  for (const online of [DeviceOnlineState.offline, DeviceOnlineState.online]) {
    page.service.cause(A, 'condition', { online });
    await pause(200);
  }
  expect([await undoLayerEdit(), shown('Keynote').window.x]).toEqual([true, 10]);
  page.simulator.sockets.disconnectAll();
  await pause(2000);
  expect([await undoLayerEdit(), shown('Keynote').window.x]).toEqual([true, 0]);
  page.simulator.sockets.disconnectAll();
  page.send(A, 'PUT layers/window', [{ ...shown('Keynote'), window: { ...shown('Keynote').window, x: 50 } }]);
  await pause(2000);
  page.toasts.length = 0;
  expect([await undoLayerEdit(), shown('Keynote').window.x]).toEqual([false, 50]);
  expect(page.toasts).toEqual([expect.stringContaining('Nothing was undone')]);
});

test('Undo takes back the last step though another console has changed another layer of the same look', async () => {
  const page = await startLiveLayers();
  const { x } = shown('Keynote').window;
  drag(['Keynote'], 0);
  await untilSent();
  page.send(A, 'PUT layers/opacity', [{ ...shown('Presenter'), opacity: 5 }]);
  // The new order is reported of all layers.
  page.send(A, 'PUT layers/zorder', [{ ...shown('Presenter'), zorder: { type: 1, para: LayerZOrderType.Bottom } }]);
  await expect.poll(() => shown('Presenter').zorder < shown('Keynote').zorder).toBe(true);
  expect([await undoLayerEdit(), shown('Keynote').window.x]).toEqual([true, x]);
});

test('Undo leaves a new layer that another console has changed since', async () => {
  const page = await startLiveLayers();
  await create('New');
  page.send(A, 'PUT layers/opacity', [{ ...shown('New'), opacity: 5 }]);
  await page.expectTruePicture();
  await undoLayerEdit();
  await page.expectTruePicture();
  expect([shown('New').opacity, layerHistoryAtom.get().canUndo, page.toasts]).toEqual([
    5,
    false,
    [expect.stringContaining('Nothing was undone')],
  ]);
});
