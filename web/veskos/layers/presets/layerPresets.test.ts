import { expect, test } from 'vitest';
import { describedBy } from '../../../../tests/support/describedDevice';
import { A, B, drag, MAIN, select, shown, startLiveLayers } from '../../../../tests/support/liveLayers';
import { serviceConnectionAtom } from '../../api/stores/serviceConnection';
import { deviceManager } from '../../device/core/DeviceManager';
import { DeviceBusinessState, DeviceWorkMode } from '../../foundation/enums/device';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { LayerBorderType, LayerScaleMode } from '../../foundation/enums/layer';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { OnOff } from '../../foundation/enums/screen';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { enqueueLayerEdit } from '../actions/editsUnderWay';
import { redoLayerEdit, undoLayerEdit } from '../history/layerHistory';
import { useEditorStore } from '../layerEditorStore';
import { findDeviceBar, findLayerSceneBar } from '../lookups/editBars';
import { findEditorScreen } from '../lookups/findEditorScreen';
import { applyLayerPresetToLayers } from './applyLayerPreset';
import { deleteLayerPresets, deleteSeenPreset, modifyLayerPresetGeneral } from './changeLayerPresets';
import { LAYER_PRESET_EMPTY_CUT_FILL, LAYER_PRESET_ITEM_NAMES } from './layerPresetItems';
import { filterLayerPresetList } from './layerPresetList';
import { type LayerPreset, useLayerPresetStore } from './layerPresetStore';
import { findPresetRefusal } from './presetRefusal';
import { findPresetNameFlaw, nextLayerPresetName, saveLayerPresetFromSelection } from './saveLayerPreset';

const color = { R: 1, G: 2, B: 3 };
const options = Object.fromEntries(LAYER_PRESET_ITEM_NAMES.map((name) => [name, name !== 'sourcePreset']));
const save = (name = '') => saveLayerPresetFromSelection({ name, color, options });
const namesOf = (sn: string) => filterLayerPresetList(sn).map(({ general }) => general.name);
const readFail = () => useLayerPresetStore.getState().fail;
const refuse = { kind: 'refusal', code: ReplyCode.badParameter, times: 1 } as const;

async function start() {
  const page = await startLiveLayers();
  await expect.poll(() => [namesOf(A), namesOf(B)]).toEqual([['Corner window', 'Dimmed'], ['Left half']]);
  return page;
}

test('a look is saved from one layer, under a name that is free, and counted from the corner of its screen', async () => {
  const { device, service } = await start();
  select('Keynote', 'Presenter');
  expect(await save()).toBeDefined();
  select('Panel');
  expect([await save(), await save(), await save('Wall')]).toEqual([undefined, undefined, undefined]);
  expect(namesOf(B)).toEqual(['Left half', 'Layer Preset 1', 'Layer Preset 2', 'Wall']);
  expect(useLayerPresetStore.getState().nameList).toEqual([]);
  expect(device(B).layerPresetList.at(-1)).toMatchObject({
    general: { name: 'Wall', labelColor: color },
    sourcePreset: { enable: 0, source: { general: { sourceId: 2 } } },
    cutFillPreset: { enable: 1, ...LAYER_PRESET_EMPTY_CUT_FILL },
    posPreset: { enable: 1, x: 2080, y: 90 },
  });
  expect([findPresetNameFlaw(B, ' wall'), findPresetNameFlaw(A, 'Wall')]).toEqual(['presets-name-conflict', undefined]);

  service.faults.add({ ...refuse, endpoint: 'PUT layers/layer-preset/create' });
  expect(await save()).toMatchObject({ code: ReplyCode.badParameter });
  expect(nextLayerPresetName(B)).toBe('Layer Preset 3');

  service.faults.add({ ...refuse, endpoint: 'PUT layers/window' });
  drag(['Panel'], 2100);
  expect(await save()).toMatch(/Nothing was saved/);
  expect(namesOf(B)).toHaveLength(4);
  void enqueueLayerEdit(async () => false, [B], ['another screen']);
  expect(await save()).toBeUndefined();
});

test('a colour that is chosen for the next preset stays when the one before is saved', async () => {
  await start();
  select('Panel');
  const saving = save();
  const next = { R: 9, G: 9, B: 9 };
  useLayerPresetStore.setState({ layerPresetConfig: { option: {}, color: next } });
  expect(await saving).toBeUndefined();
  expect(useLayerPresetStore.getState().layerPresetConfig).toEqual({ option: {}, color: next });
});

test('a device that is upgraded keeps the operator from its layers, and one with long work in the background does not', async () => {
  const { service } = await start();
  const busyAt = async (status: DeviceBusinessState) => {
    service.cause(B, 'condition', { status });
    await expect.poll(() => findEditorScreen(MAIN)?.screenStatus[0]?.deviceStatus).toBe(status);
    expect(findDeviceBar(findEditorScreen(MAIN))).toBeUndefined();
    return findLayerSceneBar({ sn: B, layerIdObj: { screenGuid: MAIN, sceneType: RegionFlag.PVW } });
  };
  expect(await busyAt(DeviceBusinessState.isTimeConsuming)).toBeUndefined();
  expect(await busyAt(DeviceBusinessState.underUpgrade)).toBe('device-upgrade-status');
});

test('a preset is changed and deleted on its own device, though another one has the same id', async () => {
  const { device, service } = await start();
  const { sizePreset } = device(B).layerPresetList[0] ?? {};
  expect(await modifyLayerPresetGeneral({ layerPresetId: 1, name: 'Half', labelColor: color }, B)).toBeUndefined();
  expect([namesOf(A), namesOf(B)]).toEqual([['Corner window', 'Dimmed'], ['Half']]);
  expect(device(B).layerPresetList[0]).toMatchObject({ general: { labelColor: color }, sizePreset });
  service.faults.add({ ...refuse, endpoint: 'DELETE layers/layer-preset/delete' });
  expect(await deleteLayerPresets([{ layerPresetId: 1 }], B)).toMatchObject({ code: ReplyCode.badParameter });
  expect(await deleteLayerPresets([{ layerPresetId: 1 }], B)).toBeUndefined();
  expect([namesOf(A), namesOf(B)]).toEqual([['Corner window', 'Dimmed'], []]);

  useLayerPresetStore.setState({ nameList: [{ sn: A, name: 'Never listed' }] });
  expect(findPresetNameFlaw(A, 'Never listed')).toBe('presets-name-conflict');
  const all = filterLayerPresetList(A).map(({ layerPresetId }) => ({ layerPresetId }));
  expect(await deleteLayerPresets(all, A)).toBeUndefined();
  expect(findPresetNameFlaw(A, 'Never listed')).toBeUndefined();
});

test('a preset that another console has deleted leaves the list when it is refused, and the new one with its id stays', async () => {
  const { device, send } = await start();
  const [seen] = filterLayerPresetList(B);
  if (!seen) throw new Error('no preset');
  const { layerPresetId } = seen;
  send(B, 'DELETE layers/layer-preset/delete', [{ layerPresetId }]);
  select('Panel');
  expect(await applyLayerPresetToLayers({ layerPresetId, sn: B })).toBe(false);
  await expect.poll(() => namesOf(B)).toEqual([]);
  // There is nothing left to delete.
  expect(await deleteSeenPreset(seen)).toBeUndefined();

  const { layerPresetId: _, sn: __, ...content } = seen;
  const theirs = { ...content, sizePreset: { ...content.sizePreset, width: 777 } };
  send(B, 'PUT layers/layer-preset/create', [theirs]);
  expect(await deleteSeenPreset(seen)).toMatch(/deleted or replaced/);
  expect(device(B).layerPresetList).toMatchObject([{ ...theirs, layerPresetId }]);
  expect(await deleteSeenPreset(filterLayerPresetList(B)[0] ?? seen)).toBeUndefined();
  expect(device(B).layerPresetList).toEqual([]);
});

test('the list that could not be read without a connection is there when the service is back', async () => {
  const { service } = await start();
  serviceConnectionAtom.set({ state: 'lost' });
  service.faults.add({ ...refuse, endpoint: 'GET vexhub/layers/layer-preset/list-detail' });
  expect(await deleteLayerPresets([{ layerPresetId: 1 }], B)).toBeUndefined();
  expect(useLayerPresetStore.getState().listFailure).toBeDefined();
  expect(namesOf(B)).toEqual(['Left half']);

  serviceConnectionAtom.set({ state: 'connected' });
  await expect.poll(() => namesOf(B)).toEqual([]);
  expect(useLayerPresetStore.getState().listFailure).toBeUndefined();
});

test('an applied preset is one step of undo and redo, with cut and fill, source and place', async () => {
  const page = await start();
  const { send, held } = page;
  const { layerId, border, mask, shadow } = shown('Keynote');
  const fancy = { ...border, enable: OnOff.on, type: LayerBorderType.HALO };
  const relative = { x: 10, y: 10, width: 50, height: 50 };
  send(A, 'PUT layers/border', [{ layerId, border: fancy }]);
  send(A, 'PUT layers/mask', [{ layerId, mask: { ...mask, enable: OnOff.on, top: 20 } }]);
  send(A, 'PUT layers/shadow', [{ layerId, shadow: { ...shadow, general: { enable: OnOff.on, feather: 3 } } }]);
  send(A, 'PUT layers/cut-fill-switch', [{ layerId, cutFill: { enable: OnOff.on, relative } }]);
  await page.expectTruePicture();
  select('Keynote');
  expect(await saveLayerPresetFromSelection({ name: 'Full', color, options: { ...options, sourcePreset: true } })).toBe(
    undefined,
  );
  const { layerPresetId } = filterLayerPresetList(A).at(-1) ?? { layerPresetId: 0 };
  const readLook = () => {
    const { zorder: _, cutId, ...look } = held('Presenter') ?? shown('Presenter');
    return look;
  };
  const before = readLook();
  select('Presenter');
  expect(await applyLayerPresetToLayers({ layerPresetId, sn: A })).toBe(true);
  const after = readLook();
  expect(after).toMatchObject({ border: fancy, window: shown('Keynote').window, cutFill: { enable: 1, relative } });
  await page.expectTruePicture();

  expect([await undoLayerEdit(), readLook()]).toEqual([true, before]);
  expect([await redoLayerEdit(), readLook()]).toEqual([true, after]);
  expect([await undoLayerEdit(), readLook()]).toEqual([true, before]);
  await page.expectTruePicture();
  expect(page.toasts).toEqual([]);
});

test('undo and redo of a preset keep a layer whose namesake on air has its old source, though only a reading tells of it', async () => {
  const { service, device, send, expectTruePicture } = await start();
  select('Keynote');
  await saveLayerPresetFromSelection({ name: 'Full', color, options: { ...options, sourcePreset: true } });
  const { layerPresetId } = filterLayerPresetList(A).at(-1) ?? expect.unreachable();
  const { layerId, source } = shown('Presenter');
  const onAir = shown('Slides left');
  expect(onAir).toMatchObject({ sn: A, layerIdObj: { screenGuid: MAIN, sceneType: RegionFlag.PGM } });
  send(A, 'PUT layers/source', [{ layerId: onAir.layerId, source }]);
  send(A, 'PUT layers/general', [{ layerId, general: { name: 'Slides left' } }]);
  await expectTruePicture();
  const selected = [{ sn: A, id: layerId }];
  useEditorStore.getState().setSelectedLayerIdData(selected);
  expect(await applyLayerPresetToLayers({ layerPresetId, sn: A })).toBe(true);
  service.faults.add({ kind: 'dropReports', endpoint: 'PUT layers/source' });
  for (const step of [undoLayerEdit, redoLayerEdit, undoLayerEdit]) {
    expect(await step()).toBe(true);
    expect(useEditorStore.getState().selectedLayerIdData).toEqual(selected);
  }
  expect(device(A).layerList.find((layer) => layer.layerId === layerId)).toMatchObject({ source });
});

test('a layer follows its canvas again when a preset is undone, and has the preset’s place again when it is redone', async () => {
  const { send, held, expectTruePicture } = await start();
  send(A, 'PUT layers/scale-mode', [{ layerId: shown('Presenter').layerId, mode: LayerScaleMode.followCanvas }]);
  await expectTruePicture();
  const before = structuredClone(held('Presenter'));
  select('Presenter');
  expect(await applyLayerPresetToLayers({ layerPresetId: 1, sn: A })).toBe(true);
  const window = held('Presenter')?.window;
  expect(window).not.toEqual(before?.window);
  expect([await undoLayerEdit(), held('Presenter')]).toEqual([true, before]);
  expect([await redoLayerEdit(), held('Presenter')?.window]).toEqual([true, window]);
});

test('when one layer is refused nothing is applied, and each refused layer is named with its reason', async () => {
  const { service, device, toasts } = await start();
  const readLists = () => [A, B].map((sn) => device(sn).layerList);
  const before = readLists();
  const use = { layerPresetId: 1, sn: A };

  expect(await applyLayerPresetToLayers({ ...use, layerIds: shown('Panel') })).toBe(false);
  expect(readFail()).toMatchObject({ presetName: 'Corner window', reasons: [expect.stringContaining('Layer 1: ')] });

  const onAir = useEditorStore.getState().layerList.find(({ general }) => general.name === 'Slides left');
  expect(await applyLayerPresetToLayers({ ...use, layerIds: onAir })).toBe(false);
  expect(onAir?.layerIdObj.sceneType).toBe(RegionFlag.PGM);
  expect(readFail()?.reasons).toEqual([expect.stringMatching(/PGM/)]);

  select('Keynote', 'Presenter');
  service.cause(A, 'layerLimit', { count: 1 });
  expect(await applyLayerPresetToLayers(use)).toBe(false);
  expect(readFail()?.reasons).toEqual([
    'Layer 1: Maximum layer limit reached. Unable to perform the operation.',
    'Layer 2: Maximum layer limit reached. Unable to perform the operation.',
  ]);
  expect(readLists()).toEqual(before);

  service.cause(A, 'layerLimit', { count: 16 });
  service.faults.add({ ...refuse, endpoint: 'PUT layers/layer-preset/apply' });
  expect(await applyLayerPresetToLayers(use)).toBe(false);
  expect(toasts).toHaveLength(1);
  expect(await applyLayerPresetToLayers(use)).toBe(true);
  expect(readFail()).toBeUndefined();
});

test('a preset gives no layer what its key, source or screen rules out', async () => {
  const { send } = await start();
  const { layerId, cutout, cutFill, border } = shown('Keynote');
  const [first] = filterLayerPresetList(A);
  if (!first) throw new Error('no preset');
  const off = Object.fromEntries(LAYER_PRESET_ITEM_NAMES.map((name) => [name, { ...first[name], enable: OnOff.off }]));
  const only = (items: Partial<LayerPreset>): LayerPreset => ({ ...first, ...off, ...items });
  const shape = only({ cutFillPreset: { ...first.cutFillPreset, enable: 1, cutFill: { ...cutFill, enable: 1 } } });
  const line = only({ borderPreset: { enable: 1, border: { ...border, enable: 1 } } });
  const refusal = (preset: LayerPreset) => findPresetRefusal(preset, shown('Keynote'));

  expect([refusal(shape), refusal(line)]).toEqual([undefined, undefined]);
  send(A, 'PUT layers/cutout', [{ layerId, cutout: { ...cutout, enable: OnOff.on } }]);
  await expect.poll(() => refusal(shape)).toContain('Cannot turn on Cut & Fill');

  const layer =
    '<Layer Type="2"><LayerPreset Support="1"/><Borders><Border Type="2"><Enable Support="0"/></Border></Borders></Layer>';
  const described = describedBy({ 'device/layer_2.xml': `<Device><Layers>${layer}</Layers></Device>` });
  deviceManager.changeDeviceSection(A, DeviceStoreKey.xml, () => described);
  expect(refusal(line)).toBe('The source type of this layer does not support borders.');
  deviceManager.changeDeviceSection(
    A,
    DeviceStoreKey.baseInfo,
    (old) => old && { ...old, mode: { ...old.mode, workMode: DeviceWorkMode.ByPass } },
  );
  await expect.poll(() => refusal(line)).toBe('Layers cannot be arranged in this working mode.');
});
