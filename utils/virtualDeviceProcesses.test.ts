/*
 * Plays the ending of device servers with fake tools and a hand-driven clock, so no real process
 * gets a signal. Servers enter by the registry, by a followed fake process or by a printed process
 * list, and the tests check which are ended, in what order and after how long. The registry and
 * the sets of running and ended process ids outlive a test, so each test has to leave them fit for
 * the next.
 */
import type { ChildProcess } from 'node:child_process';
import { EventEmitter } from 'node:events';
import { afterEach, expect, test, vi } from 'vitest';
import {
  getLaunchedVirtualDevices,
  mergeRendererVirtualDevices,
  registerLaunchedVirtualDevice,
} from '../core/virtualDeviceRegistry';
import { createFakeTools } from '../tests/support/fakeTools';
import { ManualClock } from '../tests/support/ManualClock';
import { followServerProcess, killLaunchedVirtualDeviceProcesses, waitForServersToEnd } from './virtualDeviceProcesses';

/**
 * This empties the registry, but a followed server stays listed as running until it emits `exit`.
 */
const clean = () =>
  killLaunchedVirtualDeviceProcesses(undefined, {
    ...createFakeTools('win32', { taskkill: '' }),
    clock: new ManualClock(),
  });
afterEach(clean);

const launch = (sn: string, childPid?: number) =>
  registerLaunchedVirtualDevice({ sn, childPid, port: 1, connectUrl: 'http://a', serverDirName: 'bxserver' }, 5);

/**
 * The first path holds a space, and port 8080 contains "80". The editor in the last line names a
 * server and "80", yet lacks the `--args {` or `-s {` that marks a server.
 */
const SERVERS = `
  10 /Library/Application Support/Vesko/bxserver/exec/a/bxserver --args {"sn":"80","port":8080}
  11 node /opt/veskoserver -s {"sn":"VD-80"}
  12 vim bxserver 80`;

test('servers end by their process, else by their serial number as a whole word', async () => {
  const { tools, ran } = createFakeTools('linux', { ps: SERVERS });
  const alive = new Set([10, 11]);
  // Process 9 is not in the set, so its first signal throws ESRCH. That gives "missing" and leads
  // on to the search by command line.
  vi.mocked(tools.kill).mockImplementation((pid, signal) => {
    if (!alive.has(pid)) throw Object.assign(new Error('kill ESRCH'), { code: 'ESRCH' });
    // The first process stays when it is asked politely, and has to be killed.
    if (signal === 'SIGKILL' || (signal === 'SIGTERM' && pid !== 10)) alive.delete(pid);
  });
  launch('80', 9);
  launch('VD-80');
  const clock = new ManualClock();
  // Awaiting this here would hang, since its pauses end only when the clock is advanced.
  const killed = killLaunchedVirtualDeviceProcesses(undefined, { tools, clock });
  // Covers the longest path: 3000 ms for both found servers to close by themselves, then 1000 ms
  // for process 10 after SIGTERM.
  await clock.advance(5000);
  expect((await killed).map(({ pid, source, status }) => `${pid} ${source} ${status}`)).toEqual([
    '9 childPid missing',
    '10 commandLine killed',
    '11 commandLine killed',
  ]);
  // One `ps` run serves both devices.
  expect([alive.size, ran.length, getLaunchedVirtualDevices()]).toEqual([0, 1, []]);
});

test('a server of an earlier shell that still saves its show is not killed', async () => {
  const { tools } = createFakeTools('linux', { ps: SERVERS });
  const clock = new ManualClock();
  let isSaving = true;
  // 2000 ms lies within the 3000 ms of grace. Process 11 then counts as ended from here on, so a
  // later test using that id would get "missing".
  clock.after(2000, () => (isSaving = false));
  vi.mocked(tools.kill).mockImplementation(() => {
    if (!isSaving) throw Object.assign(new Error(), { code: 'ESRCH' });
  });
  mergeRendererVirtualDevices([{ sn: 'VD-80' }]);
  const killed = killLaunchedVirtualDeviceProcesses(undefined, { tools, clock });
  await clock.advance(5000);
  expect(await killed).toEqual([{ sn: 'VD-80', source: 'commandLine', pid: 11, status: 'missing' }]);
  // Signal 0 only asks whether the process exists.
  expect(vi.mocked(tools.kill).mock.calls.filter(([, signal]) => signal !== 0)).toEqual([]);
});

test.for([
  ['that saves its show has time to end', 2000, undefined, 2000],
  ['that never ends is not waited for any longer', 60_000, undefined, 3000],
  ['of another device does not matter', 60_000, 'VD2', 0],
] as const)('a closing server %s', async ([, endsAfter, ofDevice, waited]) => {
  const clock = new ManualClock();
  const start = clock.now();
  const server = Object.assign(new EventEmitter(), { pid: 31 });
  followServerProcess(server as unknown as ChildProcess, 'VD1');
  clock.after(endsAfter, () => server.emit('exit'));
  let waitedMs: number | undefined;
  void waitForServersToEnd(clock, ofDevice).then(() => {
    waitedMs = clock.now() - start;
  });
  // Also reaches the `exit` at 60,000 ms, which takes process 31 off the running servers.
  await clock.advance(60_000);
  expect(waitedMs).toBe(waited);
});

test('every server that was started ends, and one that has ended is neither asked nor ended again', async () => {
  const startServer = (sn: string, pid: number) => {
    const server = Object.assign(new EventEmitter(), { pid }) as unknown as ChildProcess;
    followServerProcess(server, sn);
    launch(sn, pid);
    return server;
  };
  const servers = [
    startServer('VD1', 21),
    startServer('VD1', 22),
    startServer('no/number', 23),
    startServer('VD2', 24),
  ];
  servers[3]?.emit('exit');
  expect(getLaunchedVirtualDevices()).toMatchObject([
    { sn: 'VD1', childPid: 22, connectUrl: 'http://a' },
    { sn: 'VD2', childPid: 24, connectUrl: undefined },
  ]);
  const { tools, ran } = createFakeTools('win32', { taskkill: '' });
  const results = await killLaunchedVirtualDeviceProcesses(undefined, { tools, clock: new ManualClock() });
  // Registered servers come first, then those only followed: 22 has replaced 21 in the registry,
  // which also refused "no/number".
  expect(results.map(({ pid, status }) => `${pid} ${status}`)).toEqual([
    '22 killed',
    '24 missing',
    '21 killed',
    '23 killed',
  ]);
  // No process search runs, because both registered servers are accounted for: 22 was killed and
  // 24 is known to have ended.
  expect(ran).toEqual([22, 21, 23].map((pid) => `taskkill /PID ${pid} /T /F`));
  for (const server of servers) server.emit('exit');
});

test('the own process is spared, and another run beside this one too', async () => {
  const { tools } = createFakeTools('linux', { ps: SERVERS });
  launch('80', process.pid);
  // The skipped result starts a search that finds process 10 for "80", but its command line lacks
  // this folder.
  const killer = { tools, clock: new ManualClock(), runFolder: '/runs/7' };
  expect(await killLaunchedVirtualDeviceProcesses(undefined, killer)).toEqual([
    { sn: '80', source: 'childPid', pid: process.pid, status: 'skipped' },
  ]);
  expect(tools.kill).not.toHaveBeenCalled();
});
