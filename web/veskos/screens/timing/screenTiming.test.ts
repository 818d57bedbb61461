/*
 * Checks how a new timing travels from the page to the two simulated devices A and B: it is judged
 * first, then the operator is asked, then it is sent, and a toast tells the result. Each test
 * starts its own live screens and upsets them through injected faults, ended terms or commands
 * from elsewhere. Stores catch up after a call has resolved, so most results are polled. The
 * mocked question outlives each test, so later tests that count its calls clear it first.
 */
import { expect, test, vi } from 'vitest';
import { SimulatedService } from '../../../../simulator/SimulatedService';
import { findScreen, startLiveScreens } from '../../../../tests/support/liveScreens';
import { readShare } from '../../../../tests/support/readShare';
import { A, B, MAIN } from '../../../../tests/support/showBench';
import { askOperator } from '../../api/changes/askOperator';
import { endTerm } from '../../api/stores/terms';
import { isOnAll } from '../../device/screenRules/commonState';
import { findInterface } from '../../device/timing/connectorLabel';
import type { TimingChoice } from '../../device/timing/timingChoice';
import { ColorSpace } from '../../foundation/enums/colour';
import { DeviceOnlineState } from '../../foundation/enums/device';
import { EdgeFusionMode, EdgeSide, OnOff } from '../../foundation/enums/screen';
import { AssessCheckResult } from '../../foundation/enums/source';
import { EdidTimingStandard, InterlaceMode, TimingSelect } from '../../foundation/enums/timing';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { placeOutput } from '../editor/moveOutputs';
import { changeOutputs, deleteOutputs, type OutputChange } from '../mosaic/changeOutputs';
import { applyScreenTiming } from './applyScreenTiming';
import { mayInterrupt } from './mayInterrupt';
import { checkScreenColorMaxBandwidth, isScreenColourCarried } from './screenBandwidth';

// Vitest hoists these mocks above the imports, so the modules loaded above already get the
// replacements.
vi.mock('../../foundation/logging/logger');
// The operator agrees unless a test queues another answer with a "Once" method, which is used up
// by a single call.
vi.mock('../../api/changes/askOperator', () => ({ askOperator: vi.fn(async () => true) }));

const ASSESSMENT = 'POST vexhub/system/auxiliary/assess/screen-thumb-timing';
const ULTRA_HD = { width: 3840, height: 2160, frame: 60 };

function getMain() {
  const screen = findScreen(MAIN);
  if (!screen) throw new Error('There is no main screen.');
  return screen;
}

/**
 * Needs running live screens, for the detailed timing is copied from what the main screen holds
 * now. Only its refresh follows the size: a frame of 50 gives a refresh of 50, and the other
 * fields stay. Without a share the helper fails at once.
 */
function toChoice(size: typeof ULTRA_HD, select = TimingSelect.presetThumbTiming): TimingChoice {
  const scan = { interlaced: InterlaceMode.LineByLine, standardType: EdidTimingStandard.CEA };
  const { timing } = readShare(getMain()) ?? expect.unreachable();
  return { select, resolution: '', thumbTiming: { ...size, ...scan }, timing: { ...timing, refresh: size.frame } };
}

test('a timing reaches every output of a screen, and whatever refuses it is told', async () => {
  const { service, toasts, device } = await startLiveScreens();
  const apply = (choice: TimingChoice) => applyScreenTiming(getMain(), choice);
  // The order is A, then B, and the expected lists below depend on it.
  const readHeld = () => [A, B].map((sn) => findInterface(sn, 101)?.actualThumbTiming);
  const lastToast = () => toasts.at(-1);

  // Each fault with one use is spent by the next matching request, so it must be added directly
  // before the call that should meet it. This one answers with a bad verdict; the next one refuses
  // the assessment itself, and its message reaches the toast.
  service.faults.add({ kind: 'verdict', endpoint: ASSESSMENT, state: AssessCheckResult.resourceOverLimit, times: 1 });
  expect([await apply(toChoice(ULTRA_HD)), lastToast()]).toEqual([false, expect.stringContaining('resources')]);
  service.faults.add({ kind: 'refusal', endpoint: ASSESSMENT, code: 4711, message: 'no room', times: 1 });
  expect([await apply(toChoice(ULTRA_HD)), lastToast()]).toEqual([false, expect.stringContaining('no room')]);
  // Both failures came from the assessment, which precedes the question, so the operator must not
  // have been disturbed yet.
  expect(askOperator).not.toHaveBeenCalled();
  vi.mocked(askOperator).mockResolvedValueOnce(false);
  expect(await apply(toChoice(ULTRA_HD))).toBe(false);
  expect(askOperator).toHaveBeenCalledOnce();
  // A width still at 1920 shows that nothing was sent after the operator said no.
  expect(device(A).interfaceList.find(({ interfaceId }) => interfaceId === 101)?.actualThumbTiming.width).toBe(1920);

  // The one request is for both devices, so neither is named.
  service.faults.add({ kind: 'refusal', endpoint: 'PUT screen/thumb-timing', code: 4711, message: 'no', times: 1 });
  expect([await apply(toChoice(ULTRA_HD)), lastToast()]).toEqual([false, expect.not.stringContaining('Stage')]);

  expect([await apply(toChoice(ULTRA_HD)), lastToast()]).toEqual([true, 'Set successfully.']);
  await expect.poll(readHeld).toMatchObject([ULTRA_HD, ULTRA_HD]);
  // Two outputs of 3840 side by side give 7680, so the mosaic has followed the new timing too.
  await expect.poll(() => getMain().mosaic.window).toMatchObject({ width: 7680, height: 2160 });

  // A full timing is sent to each device by itself, so one of them may refuse.
  service.faults.add({ kind: 'refusal', endpoint: 'PUT interface/preset-timing', sn: B, code: 4711, times: 1 });
  const slower = toChoice({ ...ULTRA_HD, frame: 50 }, TimingSelect.presetTiming);
  expect([await apply(slower), lastToast()]).toEqual([false, expect.stringContaining('Stage right')]);
  // A took the 50, while B refused and keeps the 60 from the success above.
  await expect.poll(() => readHeld().map((timing) => timing?.frame)).toEqual([50, 60]);
  await expect.poll(() => readShare(getMain())?.timingSelect.select).toBe(TimingSelect.presetTiming);
});

// Each device is dead in one run, so the result cannot hang on which of the two comes first.
test.each([A, B])(
  'a timing reaches the rest of a wall of which %s is dead, and the page names that device',
  async (dead) => {
    const { service, toasts } = await startLiveScreens();
    service.cause(dead, 'condition', { online: DeviceOnlineState.offline });
    // The page must have learned of the loss first, or the timing would be applied while the
    // device still counts as online.
    await expect.poll(() => readDeviceBaseInfo(dead)?.online).toBe(DeviceOnlineState.offline);
    const rest = dead === A ? B : A;
    // Both ways of sending are tried: one request for both devices, then one for each. The frame
    // changes from 60 to 50, so the second poll cannot be met by the first timing.
    for (const [frame, select] of [
      [60, TimingSelect.presetThumbTiming],
      [50, TimingSelect.presetTiming],
    ] as const) {
      expect(await applyScreenTiming(getMain(), toChoice({ ...ULTRA_HD, frame }, select))).toBe(true);
      await expect.poll(() => findInterface(rest, 101)?.actualThumbTiming.frame).toBe(frame);
    }
    const name = readDeviceBaseInfo(dead)?.deviceName;
    // Exactly one toast names the dead device, although two timings were applied.
    expect(toasts.filter((text) => text.includes(`${name}`))).toEqual([expect.stringContaining('did not follow')]);
  },
);

test('a timing that one of two devices has not taken is told with its name, though both use the same id', async () => {
  const { service, answer, device, toasts } = await startLiveScreens();
  answer.mockImplementation(async (command) => {
    // Going through the prototype runs the real answer for all other commands, with the service as
    // its receiver.
    if (command.name !== 'PUT screen/thumb-timing') return SimulatedService.prototype.answer.call(service, command);
    service.happen(({ getDevice }) => {
      const taken = getDevice(A).interfaceList.find(({ interfaceId }) => interfaceId === 101);
      Object.assign(taken?.presetThumbTiming ?? {}, ULTRA_HD);
    });
    // The reply succeeds as a whole but lists a failed interface by id alone. Since only A was
    // changed above, the page has to work out that B is meant.
    return { reply: { code: 0, message: '', data: [{ failType: 0, interfaceId: 101 }] } };
  });
  // If B had no interface 101, the id would already tell the devices apart and the test would
  // prove nothing.
  expect(device(B).interfaceList.some(({ interfaceId }) => interfaceId === 101)).toBe(true);
  expect(await applyScreenTiming(getMain(), toChoice(ULTRA_HD))).toBe(false);
  expect(toasts.at(-1)).toMatch(/^Stage right: /);
});

test.each([
  ['another device', 'another', true],
  ['a device of its screen', B, false],
])('a timing is sent after its question only if what has ended meanwhile is %s', async (_, sn, isSent) => {
  await startLiveScreens();
  // The term ends while the question is open, and the answer is still yes, so only the ended term
  // can stop the sending.
  vi.mocked(askOperator).mockImplementationOnce(async () => {
    endTerm(sn);
    return true;
  });
  expect(await applyScreenTiming(getMain(), toChoice(ULTRA_HD))).toBe(isSent);
});

test('a timing that is still judged when its project ends is not asked about', async () => {
  const { service, readSent } = await startLiveScreens();
  vi.mocked(askOperator).mockClear();
  service.faults.add({ kind: 'delay', delayMs: 200, endpoint: ASSESSMENT, times: 1 });
  const applying = applyScreenTiming(getMain(), toChoice(ULTRA_HD));
  // The assessment must be under way before the term ends; the delay of 200 ms keeps it open long
  // enough.
  await expect.poll(() => readSent(ASSESSMENT)).toHaveLength(1);
  endTerm('');
  // The list is built from left to right, so the calls are read only after the timing has settled.
  expect([await applying, vi.mocked(askOperator).mock.calls]).toEqual([false, []]);
});

test('colours that an output cannot carry are withheld, with the name of each such output', async () => {
  const { service, toasts } = await startLiveScreens();
  await applyScreenTiming(getMain(), toChoice(ULTRA_HD));
  await expect.poll(() => readShare(getMain())?.thumbTiming.width).toBe(3840);
  await expect.poll(() => getMain().mosaic.window.width).toBe(7680);
  // Drops the toast of the timing set above, so that only those about colours are compared.
  toasts.length = 0;

  expect(await isScreenColourCarried(getMain(), { tag: 'colorDepth', value: 12 })).toBe(false);
  expect(toasts).toEqual(['Stage left', 'Stage right'].map((name) => expect.stringContaining(`${name} OUT 1-1 HDMI`)));
  expect(await checkScreenColorMaxBandwidth(getMain(), { tagName: 'colorDepth', val: 10 })).toBe(true);
  expect(await isScreenColourCarried(getMain(), { tag: 'colorSpace', value: ColorSpace.YCbCr422 })).toBe(true);

  // Without a number of uses this refusal lasts. A check that gives no verdict withholds nothing:
  // the 12 bits refused above now pass.
  service.faults.add({ kind: 'refusal', endpoint: 'POST vexhub/interface/thumbtiming-check', code: 4711 });
  expect(await isScreenColourCarried(getMain(), { tag: 'colorDepth', value: 12 })).toBe(true);
});

test('a timing that an output cannot carry in its new colours is refused before any question', async () => {
  const { other, toasts } = await startLiveScreens();
  const { screenId } = getMain();
  // Only A gets 12 bits, which is why a single toast is expected at the end.
  other('PUT screen/color-depth', { sn: A, body: [{ screenId, colorDepth: { preset: 12 } }] });
  await expect.poll(() => findInterface(A, 101)?.colorDepth.preset).toBe(12);
  vi.mocked(askOperator).mockClear();
  expect(await applyScreenTiming(getMain(), toChoice(ULTRA_HD))).toBe(false);
  expect(askOperator).not.toHaveBeenCalled();
  expect(toasts).toEqual([expect.stringContaining('OUT 1-1')]);
});

test('the members of a group get their timing together', async () => {
  const { other, toasts } = await startLiveScreens();
  other('POST vexhub/screen/super-create', { body: { guidList: [`${A}-2`, `${B}-2`], name: 'Wings' } });
  // The timing goes to the members of the group, so both must be listed before it is applied.
  await expect.poll(() => findScreen('super-1')?.normalScreenList).toHaveLength(2);
  const group = findScreen('super-1');
  if (!group) throw new Error('There is no group.');
  expect([await applyScreenTiming(group, toChoice(ULTRA_HD)), toasts.at(-1)]).toEqual([true, 'Set successfully.']);
  await expect
    .poll(() => [A, B].map((sn) => findInterface(sn, 102)?.actualThumbTiming))
    .toMatchObject([ULTRA_HD, ULTRA_HD]);
});

test('only a screen that the audience sees may lose its picture no sooner than after a question', async () => {
  const { other } = await startLiveScreens();
  // Clearing forgets the earlier calls but keeps the default yes, which applies again after this
  // one no.
  vi.mocked(askOperator).mockClear().mockResolvedValueOnce(false);
  expect(await mayInterrupt(getMain())).toBe(false);
  expect(askOperator).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ names: ['Main'] }));
  other('POST vexhub/screen/ftb', { body: { screenGuidList: [MAIN], ftb: { enable: 1, time: 0 } } });
  await expect.poll(() => isOnAll(getMain(), ({ ftb }) => ftb.enable)).toBe(true);
  expect(await mayInterrupt(getMain())).toBe(true);
});

test('a blended screen fades as far as before with a new timing, but no more where a neighbour has left', async () => {
  const { other, device } = await startLiveScreens();
  other('POST vexhub/screen/edge-fusion-mode', {
    body: [{ guid: MAIN, enable: OnOff.on, mode: EdgeFusionMode.basic }],
  });
  await expect.poll(() => isOnAll(getMain(), ({ edgeFusion }) => edgeFusion.enable)).toBe(true);
  // A missing screen or output gives undefined, so an empty list can only mean an output without
  // fades.
  const readWidths = () =>
    device(A)
      .screenList.find(({ guid }) => guid === MAIN)
      ?.mosaic.outputs[0]?.feather.map(({ width }) => width);
  const feather = [{ type: EdgeSide.right, enable: OnOff.on, gamma: 22, width: 90 }];
  // The right output starts at 1740 instead of 1920, so the two overlap by 180, and the left one
  // fades over 90 of that.
  const blend: OutputChange = ([left, right]) =>
    left && right ? [{ ...left, feather }, placeOutput(right, { x: 1740 })] : [];
  expect(await changeOutputs(MAIN, blend, { cause: 'overlap' })).toBe(true);
  expect(await applyScreenTiming(getMain(), toChoice({ width: 1280, height: 720, frame: 60 }))).toBe(true);
  // The fade keeps its share of the width: 90 of 1920 becomes 60 of 1280.
  await expect.poll(readWidths).toEqual([60]);

  expect(await deleteOutputs(MAIN, [`${B}_101`])).toBe(true);
  // With B's output gone there is nothing left to blend into, so the fade is removed, not merely
  // resized.
  expect(readWidths()).toEqual([]);
});
