/*
 * Runs the board tests against a simulated device, first sound and then with one fault at a time.
 * The operator's part is played by a subscription to the test run, so the tests that wait for a
 * person also finish by themselves.
 */
import { expect, test, vi } from 'vitest';
import type { BoardPart } from '../../../../../simulator/model/bench/boardTests';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { A } from '../../../../../tests/support/showBench';
import { confirmNextStep, judgeTest, startTest, useTestRun } from '../runner/testRunner';
import { BOARD_TESTS, DEVICE_AUTO_TESTS } from './boardTests';

// There is no browser window here, so code that asks for one gets the global object.
vi.stubGlobal('window', globalThis);

/** Runs a test, as an operator who goes on and finds everything good to look at. */
async function run(key: string): Promise<string | undefined> {
  const row = BOARD_TESTS.find((one) => one.key === key) ?? expect.unreachable();
  // The confirmation is put off to a microtask, so that it comes after the store has finished
  // telling its listeners. The check of isEnding keeps a run that is already closing from being
  // judged again.
  const stop = useTestRun.subscribe(({ isNextAsked, isJudged, isEnding }) => {
    if (isNextAsked) queueMicrotask(confirmNextStep);
    if (isJudged && !isEnding) judgeTest(true);
  });
  const outcome = await startTest(row, A);
  stop();
  const { reason } = useTestRun.getState();
  // Outcome and reason have to agree: a failed test must say why, and a passed one must leave no
  // reason behind.
  expect(outcome).toBe(reason ? 'failed' : 'passed');
  return reason;
}

/**
 * Places count from 0, whereas slot names may count from 1: place 3 of the video links is reported
 * as IN 4.
 */
const FAULTS: readonly (readonly [key: string, part: BoardPart, place: number, reason: string])[] = [
  ['linkStatus', 'connector', 2, 'Connector check failed. IN 1-2'],
  ['testCommunicationStatus', 'ddr', 1, '[DDR][Slot IN 2] Abnormal, status code 7'],
  ['testCommunicationStatus', 'lvds', 0, '[LVDS][Input IN 1][Slot 0] Abnormal, status code 7'],
  ['fanDetection', 'fan', 2, 'Fan 2, step level 1: Abnormal speed'],
  ['emmcLifeTest', 'emmc', 0, '95 % of the EMMC lifespan used'],
  ['videoLinkDetection', 'videoLink', 3, 'IN 4'],
  ['cxpLinkDetection', 'cxpLink', 0, 'The CXP link is abnormal.'],
  ['boardSelfCheck', 'chip', 1, '[1][FPGA] Abnormal'],
];

test('every test of the boards passes on a sound device, and finds the fault that it looks for', async () => {
  const { service } = await startLiveConsole();
  for (const { key } of BOARD_TESTS) expect(await run(key), key).toBeUndefined();
  expect(service.state.devices[A]?.bench.isTestProgram).toBe(true);
  // Each fault is mended with status 0 before the next is caused, so no reason can stem from an
  // earlier one.
  for (const [key, part, place, reason] of FAULTS) {
    service.cause(A, 'boardPart', { part, place, status: 7 });
    expect(await run(key)).toContain(reason);
    service.cause(A, 'boardPart', { part, place, status: 0 });
  }
});

test('a whole device keeps its program and its links', () => {
  const left = BOARD_TESTS.filter((one) => !DEVICE_AUTO_TESTS.includes(one)).map(({ key }) => key);
  expect(left).toEqual(['deviceMode', 'modeChange', 'cxpLinkDetection']);
});
