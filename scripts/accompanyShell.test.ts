/*
 * Tests what is left running when applications are launched, quit or crash in quick succession. A
 * Computer runs the real accompanyShell for each launch, but gives it a shell within this process
 * and devices that are only a state with a delay. Each launch records the states of its parts, and
 * the waits between two actions read them. Each row of the large test plays three actions, then
 * compares consoles, devices and services. Only the first test forks a process.
 */
import { type ChildProcess, execFileSync, fork } from 'node:child_process';
import { EventEmitter } from 'node:events';
import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { setTimeout as delay } from 'node:timers/promises';
import { beforeAll, expect, test, vi } from 'vitest';
import { getUserDataPath } from '../core/userDataPath';
import { getWellKnownFolder } from '../platform/wellKnownFolders';
import type { FakePlatform } from '../tests/support/FakePlatform';
import { claimRun, makeFolder, type TestRun, writeFiles } from '../tests/support/isolatedRun';
import { accompanyShell } from './accompanyShell';

type ShellCode = typeof import('../tests/support/shellInProcess');

/** How long the stand-ins for a browser and for the devices take to start or to end. */
const CHANGE_MS = 5;

/** Copies of the shell's code that no shell uses now. Its modules have state, since each shell is a process. */
const unused: ShellCode[] = [];

// The reset before each import gives every copy its own state. Four suffice: a row launches at
// most three times, and a shell that exits gives its copy back.
beforeAll(async () => {
  for (let count = 0; count < 4; count++) {
    vi.resetModules();
    unused.push(await import('../tests/support/shellInProcess'));
  }
});

type State = 'changing' | 'up' | 'ended';

/** What one launch has brought up: a shell, and perhaps the devices that all applications share. */
interface Launch {
  name: string;
  signals: EventEmitter;
  shell: State;
  devices: State;
  launcher: State;
}

/** A computer on which applications are launched and quit. */
class Computer {
  readonly launches: Launch[] = [];
  private readonly events = new EventEmitter();
  /** The desktop of each shell that runs. */
  private readonly desktops = new Map<Launch, FakePlatform>();

  constructor(private readonly run: TestRun) {}

  launch(name: string): void {
    const launch: Launch = { name, signals: new EventEmitter(), shell: 'changing', devices: 'ended', launcher: 'up' };
    this.launches.push(launch);
    const change = async (to: State) => {
      launch.devices = 'changing';
      await delay(CHANGE_MS);
      launch.devices = to;
    };
    void accompanyShell({
      signals: launch.signals,
      startShell: () => this.startShell(launch),
      // stop() resolves once the state is 'ended'. accompanyShell waits for that before it gives
      // up the lock, so the next launcher starts its devices after these are gone.
      startDevices: () => change('up').then(() => ({ stop: () => change('ended') })),
      devicesLock: `devices of ${this.run.folder}`,
    }).then(() => (launch.launcher = 'ended'));
  }

  /** Quits an application, wherever it was launched. */
  quit(name: string): void {
    for (const launch of this.launches) if (launch.name === name) launch.signals.emit('SIGINT');
  }

  /** Has the browser of an application crash. */
  crash(name: string): void {
    const details = { kind: 'child', name: 'browser', reason: 'crashed', exitCode: null } as const;
    for (const [launch, platform] of this.desktops)
      if (launch.name === name) {
        // Set before the event, because the shell may react later. If it still counted as 'up',
        // untilQuiet could return too early.
        launch.shell = 'changing';
        platform.events.emit('process-gone', details);
      }
  }

  /** Waits until a browser is just starting or closing, if one is about to. */
  untilHalfway = () =>
    Promise.race([new Promise((resolve) => this.events.once('halfway', resolve)), this.untilQuiet()]);

  /** Waits until nothing changes any more. */
  untilQuiet(): Promise<boolean> {
    // A launcher is at rest when it has ended, has a shell that is up, or holds devices that
    // another shell uses. Say vesko-ec has quit and its devices are 'up': while the shell of ect
    // is up, that is quiet, but with no shell up they have yet to stop.
    const isQuiet = () => {
      const isUsed = this.launches.some(({ shell }) => shell === 'up');
      return this.launches.every(
        ({ shell, devices, launcher }) =>
          shell !== 'changing' &&
          devices !== 'changing' &&
          (launcher === 'ended' || shell === 'up' || (devices === 'up' && isUsed)),
      );
    };
    return vi.waitUntil(isQuiet, { interval: 1, timeout: 10_000 });
  }

  private startShell(launch: Launch): ChildProcess {
    const code = unused.pop();
    if (!code) throw new Error('Too many shells run at once.');
    launch.shell = 'changing';
    let platform: FakePlatform | undefined;
    const child = Object.assign(new EventEmitter(), {
      connected: true,
      // Quits a moment later, as a message to another process would arrive. Before prepare has run
      // there is no platform and the quit is lost, but accompanyShell sends it again when it hears
      // 'primary'.
      send() {
        launch.shell = 'changing';
        setImmediate(() => platform?.quit());
      },
    });
    const passBrowser = () => {
      this.events.emit('halfway');
      return delay(CHANGE_MS);
    };
    const prepare = (desktop: FakePlatform) => {
      platform = desktop;
      this.desktops.set(launch, desktop);
      desktop.start = passBrowser;
      desktop.closeHost = passBrowser;
      desktop.shellProcess = {
        announcePrimary: () => child.emit('message', 'primary'),
        // The states change before the events, so listeners find a shell that has ended. 'message'
        // must precede 'close': after 'close', accompanyShell uses the end it was told to choose
        // the status and whether to relaunch.
        exit: (end) => {
          unused.push(code);
          this.desktops.delete(launch);
          launch.shell = 'ended';
          child.connected = false;
          child.emit('message', end);
          child.emit('close', end.status);
        },
      };
    };
    void code
      .startFakeShell({ run: this.run, argv: [`APP=${launch.name}`], serviceAnswers: false, prepare })
      .then(({ origin }) => {
        if (origin) launch.shell = 'up';
      });
    return child as unknown as ChildProcess;
  }
}

// Nobody writes to the pipe, so the read blocks a thread of the child. The status comes from the
// message, hence 7 even if the process is killed and 'close' brings null. Without 'primary' no
// devices are started.
test('a shell that has ended is not waited for until the last disk has answered', async () => {
  const folder = makeFolder();
  const disk = join(folder, 'disk');
  execFileSync('mkfifo', [disk]);
  const script = `require('node:fs').readFile(${JSON.stringify(disk)}, () => {});
    process.send({ status: 7, relaunch: false, isQuitting: false }, () => process.exit(7));`;
  writeFiles(folder, { 'shell.cjs': script });
  const startShell = () => fork(join(folder, 'shell.cjs'));
  const startDevices = async () => undefined;
  expect(await accompanyShell({ signals: new EventEmitter(), startShell, startDevices, devicesLock: folder })).toBe(7);
});

const MOMENTS = ['at once', 'halfway', 'later'];
const ORDERS = [
  ['launch ect', 'launch vesko-ec'],
  ['launch ect', 'launch ect'],
  ['launch ect', 'quit vesko-ec'],
  ['launch ect', 'quit ect'],
  ['launch vesko-ec', 'launch vesko-ec'],
  ['launch vesko-ec', 'launch ect'],
  ['launch vesko-ec', 'quit vesko-ec'],
  ['quit vesko-ec', 'launch vesko-ec'],
  ['quit vesko-ec', 'launch ect'],
  ['crash vesko-ec', 'launch vesko-ec'],
  ['crash vesko-ec', 'quit vesko-ec'],
];
/**
 * 11 orders with 3 moments before and 3 after the second action give 99 rows, such as 'launch
 * vesko-ec, halfway, launch ect, later, quit ect'.
 */
const rows = ORDERS.flatMap(([second, third]) =>
  MOMENTS.flatMap((before) => MOMENTS.map((after) => ['launch vesko-ec', before, second, after, third] as string[])),
);

test.for(rows.map((row) => [row.join(', '), row] as const))('%s', async ([, row]) => {
  const run = await claimRun();
  const computer = new Computer(run);
  const wanted = new Set<string>();
  for (const part of row) {
    if (part === 'halfway') await computer.untilHalfway();
    if (part === 'later') await computer.untilQuiet();
    // Moments get here too: 'at once' becomes the action 'at' with the name 'once' and ends in
    // crash, which finds no launch of that name.
    const [action, name] = part.split(' ') as [string, string];
    if (action === 'launch') {
      wanted.add(name);
      computer.launch(name);
    } else if (action === 'quit') {
      wanted.delete(name);
      computer.quit(name);
    } else computer.crash(name);
  }
  await computer.untilQuiet();
  /** Whether the device service runs on for an application that has ended. */
  const isServiceLeft = (name: string) => {
    const store = join(getUserDataPath(getWellKnownFolder('appData', run.folder), name), 'shell-store.json');
    return existsSync(store) && JSON.parse(readFileSync(store, 'utf8')).usesDeviceService;
  };
  const look = () => ({
    consoles: computer.launches
      .filter(({ shell }) => shell === 'up')
      .map(({ name }) => name)
      .sort(),
    devices: computer.launches.filter(({ devices }) => devices === 'up').length,
    servicesLeft: ['ect', 'vesko-ec'].filter((name) => !wanted.has(name) && isServiceLeft(name)),
  });
  // Two launches of one application must leave one console, and all applications share one set of
  // devices. A crash takes no name out of `wanted`, so a crashed application must be back unless
  // it was quit.
  await expect.poll(look).toEqual({ consoles: [...wanted].sort(), devices: wanted.size > 0 ? 1 : 0, servicesLeft: [] });
});
