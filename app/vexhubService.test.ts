/*
 * Tests how the device service is started, awaited and stopped, without a real process, socket or
 * delay. Each test scripts a machine: its tools answer by their first argument, and that can
 * change whether the service responds. A manual clock runs through a minute while the result is
 * pending, and the tests then compare the result with the tools that ran and the processes that
 * were spawned.
 */
import type { ChildProcess } from 'node:child_process';
import { EventEmitter } from 'node:events';
import { expect, test, vi } from 'vitest';
import type { SystemTools, ToolResult } from '../core/systemTools';
import { ManualClock } from '../tests/support/ManualClock';
import { UdpForVexhubService } from '../utils/UdpForVexhubService';
import { createVexhubService } from './vexhubService';

// Vitest hoists this above the imports, so the service gets the mock as well. createMachine gives
// it its behaviour.
vi.mock('../utils/UdpForVexhubService');

/** A machine whose service answers or not, and whose tools do what the script says for their first argument. */
function createMachine(system: NodeJS.Platform, script: Record<string, Partial<ToolResult> & { answers?: boolean }>) {
  // `answers` is the present state of the service and may change during a test; `ran` keeps the
  // first argument of each tool in order.
  const machine = { answers: false, ran: [] as string[] };
  // Its kill reports success but changes nothing, so the service goes on answering as if it
  // ignored the signal.
  const child = Object.assign(new EventEmitter(), { unref() {}, kill: vi.fn(() => true) });
  const spawn = vi.fn<SystemTools['spawn']>(() => child as unknown as ChildProcess);
  const tools: SystemTools = {
    system,
    spawn,
    exists: async () => '-convert' in script,
    kill() {},
    async run(_, [verb = '']) {
      machine.ran.push(verb);
      // A script entry without `answers` leaves the state as it was.
      machine.answers = script[verb]?.answers ?? machine.answers;
      // Success is the default. The spread reads a scripted `stdout` getter once per run, which
      // lets one entry give a new state each time.
      return { status: 0, stdout: '', stderr: '', ...script[verb] };
    },
  };
  // Looks at the state at each call, so a service can begin or cease to answer between two
  // attempts.
  vi.mocked(UdpForVexhubService).mockImplementation(() =>
    machine.answers ? Promise.resolve() : Promise.reject(new Error()),
  );

  const clock = new ManualClock();
  const quitting = new AbortController();
  const service = createVexhubService({ runtime: 'pc', port: 1, clock, tools, signal: quitting.signal });
  // Advances the clock while the result is pending; awaiting the result first would hang on any
  // wait that depends on this clock.
  const inAMinute = async (result: Promise<boolean>) => (await Promise.all([result, clock.advance(60_000)]))[0];
  const ensure = () => inAMinute(service.ensureVexhubServiceRunning());
  return { machine, child, spawn, quitting, ensure, stop: () => inAMinute(service.stopVexhubService()) };
}

// Columns: title, system, script, expected result, expected tools. In the row without the rights
// the service would answer, which shows that status 5 alone makes the start fail.
test.for([
  ['a stopped service is started', 'win32', { start: { answers: true } }, true, ['query', 'start']],
  ['a running one is only waited for', 'win32', { query: { stdout: 'State: running' } }, false, ['query']],
  ['a start without the rights fails', 'win32', { start: { status: 5, answers: true } }, false, ['query', 'start']],
  ['no launch description', 'darwin', {}, false, []],
  ['a description that is no JSON', 'darwin', { '-convert': { stdout: '<' } }, false, ['-convert']],
  [
    'a description without a program',
    'darwin',
    { '-convert': { stdout: '{"ProgramArguments":[]}' } },
    false,
    ['-convert'],
  ],
  ['an unsupported system', 'linux', {}, false, []],
] as const)('%s', async ([, system, script, result, ran]) => {
  const { machine, spawn, ensure } = createMachine(system, script);
  // No row may spawn a process: Windows starts the service through its tool, and the others have
  // nothing to launch.
  expect([await ensure(), machine.ran, spawn.mock.calls]).toEqual([result, ran, []]);
});

test.for([
  ['win32', {}, ['query']],
  ['darwin', { '-convert': { stdout: '{"ProgramArguments":["vexhub"]}' } }, ['-convert']],
] as const)(
  'a console that quits while it looks at the service of %s does not start it',
  async ([system, script, ran]) => {
    const { machine, spawn, quitting, ensure } = createMachine(system, script);
    const result = ensure();
    // Aborts in the same turn, before the first look can be evaluated. That look stays in the
    // list, but no start follows.
    quitting.abort();
    expect([await result, machine.ran, spawn.mock.calls]).toEqual([false, ran, []]);
  },
);

test('a service that answers is left alone', async () => {
  const { machine, ensure } = createMachine('win32', {});
  machine.answers = true;
  expect([await ensure(), machine.ran]).toEqual([true, []]);
});

// The last column counts the looks after the stop. Two pending states and STOPPED make 3, and the
// mixed spelling shows that case is ignored. The 99 pending states outlast the time limit, which
// ends the wait after 25 looks and still gives true.
test.for([
  ['once Windows has stopped it', 0, ['STOP_PENDING', 'Stop_Pending', 'STOPPED'], true, 3],
  ['after ten seconds at the latest', 0, Array(99).fill('STOP_PENDING'), true, 25],
  ['at once when that is refused', 5, [], false, 0],
] as const)('the service counts as stopped %s', async ([, status, states, result, looks]) => {
  // RUNNING answers the look before the stop; the states of the row answer those after it.
  const left = ['RUNNING', ...states];
  const query = {
    get stdout() {
      return `STATE : ${left.shift()}`;
    },
  };
  const { machine, stop } = createMachine('win32', { stop: { status }, query });
  expect([await stop(), machine.ran]).toEqual([result, ['query', 'stop', ...Array(looks).fill('query')]]);
});

test('a service that starts slowly is stopped once it runs', async () => {
  const left = [...Array(50).fill('START_PENDING'), 'RUNNING'];
  const query = {
    get stdout() {
      return `STATE : ${left.shift()}`;
    },
  };
  const { machine, stop } = createMachine('win32', { query });
  await stop();
  // Fifty pending looks and the one that finds it running take the indexes 0 to 50, so the stop
  // comes at 51.
  expect(machine.ran.indexOf('stop')).toBe(51);
});

test('on macOS the described process is started once, and killed by pattern when it ignores the signal', async () => {
  vi.stubEnv('ORIGINAL_SYSTEM_TEMP', '/tmp');
  vi.stubEnv('TMPDIR', '/tmp/vesko-ec');
  // Numbers on purpose: the program must receive them as the strings "5" and "3". The stubs above
  // let the test see that the child gets the original temp folder, not the namespaced one.
  const stdout = JSON.stringify({ ProgramArguments: ['/bin/hub', 5], EnvironmentVariables: { LEVEL: 3 } });
  const { machine, child, spawn, ensure, stop } = createMachine('darwin', {
    '-convert': { stdout },
    '-f': { answers: false },
  });
  await ensure();
  // The service still does not answer, yet the second call neither spawns it again nor reads the
  // description again.
  await ensure();
  const options = {
    cwd: '/Library/Vexhub/vexhub',
    detached: true,
    env: expect.objectContaining({ LEVEL: '3', TMPDIR: '/tmp' }),
  };
  expect(spawn.mock.calls).toEqual([['/bin/hub', ['5'], expect.objectContaining(options)]]);

  // Makes the service answer, so that there is something to stop. SIGTERM leaves it answering;
  // only the scripted "-f" call silences it, hence both appear below.
  machine.answers = true;
  expect([await stop(), child.kill.mock.calls, machine.ran]).toEqual([true, [['SIGTERM']], ['-convert', '-f']]);
});
