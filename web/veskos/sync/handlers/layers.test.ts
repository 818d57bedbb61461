import { expect, test, vi } from 'vitest';
import { A, B, MAIN } from '../../../../tests/support/showBench';
import { keysOf, startSnapshotBench } from '../../../../tests/support/snapshotBench';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { CommandCategory } from '../../foundation/enums/keyArea';
import { DataChangeCommandTag, DataChangeCommandTag as Tag } from '../../foundation/enums/messages';
import type { LayerRecord } from '../../foundation/types/layer';
import { FRESH_TEMP_BINDING_WINDOW } from '../keyBindings/KeyLayout';
import { toPanelLayerRecords } from '../payload/layerRecords';

/** The id that "Keynote" on A and "Panel" on B have in common. */
const TWIN = 98304;
const PRESENTER = 98305;
const BACKGROUND = 131071;
const PREVIEW_OF_A = `${MAIN}_4_${A}`;

/** Whether the page still lists a layer after the deletion of "Keynote". */
const isKept = ({ deviceSn, id }: { deviceSn: string; id: number }) => deviceSn !== A || id !== TWIN;

const onKey = (id: number, key: number) => ({
  businessType: CommandCategory.layer,
  businessId: String(id),
  originId: PREVIEW_OF_A,
  positions: [key],
});

async function startShow() {
  const bench = startSnapshotBench();
  const first = await bench.settle();
  const keynote = bench.device(A).layerList.find(({ layerId }) => layerId === TWIN);
  const aLayer = (layerId: number, fields = {}) => ({
    ...keynote,
    layerId,
    serial: 9,
    general: { name: 'New' },
    ...fields,
  });
  /** Sends the page's list of layers, with these in place of those of the device that have their ids. */
  function put(layers: readonly object[], sn = A): void {
    const records = toPanelLayerRecords(sn, layers as LayerRecord[]);
    const ids = (layers as LayerRecord[]).map(({ layerId }) => layerId);
    const all = bench.model.getPanelModel().panelAllLayers;
    const others = all.filter(({ id, deviceSn }) => deviceSn !== sn || !ids.includes(id));
    // The page lists one device after the other.
    bench.listLayers([...others, ...records].toSorted((a, b) => a.deviceSn.localeCompare(b.deviceSn)));
  }
  /** Lists the keys on which the service holds a layer of "Main" on A. */
  const readKeysAtService = (id: number) =>
    bench.service.state.desk.keyPositions
      .filter(({ businessId, originId }) => businessId === String(id) && originId === PREVIEW_OF_A)
      .flatMap(({ positions }) => positions);
  return { ...bench, first, aLayer, put, readKeysAtService, keys: async () => keysOf((await bench.settle()).layers) };
}

test('the layers of the active region get keys in their order, and are bound once', async () => {
  const { first, activate, settle } = await startShow();
  expect(keysOf(first.layers)).toEqual(['BKG 1', 'BKG 2', 'Keynote 3', 'Panel 4', 'Presenter 5']);
  expect(first.bound[0]).toHaveLength(5);
  expect(first.bound[0]).toContainEqual({
    configId: 1,
    habitId: 2,
    projectId: 'PRJ1',
    areaType: CommandCategory.layer,
    keyPosition: 3,
    businessObject: { id: String(TWIN), originId: PREVIEW_OF_A, expandField: PREVIEW_OF_A },
  });

  activate(MAIN, RegionFlag.PGM);
  expect((await settle()).layers).toHaveLength(11);
  activate(MAIN);
  expect(await settle()).toMatchObject({ layers: first.layers, bound: [] });
});

test('a selection touches only the layer of its own device', async () => {
  const { tell, settle } = await startShow();
  tell(Tag.selectLayerTag, { selectedLayerIds: [{ sn: B, id: TWIN }] });
  expect((await settle()).layers.map(({ selected }) => selected)).toEqual([0, 0, 0, 1, 0]);
});

test('a deleted layer frees its key and its selection, and its neighbours stay where they are', async () => {
  const { put, tell, aLayer, settle } = await startShow();
  tell(Tag.selectLayerTag, { selectedLayerIds: [{ sn: A, id: TWIN }] });
  tell(Tag.deletedLayersTag, { sn: A, ids: [TWIN] });
  const desk = await settle();
  expect(keysOf(desk.layers)).toEqual(['BKG 1', 'BKG 2', 'Panel 4', 'Presenter 5']);
  expect(desk.cleared).toMatchObject([{ businessObjects: [{ id: String(TWIN), originId: PREVIEW_OF_A }] }]);

  put([aLayer(TWIN), aLayer(1, { enable: 0 })]);
  expect((await settle()).layers.slice(4)).toMatchObject([{ name: 'New', index: [3], selected: 0 }]);
});

test('a deleted layer frees its key also when that is told late', async () => {
  const { tell, put, listLayers, readLayers, aLayer, settle } = await startShow();
  listLayers(readLayers().filter(isKept));
  await settle();
  tell(Tag.deletedLayersTag, { sn: A, ids: [TWIN] });
  expect((await settle()).cleared).toMatchObject([{ businessObjects: [{ id: String(TWIN), originId: PREVIEW_OF_A }] }]);

  put([aLayer(1), aLayer(TWIN, { serial: 10, general: { name: 'Next' } })]);
  expect(keysOf((await settle()).layers).slice(4)).toEqual(['New 3', 'Next 6']);
});

test('a layer that is switched on again does not share a key with the one that took it meanwhile', async () => {
  const { put, aLayer, chooseHabit, keys } = await startShow();
  put([aLayer(TWIN, { enable: 0 })]);
  put([aLayer(1)], B);
  await keys();
  put([aLayer(TWIN, { serial: 1, general: { name: 'Back' } })]);
  const expected = ['BKG 1', 'BKG 2', 'Back 6', 'Panel 4', 'Presenter 5', 'New 3'];
  expect(await keys()).toEqual(expected);
  chooseHabit('default');
  expect(await keys()).toEqual(expected);
});

test('a layer that is made for a key lies on no other one before', async () => {
  const { put, tell, aLayer, settle } = await startShow();
  const place = { attachScreenUid: MAIN, region: RegionFlag.PVW, deviceSn: A };
  tell(DataChangeCommandTag.awaitLayerTag, { number: 1, place, positions: [8] });
  put([aLayer(1)]);
  expect(keysOf((await settle()).layers)).toContain('New');
  tell(DataChangeCommandTag.layerMadeTag, { number: 1, layer: aLayer(1) });
  const desk = await settle();
  expect(keysOf(desk.layers)).toContain('New 8');
  expect(desk.bound).toEqual([]);

  put([aLayer(2)]);
  expect(keysOf((await settle()).layers)).toContain('New 6');
});

test("the operator's choice of a key wins over the habit only while it is fresh", async () => {
  const { manager, chooseHabit, keys } = await startShow();
  manager.setTemporaryBindingData([onKey(PRESENTER, 9)]);
  expect(await keys()).toContain('Presenter 9');
  vi.advanceTimersByTime(FRESH_TEMP_BINDING_WINDOW);
  chooseHabit('default', [onKey(PRESENTER, 7)]);
  expect(await keys()).toContain('Presenter 7');
  chooseHabit('default', [onKey(PRESENTER, 9)]);
  expect(manager.state.temporaryBindingData).toEqual([]);
});

test('the background returns to the first key when that is free, and leaves its old one', async () => {
  const { tell, service, settle } = await startShow();
  tell(Tag.deletedLayersTag, { sn: A, ids: [BACKGROUND] });
  expect(keysOf((await settle()).layers)).toEqual(['BKG 1', 'Keynote 3', 'Panel 4', 'Presenter 5']);
  const stored = service.state.desk.keyPositions.filter(({ businessId }) => businessId === String(BACKGROUND));
  expect(stored).toMatchObject([{ originId: `${MAIN}_4_${B}`, positions: [1] }]);
});

test('a preset replaces the layers of its own device, without a request to clear their keys', async () => {
  const { tell, put, aLayer, settle, readKeysAtService } = await startShow();
  tell(Tag.deletedLayersTag, { sn: A, ids: [TWIN, PRESENTER], isReplaced: true });
  expect((await settle()).cleared).toEqual([]);
  put([aLayer(PRESENTER)]);
  expect(keysOf((await settle()).layers)).toEqual(['BKG 1', 'BKG 2', 'Panel 4', 'New 3']);
  expect(readKeysAtService(PRESENTER)).toEqual([3]);
});

test('after a cut the keys are dealt anew, and the service holds just these', async () => {
  const { send, tell, listLayers, readLayers, chooseHabit, keys } = await startShow();
  send('POST vexhub/screen/cut', { body: [{ screenGuid: MAIN, direction: 0, swapEnable: 1 }] });
  for (const sn of [A, B]) tell(Tag.layersCutTag, { sn, guids: [MAIN] });
  listLayers(readLayers());
  const dealt = await keys();
  expect(dealt.slice(2, 6)).toEqual(['Backdrop left 3', 'Backdrop right 4', 'Slides left 5', 'Slides right 6']);
  chooseHabit('default');
  expect(await keys()).toEqual(dealt);
});

test('a layer lies on one key also when the cut is reported after it has got that', async () => {
  const { tell, listLayers, readLayers, keys, readKeysAtService } = await startShow();
  listLayers(readLayers().filter(isKept));
  await keys();
  tell(Tag.layersCutTag, { sn: A, guids: [MAIN] });
  expect(await keys()).toContain('Presenter 3');
  expect(readKeysAtService(PRESENTER)).toEqual([3]);
});
