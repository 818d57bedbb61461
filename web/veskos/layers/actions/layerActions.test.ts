import { expect, test } from 'vitest';
import { A, B, keyOf, MAIN, select, shown, startLiveLayers, untilSent } from '../../../../tests/support/liveLayers';
import { rect } from '../../../../tests/support/rect';
import { LayerResourceDisplayState, LayerTypeBit, RegionFlag } from '../../foundation/enums/deviceData';
import { LayerCopyType, LayerZOrderType } from '../../foundation/enums/layer';
import { TakeDirection } from '../../foundation/enums/presets';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import { opacitySetting } from '../attributes/effectSections';
import { changeLayerModel } from '../changeLayers';
import { layerHistoryAtom } from '../history/layerHistory';
import { useEditorStore } from '../layerEditorStore';
import { resourceNoticesAtom } from '../resourceNotices';
import { activateScreen } from './activateScreen';
import { copyLayers } from './copyLayers';
import { deleteLayers, deleteSelectedLayers } from './deleteLayers';
import { commitLayerWindows } from './layerWindows';
import { orderLayer, orderSelectedLayer } from './orderLayer';
import { replaceLayerSource } from './replaceLayerSource';

const readSelection = () => useEditorStore.getState().selectedLayerData.map(({ general }) => general.name);

test('each device hears its own part of the selection, also when that has become empty', async () => {
  const { device } = await startLiveLayers();
  const readMarks = () => [A, B].map((sn) => device(sn).selectedLayerIds);
  const background = useEditorStore
    .getState()
    .layerList.find(
      ({ layerIdObj: { type, screenGuid, sceneType } }) =>
        type === LayerTypeBit.bkg && screenGuid === MAIN && sceneType === RegionFlag.PVW,
    );
  select('Panel', 'Presenter', background?.general.name ?? '');
  expect(readSelection()).toEqual(['Presenter', 'Panel']);
  await expect.poll(readMarks).toEqual([[shown('Presenter').layerId], [shown('Panel').layerId]]);

  select('Presenter');
  select('Keynote');
  await expect.poll(readMarks).toEqual([[shown('Keynote').layerId], []]);
  activateScreen({ guid: MAIN, sceneType: RegionFlag.PGM });
  expect(readSelection()).toEqual([]);
  await expect.poll(readMarks).toEqual([[], []]);
});

test('a device that does not answer does not hold up the deletion on another one', async () => {
  const { service, held } = await startLiveLayers();
  service.faults.add({ kind: 'drop', endpoint: 'DELETE layers', sn: A });
  select('Keynote', 'Panel');
  void deleteSelectedLayers();
  await expect.poll(() => held('Panel')).toBeUndefined();
  expect(held('Keynote')).toBeDefined();
});

test('a layer is deleted at once, while the answer to a setting of another one is still due', async () => {
  const { service, held } = await startLiveLayers();
  service.faults.add({ kind: 'drop', endpoint: 'PUT layers/opacity' });
  void opacitySetting.set([shown('Presenter')], () => 40);
  void deleteLayers([keyOf(shown('Keynote'))]);
  await expect.poll(() => held('Keynote'), { timeout: 4000 }).toBeUndefined();
});

test('mirrored copies are made on the outputs of the devices that show them, and selected', async () => {
  const { expectTruePicture } = await startLiveLayers();
  select('Keynote', 'Panel');
  void copyLayers(LayerCopyType.horizontal);
  await expectTruePicture();
  expect(useEditorStore.getState().selectedLayerData).toMatchObject([
    { sn: A, window: { x: 160 }, general: { flipType: 1 }, source: { general: { sourceId: 3 } } },
    { sn: B, window: { x: 2080 }, general: { flipType: 1 }, source: { general: { sourceId: 2 } } },
  ]);
});

test.for([
  ['with room around it', rect(100, 100, 640, 360), { x: 140, y: 140 }],
  ['at the edge to the other device', rect(1280, 720, 640, 360), { x: 1240, y: 680 }],
  ['that fills the width of its output', rect(0, 10, 1920, 1050), { x: 0, y: 30 }],
] as const)('the plain copy of a layer %s lies beside it, on the same output', async ([, window, corner]) => {
  const { expectTruePicture } = await startLiveLayers();
  await commitLayerWindows([{ ...shown('Keynote'), window }]);
  select('Keynote');
  void copyLayers(LayerCopyType.normal);
  await expectTruePicture();
  expect(useEditorStore.getState().selectedLayerData).toMatchObject([
    { sn: A, window: { ...window, ...corner }, general: { flipType: 0 } },
  ]);
  expect(readSelection()).not.toEqual(['Keynote']);
});

test('a copy beyond the resources, or without a verdict, is not sent; deleting makes room', async () => {
  const { service, toasts, readSent } = await startLiveLayers();
  const copy = () => {
    void copyLayers(LayerCopyType.normal);
    return untilSent();
  };
  select('Keynote');
  service.faults.add({ kind: 'refusal', endpoint: 'PUT system/auxiliary/assess/layers-copy', code: 8210, times: 1 });
  await copy();
  expect(toasts).toEqual([expect.stringContaining('8210')]);
  service.cause(A, 'layerLimit', { count: 2 });
  await copy();
  expect(resourceNoticesAtom.get()).toMatchObject([{ guid: MAIN, screenScene: RegionFlag.PVW }]);
  expect(readSent('PUT layers/copy')).toEqual([]);

  await deleteLayers([keyOf(shown('Presenter'))]);
  await copy();
  expect(readSent('PUT layers/copy')).toHaveLength(1);
  expect(resourceNoticesAtom.get()).toEqual([]);
});

const input = { sourceId: 5, sourceType: LayerSourceType.input };

const EDITS = {
  'DELETE layers': () => void deleteSelectedLayers(),
  'PUT layers/zorder': () => void orderSelectedLayer(LayerZOrderType.Top),
  'PUT layers/copy': () => void copyLayers(LayerCopyType.normal),
  'PUT layers/source': () => void replaceLayerSource(keyOf(shown('Keynote')), input),
};

test('a background, which lies in no stack, is not ordered, and leaves the other layers as they are', async () => {
  const { readSent } = await startLiveLayers();
  const readOrder = () => useEditorStore.getState().layerList.map(({ general, zorder }) => [general.name, zorder]);
  const findBackground = () =>
    useEditorStore
      .getState()
      .layerList.find(
        ({ layerIdObj: { type, screenGuid, sceneType } }) =>
          type === LayerTypeBit.bkg && screenGuid === MAIN && sceneType === RegionFlag.PVW,
      ) ?? expect.unreachable();
  const { sn, layerId, general } = findBackground();
  const resource = LayerResourceDisplayState.haveResource;
  changeLayerModel([{ sn, layerId, enable: OnOff.on, isLock: OnOff.off, general: { ...general, resource } }]);
  const before = readOrder();
  const isOrdered = await orderLayer(LayerZOrderType.Backward, [findBackground()]);
  expect([isOrdered, readOrder(), readSent('PUT layers/zorder')]).toEqual([false, before, []]);
});

test('a source that the backup forbids beside cut and fill is refused with that reason', async () => {
  const { service, toasts } = await startLiveLayers();
  service.faults.add({ kind: 'refusal', endpoint: 'PUT layers/source', code: ReplyCode.sourceAgainstCutFill });
  expect(await replaceLayerSource(keyOf(shown('Keynote')), input)).toBe(false);
  expect(toasts).toEqual([expect.stringContaining('mutually exclusive with the layer Cut & Fill')]);
});

test('a source without an answer is not sent again once another layer has the id', async () => {
  const { service, other, readSent } = await startLiveLayers();
  const endpoint = 'PUT layers/source';
  service.faults.add({ kind: 'cutOff', endpoint, times: 1 });
  service.faults.add({ kind: 'refusal', endpoint, code: ReplyCode.busy, times: 1 });
  const replaced = replaceLayerSource(keyOf(shown('Keynote')), input);
  await expect.poll(() => readSent(endpoint).length).toBe(2);
  const cut = { screenGuid: MAIN, direction: TakeDirection.PVW2PGM, swapEnable: true };
  other('POST vexhub/screen/cut', { body: [cut] });
  expect(await replaced).toBe(false);
  expect(readSent(endpoint)).toHaveLength(2);
});

test('a refused edit is told and leaves nothing behind, and a locked layer is not even asked for', async () => {
  const { service, send, toasts, readSent, untilReported } = await startLiveLayers();
  const before = useEditorStore.getState().layerList;
  select('Keynote');
  // A refused edit must be taken back on the page, also when the device cannot be read.
  service.faults.add({ kind: 'refusal', endpoint: 'GET layers/list-detail', code: ReplyCode.busy });
  for (const [endpoint, edit] of Object.entries(EDITS)) {
    service.faults.add({ kind: 'refusal', endpoint, code: ReplyCode.badParameter, times: 1 });
    edit();
    await untilSent();
    expect(toasts.splice(0), endpoint).toEqual([expect.stringContaining('8210')]);
    expect(useEditorStore.getState().layerList, endpoint).toEqual(before);
  }
  expect(layerHistoryAtom.get().canUndo).toBe(false);

  send(A, 'PUT layers/lock', [{ layerId: shown('Keynote').layerId, isLock: OnOff.on }]);
  await untilReported(A);
  for (const [endpoint, edit] of Object.entries(EDITS)) {
    edit();
    await untilSent();
    expect(toasts.splice(0), endpoint).toEqual([expect.stringContaining('locked')]);
    expect(readSent(endpoint as keyof typeof EDITS)).toHaveLength(1);
  }
});

test('a layer that another console makes does not pass for the copy whose request was lost', async () => {
  const { service, send, readSent, toasts } = await startLiveLayers();
  select('Keynote');
  const { sceneType, attachScreenId } = shown('Keynote').layerIdObj;
  service.faults.add({ kind: 'disconnect', endpoint: 'PUT layers/copy', times: 1 });
  void copyLayers(LayerCopyType.normal);
  await expect.poll(() => readSent('PUT layers/copy'), { interval: 1 }).toHaveLength(1);
  const layerIdObj = { type: LayerTypeBit.normal, sceneType, attachScreenId };
  send(A, 'PUT layers/create', [{ layerIdObj, source: { general: input }, window: rect(0, 0, 640, 360) }]);
  await expect.poll(() => toasts).toHaveLength(1);
});
