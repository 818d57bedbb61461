// Where a drag, a load, a switch and the choice of screens meet.
import { expect, test } from 'vitest';
import { drag, shown, untilSent } from '../../../../tests/support/liveLayers';
import { Seeded, startLivePresets, untilDetailsRead, untilUnderWay } from '../../../../tests/support/livePresets';
import { readShown } from '../../../../tests/support/liveSwitching';
import { OPENING, PREPARED } from '../../../../tests/support/looks';
import { A, B, LEFT_WING, MAIN } from '../../../../tests/support/showBench';
import { pause } from '../../../common/pause';
import { DeviceBusinessState } from '../../foundation/enums/device';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { sendLayerWindowChange } from '../../layers/actions/layerWindows';
import { changeLayerModel } from '../../layers/changeLayers';
import { useEditorStore } from '../../layers/layerEditorStore';
import { resourceNoticesAtom } from '../../layers/resourceNotices';
import { chooseScreens } from '../../screens/model/chooseScreens';
import { findPreset } from '../list/presets';
import { createPresetForm } from '../save/presetForm';
import { savePreset } from '../save/savePreset';
import { moveTBar } from '../switching/moveTBar';
import { isTaking } from '../switching/SwitchRun';
import { cutScreens, takeWithProjectEffect } from '../switching/switchScreens';
import { transitionsAtom } from '../switching/transitions';
import { loadPresetFromList } from './loadPresetFromList';
import { viewLoadedScreens } from './viewLoadedScreens';

/**
 * Each name serves twice: to place a fault on an endpoint, and to read back what was sent to it.
 */
const APPLY = 'POST vexhub/preset/apply';
const CUT = 'POST vexhub/screen/cut';
const WINDOW = 'PUT layers/window';

test('the T-bar follows a save that still waits for an edit', async () => {
  const { service, readOnAir, toasts } = await startLivePresets();
  // Holds the answer to the edit for 200 ms, once, so that the save and the T-bar both come while
  // the edit is still open.
  service.faults.add({ kind: 'delay', endpoint: WINDOW, delayMs: 200, times: 1 });
  drag(['Presenter'], 100);
  const save = savePreset({ ...createPresetForm(undefined), name: 'Wide' }, {});
  moveTBar({ from: 0, to: 100 });
  expect(await save).toBeUndefined();
  // The T-bar's move is not awaited, so its result is polled for.
  await expect.poll(readOnAir).toEqual(PREPARED);
  expect(toasts).toEqual([]);
});

test('the T-bar follows a load that still waits for an edit', async () => {
  const { service, expectTruePage, readOnAir, toasts } = await startLivePresets();
  service.faults.add({ kind: 'delay', endpoint: WINDOW, delayMs: 200, times: 1 });
  drag(['Presenter'], 100);
  // Not awaited until the T-bar has moved, or there would be no waiting load for it to follow.
  const load = loadPresetFromList(Seeded.film);
  moveTBar({ from: 0, to: 100 });

  expect(await load).toBe(true);
  await expectTruePage();
  await expect.poll(readOnAir).toEqual(['Film', 'Film']);
  expect(toasts).toEqual([]);
});

test('a take right after a load waits for it and puts its look on air, once, and lets no other load in between', async () => {
  const { service, expectTruePage, readOnAir, readSent, toasts } = await startLivePresets();
  service.faults.add({ kind: 'delay', endpoint: WINDOW, delayMs: 200, times: 1 });
  drag(['Presenter'], 100);
  const load = loadPresetFromList(Seeded.film);
  // All presses are made in one go, before anything is answered. The first take joins the load,
  // while the second take, the cut and the later load are turned down.
  const switches = [takeWithProjectEffect(), takeWithProjectEffect(), cutScreens()];
  const later = loadPresetFromList(Seeded.slides);

  expect(await Promise.all([load, ...switches, later])).toEqual([true, true, false, false, false]);
  await expectTruePage();
  // The take exchanges the regions: the preview now shows what was on air at the start.
  expect([readOnAir(), readShown(RegionFlag.PVW)]).toEqual([['Film', 'Film'], OPENING]);
  // toMatchObject also compares the length of arrays, so this means exactly one load request and
  // no cut at all.
  expect([readSent(APPLY), readSent(CUT)]).toMatchObject([[{}], []]);
  // One for each of the three presses that were turned down.
  expect(toasts).toHaveLength(3);
});

test('a take does not follow a load that fails, and means the screens of its press', async () => {
  const { service, readOnAir, readSent } = await startLivePresets();
  // The refusal holds for one request, so the second load below can succeed.
  service.faults.add({ kind: 'refusal', endpoint: APPLY, code: ReplyCode.galleryLoading, times: 1 });
  expect(await Promise.all([loadPresetFromList(Seeded.film), takeWithProjectEffect()])).toEqual([false, false]);

  service.faults.add({ kind: 'delay', endpoint: APPLY, delayMs: 300, times: 1 });
  const load = loadPresetFromList(Seeded.panelTalk);
  // The refused request counts as the first, so a length of 2 means that the second load is on its
  // way.
  await expect.poll(() => readSent(APPLY), { interval: 1 }).toHaveLength(2);
  const take = takeWithProjectEffect();
  // Chosen after the take was pressed but before the load is answered, so it must not change what
  // the take means.
  void chooseScreens([LEFT_WING]);
  expect([await load, await take]).toEqual([true, true]);
  expect(readOnAir()).not.toEqual(OPENING);
});

test('a take that waits for a load leaves the screens alone on which a small console loads meanwhile', async () => {
  const { service, readSent } = await startLivePresets();
  service.faults.add({ kind: 'delay', endpoint: APPLY, delayMs: 300, times: 1 });
  const load = loadPresetFromList(Seeded.panelTalk);
  const take = takeWithProjectEffect();
  // The request has to be out before the other screens are viewed, and the delay of 300 ms leaves
  // time for that.
  await expect.poll(() => readSent(APPLY), { interval: 1 }).toHaveLength(1);
  viewLoadedScreens([LEFT_WING]);
  expect([await load, await take]).toEqual([true, true]);
  // Just one screen is named: the left wing has dropped out of the take, which still counts as a
  // success.
  expect(readSent('POST vexhub/screen/take')).toMatchObject([[{ screenGuid: MAIN }]]);
});

test('a take does not put a screen on air whose own load has failed, though the next load has succeeded', async () => {
  const { service, readOnAir, readSent } = await startLivePresets();
  useEditorStore.setState({ sceneSettingCheckbox: [] });
  await chooseScreens([MAIN, LEFT_WING]);
  service.faults.add({ kind: 'refusal', endpoint: APPLY, code: ReplyCode.galleryLoading, times: 1 });
  const first = loadPresetFromList(Seeded.film);
  // The first load has to be under way before the second is pressed, so that the single refusal
  // falls to the first.
  await untilUnderWay();
  const others = [loadPresetFromList(Seeded.panelTalk), takeWithProjectEffect()];

  expect(await Promise.all([first, ...others])).toEqual([false, true, false]);
  // The take is given up as a whole. No request goes out, not even for the screen on which the
  // second load succeeded.
  expect([readOnAir(), readSent('POST vexhub/screen/take')]).toEqual([OPENING, []]);
});

test('a preset that is pressed again does not drop the load that a take waits for', async () => {
  const { service, expectTruePage, readOnAir, readSent } = await startLivePresets();
  service.faults.add({ kind: 'delay', endpoint: APPLY, delayMs: 300, times: 1 });
  const first = loadPresetFromList(Seeded.panelTalk);
  await expect.poll(() => readSent(APPLY), { interval: 1 }).toHaveLength(1);
  // The elements are evaluated from left to right, so this is the order of the presses. The take
  // waits for the second load, and the last press repeats the preset that is already being sent.
  const others = [loadPresetFromList(Seeded.film), takeWithProjectEffect(), loadPresetFromList(Seeded.panelTalk)];

  // The repeated press gives false instead of replacing the load between, and so the take still
  // finds its look.
  expect(await Promise.all([first, ...others])).toEqual([true, true, true, false]);
  await expectTruePage();
  expect(readOnAir()).toEqual(['Film', 'Film']);
});

test('the same cut again is one press while it waits, but not behind a further preset', async () => {
  const { service, readOnAir, readSent } = await startLivePresets();
  service.faults.add({ kind: 'delay', endpoint: APPLY, delayMs: 300, times: 1 });
  const presses: Promise<boolean>[] = [];
  // The cuts are listed uncalled, so that each is pressed in its own turn of the loop.
  for (const press of [() => loadPresetFromList(Seeded.panelTalk), cutScreens, cutScreens]) {
    presses.push(press());
    // Makes the presses separate ones. Three pauses add up to about 60 ms, well within the 300 ms
    // for which the load is held.
    await pause(20);
  }
  presses.push(loadPresetFromList(Seeded.keynote), cutScreens());

  expect(await Promise.all(presses)).toEqual([true, true, true, true, true]);
  // Five presses succeed with two cuts sent: the second and third press share one, and the fifth
  // has its own because another preset was loaded before it.
  expect([readSent(CUT).length, readOnAir()]).toEqual([2, PREPARED]);
});

test('a load follows a cut that still waits for an edit, and is refused during a take', async () => {
  const { service, readOnAir, toasts } = await startLivePresets();
  service.faults.add({ kind: 'delay', endpoint: WINDOW, delayMs: 200, times: 1 });
  drag(['Presenter'], 100);
  expect(await Promise.all([cutScreens(), loadPresetFromList(Seeded.film)])).toEqual([true, true]);
  // The cut came first, so the look prepared before the load is on air, and the new preset is not.
  expect(readOnAir()).toEqual(PREPARED);

  const take = takeWithProjectEffect();
  // The load has to be pressed while the device is taking, not merely after the press of the take.
  await expect.poll(() => isTaking(A)).toBe(true);
  expect([await loadPresetFromList(Seeded.film), await take]).toEqual([false, true]);
  expect(toasts).toEqual(['Sending to PGM… Please wait.']);
});

test('a cut right after a load hits the screens of the preset, not those that the load lets go', async () => {
  const { readSent } = await startLivePresets();
  // The wing is selected when the cut is pressed, yet the request below names the main screen,
  // which the waiting load brings.
  await chooseScreens([LEFT_WING]);
  expect(await Promise.all([loadPresetFromList(Seeded.panelTalk), cutScreens()])).toEqual([true, true]);
  expect(readSent(CUT)).toMatchObject([[{ screenGuid: MAIN }]]);
});

test('a cut right after a load does not ask the devices of the screens that the load lets go', async () => {
  const { service, other, readSent } = await startLivePresets();
  const wing = `${B}-2`;
  const look = { loadType: 1, type: 1, sourceRegion: RegionFlag.PVW } as const;
  const data = { serial: 9, name: 'Wing', ...look, screens: [{ guid: wing, layers: [] }] };
  // The page does not save this preset itself, so the test waits until the page knows it and has
  // read its details before loading it.
  other('POST vexhub/preset/create', { body: [{ sn: B, data }] });
  await expect.poll(() => findPreset(9)).toBeDefined();
  await untilDetailsRead();
  await chooseScreens([LEFT_WING]);
  service.faults.add({ kind: 'delay', endpoint: APPLY, delayMs: 300, times: 1 });
  const load = loadPresetFromList(9);
  const cut = cutScreens();
  // Makes the device of the deselected screen busy while the cut waits for the load. If the cut
  // asked that device too, it would be refused.
  service.cause(A, 'condition', { status: DeviceBusinessState.underUpgrade });
  expect([await load, await cut]).toEqual([true, true]);
  expect(readSent(CUT)).toMatchObject([[{ screenGuid: wing }]]);
});

test('a load that is answered late leaves the screens that the operator has chosen since', async () => {
  const { service, expectTruePage, readSent } = await startLivePresets();
  service.faults.add({ kind: 'delay', endpoint: APPLY, delayMs: 500 });
  const load = loadPresetFromList(Seeded.panelTalk);
  // The choice has to fall between the request and its answer, since a choice made earlier would
  // be replaced by the screens of the preset.
  await expect.poll(() => readSent(APPLY), { interval: 1 }).toHaveLength(1);
  void chooseScreens([LEFT_WING]);

  expect(await load).toBe(true);
  await expectTruePage();
  expect(useEditorStore.getState().screenEditSelectEdit.selectScreenslist).toEqual([LEFT_WING]);
});

test('a cut takes a layer where its device has it, while the hand holds that where the device cannot afford it', async () => {
  const { service, readOnAir, toasts } = await startLivePresets();
  drag(['Presenter'], 5000);
  await untilSent();
  // Set after the first drag has been sent, so that place stands, and the limit meets the next
  // one.
  service.cause(A, 'layerLimit', { count: 1 });
  // The phase 'move' leaves the hand on the layer, so the place that the device cannot afford is
  // still held when the cut is pressed.
  drag(['Presenter'], 300, 'move');
  await expect.poll(() => resourceNoticesAtom.get()).toHaveLength(1);

  expect([await cutScreens(), readOnAir(), toasts]).toEqual([true, PREPARED, []]);
});

// test.for hands each row over as one array, where test.each would spread it into arguments. The
// %s takes the first element.
test.for([
  ['cut', CUT, cutScreens],
  ['load', APPLY, () => loadPresetFromList(Seeded.panelTalk)],
] as const)('a hand that rests through a %s without reports does not go on with another layer', async (row) => {
  const [, endpoint, exchange] = row;
  const { service, readSent } = await startLivePresets();
  // Read before the exchange, so the hand goes on naming the old layer id afterwards, when that
  // may stand for another layer.
  const { sn, layerId, window } = shown('Keynote');
  const dragTo = (x: number, phase: 'move' | 'stop') =>
    sendLayerWindowChange({ phase, data: [{ sn, layerId, window: { ...window, x } }] });
  dragTo(10, 'move');
  await untilSent();
  // Without reports the page is not told by the device that the layers have changed, and has to
  // know it from the exchange itself.
  service.faults.add({ kind: 'dropReports', endpoint, times: 1 });
  await exchange();

  dragTo(20, 'stop');
  // Gives a wrongly sent change the time to go out, or the count below might pass too early. The
  // one request expected is the move from before the exchange.
  await untilSent();
  expect(readSent(WINDOW)).toHaveLength(1);
});

test('while a preset fades in on one screen, an edit on air on another screen shows at once', async () => {
  await startLivePresets();
  useEditorStore.setState({ loadToState: RegionFlag.PGM });
  const load = loadPresetFromList(Seeded.panelTalk);
  // Polled at short intervals because the fade is cleared as soon as the load is over.
  await expect.poll(() => Object.keys(transitionsAtom.get()), { interval: 1 }).toEqual([MAIN]);
  const { layerList } = useEditorStore.getState();
  const onWing = layerList.find(
    ({ layerIdObj }) => layerIdObj.screenGuid === LEFT_WING && layerIdObj.sceneType === RegionFlag.PGM,
  );
  // expect.unreachable throws, so a show without a layer on air on the wing fails here and not
  // further down.
  const { sn, layerId, window } = onWing ?? expect.unreachable();
  // This changes the layer list that the fade is watching. Only the screens of the load are
  // compared there, so the wing gets no transition.
  changeLayerModel([{ sn, layerId, window: { ...window, x: window.x + 10 } }]);
  expect(Object.keys(transitionsAtom.get())).toEqual([MAIN]);
  // Awaited last, since the check above means something only while the load is still running.
  expect(await load).toBe(true);
});
