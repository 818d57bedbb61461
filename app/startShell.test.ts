/*
 * Runs the shell in the test's own process on a fake platform and checks how it starts, ends its
 * splash, serves further launches, quits and recovers from crashes. A test acts by emitting
 * platform events, ending page loads by hand and advancing the fake clock, and then reads the
 * windows, `platform.ended`, the shell's log or the store. `prepare` sets up files, displays or a
 * rival launch before the start. Files, threads and locks take real time, so their results are
 * polled for. Tests that start the shell again pass the same run, so that the next start finds
 * what the last one noted.
 */
import { existsSync, mkdirSync, rmSync, symlinkSync } from 'node:fs';
import { join } from 'node:path';
import { Worker } from 'node:worker_threads';
import { describe, expect, onTestFinished, test, vi } from 'vitest';
import { getStore } from '../core/store';
import { writeWhole } from '../core/tool/writeWhole';
import { getUserDataPath } from '../core/userDataPath';
import { createWindowDialogs } from '../platform/dialogs/createWindowDialogs';
import { LoadError } from '../platform/index';
import { waitForLock } from '../platform/locks.mjs';
import { display, type FakePlatform } from '../tests/support/FakePlatform';
import { claimRun, makeFolder, simulate, writeFiles } from '../tests/support/isolatedRun';
import { connectBridge, type FakeShellOptions, readShellLog, startFakeShell } from '../tests/support/shellInProcess';
import { A } from '../tests/support/showBench';
import type { ToPageServer } from '../utils/staticResourceServer/messages';
import { getPageCookie } from '../utils/staticResourceServer/pageKey';
import { formatLogPrefix } from '../web/common/logging/config';
import { LogLevel } from '../web/common/logging/logEntry';
import { DeviceBusinessState } from '../web/veskos/foundation/enums/device';
import { chooseAppName } from './chooseAppName';

/**
 * The second screen starts at x = 1920, so a window's `bounds.x` of 0 or 1920 tells which screen
 * it is on. `slice(1)` leaves just the second one.
 */
const BOTH_SCREENS = [display('MAIN_HDMI-1'), display('SUB_HDMI-1', 1920, 1920, 720)];

/** Leaves a virtual device behind that no longer answers, so that a quit waits for it. */
const leaveSilentDevice = (platform: FakePlatform) =>
  writeFiles(join(platform.getPath('appData'), 'vesko-ec'), {
    'shell-store.json': '{"devices":[{"sn":"VD1","connectUrl":"http://127.0.0.1:1"}]}',
  });

/**
 * Launches an application beside the shell under test. Resolves to the lock when that launch becomes a console of its
 * own, and to nothing when the running one serves it.
 */
function launch(platform: FakePlatform, onWaiting?: (serve: () => void) => void, name = 'vesko-ec') {
  // The launch is ended together with its test. Otherwise a lock that it has won could outlive the
  // test.
  const leaving = new AbortController();
  onTestFinished(() => leaving.abort());
  return waitForLock(getUserDataPath(platform.getPath('appData'), name), { signal: leaving.signal, onWaiting });
}

/** A desktop shell whose page has just loaded. */
async function startLoaded(options: FakeShellOptions = {}) {
  // The order counts: a load has to have begun before it can be ended. The quiet time of the
  // splash starts at `endLoad`, and advancing by 0 uses up none of it, so callers have the full
  // 1200 ms before them.
  const shell = await startFakeShell(options);
  await shell.loadsBegun();
  shell.main.endLoad();
  await shell.clock.advance(0);
  return shell;
}

describe('choosing the application', () => {
  // The last APP argument wins, and its value stops at the second equals sign: "APP=dorazi=x"
  // gives "dorazi". An empty value counts like a missing one and gives the default.
  test.for([
    [['APP=ect', 'APP=dorazi=x'], 'dorazi'],
    [['APP='], 'vesko-ec'],
    [[], 'vesko-ec'],
  ] as const)('%j is %s, whatever the variable APP says', ([argv, name]) => {
    vi.stubEnv('APP', 'production');
    expect(chooseAppName(argv, 'vesko-ec')).toBe(name);
  });

  test.for([
    [{ argv: ['APP=photos'] }, '"photos" is no application'],
    [{ config: { app: undefined } }, 'missing or damaged'],
    [{ config: { 'vesko-ec': undefined } }, 'no window for "vesko-ec"'],
  ])('%j ends with a message, no window and no file deleted', async ([options, message]) => {
    // The file lies in the temp folder of the name that the first case refuses. A cleaning that
    // ran before the name was checked would delete it.
    const prepare = (_: unknown, { folder }: { folder: string }) => writeFiles(folder, { 'temp/photos/a.png': '' });
    const { platform, run, terminal } = await startFakeShell({ ...(options as object), prepare });
    expect(terminal()).toContain(message);
    expect([platform.ended?.status, platform.windows]).toEqual([1, []]);
    expect(existsSync(join(run.folder, 'temp/photos/a.png'))).toBe(true);
  });
});

test.for(['ect', 'tintaflux'])(
  '%s leaves the console its port when it starts first, since the browser finds settings by the port',
  async (name) => {
    // Nothing else has been launched in this run, so the page port is not taken by a console. A
    // different port therefore shows that the application stayed off it by itself.
    const { run, origin } = await startFakeShell({ argv: [`APP=${name}`] });
    expect(origin).toMatch(/^http:/);
    expect(origin).not.toBe(`http://127.0.0.1:${run.ports.page}`);
  },
);

describe('the temp folder is not cleaned', () => {
  test('by a second launch', async () => {
    const run = await claimRun();
    const inUse = ['temp/vesko-ec/chromium-disk-cache/in-use', 'temp/1234.part'];
    // The store lists a write whose unfinished part is temp/1234.part. For the console that holds
    // the lock this write may still be going on, so a second launch must neither report the file
    // as lost nor remove the part.
    const written = { path: join(run.folder, 'Show.vprj'), unfinished: join(run.folder, 'temp/1234.part') };
    writeFiles(run.folder, Object.fromEntries(inUse.map((path) => [path, ''])));
    const { platform } = await startFakeShell({
      run,
      prepare(desktop) {
        const folder = getUserDataPath(desktop.getPath('appData'), 'vesko-ec');
        writeFiles(folder, { 'shell-store.json': JSON.stringify({ unsavedFiles: [written] }) });
        // This launch comes first and gets the lock, which makes the shell under test the second
        // one. It serves whoever waits, so the shell has to end with status 0 and without a
        // window.
        return launch(desktop, (serve) => serve());
      },
    });
    await expect.poll(() => platform.ended).toEqual({ status: 0, relaunch: false });
    expect([platform.windows, platform.errorBoxes]).toEqual([[], []]);
    expect(inUse.map((path) => existsSync(join(run.folder, path)))).toEqual([true, true]);
  });

  test('when a link stands in its place; the console starts all the same', async () => {
    const [run, elsewhere] = [await claimRun(), makeFolder({ precious: '' })];
    mkdirSync(join(run.folder, 'temp'));
    // The folder that a start would clean is a link to a folder elsewhere. Cleaning through it
    // would delete `precious`, which does not belong to the run at all.
    symlinkSync(elsewhere, join(run.folder, 'temp/vesko-ec'));
    writeFiles(run.folder, { 'temp/neighbour': '' });
    await (await startFakeShell({ run })).loadsBegun();
    expect([join(elsewhere, 'precious'), join(run.folder, 'temp/neighbour')].map(existsSync)).toEqual([true, true]);
  });
});

describe('the splash', () => {
  test('stays, with the page unloaded, until the service answers, however late', async () => {
    const { run, clock, splash, main, loadsBegun, origin } = await startFakeShell({ serviceAnswers: false });
    // Sixty seconds are four times the longest wait of the splash. That wait starts in `preShow`,
    // when the main window is first ready to show, and a window that has loaded nothing does not
    // get there.
    await clock.advance(60_000);
    expect([splash.isSeen, main.isVisible(), main.loads]).toEqual([true, false, []]);
    expect(splash.loads.at(-1)).toContain('serviceSilent=1');
    splash.endLoad();

    await simulate(run);
    await clock.advance(500);
    await loadsBegun();
    expect(main.loads).toEqual([`${origin}/web/veskos/index.html`]);
    // `endServiceSilence` finds the notice by "serviceSilent" in the splash's address and loads
    // the splash page again without it. The splash itself stays until the console's page is there.
    expect(splash.loads.at(-1)).not.toContain('serviceSilent');
  });

  test('is not covered by the empty main window when a display is plugged in', async () => {
    const { platform, clock, splash, main } = await startFakeShell({ serviceAnswers: false });
    platform.displays = BOTH_SCREENS;
    platform.events.emit('display-added');
    await clock.advance(2000);
    expect([splash.isSeen, main.isVisible()]).toEqual([true, false]);
  });

  test('goes when the page has been quiet for 1200 ms; a new load starts the wait anew', async () => {
    const { clock, splash, main } = await startLoaded();
    await clock.advance(1000);
    // The new load cancels the quiet timer 200 ms before its end. The 5000 ms that follow do not
    // count, because the page is loading, and `endLoad` starts a full 1200 ms again: nothing at
    // 1199, the dismissal at 1200.
    void main.loadURL('again');
    await clock.advance(5000);
    main.endLoad();
    await clock.advance(1199);
    // Visible but not seen is the state behind the splash: the window has been shown with opacity
    // 0. The dismissal raises the opacity to 1 before it closes the splash.
    expect([splash.isSeen, main.isVisible(), main.isSeen]).toEqual([true, true, false]);
    await clock.advance(1);
    expect([splash.isDestroyed(), main.isSeen, main.state.isMaximized]).toEqual([true, true, true]);
  });

  test('goes after 15 s when the page never comes to rest', async () => {
    const { clock, main } = await startLoaded();
    // This load is never ended, so the quiet timer stays cancelled and the longest wait alone can
    // end the splash. It counts from `preShow`, and since `startLoaded` has used no time, it runs
    // out at exactly 15,000 ms.
    void main.loadURL('endless');
    await clock.advance(14_999);
    expect(main.isSeen).toBe(false);
    await clock.advance(1);
    expect(main.isSeen).toBe(true);
  });

  test('goes at once when the page asks, and a page that asks before it is ready stays visible', async () => {
    const { clock, splash, main, loadsBegun } = await startFakeShell();
    await loadsBegun();
    // The page asks before its load has ended, so the dismissal exists before `preShow` runs.
    // `preShow` then has to return early, or it would set an opacity of 0 that nothing raises
    // again.
    await connectBridge(main).hideSplash();
    main.endLoad();
    // Longer than both the quiet time and the longest wait, so a timer left running would have
    // shown its effect by now.
    await clock.advance(20_000);
    expect([splash.isDestroyed(), main.isSeen]).toEqual([true, true]);
  });

  test('of a neutral build carries its notice exactly', async () => {
    // The ampersand would cut the notice in two if it went into the address unencoded. The folder
    // VeskoCustomAssets alone makes the build neutral; the notice is read from the file within it.
    const files = { 'VeskoCustomAssets/install_resource/install.json': '{"copyright":"© A & B"}' };
    const { splash } = await startFakeShell({ files });
    expect([...new URL(splash.loads[0] as string).searchParams]).toEqual([
      ['version', 'V3.0.0'],
      ['brand', 'Brixholm'],
      ['isNetual', '1'],
      ['copyright', '© A & B'],
    ]);
  });
});

test('a failed load is tried again after a pause, and a slow one is left alone', async () => {
  const { clock, main, loadsBegun } = await startFakeShell();
  await loadsBegun();
  main.endLoad(new LoadError('ERR_FAILED', 'no'));
  await clock.advance(499);
  expect(main.loads).toHaveLength(1);
  // The first millisecond completes the pause of 500 ms and brings the second load, which then
  // runs for 29,999 ms without being replaced. The third has begun 501 ms later, that is 30,500 ms
  // after the second began.
  await clock.advance(1 + 29_999);
  expect(main.loads).toHaveLength(2);
  await clock.advance(501);
  expect(main.loads).toHaveLength(3);
});

test.for([
  ['en-US', 'The console cannot start', 'page is missing'],
  ['zh-TW', '控制軟體無法啟動', '缺少頁面檔案'],
] as const)(
  'a console whose page is missing says so in %s and ends, and shows no empty window',
  async ([locale, title, text]) => {
    const { platform, main } = await startFakeShell({
      prepare: (platform) => {
        platform.locale = locale;
        rmSync(join(platform.installation.appRoot, 'web/veskos/index.html'));
      },
    });
    await expect.poll(() => platform.ended?.status).toBe(1);
    expect(platform.errorBoxes).toEqual([[title, expect.stringContaining(text)]]);
    expect(main.isSeen).toBe(false);
  },
);

describe('a second launch', () => {
  test('behind the splash reveals the main window, which then tells of the silent service', async () => {
    const { platform, clock, splash, main } = await startFakeShell({ serviceAnswers: false });
    await clock.advance(45_000);
    // `undefined` means that the running console has served the launch. A lock would mean that the
    // launch became a console of its own.
    expect(await launch(platform)).toBeUndefined();
    await clock.advance(0);
    expect([splash.isDestroyed(), main.isSeen, main.state.isFocused, platform.ended]).toEqual([
      true,
      true,
      true,
      undefined,
    ]);
    // The main window had no page before. With the splash gone, `showServiceSilence` falls back to
    // the main window, so the notice is the one thing it has loaded.
    expect(main.loads).toEqual([expect.stringContaining('serviceSilent=1')]);
  });

  test('leaves a file dialog that is open in front of the main window', async () => {
    const { platform, main } = await startLoaded();
    Object.assign(platform.dialogs, createWindowDialogs(platform));
    void connectBridge(main).saveFile();
    const dialog = await vi.waitUntil(
      () => platform.windows.find(({ loads }) => loads[0]?.includes('listbox')),
      15_000,
    );
    dialog.endLoad();
    const front: string[] = [];
    // The spies note the order and give no focus. `focusMainWindow` may therefore focus the main
    // window a second time, so just the last entry is checked: the dialogs must get their turn
    // after it.
    for (const [name, window] of Object.entries({ main, dialog }))
      vi.spyOn(window, 'focus').mockImplementation(async () => void front.push(name));
    expect(await launch(platform)).toBeUndefined();
    expect(front.at(-1)).toBe('dialog');
  });

  test('replaces a console whose page is dead', async () => {
    const { platform, main } = await startLoaded();
    // A crashed page makes `activateExistingMainWindow` return false. The handler still serves the
    // launch first and relaunches afterwards, so the launch ends as served and the console comes
    // back through its own relaunch.
    main.now.crashed = true;
    expect(await launch(platform)).toBeUndefined();
    await expect.poll(() => platform.ended).toEqual({ status: 0, relaunch: true });
  });

  test('that comes while the console starts is served by the window that comes up', async () => {
    let second: ReturnType<typeof launch> | undefined;
    const { main } = await startFakeShell({
      prepare(platform) {
        platform.start = async () => {
          // The launch must not be awaited in here. It is served after the start is complete, and
          // the start is waiting for this function, so both would wait for ever. Waiting for the
          // event is enough to know that the launch has arrived.
          second = launch(platform);
          await new Promise((resolve) => platform.events.once('second-instance', resolve));
          expect(platform.windows).toEqual([]);
        };
      },
    });
    // A launch that arrives before the console is up skips the activation. It is served while the
    // main window is still hidden, because the window that is coming up will do for both.
    expect([await second, main.isVisible()]).toEqual([undefined, false]);
  });

  test('that comes while the console starts takes its place when that quits before it is up', async () => {
    let second: ReturnType<typeof launch> | undefined;
    await startFakeShell({
      prepare(platform) {
        platform.start = async () => {
          second = launch(platform);
          await new Promise((resolve) => platform.events.once('second-instance', resolve));
          // The quit aborts `quitting` while the handler still waits for the start. The handler
          // checks the signal again after that wait and returns without serving, so the launch
          // goes on waiting and gets the lock when this console ends.
          platform.quit();
        };
      },
    });
    expect(await second).toBeDefined();
  });

  test('while the console quits takes its place, however little of it is left', async () => {
    const { platform } = await startLoaded();
    let second: ReturnType<typeof launch> | undefined;
    // The launch is made from within the closing of the host, when the quit is already far on. The
    // handler must leave it unserved even then, or the operator would end up with no console.
    platform.closeHost = async () => {
      second = launch(platform);
      await new Promise((resolve) => platform.events.once('second-instance', resolve));
    };
    platform.quit();
    await expect.poll(() => platform.ended).toEqual({ status: 0, relaunch: false });
    expect(await second).toBeDefined();
  });
});

test('a launch that has waited for the console before it knows what that has noted at its end', async () => {
  const { platform } = await startFakeShell({
    serviceAnswers: false,
    async prepare(desktop) {
      const folder = getUserDataPath(desktop.getPath('appData'), 'vesko-ec');
      const ending = new AbortController();
      await waitForLock(folder, {
        signal: ending.signal,
        // Called once the shell under test waits for the lock. The note is written before the lock
        // is given up, so a shell that had read the store before it owned the lock would miss
        // `crashBox`.
        onWaiting() {
          writeFiles(folder, { 'shell-store.json': '{"crashBox":["It","crashed"]}' });
          ending.abort();
        },
      });
    },
  });
  expect(getStore().get('crashBox')).toEqual(['It', 'crashed']);
  // The note holds no `basePath`. The value comes from the start itself, and reading the note must
  // not cost it.
  expect(getStore().get('basePath')).toBeTruthy();
  expect(platform.ended).toBeUndefined();
});

test('quitting also ends the virtual devices that a crashed console has left running', async () => {
  const prepare = (platform: FakePlatform) =>
    writeFiles(join(platform.getPath('appData'), 'vesko-ec'), {
      'shell-store.json': '{"devices":[{"sn":"VD1","childPid":1}]}',
    });
  const { platform, run } = await startFakeShell({ prepare });
  platform.quit();
  await expect.poll(() => platform.ended?.status).toBe(0);
  // The device is known from the store alone, as this shell has launched none. The logged data
  // leaves out `childPid`.
  expect(readShellLog(run)).toContain('准备关闭虚拟设备列表，数量: 1，数据: [{"sn":"VD1"}]');
  expect(getStore().get('devices')).toEqual([]);
});

const crashPage = (platform: FakePlatform, reason: 'killed' | 'launch-failed' | 'crashed' | 'oom' = 'crashed') =>
  platform.events.emit('process-gone', { kind: 'page', reason, exitCode: 1 });

test.for([
  ['killed', false],
  ['launch-failed', false],
  ['crashed', true],
  ['oom', true],
] as const)('a process that ends as %s relaunches the console: %s', async ([reason, relaunch]) => {
  const { platform, clock } = await startLoaded();
  crashPage(platform, reason);
  await clock.advance(0);
  // Where no relaunch follows, the console simply stays up and `ended` would remain empty. The
  // quit gives the test an end to look at, and `relaunch: false` shows that the crash had not
  // already started one.
  if (!relaunch) platform.quit();
  await expect.poll(() => platform.ended).toEqual({ status: 0, relaunch });
});

test.for([
  ['crash', true, () => Promise.resolve(true)],
  ['quit, and whose box closes unread,', false, () => Promise.resolve(false)],
  ['quit that cannot say so', false, () => Promise.reject(new Error('The browser has ended.'))],
  ['quit, and of which nobody reads then,', false, () => new Promise<never>(() => {})],
] as const)('a file that is lost at a %s is named once the console is back', async ([, relaunch, showBox]) => {
  const { platform, clock, run } = await startLoaded();
  platform.dialogs.showUnsavedFile = showBox;
  // The writer never finishes, so the file is still unfinished when the console ends and has to be
  // noted as lost.
  writeWhole(join(run.folder, 'Show.vprj'), () => new Promise(() => {})).catch(() => {});
  if (relaunch) crashPage(platform);
  else platform.quit();
  // The limits of a quit run on the fake clock, so each poll has to move it. With a box that
  // nobody reads, 10 s for the files and then 30 s for the reader must pass before the quit goes
  // on.
  async function passASecond() {
    await clock.advance(1000);
    return platform.ended;
  }
  await expect.poll(passASecond).toEqual({ status: 0, relaunch });

  const next = await startFakeShell({ run, serviceAnswers: false });
  await next.loadsBegun();
  // The loss is not told during the start. It waits until the page has loaded, and once the
  // operator has been told, the entry leaves the store, so that it is not told again.
  expect(next.platform.errorBoxes).toEqual([]);
  next.main.endLoad();
  await expect.poll(() => next.platform.errorBoxes).toEqual([['Show.vprj', expect.stringContaining('ended')]]);
  await expect.poll(() => getStore().get('unsavedFiles')).toEqual([]);
});

test.for([
  ['waits for', '', []],
  ['names', 'taken', [['show.log', 'Only 0 of 1 logs have come.']]],
] as const)('a quit %s logs that the device service writes, or cannot write, for a page', async ([, folder, lost]) => {
  const run = await claimRun();
  // `taken` is a file, so no folder of that name can be made and the export into it must fail. The
  // other case writes straight into the run's folder.
  writeFiles(run.folder, { taken: 'a file' });
  const { service } = await simulate(run);
  const { platform, origin = '' } = await startFakeShell({ run, serviceAnswers: false });
  const { name, value } = getPageCookie();
  // The request is not awaited, because the quit has to come in the middle of it. The state polled
  // for next shows that the device has begun its log.
  fetch(`${origin}/vesko/v1/vexhub/logexport/stream`, {
    method: 'PUT',
    headers: { origin, cookie: `${name}=${value}` },
    body: JSON.stringify({ snList: [A], exportPath: join(run.folder, folder, '/'), fileName: 'show' }),
  }).catch(() => {});
  await expect.poll(() => service.state.devices[A]?.baseInfo.status).toBe(DeviceBusinessState.isInTheCompressedLog);
  platform.quit();
  await expect.poll(() => platform.ended).toBeDefined();
  expect(existsSync(join(run.folder, `show-${A}.log`))).toBe(lost.length === 0);
  expect(platform.errorBoxes).toEqual(lost);
});

/** Starts a thread in place of the one that serves the pages. It crashes when it is told this. */
const startFragileThread = (crashesAt: ToPageServer['kind']) =>
  new Worker(
    `const { parentPort } = require('node:worker_threads');
    parentPort.on('message', ({ kind }) => {
      if (kind === '${crashesAt}') process.exit(7);
      if (kind === 'start') parentPort.postMessage({ kind: 'listening', port: 1 });
      if (kind === 'stop') parentPort.postMessage({ kind: 'stopped' });
    });`,
    { eval: true },
  );

test.for([
  ['start', 'ends the start', { status: 1, relaunch: false }],
  ['pass-on', 'relaunches the console', { status: 0, relaunch: true }],
  ['stop', 'does not hold up the quit', { status: 0, relaunch: false }],
] as const)('a crash of the thread that serves the pages at "%s" %s', async ([crashesAt, , end]) => {
  const { platform, clock } = await startFakeShell({ startPageServer: () => startFragileThread(crashesAt) });
  // The other two crashes come about through the start alone. This one needs a quit, since the
  // thread is told to stop only then.
  if (crashesAt === 'stop') platform.quit();
  await clock.advance(0);
  await expect.poll(() => platform.ended).toEqual(end);
});

describe('a crash of the browser, which takes all windows with it,', () => {
  const crash = async ({ platform }: { platform: FakePlatform }) => {
    platform.events.emit('process-gone', { kind: 'child', name: 'browser', reason: 'crashed', exitCode: null });
    for (const window of platform.getAllWindows()) {
      // Closing the splash normally quits the console. The crash is reported before the windows
      // close, so the relaunch must have aborted `quitting` by now, or the close handler would
      // take this for the operator's wish.
      window.events.emit('close');
      await window.destroy();
    }
  };

  test('relaunches the console and is not taken for a quit, which would end the virtual devices', async () => {
    const shell = await startLoaded();
    const quit = vi.spyOn(shell.platform, 'quit');
    await crash(shell);
    await expect.poll(() => shell.platform.ended).toEqual({ status: 0, relaunch: true });
    expect(quit).not.toHaveBeenCalled();
  });

  test('relaunches it three times; the next start by hand says why it did not come back again', async () => {
    // The service is simulated once for the run and shared by all these starts, so none of them is
    // to bring its own.
    const options = { run: await claimRun(), serviceAnswers: false };
    await simulate(options.run);
    async function startAndCrash() {
      const shell = await startLoaded(options);
      shell.platform.dialogs.showErrorBox = () => Promise.reject(new Error('The browser does not run.'));
      await crash(shell);
      await expect.poll(() => shell.platform.ended).toBeDefined();
      return shell.platform.ended;
    }
    for (let count = 1; count <= 3; count++) expect(await startAndCrash()).toEqual({ status: 0, relaunch: true });
    // The fourth crash in a row ends with status 1 and no relaunch. The error box fails too,
    // because the browser is gone, so the text is kept as `crashBox` for the next start, which
    // shows it and then clears it.
    expect(await startAndCrash()).toEqual({ status: 1, relaunch: false });

    const { platform } = await startLoaded(options);
    await expect.poll(() => platform.errorBoxes).toEqual([['The console keeps crashing', expect.any(String)]]);
    await expect.poll(() => getStore().get('crashBox')).toBeUndefined();
  });

  test('relaunches a console that is still starting', async () => {
    const { platform } = await startFakeShell({
      prepare(desktop) {
        desktop.start = async () => crash({ platform: desktop });
      },
    });
    await expect.poll(() => platform.ended).toEqual({ status: 0, relaunch: true });
  });

  test('does not bring a console back that the operator has quit', async () => {
    // The silent device holds the quit open, so that the crash falls into it. Without the device
    // the console might have ended before.
    const shell = await startLoaded({ prepare: leaveSilentDevice });
    shell.platform.quit();
    await crash(shell);
    const passASecond = () => shell.clock.advance(1000).then(() => shell.platform.ended);
    await expect.poll(passASecond).toEqual({ status: 0, relaunch: false });
  });
});

test('quitting takes the windows at once, frees the port and runs once', async () => {
  const { platform, run, origin } = await startLoaded();
  platform.quit();
  // Checked without waiting: the windows are dismissed before the first `await` of the quit
  // sequence, so they are gone when `quit` returns.
  expect(platform.getAllWindows()).toEqual([]);
  // The second request finds `quitting` aborted and does no more than log that it is ignored. One
  // "app.exit" in the log proves that the sequence ran once.
  platform.quit();
  await expect.poll(() => platform.ended?.status).toBe(0);
  await expect(fetch(origin as string)).rejects.toThrow();
  expect(readShellLog(run).match(/\[软件关闭].*/g)).toEqual([
    '[软件关闭]退出清理已在执行，忽略重复请求',
    '[软件关闭]app.exit',
  ]);
});

test("an error on the page's console is logged, unless the page's logger has written it, which tells the shell itself", async () => {
  const { main, run } = await startLoaded();
  const error = 3;
  main.events.emit('console-message', error, `${formatLogPrefix('default', LogLevel.error)} told twice`, 1);
  main.events.emit('console-message', error, 'Uncaught Error: told once', 2);
  // The message that must be missing was emitted first. Once the later one is in the log, the
  // absence of the earlier one is no mere delay.
  await expect.poll(() => readShellLog(run)).toContain('line:2 Uncaught Error: told once');
  expect(readShellLog(run)).not.toContain('told twice');
});

test('the page hears of every lock and unlock, and the console stays awake behind the lock screen', async () => {
  const { platform, main } = await startLoaded();
  const seen: unknown[] = [];
  connectBridge(main).msg('power-state', (message) => seen.push([message, platform.suspensionBlocks]));
  // The second lock in a row must not add a second block on suspension: the count stays at 1, and
  // a single unlock brings it back to 0. The page still gets a message for both locks.
  for (const change of ['lock-screen', 'lock-screen', 'unlock-screen', 'lock-screen'] as const)
    platform.events.emit('power', change);
  expect(seen).toEqual([
    [{ status: 0 }, 1],
    [{ status: 0 }, 1],
    [{ status: 1 }, 0],
    [{ status: 0 }, 1],
  ]);
});

describe('on the hardware console', () => {
  const startOn = (displays: typeof BOTH_SCREENS, app: string) =>
    startFakeShell({ runtime: 'orlan', argv: [`APP=${app}`], prepare: (platform) => (platform.displays = displays) });

  test('the main console fills all screens with the boot animation for 8 s and until the service answers', async () => {
    const { platform, clock, main, loadsBegun } = await startOn(BOTH_SCREENS, 'tintaflux');
    await clock.advance(7999);
    expect(
      platform.windows.map((window) => [
        window.isSeen && window.options.fullscreen,
        window.bounds.x,
        window.loads.map((url) => url.split('/').at(-1)),
      ]),
    ).toEqual([
      [true, 0, ['index.html?configAppRuntime=orlan&app=tintaflux']],
      [true, 1920, ['index.html?configAppRuntime=orlan&app=veckeyboard']],
      [true, 1920, ['index.html?configAppRuntime=orlan&app=dorazi']],
    ]);
    await clock.advance(1);
    // The boot animation was the main window's first load, so the console's own page is the
    // second. The windows that covered the other screen are gone by then.
    await loadsBegun(2);
    expect(platform.getAllWindows()).toEqual([main]);
  });

  test.for([
    ['dorazi', 0],
    ['veckeyboard', 1],
  ] as const)('%s keeps the page that it has when the service answers, with %i reloads', async ([app, reloads]) => {
    const { run, clock, main } = await startOn(BOTH_SCREENS, app);
    main.endLoad();
    await clock.advance(8000);
    // The log line marks the moment when the shell has decided about the page. Counting loads and
    // reloads earlier could miss one that is still to come.
    await expect.poll(() => readShellLog(run, app)).toContain('当前页已是目标页');
    expect([main.loads.length, main.reloads.length]).toEqual([1, reloads]);
  });

  test('the smart screen is hidden without its screen and comes back with it', async () => {
    const { platform, clock, main } = await startOn([display('MAIN_HDMI-1')], 'dorazi');
    const change = async (displays: typeof BOTH_SCREENS, event: 'display-added' | 'display-removed') => {
      // The displays are changed before the event is sent, so that the shell finds the new set
      // when it reacts.
      platform.displays = displays;
      platform.events.emit(event);
      await clock.advance(1000);
      return main.isSeen;
    };
    expect(main.isSeen).toBe(false);
    expect([await change(BOTH_SCREENS, 'display-added'), main.bounds.x]).toEqual([true, 1920]);
    expect(await change([display('MAIN_HDMI-1')], 'display-removed')).toBe(false);
    expect(await change(BOTH_SCREENS, 'display-added')).toBe(true);
  });

  test('the main console moves to its own screen when that comes on late', async () => {
    // With its own screen missing, the main console shows itself on the second one at x = 1920 and
    // does not hide as the smart screen does. It moves to x = 0 when its screen appears.
    const { platform, clock, main } = await startOn(BOTH_SCREENS.slice(1), 'tintaflux');
    expect([main.isSeen, main.bounds.x]).toEqual([true, 1920]);
    platform.displays = BOTH_SCREENS;
    platform.events.emit('display-added');
    await clock.advance(0);
    expect([main.isSeen, main.bounds.x]).toEqual([true, 0]);
  });

  test('the keyboard view quits when the displays change', async () => {
    const { platform } = await startOn(BOTH_SCREENS, 'veckeyboard');
    platform.events.emit('display-added');
    await expect.poll(() => platform.ended).toEqual({ status: 0, relaunch: false });
  });
});

// `mustKeepService` accepts exactly "1" and "true". The value "yes" therefore does not keep the
// service, and the last case goes the ordinary way.
test.for([
  ['another application runs', { others: ['ect'], skip: '' }, 'other PC app still running: vesko-ec[same-exe'],
  ['the setting keeps it', { others: [], skip: 'true' }, '已设置 SKIP_VEXHUB_STOP'],
  ['nobody needs it', { others: [], skip: 'yes' }, 'a run beside others'],
] as const)('what becomes of the device service when %s', async ([, { others, skip }, line]) => {
  vi.stubEnv('SKIP_VEXHUB_STOP', skip);
  const { platform, run } = await startFakeShell();
  // An application of another name has its own lock, so it runs beside the console and is not
  // served by it.
  for (const name of others) await launch(platform, undefined, name);
  // Before the shell has registered with the device service, a quit may have nothing to stop, and
  // the expected line would not come.
  await expect.poll(() => readShellLog(run)).toContain('registered PC Vexhub client');
  platform.quit();
  await expect.poll(() => platform.ended?.status).toBe(0);
  await expect.poll(() => readShellLog(run)).toContain(line);
});
