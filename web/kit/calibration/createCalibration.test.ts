/*
 * Drives a calibration against a desk made of plain functions, on a faked clock. `open` sets up
 * both and returns the calibration's methods together with ways to move the levers, to refuse a
 * hold and to read a log. That log takes the requests to the desk and the begin and end of a check
 * in one list, so that a test can compare their order. The desk answers through promises, so a
 * test lets these settle before it looks at their effect.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { type CalibrationAnswer, type CalibrationBody, createCalibration } from './createCalibration';

const FAILURE = { failure: 'The service is busy.' };
/**
 * The even steps, counted from 0, want the top and the odd ones the bottom.
 */
const STEPS = ['top', 'bottom', 'top', 'bottom', 'top', 'bottom'];

beforeEach(() => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
});

/**
 * Moving the clock by nothing still lets waiting promise callbacks run, so answers arrive while
 * the pauses of 300 and 1000 ms stay pending.
 */
const settle = () => vi.advanceTimersByTimeAsync(0);

/**
 * Opens a desk whose T-bar stands half way up. Gives what the page has asked of it, too. As many readings as `lostCount`
 * says do not tell how sensitive the levers are.
 */
async function open(answer: (body: CalibrationBody) => CalibrationAnswer = () => 'good', lostCount = 0) {
  let left = lostCount;
  const log: string[] = [];
  let on: Parameters<Parameters<typeof createCalibration>[0]['follow']>[0] | undefined;
  const position = { minValue: 0, maxValue: 100, direction: 1, percent: 0 };
  const refused = new Set<string>();
  const calibration = createCalibration(
    {
      follow(handlers) {
        on = handlers;
        return () => {
          on = undefined;
        };
      },
      readPositions: async () => [
        { ...position, index: 0, mapValue: 50 },
        { ...position, index: 3, mapValue: 25 },
      ],
      // With a `lostCount` of 1 the reading on opening gives nothing, and the one that a check
      // begins with gives 3. Lever 3 is not listed, so its level falls back to 5.
      readSensitivities: async () => (left-- > 0 ? undefined : [{ index: 0, tolerance: 3 }]),
      async calibrate(body) {
        log.push([body.signal, body.id, body.tolerance].join(' '));
        return answer(body);
      },
      async holdLevers(isHeld) {
        const wish = isHeld ? 'hold' : 'free';
        // The wish is logged before a refusal is looked up, so a refused hold shows in the log as
        // well.
        log.push(wish);
        return refused.has(wish) ? FAILURE : 'good';
      },
    },
    (isChecking) => log.push(isChecking ? 'check begins' : 'check ends'),
  );
  const close = calibration.open();
  await settle();
  const read = () => calibration.store.getState();
  const moveTbar = (mapValue: number) => on?.tbar({ ...position, index: 0, mapValue });
  const push = (lever: number, percent: number) => on?.push(lever, percent);
  async function run(): Promise<void> {
    calibration.start();
    for (const _step of STEPS) {
      await settle();
      calibration.takeStep();
    }
    await settle();
  }
  return { ...calibration, close, read, moveTbar, push, run, log, refused };
}

test('a check holds the levers, goes through its six steps and lets the levers go', async () => {
  const { run, log, read } = await open();
  await run();
  expect(log).toEqual([
    ...['check begins', 'hold', 'start 0 3'],
    ...STEPS.map((signal) => `${signal} 0 3`),
    ...['check ends', 'free'],
  ]);
  expect(read()).toMatchObject({ isFinished: true, isChecking: false, step: 6, notice: undefined });
});

test('a check that begins before it is known how sensitive the lever is leaves that as it is', async () => {
  // The state still holds the fallback level 5 when the check starts. Its steps wait for the
  // check's own reading, so they carry 3 although `takeStep` follows at once.
  const { start, takeStep, log } = await open(undefined, 1);
  start();
  takeStep();
  await settle();
  expect(log).toEqual(['check begins', 'hold', 'start 0 3', 'top 0 3']);
});

test.for(['abnormal', FAILURE] as const)('a check with a step that went wrong is never finished: %o', async (wrong) => {
  let count = 0;
  // The count reaches 2 at the third step, which is the second `top`. In the second run it goes
  // from 4 to 6, so no step goes wrong.
  const { run, log, read } = await open(({ signal }) => (signal === 'top' && ++count === 2 ? wrong : 'good'));
  await run();
  // A wrong step does not break off the check. Later good answers clear the notice, but the fault
  // stays until the next start.
  expect(read()).toMatchObject({ isFinished: false, isChecking: false, step: 6, fault: wrong });
  expect(log.slice(-2)).toEqual(['check ends', 'free']);
  await run();
  expect(read()).toMatchObject({ isFinished: true, fault: undefined });
});

test('a check ends at once when the levers cannot be held, or when it does not start', async () => {
  const unheld = await open();
  unheld.refused.add('hold');
  unheld.start();
  await settle();
  expect(unheld.read()).toMatchObject({ isChecking: false, step: undefined, notice: FAILURE, fault: FAILURE });

  const unstarted = await open(({ signal }) => (signal === 'start' ? FAILURE : 'good'));
  unstarted.start();
  await settle();
  expect(unstarted.read()).toMatchObject({ isChecking: false, step: undefined, notice: FAILURE });
  expect(unstarted.log.at(-1)).toBe('free');
});

test('another lever is chosen only while none is checked, and is shown as the desk reads it', async () => {
  const { choose, start, read, close, log } = await open();
  start();
  choose(3);
  // The T-bar at 50 of 100 is drawn at 80 of 160 pixels.
  expect(read()).toMatchObject({ lever: 0, bottomPos: 80, step: 0, notice: 'inProgress' });
  close();
  expect(log.slice(-2)).toEqual(['check ends', 'free']);

  const other = await open();
  await other.run();
  other.choose(3);
  await settle();
  expect(other.read()).toMatchObject({ lever: 3, bottomPos: 40, sensitivity: 5, isFinished: false, step: undefined });
  // Neither movement belongs to lever 3, so the picture stays at 25 of 100, which is 40 pixels.
  other.push(2, 100);
  other.moveTbar(100);
  expect(other.read().bottomPos).toBe(40);
  other.push(3, 75);
  expect(other.read().bottomPos).toBe(120);
});

test('the lights of a T-bar that rests at its end go out', async () => {
  const { moveTbar, read } = await open();
  moveTbar(99);
  moveTbar(100);
  expect(read()).toMatchObject({ lightPosition: 12, bottomPos: 160 });
  await vi.advanceTimersByTimeAsync(999);
  // Leaving the end one millisecond early cancels the timer. At 98 of 100, floor(0.98 * 11) + 1
  // gives 11 lights, and these stay lit.
  moveTbar(98);
  await vi.advanceTimersByTimeAsync(1000);
  expect(read().lightPosition).toBe(11);
  moveTbar(100);
  await vi.advanceTimersByTimeAsync(1000);
  expect(read().lightPosition).toBe(0);
});

test('a sensitivity goes out once the slider rests, and goes back when it is refused', async () => {
  const { setSensitivity, read, log } = await open(({ tolerance }) => (tolerance === 1 ? FAILURE : 'good'));
  setSensitivity(4);
  // This replaces the 4 within the pause, so only the 2 is sent.
  setSensitivity(2);
  await vi.advanceTimersByTimeAsync(300);
  setSensitivity(1);
  expect(read().sensitivity).toBe(1);
  await vi.advanceTimersByTimeAsync(300);
  // The desk has taken the 2, which makes it the level to return to.
  expect(read()).toMatchObject({ sensitivity: 2, notice: FAILURE });
  expect(log).toEqual(['tolerance 0 2', 'tolerance 0 1']);
});
