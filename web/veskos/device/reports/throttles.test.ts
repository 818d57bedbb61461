/*
 * Checks on a fake clock which reports the dispatcher passes on, and when. The table rows play
 * arrivals at set times and compare the order and moment of each passing. The last test calls the
 * dispatcher directly, without moving the clock between reports.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { DeviceReport } from '../../../common/frames/index';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { createDeviceReportDispatcher } from './throttles';

/**
 * The first two are throttled for 500 ms, `CAPTURE` for 1000 ms by picture, and `BASE_INFO` not at
 * all.
 */
const {
  upgradeProgressTag: UPGRADE,
  layerModeSwitchTag: EXPORT,
  snapshotProgressTag: CAPTURE,
  deviceBaseInfoTag: BASE_INFO,
} = DeviceReportTag;

type Arrival = [atMs: number, tag: number, sn: string, pictureId?: number];

// Starting at 0 makes `Date.now()` the time since the test began.
beforeEach(() => void vi.useFakeTimers({ now: 0 }));
afterEach(() => void vi.useRealTimers());

const toReport = ([atMs, tag, sn, pictureId]: Arrival) =>
  ({ tag, header: { sn }, data: { atMs, pictureId } }) as DeviceReport;

// biome-ignore format: a table
test.each<[string, Arrival[], string[]]>([
  ['the first goes at once and the newest when the interval is over',
    [[0, UPGRADE, 'A'], [100, UPGRADE, 'A'], [400, UPGRADE, 'A'], [600, UPGRADE, 'A'], [3000, UPGRADE, 'A']],
    ['A 0>0', 'A 400>500', 'A 600>1000', 'A 3000>3000']],
  ['devices and tags do not hold each other back',
    [[0, UPGRADE, 'A'], [10, UPGRADE, 'B'], [20, EXPORT, 'A'], [30, UPGRADE, 'A'], [40, UPGRADE, 'B']],
    ['A 0>0', 'B 10>10', 'A 20>20', 'A 30>500', 'B 40>510']],
  ['a held body keeps the device that sent it',
    [[0, CAPTURE, 'A', 1], [10, CAPTURE, 'A', 2], [500, CAPTURE, 'A', 1], [700, CAPTURE, 'A', 1], [800, CAPTURE, 'B', 1]],
    ['A 0>0', 'A 10>10', 'B 800>800', 'A 700>1000']],
  ['a body without its key and a tag without a throttle are never held',
    [[0, CAPTURE, 'A'], [1, CAPTURE, 'A'], [2, BASE_INFO, 'A'], [3, BASE_INFO, 'A']],
    ['A 0>0', 'A 1>1', 'A 2>2', 'A 3>3']],
])('%s', (_name, arrivals, expected) => {
  const sent: string[] = [];
  // In the first row, 100 is held and then replaced by 400, which leaves when the interval ends:
  // `A 400>500`.
  const { report } = createDeviceReportDispatcher(({ header, data }) =>
    sent.push(`${header.sn} ${(data as { atMs: number }).atMs}>${Date.now()}`),
  );
  for (const arrival of arrivals) setTimeout(() => report(toReport(arrival)), arrival[0]);
  vi.runAllTimers();
  expect(sent).toEqual(expected);
});

test('what was held is dropped by clearing, and the next report goes at once', () => {
  const send = vi.fn();
  const { report, clearPendingData } = createDeviceReportDispatcher(send);
  // The clock stands still here, so 1 goes out and 2 is held.
  for (const atMs of [1, 2]) report(toReport([atMs, UPGRADE, 'A']));
  clearPendingData();
  report(toReport([3, UPGRADE, 'A']));
  // If 2 were still held, it would come out now.
  vi.runAllTimers();
  expect(send.mock.calls.map(([{ data }]) => data.atMs)).toEqual([1, 3]);
});
