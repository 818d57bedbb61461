// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { toast } from '../../../../kit/toast/toast';
import { failedReply } from '../../../api/client/serviceReply';
import { isTestItemPassed, useBenchSession } from './benchSession';
import { type ProductionTest, productionTest } from './productionTest';
import {
  judgeTest,
  noteLostDevice,
  noteLostService,
  startTest,
  stopTest,
  stopTestAtClosing,
  useTestRun,
} from './testRunner';
import { useTestStatistics } from './testStatistics';

const SN = 'SN1';

/**
 * `row` is spread last, so it can replace any default. As it stands, the row passes by itself,
 * since its `run` ends without an error.
 */
const make = (row: Partial<ProductionTest>): ProductionTest =>
  productionTest({
    key: 'fan',
    titleId: 'production-fan-name',
    stepIds: [],
    judge: 'test',
    run: async () => {},
    ...row,
  });

const readResult = () => useBenchSession.getState().results.find(({ testKey }) => testKey === 'fan');

beforeEach(() => {
  vi.useFakeTimers();
  // The store outlives a test, and the totals below are counted from zero. The runner's current
  // run outlives it too, so each test has to bring its runs to their end, or the next `startTest`
  // is turned away as `stopped`.
  useTestStatistics.setState({ total: 0, failed: 0 });
});
afterEach(() => vi.useRealTimers());

test.for([
  ['a test that comes to its end', {}, 'passed', undefined],
  ['a refused request', { run: ({ need }) => need(failedReply()) }, 'failed', expect.stringMatching(/./)],
  [
    'a reading that does not come',
    { run: ({ until }) => until(() => () => {}, Boolean, 50) },
    'failed',
    '未在规定时间内收到响应',
  ],
  [
    'a fault of the test itself',
    {
      // A plain `Error` is no `TestFailure`, so its reason is `String(error)`, with the `Error: `
      // in front.
      async run() {
        throw new Error('broken');
      },
    },
    'failed',
    'Error: broken',
  ],
] as [string, Partial<ProductionTest>, string, unknown][])('%s counts as such', async ([, row, outcome, reason]) => {
  const ended = startTest(make(row), SN);
  // Goes well past the 50 ms limit of the row whose `follow` never calls back.
  await vi.advanceTimersByTimeAsync(4000);
  expect(await ended).toBe(outcome);
  expect(useTestRun.getState()).toMatchObject({ isRunning: false, outcome });
  expect(readResult()?.reason).toEqual(reason);
  expect(isTestItemPassed(readResult() ?? { testKey: '' })).toBe(outcome === 'passed');
  expect(useTestStatistics.getState()).toMatchObject({ total: 1, failed: outcome === 'passed' ? 0 : 1 });
});

// None of these runs has called `settle`, so all three ways abort the run instead of giving a
// verdict.
test.for([
  ['the operator stops it', stopTest],
  ['the service is lost', noteLostService],
  ['the window closes', stopTestAtClosing],
] as const)('when %s, a run ends all its waiting, and what was noted last is put back first', async ([, end]) => {
  const done: string[] = [];
  const row: Partial<ProductionTest> = {
    async run({ atEnd, wait }) {
      atEnd(() => done.push('port'));
      atEnd(() => done.push('lights'));
      for (;;) {
        await wait(1000);
        done.push('tick');
      }
    },
  };
  const outcome = startTest(make(row), SN);
  // One tick comes at 1000 ms, and the end at 1500 ms falls into the second wait, which rejects
  // and so leaves the endless loop.
  await vi.advanceTimersByTimeAsync(1500);
  end();
  expect(await outcome).toBe('stopped');
  // A wait that had survived the end would add more ticks in this time. The closing window empties
  // the list of put-backs itself, so `startTest` does not run them a second time.
  await vi.advanceTimersByTimeAsync(10_000);
  expect(done).toEqual(['tick', 'lights', 'port']);
  expect(readResult()).toEqual({ testKey: 'fan' });
  expect(useTestStatistics.getState().total).toBe(0);
});

// A lost service gives only a failure found so far as the verdict. A good interim result is
// dropped, and the run counts as stopped.
test.for([
  [true, 'stopped', undefined],
  [false, 'failed', 'HDMI 1 (2)'],
] as const)(
  'a long run without faults so far, %s, has %s when the service is lost',
  async ([isGood, outcome, reason]) => {
    const ended = startTest(
      make({
        async run({ settle, wait }) {
          settle(isGood, isGood ? undefined : 'HDMI 1 (2)');
          await wait(60_000);
        },
      }),
      SN,
    );
    await vi.advanceTimersByTimeAsync(500);
    noteLostService();
    await vi.advanceTimersByTimeAsync(5000);
    expect(await ended).toBe(outcome);
    expect(readResult()?.reason).toBe(reason);
  },
);

test('only the operator passes what the operator has to watch, and only after it was all shown', async () => {
  // The wait ends at 1000 ms and the verdict opens 800 ms later. Passing at 500 and at 1100 ms is
  // therefore ignored, and at 1900 ms the run is still open but can be judged.
  const outcome = startTest(make({ judge: 'operator', run: ({ wait }) => wait(1000) }), SN);
  await vi.advanceTimersByTimeAsync(500);
  judgeTest(true);
  await vi.advanceTimersByTimeAsync(600);
  // Whoever clicks now has meant the button that was there before.
  judgeTest(true);
  await vi.advanceTimersByTimeAsync(800);
  expect(useTestRun.getState()).toMatchObject({ isRunning: true, isJudged: true });
  judgeTest(false);
  expect(await outcome).toBe('failed');
});

// Without `restartsDevice` the loss is itself the verdict. With it the loss is ignored, and the
// run goes on to its end.
test.for([
  [false, 'failed'],
  [true, 'passed'],
] as const)('a device that goes away in a test that restarts it: %s has %s', async ([restartsDevice, outcome]) => {
  const ended = startTest(make({ restartsDevice, run: ({ wait }) => wait(1000) }), SN);
  await vi.advanceTimersByTimeAsync(500);
  noteLostDevice();
  await vi.advanceTimersByTimeAsync(5000);
  expect(await ended).toBe(outcome);
});

test('the operator who leaves a test is not told that its device is lost', async () => {
  const error = vi.spyOn(toast, 'error');
  const slow = () => new Promise((resolve) => setTimeout(resolve, 1000));
  const run: ProductionTest['run'] = ({ atEnd, wait }) => {
    // Keeps the run in its putting back for a second, so that the loss is noted while the run is
    // aborted but not yet over.
    atEnd(slow);
    return wait(60_000);
  };
  const ended = startTest(make({ run }), SN);
  await vi.advanceTimersByTimeAsync(500);
  stopTest();
  noteLostDevice();
  await vi.advanceTimersByTimeAsync(5000);
  expect([await ended, error.mock.calls]).toEqual(['stopped', []]);
});

test('a run that was stopped while it waited for something slow begins nothing more, also in the next test', async () => {
  const done: string[] = [];
  const slow = () => new Promise((resolve) => setTimeout(resolve, 4000));
  const outcomes = [
    startTest(
      make({
        async run({ atEnd }) {
          await slow();
          // The run was aborted at 500 ms, and this is reached only at 4000 ms. `atEnd` then puts
          // back at once and throws, so `start` is never noted.
          atEnd(() => done.push('stop'));
          done.push('start');
        },
      }),
      SN,
    ),
  ];
  await vi.advanceTimersByTimeAsync(500);
  stopTest();
  await vi.advanceTimersByTimeAsync(5000);
  outcomes.push(
    startTest(
      make({
        async run({ untilNext }) {
          await slow();
          await untilNext();
        },
      }),
      SN,
    ),
  );
  await vi.advanceTimersByTimeAsync(500);
  stopTest();
  // A stopped run waits at most 3000 ms for its last request. After 3100 ms the next test can
  // start, while the `slow` of this one has some 400 ms left.
  await vi.advanceTimersByTimeAsync(3100);
  outcomes.push(startTest(make({ run: ({ wait }) => wait(1000) }), SN));
  // The old run reaches `untilNext` within this time. Its wait rejects at once, so it cannot set
  // `isNextAsked` in the state that now belongs to the third run.
  await vi.advanceTimersByTimeAsync(800);
  expect([done, useTestRun.getState()]).toMatchObject([['stop'], { isRunning: true, isNextAsked: false }]);
  await vi.advanceTimersByTimeAsync(5000);
  expect(await Promise.all(outcomes)).toEqual(['stopped', 'stopped', 'passed']);
});
