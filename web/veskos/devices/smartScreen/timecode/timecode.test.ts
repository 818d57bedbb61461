import { afterEach, expect, test, vi } from 'vitest';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { toastStore } from '../../../../kit/toast/toast';
import { keptTimecode } from '../../../device/reports/serviceData';
import { TimecodeRate, TimecodeSourceKind } from '../../../foundation/enums/consoleSettings';
import { timecodeLiveState, timecodeSettingsState } from '../../../foundation/stores/timecodeAtoms';
import { handleTimeRun } from './PreviewTime';
import { TIMECODE_FPS_TABLE } from './timecodeOptions';
import { captureTimecode, changeFps, changeSource, moveGenerator } from './timecodeSettings';
import { chooseCapturedTime, choosePickedRange, choosePickedTime, chooseStart, isUserBit } from './timecodeTimes';

afterEach(() => void vi.useRealTimers());

const RANGE = { startTime: '01:00:00:00', endTime: '02:00:00:00' };
const RANGE_IN_FRAMES = { startTime: '01:00:00:12', endTime: '02:00:00:07' };
const NO_RANGE = { startTime: '', endTime: '' };

test.for([
  [choosePickedTime('01:30:00', RANGE), '01:30:00:00'],
  [choosePickedTime('23:00:00', RANGE), '01:00:00:00'],
  [choosePickedTime('01:30:00', NO_RANGE), undefined],
  [chooseStart(RANGE), '01:00:00:00'],
  [chooseStart(NO_RANGE), undefined],
  [chooseCapturedTime('01:59:59:24', RANGE), '01:59:59:24'],
  [chooseCapturedTime('02:00:00:00', RANGE), undefined],
  [chooseCapturedTime('', RANGE), undefined],
  [choosePickedTime('01:00:00', RANGE_IN_FRAMES), '01:00:00:12'],
  [chooseStart(RANGE_IN_FRAMES), '01:00:00:12'],
  [chooseCapturedTime('02:00:00:06', RANGE_IN_FRAMES), '02:00:00:06'],
] as const)('the generator is sent to a time only where it may stand: case %#', ([sent, expected]) => {
  expect(sent).toBe(expected);
});

test.for([
  [['01:00:00', '03:00:00'], { startTime: '01:00:00:12', endTime: '03:00:00:00' }],
  [['00:30:00', '02:00:00'], { startTime: '00:30:00:00', endTime: '02:00:00:07' }],
  [['02:00:00', '02:00:00'], undefined],
] as const)('an end of the range that was not picked keeps its frames: %j', ([picked, expected]) => {
  expect(choosePickedRange(picked, RANGE_IN_FRAMES)).toEqual(expected);
});

test('user bits are nothing or eight hexadecimal digits', () => {
  expect(['', '00C0FFee', '00C0FFE', '00C0FFEG'].map(isUserBit)).toEqual([true, true, false, false]);
});

test.for([
  [TimecodeRate.fps25, 40, 24],
  [TimecodeRate.fps2997, 33, 29],
] as const)('at rate %i the frames are counted every %i ms up to %i, and the seconds never', ([fps, tickMs, last]) => {
  vi.useFakeTimers();
  const shown: string[] = [];
  const stop = handleTimeRun(`10:20:30:${last - 1}`, TIMECODE_FPS_TABLE[fps], (time) => shown.push(time));
  vi.advanceTimersByTime(3 * tickMs);
  expect(shown).toEqual([`10:20:30:${last}`, '10:20:30:00', '10:20:30:01']);
  stop?.();
  vi.advanceTimersByTime(1000);
  expect(shown).toHaveLength(3);
  expect(handleTimeRun('10:20:30', 25, () => {})).toBeUndefined();
});

test('a setting shows at once, and comes back with a word when it is refused', async () => {
  const { service } = await startLiveConsole();
  service.faults.add({ kind: 'sparse' });
  await keptTimecode.read();
  changeSource({ selectedSource: TimecodeSourceKind.MTC });
  expect(timecodeSettingsState.get().selectedSource).toBe(TimecodeSourceKind.MTC);
  await expect.poll(() => service.state.timecode.selectedSource).toBe(TimecodeSourceKind.MTC);
  await expect.poll(() => timecodeLiveState.get().sourceStatus).toBe(255);

  service.faults.add({ kind: 'refusal', code: 1, endpoint: 'PUT vexhub/video-station/smartscreen/timecode/fps' });
  changeFps({ fps: TimecodeRate.fps24 });
  expect(timecodeSettingsState.get().fps).toBe(TimecodeRate.fps24);
  await expect.poll(() => timecodeSettingsState.get().fps).toBe(TimecodeRate.fps25);
  expect(toastStore.getState().newest?.text).toMatch(/^Timecode: /);
});

test('a source that is chosen while the settings are read leaves the others as the console has them', async () => {
  const { service } = await startLiveConsole();
  const { fps, startTime } = service.state.timecode;
  timecodeSettingsState.set({ ...timecodeSettingsState.get(), fps: TimecodeRate.fps30, startTime: '' });
  // Without its report, nothing but the answer tells the other settings.
  service.faults.add({ kind: 'refusal', code: 1, endpoint: 'PUT vexhub/video-station/smartscreen/timecode/source' });
  const reading = keptTimecode.read();
  changeSource({ selectedSource: TimecodeSourceKind.USB });
  await reading;
  expect(timecodeSettingsState.get()).toMatchObject({ fps, startTime });
});

test.each([
  ['PUT vexhub/video-station/smartscreen/timecode/time', () => moveGenerator('00:10:00:00')],
  ['PUT vexhub/video-station/smartscreen/timecode/capture', captureTimecode],
] as const)('a running generator is not thrown back by a repetition: %s', async (endpoint, act) => {
  const { service, readSent } = await startLiveConsole();
  service.faults.add({ kind: 'cutOff', endpoint, times: 1 });
  await act();
  expect(readSent(endpoint)).toHaveLength(1);
});
