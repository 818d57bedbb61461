import { expect, onTestFinished, test } from 'vitest';
import { A, B, MAIN, startLiveLayers, untilSent } from '../../../../tests/support/liveLayers';
import { readShown, startLiveSwitching } from '../../../../tests/support/liveSwitching';
import { LEFT_WING } from '../../../../tests/support/showBench';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { SwitchEffectType, TakeDirection } from '../../foundation/enums/presets';
import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceTabLabel, LayerSourceType } from '../../foundation/enums/source';
import { useEditorStore } from '../../layers/layerEditorStore';
import { layerLayouts } from '../../layers/layouts/layoutLibrary';
import { enterEditLiveBKGMode, exitEditLiveBKGMode } from '../../layers/liveBkg/editLiveBkg';
import { planOsdDrop } from '../../layers/osd/dropOsd';
import { takeWithProjectEffect } from '../../scenes/switching/switchScreens';
import { changeScreenShares } from '../../screens/model/changeScreenShares';
import { selectScreensForEdit } from '../../screens/model/screenSelection';
import { type CanvasEditorHost, canvasHostAtom, type DropTarget, dropPreviewAtom } from '../canvas/canvasHost';
import { CanvasView } from '../canvas/view/CanvasView';
import { findDropTarget, findLayerAt } from '../canvas/view/hitTest';
import { OsdDrag } from './osd/OsdDrag';
import { dragSource } from './pressSource';
import { SourceDrag } from './SourceDrag';

const POINTER = { x: 1, y: 1 };
const CAMERA = {
  sn: A,
  sourceId: 4,
  sourceType: LayerSourceType.input,
  sourceTab: LayerSourceTabLabel.Input,
  name: 'Camera 3',
  width: 1920,
  height: 1080,
};

const PLACE = { guid: MAIN, sceneType: RegionFlag.PVW, point: { x: 60, y: 40 }, scale: { x: 1, y: 1 } };

function showCanvas(findDropTarget: CanvasEditorHost['findDropTarget']): void {
  canvasHostAtom.set({ findDropTarget, focus() {} } as Partial<CanvasEditorHost> as CanvasEditorHost);
  onTestFinished(() => canvasHostAtom.set(undefined));
}

/** Shows a canvas on which the pointer is always over one place. */
const putPointerOver = (target: DropTarget) => showCanvas(() => target);

test('the place of a dropped source stays marked until its device has answered', async () => {
  const { service, device } = await startLiveLayers();
  putPointerOver(PLACE);
  const count = () => device(A).layerList.length;
  const before = count();

  for (const isRefused of [false, true]) {
    if (isRefused) service.faults.add({ kind: 'refusal', code: 4711, endpoint: 'PUT layers/create', times: 1 });
    const drag = new SourceDrag(CAMERA);
    drag.move(POINTER);
    drag.drop(POINTER);
    expect(dropPreviewAtom.get()).toMatchObject({ guid: MAIN, isAllowed: true });
    await expect.poll(dropPreviewAtom.get).toBeUndefined();
    expect(count()).toBe(before + 1);
  }
});

test('a source fills the cell of a layout, also on a screen of another device than that of the activated one', async () => {
  await startLiveLayers();
  await layerLayouts.load(B);
  const { viewScreenList } = useEditorStore.getState();
  onTestFinished(() => useEditorStore.setState({ viewScreenList }));
  useEditorStore.setState({ viewScreenList: [LEFT_WING] });
  changeScreenShares(A, (share) => ({ ...share, template: { ...share.template, id: 4, type: 0 } }));
  putPointerOver({ ...PLACE, guid: LEFT_WING, point: { x: 640, y: 400 } });
  const drag = new SourceDrag(CAMERA);
  onTestFinished(() => drag.end());
  await expect
    .poll(() => {
      drag.move(POINTER);
      return dropPreviewAtom.get()?.window;
    })
    .toEqual({ x: 640, y: 360, width: 640, height: 360 });
});

test.for([
  ['the programme', { ...PLACE, sceneType: RegionFlag.PGM }],
  ['another screen', { ...PLACE, guid: LEFT_WING }],
] as const)('nothing is dropped on %s that has come under the resting pointer', async ([, target]) => {
  const { readSent, toasts } = await startLiveLayers();
  const text = { ...CAMERA, sourceId: 1, sourceType: LayerSourceType.textOSD };
  for (const drag of [new SourceDrag(CAMERA), new OsdDrag(text)]) {
    putPointerOver(PLACE);
    drag.move(POINTER);
    putPointerOver(target);
    drag.drop(POINTER);
  }
  expect(toasts).toEqual([expect.stringContaining('has just changed'), expect.stringContaining('has just changed')]);
  await untilSent();
  expect([...readSent('PUT layers/create'), ...readSent('PUT layers/osd/component')]).toEqual([]);
});

test('a text that was shown as refused does not go on air when PGM EDIT is turned on under the resting pointer', async () => {
  const { readSent } = await startLiveLayers();
  const target = { ...PLACE, sceneType: RegionFlag.PGM };
  const text = { ...CAMERA, sourceId: 1, sourceType: LayerSourceType.textOSD };
  const setPgmEdit = (pgmEdit: OnOff) => {
    for (const sn of [A, B]) changeScreenShares(sn, (share) => ({ ...share, pgmEdit }));
  };
  const drag = new OsdDrag(text);
  putPointerOver(target);
  setPgmEdit(OnOff.off);
  drag.move(POINTER);
  expect(dropPreviewAtom.get()).toMatchObject({ isAllowed: false });
  setPgmEdit(OnOff.on);
  expect(planOsdDrop(text, target).refusal).toBeUndefined();
  drag.drop(POINTER);
  await untilSent();
  expect([...readSent('PUT layers/source'), ...readSent('PUT layers/create')]).toEqual([]);
});

test('a source is dropped on a preview whose devices have become free under the resting pointer', async () => {
  const { readSent } = await startLiveLayers();
  putPointerOver(PLACE);
  useEditorStore.setState({ keyFrameList: [A, B] });
  const drag = new SourceDrag(CAMERA);
  drag.move(POINTER);
  expect(dropPreviewAtom.get()).toMatchObject({ isAllowed: false });
  useEditorStore.setState({ keyFrameList: [] });
  drag.drop(POINTER);
  await expect.poll(() => readSent('PUT layers/create')).toHaveLength(1);
});

test.for(['the cut of another console', 'an own TAKE'])(
  'a source that rests over a preview is dropped on the layer that %s has brought there',
  async (cause) => {
    const { send, readSent, toasts } = await startLiveSwitching();
    await expect.poll(() => readShown(RegionFlag.PVW)).toContain('Keynote');
    selectScreensForEdit([MAIN]);
    useEditorStore.setState({ enableSwap: OnOff.on, switchEffect: { type: SwitchEffectType.FADE, time: 300 } });
    const view = new CanvasView(() => {});
    onTestFinished(view.stop);
    view.resize({ width: 1200, height: 700 });
    const findPreview = () => view.find(PLACE) ?? expect.unreachable('it is drawn');
    const { x, y } = findPreview().mapping.to;
    const pointer = { x: x + 20, y: y + 20 };
    showCanvas((point) => findDropTarget(view, point));
    const drag = new SourceDrag(CAMERA);
    drag.move(pointer);

    if (cause === 'an own TAKE') await takeWithProjectEffect();
    else
      send(A, 'POST vexhub/screen/cut', [{ screenGuid: MAIN, direction: TakeDirection.PVW2PGM, swapEnable: OnOff.on }]);
    await expect.poll(() => readShown(RegionFlag.PVW)).toContain('Backdrop left');
    const { layerId, window } = findLayerAt(findPreview(), pointer) ?? expect.unreachable('a layer lies there');
    expect(dropPreviewAtom.get()).toMatchObject({ window, isAllowed: true });
    drag.drop(pointer);
    await expect.poll(() => readSent('PUT layers/source')).toMatchObject([[{ layerId }]]);
    expect(toasts).toEqual([]);
  },
);

test('a drop does nothing in an editor that has opened under the resting pointer', async () => {
  const { readSent, toasts } = await startLiveLayers();
  onTestFinished(exitEditLiveBKGMode);
  putPointerOver(PLACE);
  enterEditLiveBKGMode();
  const drag = dragSource(CAMERA);
  drag.move(POINTER);
  exitEditLiveBKGMode();
  drag.drop(POINTER);
  expect(toasts).toEqual([expect.stringContaining('has just changed')]);
  await untilSent();
  expect([readSent('PUT layers/create'), dropPreviewAtom.get()]).toEqual([[], undefined]);
});
