import { setTimeout } from 'node:timers/promises';
import { expect, onTestFinished, test, vi } from 'vitest';
import { A, B, drag, MAIN, select, shown, startLiveLayers, untilSent } from '../../../../tests/support/liveLayers';
import { rect } from '../../../../tests/support/rect';
import { LEFT_WING } from '../../../../tests/support/showBench';
import * as placementFeatures from '../../device/capabilities/placementFeatures';
import { deviceManager } from '../../device/core/DeviceManager';
import { RegionFlag } from '../../foundation/enums/deviceData';
import {
  AspectLock,
  LayerAlignType,
  LayerAspectRatio,
  LayerPavingType,
  LayerScaleMode,
} from '../../foundation/enums/layer';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { ScreenType } from '../../foundation/enums/screen';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { REACTION_MS } from '../../foundation/utils/readInputTime';
import { changeScreenShares } from '../../screens/model/changeScreenShares';
import { activateScreen } from '../actions/activateScreen';
import { sendLayerWindowChange } from '../actions/layerWindows';
import { lockSelectedLayersAspect, setSelectedLayersAspectRatio } from '../attributes/layerAspect';
import { readStoredAspectLock } from '../attributes/storedAspectLock';
import { layerHistoryAtom, redoLayerEdit, undoLayerEdit } from '../history/layerHistory';
import { applyLayerLayoutTemplate } from '../layouts/applyLayerLayoutTemplate';
import { layerLayouts } from '../layouts/layoutLibrary';
import { placementActions } from './placementActions';

const { Custom, OneToOne, OriginalRatio } = LayerAspectRatio;
const REFUSAL = { kind: 'refusal', code: ReplyCode.badParameter, times: 1 } as const;

const PLACEMENTS: [string, () => unknown, object][] = [
  ['layerPaving', () => placementActions.layerPaving(LayerPavingType.horizontal), { window: rect(0, 680, 3840, 270) }],
  [
    'layerAlignPosition',
    () => placementActions.layerAlignPosition(LayerAlignType.alignTop),
    { window: rect(1240, 0, 480, 270) },
  ],
  ['layerOutputPaving', () => placementActions.layerOutputPaving(), { window: rect(0, 0, 1920, 1080) }],
  ['layerFullInterface', () => placementActions.layerFullInterface(), { window: rect(0, 0, 1920, 1080) }],
  ['layerFullScreen', () => placementActions.layerFullScreen(), { window: rect(0, 0, 3840, 1080) }],
  [
    'layerFollowCanvas',
    () => placementActions.layerFollowCanvas(),
    { window: rect(0, 0, 1920, 1080), scale: { mode: LayerScaleMode.followCanvas } },
  ],
  [
    'layerPoint',
    () => placementActions.layerPoint(),
    { window: rect(1240, 680, 1920, 1080), scale: { mode: LayerScaleMode.ptp } },
  ],
  ['layerWindowReset', () => placementActions.layerWindowReset(), { window: rect(480, 270, 960, 540) }],
];

test('each placement reaches the device, and one undo takes all of it back', async () => {
  const { held, toasts, expectTruePicture } = await startLiveLayers();
  const before = structuredClone(held('Presenter'));
  select('Presenter');
  for (const [name, place, placed] of PLACEMENTS) {
    void place();
    await expectTruePicture();
    expect(held('Presenter'), name).toMatchObject(placed);
    await undoLayerEdit();
    await expectTruePicture();
    expect(held('Presenter'), name).toEqual(before);
    expect(layerHistoryAtom.get().canUndo).toBe(false);
  }
  expect(toasts).toEqual([]);
});

test('a sub-screen lies on the part of the wall that its own device drives', async () => {
  const { held, device, toasts, expectTruePicture } = await startLiveLayers();
  const canvasInfoList = device('SIM25116A').screenList[0]?.canvasInfoList;
  for (const sn of [A, B]) {
    changeScreenShares(sn, (share) =>
      share.guid === MAIN
        ? { ...share, canvasInfoList, screenIdObj: { ...share.screenIdObj, type: ScreenType.LED } }
        : share,
    );
  }
  const subScreen = { id: 1, screenGuid: MAIN, general: { name: 'Right' }, window: rect(0, 0, 1920, 1080) };
  deviceManager.updateDeviceStoreByKey(B, DeviceStoreKey.subScreenList, [{ ...subScreen, cabinetInfo: [] }]);
  select('Presenter');
  void placementActions.layerAlignPosition(LayerAlignType.alignRight);
  await expectTruePicture();
  expect(toasts).toEqual([]);
  expect(held('Presenter')).toMatchObject({ window: rect(3360, 680, 480, 270) });
});

test('a device that has a screen to itself is told to fill it', async () => {
  const { held, send, expectTruePicture } = await startLiveLayers();
  send(A, 'POST vexhub/screen/pgm-edit', [{ screenGuid: LEFT_WING, pgmEdit: 1 }]);
  await expectTruePicture();
  activateScreen({ guid: LEFT_WING, sceneType: RegionFlag.PGM });
  select('Close-up');
  void placementActions.layerWindowReset();
  void placementActions.layerFullScreen();
  await expectTruePicture();
  expect(held('Close-up')).toMatchObject({
    window: { width: 1920, height: 1080 },
    scale: { mode: LayerScaleMode.fullScreen },
  });
});

test('a layer returns from its cell at the second press, unless it has been moved meanwhile', async () => {
  const { held, expectTruePicture } = await startLiveLayers();
  await layerLayouts.load(A);
  const quarters = layerLayouts.atom.get().templates?.find(({ templateId }) => templateId === 3);
  await applyLayerLayoutTemplate(quarters ?? expect.unreachable());
  select('Presenter');
  async function place(change: () => void) {
    change();
    await expectTruePicture();
    return held('Presenter')?.window;
  }
  const pressFill = () => place(() => void placementActions.layerFullInterface());
  const free = await place(() => drag(['Presenter'], 100));
  const cells = await pressFill();
  expect(cells).not.toEqual(free);
  expect(await pressFill()).toEqual(free);
  expect(await pressFill()).toEqual(cells);
  const moved = await place(() => drag(['Presenter'], 50));
  expect(await pressFill()).toEqual(cells);
  expect(await pressFill()).toEqual(moved);

  // It has come into the cell by hand, so there is nowhere to return to.
  const { sn, layerId } = shown('Presenter');
  const byHand = [{ sn, layerId, window: cells ?? expect.unreachable() }];
  expect(await place(() => sendLayerWindowChange({ data: byHand, phase: 'stop' }))).toEqual(cells);
  expect(await pressFill()).toEqual(cells);
});

test('full-screen paving leaves the margins of a layout only on the device that has it', async () => {
  const { held, expectTruePicture } = await startLiveLayers();
  await layerLayouts.load(A);
  const quarters = layerLayouts.atom.get().templates?.find(({ templateId }) => templateId === 3);
  const margin = { left: 10, top: 20, right: 30, bottom: 40 };
  await layerLayouts.create({ sn: A, draft: { ...(quarters ?? expect.unreachable()), margin } });
  const findOwn = () => layerLayouts.atom.get().templates?.find((layout) => layout.margin.left === margin.left);
  await expect.poll(findOwn).toBeDefined();
  await applyLayerLayoutTemplate(findOwn() ?? expect.unreachable());
  await expectTruePicture();
  select('Presenter', 'Panel');
  void placementActions.layerPaving(LayerPavingType.fullscreen);
  await expectTruePicture();
  expect([held('Presenter')?.window, held('Panel')?.window]).toEqual([
    rect(10, 20, 1880, 1020),
    rect(0, 0, 3840, 1080),
  ]);
});

test('where a selected layer does not offer the mode, each follows its canvas or not by itself', async () => {
  const { held, send, expectTruePicture } = await startLiveLayers();
  const { custom, followCanvas } = LayerScaleMode;
  const isOffered = vi.spyOn(placementFeatures, 'isScaleModeSupported').mockReturnValue(false);
  onTestFinished(() => isOffered.mockRestore());
  send(A, 'PUT layers/scale-mode', [{ layerId: shown('Keynote').layerId, mode: followCanvas }]);
  await expectTruePicture();
  await setTimeout(REACTION_MS);
  select('Keynote', 'Presenter');
  void placementActions.layerFollowCanvas();
  await expectTruePicture();
  expect(['Keynote', 'Presenter'].map((name) => held(name)?.scale.mode)).toEqual([custom, followCanvas]);
});

test('a layer stops following its canvas, although the device lists only the modes by which it places a layer', async () => {
  const { held, expectTruePicture } = await startLiveLayers();
  const { custom, followCanvas } = LayerScaleMode;
  const isOffered = vi
    .spyOn(placementFeatures, 'isScaleModeSupported')
    .mockImplementation((_description, _type, mode) => mode !== custom);
  onTestFinished(() => isOffered.mockRestore());
  select('Presenter');
  for (const mode of [followCanvas, custom]) {
    void placementActions.layerFollowCanvas();
    await expectTruePicture();
    expect(held('Presenter')?.scale.mode).toBe(mode);
  }
});

test('a layer that is moved follows its canvas again once the move is cancelled or undone', async () => {
  const { service, held, send, expectTruePicture } = await startLiveLayers();
  await layerLayouts.load(A);
  const quarters = layerLayouts.atom.get().templates?.find(({ templateId }) => templateId === 3);
  send(A, 'PUT layers/scale-mode', [{ layerId: shown('Presenter').layerId, mode: LayerScaleMode.followCanvas }]);
  await expectTruePicture();
  const before = structuredClone(held('Presenter'));
  for (const move of [
    () => drag(['Presenter'], 500),
    () => applyLayerLayoutTemplate(quarters ?? expect.unreachable()),
  ]) {
    await move();
    await expectTruePicture();
    expect(held('Presenter')).toMatchObject({ scale: { mode: LayerScaleMode.custom } });
    expect(await undoLayerEdit()).toBe(true);
    await expectTruePicture();
    expect(held('Presenter')).toEqual(before);
  }
  drag(['Presenter'], 500, 'move');
  await expect.poll(() => held('Presenter')?.window.x).toBe(500);
  drag(['Presenter'], 500, 'cancel');
  await expectTruePicture();
  expect(held('Presenter')).toEqual(before);

  // The page has not heard that the first drag has ended the mode.
  service.faults.add({ kind: 'dropReports' });
  drag(['Presenter'], 500);
  drag(['Presenter'], 900);
  expect(await undoLayerEdit()).toBe(true);
  expect(held('Presenter')?.window.x).toBe(500);
  expect(await undoLayerEdit()).toBe(true);
  expect(held('Presenter')).toEqual(before);
});

test('a layer that is moved again by redo is in no scale mode, even where the report of the first move is late', async () => {
  const { service, held, send, expectTruePicture } = await startLiveLayers();
  send(A, 'PUT layers/scale-mode', [{ layerId: shown('Presenter').layerId, mode: LayerScaleMode.ptp }]);
  await expectTruePicture();
  service.faults.add({ kind: 'dropReports' });
  drag(['Presenter'], 500);
  expect(await undoLayerEdit()).toBe(true);
  expect(held('Presenter')?.scale.mode).toBe(LayerScaleMode.ptp);
  expect(await redoLayerEdit()).toBe(true);
  expect(held('Presenter')).toMatchObject({ window: { x: 500 }, scale: { mode: LayerScaleMode.custom } });
});

test('a scale mode that the device does not approve of is not sent, and the window can be taken back', async () => {
  const { service, held, toasts, readSent, expectTruePicture } = await startLiveLayers();
  const before = structuredClone(held('Presenter'));
  select('Presenter');
  service.faults.add({ ...REFUSAL, endpoint: 'PUT system/auxiliary/assess/layers-scale-mode' });
  void placementActions.layerFollowCanvas();
  await expectTruePicture();
  expect(toasts).toEqual([expect.stringContaining('8210')]);
  expect(readSent('PUT layers/scale-mode')).toEqual([]);
  expect(await undoLayerEdit()).toBe(true);
  await expectTruePicture();
  expect(held('Presenter')).toEqual(before);
});

test('no tool touches the programme while it is not switched to editing', async () => {
  const { device, toasts } = await startLiveLayers();
  const before = structuredClone(device(A).layerList);
  activateScreen({ guid: MAIN, sceneType: RegionFlag.PGM });
  select('Audience');
  for (const [, place] of PLACEMENTS) void place();
  void placementActions.layerLock();
  await setSelectedLayersAspectRatio(OneToOne);
  await untilSent();
  expect(device(A).layerList).toEqual(before);
  expect(toasts).toHaveLength(PLACEMENTS.length + 2);
});

test('a lock is kept only on the device that took it, and one locked layer makes the next press unlock all', async () => {
  const { service, held, toasts, expectTruePicture } = await startLiveLayers();
  const readLocks = () => ['Keynote', 'Panel'].map((name) => held(name)?.isLock);
  select('Keynote', 'Panel');
  service.faults.add({ ...REFUSAL, endpoint: 'PUT layers/lock', sn: B });
  void placementActions.layerLock();
  await expectTruePicture();
  expect(readLocks()).toEqual([1, 0]);
  expect(toasts).toHaveLength(1);

  void placementActions.layerLock();
  await expectTruePicture();
  expect(readLocks()).toEqual([0, 0]);
});

test('a ratio shapes the layers of each device; paving frees it again, and pixel to pixel takes the source’s', async () => {
  const { held, expectTruePicture } = await startLiveLayers();
  select('Presenter', 'Panel');
  await setSelectedLayersAspectRatio(OneToOne);
  await lockSelectedLayersAspect(AspectLock.lock);
  const locked = (aspectRatio: LayerAspectRatio) => ({ aspectRatio, locked: AspectLock.lock });
  expect(held('Presenter')).toMatchObject({ window: rect(1240, 680, 480, 480), aspectRatio: locked(OneToOne) });
  expect(held('Panel')).toMatchObject({ window: { width: 1600, height: 1600 }, aspectRatio: locked(OneToOne) });
  expect(held('Keynote')?.aspectRatio).toEqual({ aspectRatio: OriginalRatio, locked: AspectLock.unlock });
  expect(await readStoredAspectLock()).toBe(AspectLock.lock);
  select('Keynote', 'Panel');
  await setSelectedLayersAspectRatio(OneToOne);
  expect(held('Panel')?.aspectRatio).toEqual({ aspectRatio: OneToOne, locked: AspectLock.unlock });

  select('Presenter');
  void placementActions.layerPaving(LayerPavingType.vertical);
  await expectTruePicture();
  expect(held('Presenter')).toMatchObject({ window: rect(1240, 0, 1080, 1080), aspectRatio: locked(Custom) });
  void placementActions.layerPoint();
  await expectTruePicture();
  expect(held('Presenter')?.aspectRatio).toEqual(locked(OriginalRatio));

  // Layers that are placed together share the lock of the first, as they do when they get a ratio.
  select('Presenter', 'Panel');
  void placementActions.layerPaving(LayerPavingType.vertical);
  await expectTruePicture();
  expect(['Presenter', 'Panel'].map((name) => held(name)?.aspectRatio)).toEqual([locked(Custom), locked(Custom)]);
});

test('a ratio that a layer has already leaves it where its canvas puts it, also once that is undone', async () => {
  const { held, expectTruePicture } = await startLiveLayers();
  select('Presenter');
  void placementActions.layerFollowCanvas();
  await expectTruePicture();
  const before = structuredClone(held('Presenter'));
  await setSelectedLayersAspectRatio(LayerAspectRatio.SixteenToNine);
  await expectTruePicture();
  expect(held('Presenter')?.scale).toEqual(before?.scale);
  await undoLayerEdit();
  await expectTruePicture();
  expect(held('Presenter')).toEqual(before);
});

test('a ratio that is refused, by its verdict, itself or its window, leaves the layer as it was', async () => {
  const { service, answer, held, toasts, expectTruePicture } = await startLiveLayers();
  const before = structuredClone(held('Presenter'));
  select('Presenter');
  await expectTruePicture();
  const verdict = [{ layerId: shown('Presenter').layerId, state: 2 }];
  for (const refuse of [
    () => answer.mockResolvedValueOnce({ reply: { code: 0, message: '', data: verdict } }),
    () => service.faults.add({ ...REFUSAL, endpoint: 'PUT layers/aspect-ratio' }),
    () => service.faults.add({ ...REFUSAL, endpoint: 'PUT layers/window' }),
  ]) {
    refuse();
    expect(await setSelectedLayersAspectRatio(OneToOne)).toBe(false);
    await expectTruePicture();
    expect(held('Presenter')).toEqual(before);
  }
  expect(toasts).toEqual([expect.stringContaining('Maximum layer limit'), expect.any(String), expect.any(String)]);
});

test('without a signal, pixel to pixel keeps the size, and a reset gives that of a new layer, at every press', async () => {
  const { service, held, send, expectTruePicture } = await startLiveLayers();
  select('Presenter');
  service.cause(A, 'signal', { interfaceId: shown('Presenter').source.general.sourceId, signal: 'none' });
  async function press(type: 'layerPoint' | 'layerWindowReset') {
    void placementActions[type]();
    await expectTruePicture();
    return held('Presenter')?.window;
  }
  const newLayer = { width: 960, height: 540 };
  for (const _ of ['once', 'twice']) expect(await press('layerWindowReset')).toMatchObject(newLayer);

  const physicalSize = { enable: 1, width: 1920, height: 540 } as const;
  send(A, 'POST vexhub/screen/physical-size', { guid: MAIN, reqScreenPhysicalSize: [{ physicalSize }] });
  await expectTruePicture();
  for (const _ of ['once', 'twice']) expect(await press('layerPoint')).toMatchObject(newLayer);
});
