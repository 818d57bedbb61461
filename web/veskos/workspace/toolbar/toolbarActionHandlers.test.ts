import { expect, onTestFinished, test } from 'vitest';
import { A, B, MAIN, select, shown, startLiveLayers } from '../../../../tests/support/liveLayers';
import { readShare } from '../../../../tests/support/readShare';
import { rect } from '../../../../tests/support/rect';
import { deviceManager } from '../../device/core/DeviceManager';
import { AudioMuteState, AudioSourceKind } from '../../foundation/enums/audio';
import { DeviceOnlineState } from '../../foundation/enums/device';
import { EditTargetKind, RegionFlag } from '../../foundation/enums/deviceData';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { ScreenType } from '../../foundation/enums/screen';
import { formatMessage } from '../../foundation/messages/lookup';
import { windowStorage } from '../../foundation/storage/pageStorage';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import type { CabinetRecord } from '../../foundation/types/cabinet';
import type { LayerTemplate } from '../../foundation/types/layerTemplate';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { activateScreen } from '../../layers/actions/activateScreen';
import { layerHistoryAtom, undoLayerEdit } from '../../layers/history/layerHistory';
import { useEditorStore } from '../../layers/layerEditorStore';
import { joinCells, newLayoutDraft, toLayoutDraft, withGrid } from '../../layers/layouts/layoutDraft';
import { layerLayouts } from '../../layers/layouts/layoutLibrary';
import { placementActions } from '../../layers/placement/placementActions';
import { chooseScreens } from '../../screens/model/chooseScreens';
import { getBrightnessToolbarState } from '../../screens/settings/screenBrightness';
import { startScreenSenseLock } from './screenSenseLock';
import { toolbarActionHandlers as handlers } from './toolbarActionHandlers';

const { PGM, PVW } = RegionFlag;
const REFUSAL = { kind: 'refusal', code: ReplyCode.badParameter, times: 1 } as const;

const editor = () => useEditorStore.getState();
const cell = (row: number, column: number) => ({ row, column, rowSpan: 1, columnSpan: 1 });

test('a layout is made, applied to the preview only, filled, undone, changed and deleted', async () => {
  const { device, held, toasts, expectTruePicture } = await startLiveLayers();
  const before = structuredClone(device(A).layerList);
  const findMade = () => layerLayouts.atom.get().templates?.find(({ templateId }) => templateId === 6) as LayerTemplate;
  await layerLayouts.load(A);
  const draft = joinCells(newLayoutDraft(2, 3), cell(1, 1), cell(0, 0));
  expect(await handlers.onCreateTemplate({ sn: A, draft })).toBeUndefined();
  await expect.poll(findMade).toBeDefined();

  activateScreen({ guid: MAIN, sceneType: PGM });
  expect(await handlers.onChangeTemplate(findMade())).toBe(false);
  expect(toasts).toHaveLength(1);
  activateScreen({ guid: MAIN, sceneType: PVW });
  expect(await handlers.onChangeTemplate(findMade())).toBe(true);
  expect([shown('Keynote').window, shown('Presenter').window]).toEqual([
    rect(0, 0, 1280, 1080),
    rect(1280, 0, 640, 540),
  ]);

  await expectTruePicture();
  select('Keynote');
  for (const type of ['layerPoint', 'layerFullInterface'] as const) void placementActions[type]();
  await expectTruePicture();
  expect(held('Keynote')?.window).toEqual(rect(0, 0, 1280, 1080));

  while (layerHistoryAtom.get().canUndo) expect(await undoLayerEdit()).toBe(true);
  expect(device(A).layerList).toEqual(before);

  // The joined cell does not fit into one row.
  await handlers.onEditTemplate({ sn: A, template: findMade(), draft: withGrid(toLayoutDraft(findMade()), 1, 3) });
  await expect.poll(findMade).toMatchObject({ layout: [{ row: 1, column: 3 }], combinationData: [] });
  await handlers.onDeleteTemplate({ sn: A, templates: [findMade()] });
  await expect.poll(findMade).toBeUndefined();
});

test('a layout that others have put in the place of a deleted one stays, however often its dialog is confirmed', async () => {
  const { device, send } = await startLiveLayers();
  const moduleType = EditTargetKind.LAYER;
  await layerLayouts.load(A);
  await handlers.onCreateTemplate({ sn: A, draft: newLayoutDraft(2, 3) });
  const seen = layerLayouts.atom.get().templates?.find(({ templateId }) => templateId === 6) as LayerTemplate;
  send(A, 'DELETE layers/template', [{ templateId: 6, moduleType }]);
  send(A, 'PUT layers/template/create', { ...newLayoutDraft(1, 2), moduleType });
  const theirs = structuredClone(device(A).mvrTemplateList);

  const draft = withGrid(toLayoutDraft(seen), 3, 3);
  const outcomes = [];
  for (const _ of [1, 2]) outcomes.push(await handlers.onEditTemplate({ sn: A, template: seen, draft }));
  for (const _ of [1, 2]) outcomes.push(await handlers.onDeleteTemplate({ sn: A, templates: [seen] }));
  expect(outcomes).toEqual(Array(4).fill(formatMessage({ id: 'layer-layout-gone' })));
  expect(device(A).mvrTemplateList).toEqual(theirs);
});

test.each([3, 4])(
  'a layout whose change was neither answered nor read is saved by the next try, with %i rows',
  async (rows) => {
    const { service, loseAnswer } = await startLiveLayers();
    await layerLayouts.load(A);
    await handlers.onCreateTemplate({ sn: A, draft: newLayoutDraft(2, 3) });
    const template = layerLayouts.atom.get().templates?.find(({ templateId }) => templateId === 6) as LayerTemplate;
    loseAnswer('PUT layers/template', () =>
      service.faults.add({ ...REFUSAL, endpoint: 'GET layers/template', times: 3 }),
    );

    const save = (row: number) =>
      handlers.onEditTemplate({ sn: A, template, draft: withGrid(toLayoutDraft(template), row, 3) });
    expect(await save(3)).toMatchObject({ isInDoubt: true });
    expect(await save(rows)).toBeUndefined();
  },
);

test('quick changes of the sound all arrive, the source on air stays, and a refused one is taken back', async () => {
  const { service, device, send, toasts } = await startLiveLayers();
  const readHeld = () => device(A).screenList.find(({ guid }) => guid === MAIN)?.audio;
  const readShown = () => readShare(editor().activatedScreenData)?.audio;
  const onAir = { type: AudioSourceKind.follow, id: 1, sceneType: PGM };
  const next = { type: AudioSourceKind.follow, id: 2, sceneType: PVW };
  send(A, 'POST vexhub/screen/audio', [{ screenGuid: MAIN, audio: { volume: 5, isMute: 0, source: [onAir] } }]);
  await expect.poll(readShown).toMatchObject({ volume: 5 });

  for (const change of [{ volume: 10 }, { volume: 20 }, { source: next }, { muted: true }])
    handlers.onScreenAudioSetting(change);
  const audio = { volume: 20, isMute: AudioMuteState.mute, source: [next, onAir] };
  await expect.poll(readHeld).toEqual(audio);

  service.faults.add({ ...REFUSAL, endpoint: 'POST vexhub/screen/audio' });
  handlers.onScreenAudioSetting({ muted: false });
  await expect.poll(() => toasts).toHaveLength(1);
  expect(readShown()).toEqual(audio);
});

test('the last brightness of a slider reaches the wall, and a refused one is taken back', async () => {
  const { service, device, toasts } = await startLiveLayers();
  const findWall = () => editor().screenListModel.find(({ type }) => type === ScreenType.LED);
  await expect.poll(findWall).toBeDefined();
  await chooseScreens([findWall()?.guid ?? '']);
  const cabinets = deviceManager.getDeviceStoreByKey('SIM25116A', DeviceStoreKey.cabinetList) as CabinetRecord[];
  const state = getBrightnessToolbarState(cabinets, findWall() as ScreenRecord);
  expect(state).toMatchObject({ peakNit: 1000, isMix: false, brightnessRatioConfig: { max: 100 } });
  for (const percent of [10, 20, 50])
    handlers.onScreenBrightnessChange({ brightnessRatio: percent, brightnessNit: 6 * percent });
  const brightness = { ratio: 500, ratioScale: 1000, nit: 300 };
  await expect.poll(() => device('SIM25116A').cabinetList[0]?.cabinetDisplayParam.brightness).toEqual(brightness);

  service.faults.add({ ...REFUSAL, endpoint: 'POST vexhub/screen/brightness' });
  handlers.onScreenBrightnessChange({ brightnessRatio: 100, brightnessNit: 600 });
  await expect.poll(() => toasts).toHaveLength(1);
  await expect.poll(() => readShare(findWall())?.adjustment.brightness).toEqual(brightness);

  // A screen does not keep the wall bright, whether one of its devices is away or both are.
  await chooseScreens([findWall()?.guid ?? '', MAIN]);
  activateScreen({ guid: findWall()?.guid ?? '', sceneType: PGM });
  const dim = { ratio: 200, ratioScale: 1000, nit: 120 };
  for (const [sn, percent] of [
    [B, 10],
    [A, 20],
  ] as const) {
    service.cause(sn, 'condition', { online: DeviceOnlineState.offline });
    await expect.poll(() => readDeviceBaseInfo(sn)?.online).toBe(DeviceOnlineState.offline);
    handlers.onScreenBrightnessChange({ brightnessRatio: percent, brightnessNit: 6 * percent });
    const wanted = { ...dim, ratio: 10 * percent, nit: 6 * percent };
    await expect.poll(() => device('SIM25116A').cabinetList[0]?.cabinetDisplayParam.brightness).toEqual(wanted);
  }
  // Without an active screen nothing is dimmed.
  useEditorStore.setState({ activatedScreen: undefined });
  handlers.onScreenBrightnessChange({ brightnessRatio: 70, brightnessNit: 420 });
  expect(readShare(findWall())?.adjustment.brightness).toEqual(dim);
});

test('the lock of the screens drops the selection, and is found again after a reload', async () => {
  onTestFinished(() => windowStorage.removeItem('screen-lock-memory'));
  windowStorage.setItem('screen-lock-memory', '{broken');
  await startLiveLayers();
  select('Keynote');
  handlers.onLock();
  expect(editor()).toMatchObject({ screenSenseLock: true, selectedLayerIdData: [] });

  editor().setScreenSenseLock(false);
  onTestFinished(startScreenSenseLock());
  useEditorStore.setState({ screenListModel: [...editor().screenListModel] });
  expect(editor().screenSenseLock).toBe(true);
});
