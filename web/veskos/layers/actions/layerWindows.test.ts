import { expect, test, vi } from 'vitest';
import { A, B, drag, MAIN, select, shown, startLiveLayers, untilSent } from '../../../../tests/support/liveLayers';
import { toastStore } from '../../../kit/toast/toast';
import { DEVICE_REPORT_CHANNEL, deviceReportBus } from '../../device/reports/reportBus';
import { LayerCopyType } from '../../foundation/enums/layer';
import { TakeDirection } from '../../foundation/enums/presets';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { OnOff, ScreenLoadingType } from '../../foundation/enums/screen';
import type { PageReport } from '../../foundation/types/pageReport';
import { layerHistoryAtom, undoLayerEdit } from '../history/layerHistory';
import { useEditorStore } from '../layerEditorStore';
import { placementActions } from '../placement/placementActions';
import { resourceNoticesAtom } from '../resourceNotices';
import { copyLayers } from './copyLayers';
import { layerEditsSettled, overdueDevicesAtom } from './editsUnderWay';
import { beginMove, commitLayerWindows } from './layerWindows';

const WINDOW = 'PUT layers/window';
const MOVE_LIMIT_MS = 80_000;

const xsOf = (bodies: unknown[]) => (bodies as { window: { x: number } }[][]).map(([entry]) => entry?.window.x);

test('a slow device gets no trail, but the last place, and each gesture is one step of the history', async () => {
  const { service, held, readSent, expectTruePicture } = await startLiveLayers();
  service.faults.add({ kind: 'delay', endpoint: WINDOW, delayMs: 500, times: 1 });
  drag(['Keynote'], 200, 'move');
  await expect.poll(() => readSent(WINDOW), { interval: 5 }).toHaveLength(1);
  for (let x = 201; x < 260; x++) drag(['Keynote'], x, 'move');
  drag(['Keynote'], 260);
  drag(['Keynote'], 100);
  expect(shown('Keynote').window.x).toBe(100);

  await expectTruePicture();
  expect(xsOf(readSent(WINDOW))).toEqual([200, 100]);
  expect(shown('Panel').layerId).toBe(shown('Keynote').layerId);
  expect(held('Panel')?.window.x).toBe(2080);
  await undoLayerEdit();
  expect(held('Keynote')?.window.x).toBe(260);
  await undoLayerEdit();
  expect(held('Keynote')?.window.x).toBe(160);
});

test.for(['cancel', 'refusal', 'lack of resources'])(
  'a drag that ends in a %s returns to its start, also on the device',
  async (end) => {
    const { service, held, toasts, expectTruePicture } = await startLiveLayers();
    drag(['Keynote'], 300, 'move');
    await expect.poll(() => held('Keynote')?.window.x).toBe(300);
    if (end === 'refusal') service.faults.add({ kind: 'refusal', endpoint: WINDOW, code: ReplyCode.busy, times: 1 });
    if (end === 'lack of resources') service.cause(A, 'layerLimit', { count: 1 });
    drag(['Keynote'], 310, end === 'cancel' ? 'cancel' : 'stop');

    await untilSent();
    expect(resourceNoticesAtom.get().map(({ guid, msg }) => [guid, msg])).toEqual(
      end === 'lack of resources' ? [[MAIN, 'Maximum layer limit reached. Unable to perform the operation.']] : [],
    );
    await expectTruePicture();
    expect(held('Keynote')?.window.x).toBe(160);
    expect(toasts).toEqual(end === 'refusal' ? [expect.stringContaining('busy')] : []);
    expect(layerHistoryAtom.get().canUndo).toBe(false);
  },
);

test('whoever waits for the edits learns that one was refused', async () => {
  const { service } = await startLiveLayers();
  service.faults.add({ kind: 'refusal', endpoint: WINDOW, code: ReplyCode.busy });
  drag(['Keynote'], 300);
  expect(await layerEditsSettled()).toBe(false);
});

test('of two devices only the one that refuses is put back', async () => {
  const { service, held, expectTruePicture } = await startLiveLayers();
  service.faults.add({ kind: 'refusal', endpoint: WINDOW, sn: B, code: ReplyCode.badParameter });
  const entries = ['Keynote', 'Panel'].map(shown).map((layer) => ({ ...layer, window: { ...layer.window, y: 7 } }));
  expect(await commitLayerWindows(entries)).toBe(false);
  expect([shown('Keynote').window.y, shown('Panel').window.y]).toEqual([7, 90]);
  await expectTruePicture();
  expect(await undoLayerEdit()).toBe(true);
  expect(held('Keynote')?.window.y).toBe(90);
});

test('what waits for a silent device is taken back and never sent, and the other device goes on', async () => {
  const { service, held, toasts, readSent, expectTruePicture } = await startLiveLayers();
  service.faults.add({ kind: 'drop', endpoint: WINDOW, sn: A, times: 1 });
  const timers = vi.spyOn(globalThis, 'setTimeout');
  for (const x of [200, 210, 220]) drag(['Keynote'], x);
  drag(['Panel'], 2000);
  await expect.poll(() => held('Panel')?.window.x).toBe(2000);
  await expect.poll(() => overdueDevicesAtom.get()).toEqual([A]);
  expect([shown('Keynote').window.x, await layerEditsSettled([B])]).toEqual([220, true]);

  const [giveUp, , ...details] = timers.mock.calls.find(([, delayMs]) => delayMs === MOVE_LIMIT_MS) ?? [];
  const afterLimitMs = performance.now() + MOVE_LIMIT_MS;
  vi.spyOn(performance, 'now').mockImplementation(() => afterLimitMs);
  (giveUp as ((...args: unknown[]) => void) | undefined)?.(...details);
  await untilSent();
  expect(overdueDevicesAtom.get()).toEqual([]);
  expect(shown('Keynote').window.x).toBe(160);
  expect(xsOf(readSent(WINDOW))).toEqual([200, 2000]);
  expect(toasts).not.toEqual([]);
  await expectTruePicture();
  drag(['Keynote'], 230);
  await expect.poll(() => held('Keynote')?.window.x).toBe(230);
});

test('a silent device holds up neither the rest of the same gesture nor its place in the history', async () => {
  const { service, held } = await startLiveLayers();
  service.faults.add({ kind: 'delay', endpoint: WINDOW, sn: A, delayMs: 1500, times: 1 });
  const both = ['Keynote', 'Panel'].map(shown);
  const moved = commitLayerWindows(both.map((layer) => ({ ...layer, window: { ...layer.window, y: 7 } })));
  await expect.poll(() => held('Panel')?.window.y).toBe(7);
  expect(await commitLayerWindows([{ ...shown('Panel'), window: { ...shown('Panel').window, y: 9 } }])).toBe(true);

  expect(await moved).toBe(true);
  await undoLayerEdit();
  expect(['Keynote', 'Panel'].map((name) => held(name)?.window.y)).toEqual([7, 7]);
  await undoLayerEdit();
  expect(['Keynote', 'Panel'].map((name) => held(name)?.window.y)).toEqual([90, 90]);
  expect(layerHistoryAtom.get().canUndo).toBe(false);
});

const fillScreen = () => placementActions.layerFullScreen();

test.for([
  ['a drag', () => drag(['Keynote', 'Panel'], 300)],
  ['a tool', fillScreen],
] as const)('after %s on two devices, one that is silent holds up no edits of the other', async ([, move]) => {
  const { service, readSent } = await startLiveLayers();
  service.faults.add({ kind: 'delay', endpoint: WINDOW, sn: A, delayMs: 4000, times: 1 });
  select('Keynote', 'Panel');
  void move();
  select('Panel');
  void copyLayers(LayerCopyType.normal);
  await expect.poll(() => readSent('PUT layers/copy'), { timeout: 3000 }).toHaveLength(1);
});

test.for([
  ['a tool', () => placementActions.layerFollowCanvas()],
  ['an undo', undoLayerEdit],
] as const)('%s that a slow device carries out late does not pull a layer out of the hand', async ([, press]) => {
  const { service, held, readSent, expectTruePicture } = await startLiveLayers();
  service.faults.add({ kind: 'delay', endpoint: WINDOW, delayMs: 400 });
  select('Keynote');
  drag(['Keynote'], 200);
  await expect.poll(() => readSent(WINDOW)).toHaveLength(1);
  void press();
  drag(['Keynote'], 400);
  await expectTruePicture();
  expect(held('Keynote')?.window.x).toBe(400);
});

test('a placement just after the turn of a knob is a step of its own, and the first to be undone', async () => {
  const { held, expectTruePicture } = await startLiveLayers();
  const at = (x: number) => [{ ...shown('Keynote'), window: { ...shown('Keynote').window, x } }];
  const turn = beginMove(at(0));
  turn.move(at(30));
  void commitLayerWindows(at(500));
  void turn.end();
  await expectTruePicture();
  const places = [held('Keynote')?.window.x];
  while (layerHistoryAtom.get().canUndo) {
    await undoLayerEdit();
    places.push(held('Keynote')?.window.x);
  }
  expect(places).toEqual([500, 30, 160]);
});

test('the programme moves only while its editing is on, and never by an undo', async () => {
  const { held, send, toasts, untilReported, expectTruePicture } = await startLiveLayers();
  const allow = async (pgmEdit: OnOff) => {
    send(A, 'POST vexhub/screen/pgm-edit', [{ screenGuid: MAIN, pgmEdit }]);
    await untilReported(B);
  };
  await allow(OnOff.off);
  for (const phase of ['move', 'move', 'stop'] as const) drag(['Audience'], 5, phase);
  expect(shown('Audience').window.x).toBe(80);
  expect(toasts).toEqual([expect.stringContaining('PGM edit')]);

  await allow(OnOff.on);
  expect(toastStore.getState().newest).toBeUndefined();
  drag(['Audience'], 10);
  await untilSent();
  await undoLayerEdit();
  expect(held('Audience')?.window.x).toBe(10);
  drag(['Audience'], 20, 'move');
  await expect.poll(() => held('Audience')?.window.x).toBe(20);
  await allow(OnOff.off);
  drag(['Audience'], 30);
  await expectTruePicture();
  expect(held('Audience')?.window.x).toBe(20);
});

test('a drag under way ends as its layer goes on air, and a later one counts', async () => {
  const { held, expectTruePicture } = await startLiveLayers();
  drag(['Keynote'], 200);
  drag(['Presenter'], 210, 'move');
  useEditorStore.getState().setScreenBlockList([{ guid: MAIN, loadingType: ScreenLoadingType.take, exchanging: [] }]);
  drag(['Presenter'], 220);
  drag(['Keynote'], 230);
  await expectTruePicture();
  expect([held('Keynote')?.window.x, held('Presenter')?.window.x]).toEqual([230, 210]);
});

test('a drag does not go on with the layer that a cut of another console has given the same id', async () => {
  const { held, send, untilReported, readSent, expectTruePicture } = await startLiveLayers();
  const { sn, layerId, window } = shown('Keynote');
  drag(['Keynote'], 200, 'move');
  await untilSent();
  send(A, 'POST vexhub/screen/cut', [
    { screenGuid: MAIN, screenId: 1, screenName: 'Main', direction: TakeDirection.PVW2PGM, swapEnable: OnOff.on },
  ]);
  await untilReported(A);
  expect(shown('Backdrop left')).toMatchObject({ sn, layerId });
  drag(['Backdrop left'], 300);
  await expectTruePicture();
  expect(readSent(WINDOW)).toEqual([[{ sn, layerId, window: { ...window, x: 200 } }]]);
  expect(held('Backdrop left')?.window.x).toBe(0);
});

test('an echo that comes a second time does not pull the layer back', async () => {
  const { readSent, expectTruePicture } = await startLiveLayers();
  const echoes: PageReport[] = [];
  const stop = deviceReportBus.on(DEVICE_REPORT_CHANNEL, (report) => echoes.push(report));
  drag(['Keynote'], 200);
  await expect.poll(() => readSent(WINDOW)).toHaveLength(1);
  drag(['Keynote'], 300);
  await expectTruePicture();
  stop();
  const first = echoes.find(({ tag }) => tag === DeviceReportTag.layerWindowTag);
  expect(first?.protocolData).toMatchObject([{ window: { x: 200 } }]);
  if (first) deviceReportBus.emit(DEVICE_REPORT_CHANNEL, first);
  expect(shown('Keynote').window.x).toBe(300);
});
