import { expect, onTestFinished, test } from 'vitest';
import { emitReport, startLiveReports } from '../../../tests/support/liveReports';
import { send } from '../api/client/send';
import { SOURCE_ID } from '../foundation/config/runtimeConfig';
import { DeviceReportTag as Tag } from '../foundation/enums/reportTags';
import type { LayerRecord } from '../foundation/types/layer';
import { changeLayerModel } from './changeLayers';
import { LayerEditorStore } from './layerEditorStore';
import { addInternalLayerUpdateKey } from './ownEdits';

const [A, B] = ['SIM30006A', 'SIM30006B'];
const [DRAGGED, OTHER] = [0x18000, 0x18001];

const at = (x: number) => ({ x, y: 0, width: 640, height: 360 });
const readX = (sn = A, layerId = DRAGGED) =>
  LayerEditorStore.getState().layerList.find((layer) => layer.sn === sn && layer.layerId === layerId)?.window.x;

function drag(x: number): void {
  changeLayerModel([{ sn: A, layerId: DRAGGED, window: at(x) }]);
  addInternalLayerUpdateKey('window', A, DRAGGED, at(x));
}

const put = (x: number) => send('PUT layers/window', { sn: A, body: [{ layerId: DRAGGED, window: at(x) }] });
const echo = (x: number, source = SOURCE_ID, sn = A) =>
  emitReport(
    sn,
    Tag.layerWindowTag,
    [DRAGGED, OTHER].map((layerId) => ({ layerId, window: at(x) })),
    source,
  );

test('a dragged layer never goes back, also when the hand returns to an earlier place', async () => {
  const { expectTrueStores } = await startLiveReports();
  const path = [10, 20, 30, 10, 40];
  for (const x of path) drag(x);
  const seen = new Set<number | undefined>();
  onTestFinished(LayerEditorStore.subscribe(() => seen.add(readX())));

  for (const x of path) await put(x);
  await expectTrueStores(A);
  expect([...seen.add(readX())]).toEqual([40]);
});

test('only the own echo of the dragged layer is skipped, and only until the newest one has come', async () => {
  await startLiveReports();
  drag(10);
  drag(20);
  echo(10);
  echo(11, SOURCE_ID, B);
  expect([readX(), readX(A, OTHER), readX(B)]).toEqual([20, 10, 11]);
  echo(500, 'other');
  expect(readX()).toBe(500);
  echo(20);
  expect(readX()).toBe(20);
  // Now a knob of this console moves the layer, and not the page.
  echo(25);
  expect(readX()).toBe(25);
});

test('late echoes of one setting leave it alone, also when another of the same record was drawn meanwhile', async () => {
  await startLiveReports();
  const read = () => LayerEditorStore.getState().layerList.find(({ sn, layerId }) => sn === A && layerId === DRAGGED);
  const draw = (changed: object) => {
    const general = { ...read()?.general, ...changed } as LayerRecord['general'];
    changeLayerModel([{ sn: A, layerId: DRAGGED, general }]);
    addInternalLayerUpdateKey('general', A, DRAGGED, general);
  };
  const echoFlip = (flipType: number) => emitReport(A, Tag.layerFlipTag, [{ layerId: DRAGGED, flipType }], SOURCE_ID);
  for (const flipType of [3, 0, 3]) draw({ flipType });
  draw({ isMonochrome: 1 });
  for (const flipType of [3, 0]) echoFlip(flipType);
  draw({ isMonochrome: 0 });
  echoFlip(3);
  expect(read()?.general).toMatchObject({ flipType: 3, isMonochrome: 0 });
});

test('the layer ends where the device has it when the newest edit never gets there', async () => {
  const { untilReported } = await startLiveReports({ rereads: true });
  drag(10);
  drag(20);
  await put(10);
  await untilReported(A);
  await expect.poll(() => readX(), { timeout: 10_000 }).toBe(10);
});
