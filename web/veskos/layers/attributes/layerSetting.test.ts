import { expect, test, vi } from 'vitest';
import { A, B, drag, shown, startLiveLayers } from '../../../../tests/support/liveLayers';
import { startLiveSwitching } from '../../../../tests/support/liveSwitching';
import { putLayersBorder } from '../../api/endpoints/layers';
import { closeProject } from '../../device/project/projectActions';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { CutoutType } from '../../foundation/enums/layer';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { OnOff } from '../../foundation/enums/screen';
import { createPresetForm } from '../../scenes/save/presetForm';
import { savePreset } from '../../scenes/save/savePreset';
import { cutScreens } from '../../scenes/switching/switchScreens';
import { layerEditsSettled } from '../actions/editsUnderWay';
import { layerHistoryAtom, redoLayerEdit, undoLayerEdit } from '../history/layerHistory';
import { keyingSetting } from './keyingSection';
import { layerSetting } from './layerSetting';
import { beginColourPick } from './pickKeyColour';

const border = layerSetting('border', { send: putLayersBorder, tag: DeviceReportTag.layerBorderTag });

type Border = ReturnType<typeof border.read>;
type Page = Pick<Awaited<ReturnType<typeof startLiveLayers>>, 'device'>;

const BOTH = ['Keynote', 'Panel'];
const toWidth = (hWidth: number) => (old: Border) => ({ ...old, size: { ...old.size, hWidth } });
const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

/** Gives the widths that the page shows for "Keynote" on A and "Panel" on B, and those that the devices hold. */
const readWidths = ({ device }: Page, region = RegionFlag.PVW) => ({
  shown: BOTH.map((name) => shown(name).border.size.hWidth),
  held: [A, B].map(
    (sn, at) =>
      device(sn).layerList.find(
        ({ general, layerIdObj }) => general.name === BOTH[at] && layerIdObj.sceneType === region,
      )?.border.size.hWidth,
  ),
});

const both = (first: number, second = first) => ({ shown: [first, second], held: [first, second] });

async function dragWidth(from: number, to: number) {
  const gesture = border.begin(BOTH.map(shown));
  for (let width = from; width <= to; width++) {
    gesture.move(toWidth(width));
    await wait(10);
  }
  return gesture;
}

test('a drag over two devices is one step of the history', async () => {
  const page = await startLiveLayers();
  const before = readWidths(page);
  void (await dragWidth(11, 60)).end();
  expect(await layerEditsSettled()).toBe(true);
  expect(readWidths(page)).toEqual(both(60));

  expect(await undoLayerEdit()).toBe(true);
  expect(readWidths(page)).toEqual(before);
  expect(layerHistoryAtom.get()).toEqual({ canUndo: false, canRedo: true });
  expect(await redoLayerEdit()).toBe(true);
  expect(readWidths(page)).toEqual(both(60));
  await page.expectTruePicture();
});

test('an undo takes back what a knob has just turned, although its gesture is still open', async () => {
  const page = await startLiveLayers();
  const before = readWidths(page);
  expect(await border.set(BOTH.map(shown), toWidth(30))).toBe(true);
  await dragWidth(31, 40);
  expect(await undoLayerEdit()).toBe(true);
  expect(readWidths(page)).toEqual(both(30));
  expect(await undoLayerEdit()).toBe(true);
  expect(readWidths(page)).toEqual(before);
});

test('undo covers the layers whose device has not refused', async () => {
  const page = await startLiveLayers();
  const { held } = readWidths(page);
  page.service.faults.add({ kind: 'refusal', endpoint: 'PUT layers/border', sn: A, code: ReplyCode.badParameter });
  expect(await (await dragWidth(11, 30)).end()).toBe(false);
  expect(readWidths(page)).toEqual(both(held[0] ?? 0, 30));
  page.service.faults.clear();
  expect(await undoLayerEdit()).toBe(true);
  expect(readWidths(page).held).toEqual(held);

  // A gesture that was refused everywhere is no step.
  page.service.faults.add({ kind: 'refusal', endpoint: 'PUT layers/border', code: ReplyCode.badParameter });
  expect(await border.set(BOTH.map(shown), toWidth(50))).toBe(false);
  await expect.poll(() => layerHistoryAtom.get().canUndo).toBe(false);
});

test('an undo that overtakes the refusal of a gesture leaves the steps before it', async () => {
  const page = await startLiveLayers();
  const { held } = readWidths(page);
  expect(await border.set(BOTH.map(shown), toWidth(30))).toBe(true);
  page.service.faults.add({ kind: 'refusal', endpoint: 'PUT layers/border', code: ReplyCode.badParameter });
  void border.set(BOTH.map(shown), toWidth(50));
  await undoLayerEdit();
  expect(readWidths(page)).toEqual(both(30));
  page.service.faults.clear();
  expect(await undoLayerEdit()).toBe(true);
  expect(readWidths(page).held).toEqual(held);
});

test('a cut in the middle of a drag airs what is under the hand, and ends the drag', async () => {
  const page = await startLiveSwitching();
  page.service.faults.add({ kind: 'delay', endpoint: 'PUT layers/border', delayMs: 300 });
  const gesture = await dragWidth(11, 44);
  expect(await cutScreens()).toBe(true);
  expect(readWidths(page, RegionFlag.PGM).held).toEqual([44, 44]);
  expect(gesture.move(toWidth(99))).toBe(false);
  expect(readWidths(page, RegionFlag.PGM).held).toEqual([44, 44]);
});

test('a cut in the middle of a colour pick does not bring its cursor on air', async () => {
  const page = await startLiveSwitching();
  const readCursors = () =>
    page.device(A).layerList.flatMap(({ general, cutout }) => (general.name === 'Keynote' ? cutout.cursor.enable : []));
  await keyingSetting.set([shown('Keynote')], (cutout) => ({ ...cutout, enable: OnOff.on, type: CutoutType.color }));
  const stop = vi.fn();
  beginColourPick(shown('Keynote'), stop);
  await expect.poll(readCursors).toContain(OnOff.on);
  expect(await cutScreens()).toBe(true);
  expect(stop).toHaveBeenCalledOnce();
  expect(readCursors()).not.toContain(OnOff.on);
});

test('a colour pick that ends at once leaves no cursor in the picture', async () => {
  const page = await startLiveLayers();
  await keyingSetting.set([shown('Keynote')], (cutout) => ({ ...cutout, enable: OnOff.on, type: CutoutType.color }));
  page.service.faults.add({ kind: 'delay', endpoint: 'PUT layers/cutout/color', delayMs: 200, times: 1 });
  beginColourPick(shown('Keynote'), vi.fn());
  expect(await layerEditsSettled([A])).toBe(true);
  await wait(200);
  expect(page.held('Keynote')?.cutout.cursor.enable).toBe(OnOff.off);
});

test('a colour can be picked while a device does not answer SAVE', async () => {
  const page = await startLiveSwitching();
  page.service.faults.add({ kind: 'delay', endpoint: 'POST vexhub/preset/create', delayMs: 60_000 });
  void savePreset(createPresetForm(undefined), {});
  beginColourPick(shown('Keynote'), vi.fn());
  const readCursors = () => page.device(A).layerList.map(({ cutout }) => cutout.cursor.enable);
  await expect.poll(readCursors, { timeout: 4000 }).toContain(OnOff.on);
});

test('the cursor of a colour pick goes from the picture also when the project is closed', async () => {
  const page = await startLiveLayers();
  const readCursor = () => page.held('Keynote')?.cutout.cursor.enable;
  await keyingSetting.set([shown('Keynote')], (cutout) => ({ ...cutout, enable: OnOff.on, type: CutoutType.color }));
  beginColourPick(shown('Keynote'), vi.fn());
  await expect.poll(readCursor).toBe(OnOff.on);
  closeProject();
  await expect.poll(readCursor).toBe(OnOff.off);
});

test('a device that does not answer holds up neither the other one nor the drag of a layer', async () => {
  const page = await startLiveSwitching();
  page.service.faults.add({ kind: 'delay', endpoint: 'PUT layers/border', sn: A, delayMs: 60_000 });
  void (await dragWidth(11, 30)).end();
  drag(['Presenter'], 1000);
  await expect.poll(() => page.device(A).layerList.some(({ window }) => window.x === 1000)).toBe(true);
  expect(readWidths(page).held[1]).toBe(30);
  expect(await cutScreens()).toBe(true);
  expect(page.toasts).toContainEqual(expect.stringContaining('has not answered the last changes'));
});

test('a drag keeps what another console changes in the same record meanwhile', async () => {
  const page = await startLiveLayers();
  const { layerId } = shown('Keynote');
  const gesture = await dragWidth(11, 20);
  // A step on its way could not know of the other console.
  await expect.poll(() => page.held('Keynote')?.border.size.hWidth).toBe(20);
  const color = { R: 1, G: 2, B: 3 };
  page.send(A, 'PUT layers/border', [{ layerId, border: { color } }]);
  await expect.poll(() => shown('Keynote').border.color).toMatchObject(color);
  gesture.move(toWidth(25));
  expect(await gesture.end()).toBe(true);
  expect(page.held('Keynote')?.border).toMatchObject({ color, size: { hWidth: 25 } });
});
