/*
 * Joins one browser process, its windows and the shared host services into a Platform. start() has
 * to come first: it launches the browser, follows its events and then watches the displays, and
 * until then the calls that need the browser fail. Shell windows and dialogs share one map, in
 * which browser events find them by target id, while their role keeps dialogs out of what the
 * shell is given. When the browser exits by itself, the windows that are left are marked as
 * closed.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { type Clock, systemClock } from '../clock';
import { createHostBase, type HostOptions } from '../createHostBase';
import { createWindowDialogs } from '../dialogs/createWindowDialogs';
import type { Dialogs, Display, Platform, WindowOptions } from '../index';
import { watchDesktop } from '../watchDesktop';
import { BrowserProcess } from './BrowserProcess';
import { ChromiumWindow } from './ChromiumWindow';
import { createEndJudge } from './endReason';
import { readProcessMetrics } from './processMetrics';

export interface ChromiumPlatformOptions extends HostOptions {
  /** Whether the windows are drawn without being shown on any display. */
  headless: boolean;
  clock?: Clock;
  dialogs?: Partial<Dialogs>;
  readDisplays?: () => Promise<Display[]>;
}

export function createChromiumPlatform(options: ChromiumPlatformOptions): Platform {
  const { headless, clock = systemClock } = options;
  const base = createHostBase(options, async () => {
    // The launch may still be under way, so its end is awaited before the browser is closed, and a
    // failed launch counts as no browser. The callback reads variables declared further down, so
    // it must not run before they are set up.
    await (await starting?.catch(() => undefined))?.close();
    desktop?.stop();
  });
  const { events, getPath } = base.shared;
  /** The open windows. Dialogs are windows too, but the shell neither sees nor counts them. */
  const windows = new Map<ChromiumWindow, 'shell' | 'dialog'>();
  let starting: Promise<BrowserProcess> | undefined;
  let browser: BrowserProcess | undefined;
  let desktop: Awaited<ReturnType<typeof watchDesktop>> | undefined;
  let isLocked = false;
  // Kept here so that windows opened later get the same setting as those already open.
  let hidesKeyboard = false;

  // A map keeps the order of insertion, so the windows come in the order in which they were
  // opened.
  const getAllWindows = () => [...windows.keys()].filter((window) => windows.get(window) === 'shell');
  const getDisplays = () => desktop?.getDisplays() ?? [];
  const findWindow = (targetId: string) => [...windows.keys()].find((window) => window.targetId === targetId);

  function running(): BrowserProcess {
    if (!browser) throw new Error('The browser does not run.');
    return browser;
  }

  /** Learns the titles of all windows. The browser does not tell when a page changes its own. */
  async function learnTitles(): Promise<void> {
    const { targetInfos } = await running().session.send('Target.getTargets');
    for (const { targetId, title } of targetInfos) findWindow(targetId)?.setTitle(title);
  }

  /** Passes the state of the lock screen on once, although every window tells of it. */
  function noticeLockScreen(locked: boolean): void {
    // With three windows, the first report of a lock emits the event, and the other two find the
    // state already set.
    if (locked === isLocked) return;
    isLocked = locked;
    events.emit('power', locked ? 'lock-screen' : 'unlock-screen');
  }

  function addWindow(windowOptions: WindowOptions, role: 'shell' | 'dialog'): ChromiumWindow {
    const window = new ChromiumWindow(running(), windowOptions, noticeLockScreen);
    window.setHidesKeyboard(hidesKeyboard);
    windows.set(window, role);
    window.events.once('closed', () => windows.delete(window));
    // The listener above is registered first, so a count taken by a later listener of the same
    // event no longer includes this window.
    if (role === 'shell') base.noticeEnd(window, () => getAllWindows().length);
    return window;
  }

  function followBrowser(started: BrowserProcess): void {
    // One judge serves the pages and the browser alike, because it remembers the last count of
    // memory kills. A second judge would count a kill again that was already put down to a page.
    const judgeEnd = createEndJudge();
    started.session.on('Target.targetDestroyed', ({ targetId }) => {
      findWindow(targetId)?.markClosed();
      // The target may also be the developer tools of a window, which have no entry in the map, so
      // every window is given the id.
      for (const window of windows.keys()) window.markDevToolsClosed(targetId);
    });
    started.session.on('Target.targetCrashed', ({ targetId, status, errorCode }) => {
      const window = findWindow(targetId);
      if (!window || base.isExiting()) return;
      // The shell does not know of dialogs, so a crashed one is destroyed without a report.
      if (windows.get(window) === 'dialog') return void window.destroy();
      window.markCrashed();
      events.emit('process-gone', { kind: 'page', reason: judgeEnd(status), exitCode: errorCode });
    });
    started.onExit((exitCode, signal) => {
      // Opening a window would start another browser.
      browser = undefined;
      if (base.isExiting()) return;
      if (exitCode !== 0) {
        events.emit('process-gone', { kind: 'child', name: 'browser', reason: judgeEnd(signal), exitCode });
      }
      // The keys are copied first, since a window that emits 'closed' takes itself out of the map.
      for (const window of [...windows.keys()]) window.markClosed();
    });
  }

  const dialogs = base.completeDialogs({
    ...createWindowDialogs({ createWindow: (given) => addWindow(given, 'dialog'), getDisplays, getPath }),
    ...options.dialogs,
  });

  return {
    ...base.shared,
    dialogs,
    getAllWindows,
    getDisplays,
    async getProcessMetrics() {
      await Promise.all([learnTitles(), ...[...windows.keys()].map((window) => window.learnProcess())]);
      return readProcessMetrics(running().session);
    },

    async start(hostOptions) {
      // The promise is stored before it is awaited, so that an exit during the launch still finds
      // a browser to close.
      starting = BrowserProcess.launch(hostOptions, headless, {
        getFolder: () => getPath('downloads'),
        tellFailure: dialogs.showUnsavedFile,
      });
      const started = await starting;
      browser = started;
      // Comes before the wait for the displays, so that an exit of the browser in the meantime is
      // noticed.
      followBrowser(started);
      desktop = await watchDesktop({
        clock,
        events,
        readDisplays: options.readDisplays ?? (() => started.readDisplays()),
      });
    },

    createWindow: (windowOptions) => addWindow(windowOptions, 'shell'),
    openPageSession: (origin) => running().openPageSession(origin),
    getGpuStatus: async () => (await running().session.send('SystemInfo.getInfo')).gpu.featureStatus ?? {},
    openExternal,

    setAccessibilitySupportEnabled(enabled) {
      hidesKeyboard = !enabled;
      for (const window of windows.keys()) window.setHidesKeyboard(hidesKeyboard);
    },
  };
}

async function openExternal(url: string): Promise<void> {
  const [program, ...args]: [string, ...string[]] =
    process.platform === 'win32'
      ? ['rundll32', 'url.dll,FileProtocolHandler']
      : [process.platform === 'darwin' ? 'open' : 'xdg-open'];
  const opener = spawn(program, [...args, url], { detached: true, stdio: 'ignore' });
  // Waits only until the program has started, not for its success. If it cannot be started, the
  // 'error' event makes this call reject.
  await once(opener, 'spawn');
  opener.unref();
}
