/*
 * Checks how the shown clock and the clock of the console stay in step, and the conversion between
 * a moment and what a clock in a zone shows. The conversions are tested as pure functions, while
 * the other tests run against a live console whose answers can be refused, delayed or lost. There
 * a change goes out through setConsoleClock, and a later readConsoleClock replaces the page's
 * estimate with what the console really has.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { consoleClockAtom, fromWallTime, readConsoleClock, setConsoleClock, toWallTime } from './consoleClock';

// Each row is tried in both directions. Shanghai is eight hours ahead, so 07:30 on 1 January is
// 23:30 UTC of the year before. The New York row falls on the day summer time ends, and noon is
// already five hours behind UTC.
test.for([
  ['Asia/Shanghai', '2026-01-01', '07:30:00', '2025-12-31T23:30:00Z'],
  ['Europe/Berlin', '2026-07-01', '00:15:00', '2026-06-30T22:15:00Z'],
  ['America/New_York', '2026-11-01', '12:00:00', '2026-11-01T17:00:00Z'],
] as const)('a clock in %s shows %s %s', ([zone, date, time, moment]) => {
  expect(toWallTime(Date.parse(moment), zone)).toEqual({ date, time });
  expect(fromWallTime({ date, time }, zone)).toBe(Date.parse(moment));
});

// Berlin jumps from 02:00 to 03:00 at 01:00 UTC. The first guess takes off two hours and gives
// 00:30 UTC, where the zone is only one hour ahead. The second gives 01:30 UTC, the third 00:30
// UTC again, and the later of the last two shows 03:30.
test('an hour that summer time leaves out is an hour later', () => {
  const moment = fromWallTime({ date: '2026-03-29', time: '02:30:00' }, 'Europe/Berlin');
  expect(toWallTime(moment, 'Europe/Berlin').time).toBe('03:30:00');
});

test('a change of the clock counts at once for the next one, and no longer when it is refused', async () => {
  const { service } = await startLiveConsole();
  // The atom must hold a clock first, since setConsoleClock shows a change at once only if there
  // is one to change.
  await readConsoleClock();
  const readZone = () => consoleClockAtom.get()?.timeZone;
  const before = readZone();

  // The reading notes the atom before it waits, and the change replaces the atom before its own
  // first wait. So the reading finds another value when its answer comes, and drops that answer.
  const reading = readConsoleClock();
  const change = setConsoleClock({ timeZone: 'Asia/Tokyo' });
  await reading;
  expect(readZone(), 'an answer from before the change').toBe('Asia/Tokyo');
  await change;
  await readConsoleClock();
  expect([before, readZone()]).toEqual([expect.not.stringMatching('Asia/Tokyo'), 'Asia/Tokyo']);

  // The refused zone is shown for a moment all the same. It is the reading after it that brings
  // Tokyo back.
  service.faults.add({ kind: 'refusal', code: 1, endpoint: 'PUT vexhub/video-station/system/datetime' });
  await setConsoleClock({ timeZone: 'Europe/Berlin' });
  await readConsoleClock();
  expect(readZone()).toBe('Asia/Tokyo');
});

test('of two quick changes the console keeps the last', async () => {
  const { service } = await startLiveConsole();
  await readConsoleClock();
  const endpoint = 'PUT vexhub/video-station/system/datetime';
  // Only the first request is slow. If the changes were not sent in turn, Tokyo would arrive after
  // Berlin and win.
  service.faults.add({ kind: 'delay', endpoint, delayMs: 100, times: 1 });
  const change = (timeZone: string) => setConsoleClock({ timeZone }).then(readConsoleClock);
  await Promise.all(['Asia/Tokyo', 'Europe/Berlin'].map(change));
  expect(consoleClockAtom.get()?.timeZone).toBe('Europe/Berlin');
});

test('a date or time that another console has set stays when only the other of them is set', async () => {
  const { other } = await startLiveConsole();
  await setConsoleClock({ timeZone: 'Asia/Tokyo' });
  await readConsoleClock();
  const setElsewhere = (date: string, time: string) =>
    other('PUT vexhub/video-station/system/datetime', {
      body: { timestamp: fromWallTime({ date, time }, 'Asia/Tokyo') },
    });
  // Only the hour is compared, as the clock runs on between the change and the reading.
  const readWall = async () => {
    await readConsoleClock();
    const { aheadMs = 0, timeZone = '' } = consoleClockAtom.get() ?? {};
    const { date, time } = toWallTime(Date.now() + aheadMs, timeZone);
    return `${date} ${time.slice(0, 2)}`;
  };

  // This page has not read the new date. It is kept because setConsoleClock reads the console
  // again before it sends, and replaces only the time in that answer.
  setElsewhere('2030-03-01', '05:10:00');
  await setConsoleClock({ time: '09:10:00' });
  expect(await readWall()).toBe('2030-03-01 09');
  setElsewhere('2030-03-01', '17:10:00');
  await setConsoleClock({ date: '2030-04-01' });
  expect(await readWall()).toBe('2030-04-01 17');
});

test('a new time is right also when its answer is lost on the computer whose clock it has set', async () => {
  const { service, loseAnswer } = await startLiveConsole();
  await setConsoleClock({ timeZone: 'Asia/Tokyo' });
  await setConsoleClock({ date: '2030-03-01' });
  const readAheadMs = () => service.state.consoleSystem.clock.offsetMs;
  const readRealNow = Date.now;
  // Once the console has taken the new time, the clock of the page jumps along with it, by years
  // here. The repeated try must still add only the time really waited, which is why that is
  // measured with performance.now.
  loseAnswer('PUT vexhub/video-station/system/datetime', () => {
    const aheadMs = readAheadMs();
    vi.spyOn(Date, 'now').mockImplementation(() => readRealNow() + aheadMs);
  });
  onTestFinished(() => void vi.restoreAllMocks());
  await setConsoleClock({ time: '09:10:00' });
  expect(toWallTime(readRealNow() + readAheadMs(), 'Asia/Tokyo')).toMatchObject({
    date: '2030-03-01',
    time: expect.stringMatching(/^09:10/),
  });
});
