/*
 * Plays two launches or quits against a simulated device service and checks the state it ends in,
 * whatever the moment at which the second step cuts in. Each simulated computer has its own folder
 * for the locks, a state for the service and a counter of the questions asked of the system. The
 * counter picks the moment: at the chosen question the second step starts while the first still
 * waits. The shell is cut down to what joining and leaving need.
 */
import { setTimeout as delay } from 'node:timers/promises';
import { expect, test, vi } from 'vitest';
import { getUserDataPath } from '../core/userDataPath';
import type { Clock } from '../platform/clock';
import { isLockHeld, waitForLock } from '../platform/locks.mjs';
import { createFakeTools } from '../tests/support/fakeTools';
import { makeFolder } from '../tests/support/isolatedRun';
import { UdpForVexhubService } from '../utils/UdpForVexhubService';
import { joinDeviceService, leaveDeviceService } from './deviceService';
import type { Shell } from './shell';

// Vitest moves this call above the imports, so the code under test gets the mocked function too.
// Each new computer replaces its implementation.
vi.mock('../utils/UdpForVexhubService');

/** How much faster time passes for the applications. */
const HASTE = 100;
/**
 * Both members are scaled alike, so a deadline reckoned with now() fits the timers: a wait of
 * 15000 ms takes 150 ms.
 */
const quickClock: Clock = {
  now: () => Date.now() * HASTE,
  after(delayMs, action) {
    const timer = setTimeout(action, delayMs / HASTE);
    return () => clearTimeout(timer);
  },
};

/**
 * A Windows computer whose device service takes its time. When it is told to stop it goes on answering for a while, and
 * while it starts it cannot be told to stop.
 */
function createComputer() {
  const appData = makeFolder();
  const running = new Map<string, { quit(): Promise<void> }>();
  let state = 'STOPPED';
  let questions = 0;
  let interrupt: { atQuestion: number; action(): void } | undefined;

  /** Everything that an application asks of the system takes a moment, in which another one may act. */
  async function ask(): Promise<void> {
    // The action is not awaited here, so both applications are then under way at once. overlap()
    // keeps its promise.
    if (++questions === interrupt?.atQuestion) interrupt.action();
    await delay(1);
  }
  vi.mocked(UdpForVexhubService).mockImplementation(async () => {
    await ask();
    // A service in STOP_PENDING still answers, so an answer does not prove that it will stay.
    if (['STOPPED', 'START_PENDING'].includes(state)) throw new Error('silent');
  });
  const tools = {
    ...createFakeTools('win32').tools,
    async run(program: string, [verb = '']: string[]) {
      await ask();
      // The state is read after the wait, as it may have changed since the command was given.
      if (verb === 'stop' && state !== 'RUNNING') return { status: 1, stdout: '', stderr: '' };
      if (verb === 'start' || verb === 'stop') {
        const [now, then] = verb === 'start' ? ['START_PENDING', 'RUNNING'] : ['STOP_PENDING', 'STOPPED'];
        state = now;
        setTimeout(() => (state = then), 10);
      }
      return { status: 0, stdout: program === 'sc' ? state : '#alive|1', stderr: '' };
    },
  };

  async function launch(name: string): Promise<void> {
    const [quitting, ended] = [new AbortController(), new AbortController()];
    // A new launch under the same name waits here until the earlier quit aborts its own `ended`.
    await waitForLock(getUserDataPath(appData, name), { signal: ended.signal });
    const shell = {
      platform: { getPath: () => appData, isInstanceRunning: isLockHeld },
      clock: quickClock,
      tools,
      quitting,
      runtimeAppName: name,
      app: { appName: 'vesko-ec', runtime: 'pc' },
      run: { ports: {} },
    } as unknown as Shell;
    // Entered before joining, so that a quit can cut into a launch that is still starting the
    // service.
    running.set(name, {
      async quit() {
        running.delete(name);
        quitting.abort();
        await leaveDeviceService(shell, ended.signal);
        // The process outlives its leaving a little, and holds its locks until `ended` is aborted.
        await delay(3);
        ended.abort();
      },
    });
    await joinDeviceService(shell);
  }

  return {
    getState: () => state,
    /** Does one thing, and the other as soon as the first has asked this many questions, or has ended. */
    async overlap(first: string, second: string, question: number): Promise<void> {
      const act = (step: string) => {
        const [verb, name = ''] = step.split(' ');
        return verb === 'launch' ? launch(name) : running.get(name)?.quit();
      };
      let other: Promise<void> | undefined;
      // Starts the second step once. If the first asked too few questions, the call after it does
      // so.
      const begin = () => (other ??= act(second));
      interrupt = { atQuestion: questions + question, action: begin };
      await act(first);
      await begin();
    },
    launch,
  };
}

test.for([
  [[], 'launch vesko-ec', 'launch ect', 'RUNNING'],
  [[], 'launch vesko-ec', 'quit vesko-ec', 'STOPPED'],
  [['vesko-ec'], 'quit vesko-ec', 'launch ect', 'RUNNING'],
  [['vesko-ec'], 'quit vesko-ec', 'launch vesko-ec', 'RUNNING'],
  [['vesko-ec', 'ect'], 'quit vesko-ec', 'launch vesko-ec', 'RUNNING'],
  [['vesko-ec', 'ect'], 'quit vesko-ec', 'quit ect', 'STOPPED'],
] as const)(
  'with %j running, "%s" and "%s" at any moment leave the service %s',
  async ([before, first, second, state]) => {
    for (let question = 1; question <= 8; question++) {
      const computer = createComputer();
      for (const name of before) await computer.launch(name);
      await computer.overlap(first, second, question);
      // The question is compared too, so that a failure shows the moment at which it happened.
      expect([question, computer.getState()]).toEqual([question, state]);
    }
  },
);
