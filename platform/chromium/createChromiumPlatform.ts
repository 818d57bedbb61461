import { spawn } from 'node:child_process';
import { EventEmitter, once } from 'node:events';
import { blockSuspension } from '../blockSuspension';
import { type Clock, systemClock } from '../clock';
import { createWindowDialogs } from '../dialogs/createWindowDialogs';
import { describeUnsavedFile } from '../dialogs/dialogTexts';
import type { Dialogs, Display, Installation, Platform, PlatformEvents, WindowOptions } from '../index';
import { ownProcess, type ShellProcess } from '../launcher';
import { isLockHeld, waitForLock } from '../locks';
import { watchDesktop } from '../watchDesktop';
import { getWellKnownFolder } from '../wellKnownFolders';
import { BrowserProcess } from './BrowserProcess';
import { ChromiumWindow } from './ChromiumWindow';
import { createEndJudge } from './endReason';
import { readProcessMetrics } from './processMetrics';

export interface ChromiumPlatformOptions {
  installation: Installation;
  /** Whether the windows are drawn without being shown on any display. */
  headless: boolean;
  /** The folder that stands for the user's home. */
  home?: string;
  clock?: Clock;
  dialogs?: Partial<Dialogs>;
  readDisplays?: () => Promise<Display[]>;
  shellProcess?: ShellProcess;
}

export function createChromiumPlatform(options: ChromiumPlatformOptions): Platform {
  const { installation, headless, clock = systemClock, shellProcess = ownProcess } = options;
  const events = new EventEmitter<PlatformEvents>();
  /** The open windows. Dialogs are windows too, but the shell neither sees nor counts them. */
  const windows = new Map<ChromiumWindow, 'shell' | 'dialog'>();
  let starting: Promise<BrowserProcess> | undefined;
  let browser: BrowserProcess | undefined;
  let desktop: Awaited<ReturnType<typeof watchDesktop>> | undefined;
  /** Aborted when this process gives the instance lock back. */
  const ended = new AbortController();
  let isLocked = false;
  let hidesKeyboard = false;
  let exiting: Promise<void> | undefined;

  const getPath = (name: string) => getWellKnownFolder(name, options.home);
  const getAllWindows = () => [...windows.keys()].filter((window) => windows.get(window) === 'shell');
  const getDisplays = () => desktop?.getDisplays() ?? [];
  const findWindow = (targetId: string) => [...windows.keys()].find((window) => window.targetId === targetId);
  const quit = () => void events.emit('quit-request');

  function running(): BrowserProcess {
    if (!browser) throw new Error('The page host has not been started.');
    return browser;
  }

  /** Passes the state of the lock screen on once, although every window tells of it. */
  function noticeLockScreen(locked: boolean): void {
    if (locked === isLocked) return;
    isLocked = locked;
    events.emit('power', locked ? 'lock-screen' : 'unlock-screen');
  }

  function addWindow(windowOptions: WindowOptions, role: 'shell' | 'dialog'): ChromiumWindow {
    const window = new ChromiumWindow(running(), windowOptions, noticeLockScreen);
    window.setHidesKeyboard(hidesKeyboard);
    windows.set(window, role);
    window.events.once('closed', () => {
      windows.delete(window);
      // This comes after the window's own listeners, which may open another window.
      queueMicrotask(() => {
        if (role === 'shell' && !exiting && getAllWindows().length === 0) events.emit('window-all-closed');
      });
    });
    return window;
  }

  function followBrowser(started: BrowserProcess): void {
    const judgeEnd = createEndJudge();
    started.session.on('Target.targetDestroyed', ({ targetId }) => {
      findWindow(targetId)?.markClosed();
      for (const window of windows.keys()) window.markDevToolsClosed(targetId);
    });
    started.session.on('Target.targetInfoChanged', ({ targetInfo: { targetId, title } }) => {
      findWindow(targetId)?.setTitle(title);
    });
    started.session.on('Target.targetCrashed', ({ targetId, status, errorCode }) => {
      const window = findWindow(targetId);
      if (!window || exiting) return;
      if (windows.get(window) === 'dialog') return void window.destroy();
      window.markCrashed();
      events.emit('process-gone', { kind: 'page', reason: judgeEnd(status), exitCode: errorCode });
    });
    started.onExit((exitCode, signal) => {
      if (exiting) return;
      if (exitCode !== 0) {
        events.emit('process-gone', { kind: 'child', name: 'browser', reason: judgeEnd(signal), exitCode });
      }
      for (const window of [...windows.keys()]) window.markClosed();
    });
  }

  async function end(status: number, relaunch: boolean): Promise<void> {
    await (await starting?.catch(() => undefined))?.close();
    desktop?.stop();
    ended.abort();
    await shellProcess.exit(status, relaunch);
  }

  const boxes = {
    ...createWindowDialogs({ createWindow: (given) => addWindow(given, 'dialog'), getDisplays, getPath }),
    ...options.dialogs,
  };
  const dialogs: Dialogs = {
    ...boxes,
    showUnsavedFile(name, reason) {
      const [title, text] = describeUnsavedFile(name, reason);
      console.error(`${title}: ${text}`);
      return boxes.showErrorBox(title, text);
    },
  };

  shellProcess.onQuitRequest(quit);
  return {
    installation,
    events,
    dialogs,
    getPath,
    getAllWindows,
    getDisplays,
    getLocale: () => Intl.DateTimeFormat().resolvedOptions().locale,
    async getProcessMetrics() {
      await Promise.all([...windows.keys()].map((window) => window.learnProcess()));
      return readProcessMetrics(running().session);
    },
    quit,

    async requestSingleInstanceLock(userDataPath) {
      const lock = await waitForLock(userDataPath, {
        signal: ended.signal,
        onWaiting: (serve) => events.emit('second-instance', serve),
      });
      if (lock) shellProcess.announcePrimary();
      return lock !== undefined;
    },
    isInstanceRunning: isLockHeld,
    async start(hostOptions) {
      starting = BrowserProcess.launch(hostOptions, headless, {
        getFolder: () => getPath('downloads'),
        tellFailure: dialogs.showUnsavedFile,
      });
      const started = await starting;
      browser = started;
      followBrowser(started);
      desktop = await watchDesktop({
        clock,
        events,
        readDisplays: options.readDisplays ?? (() => started.readDisplays()),
      });
    },
    exit(status, exitOptions) {
      exiting ??= end(status, exitOptions?.relaunch ?? false);
      return exiting;
    },

    createWindow: (windowOptions) => addWindow(windowOptions, 'shell'),
    openPageSession: (origin) => running().openPageSession(origin),
    getGpuStatus: async () => (await running().session.send('SystemInfo.getInfo')).gpu.featureStatus ?? {},
    openExternal,

    setApplicationMenu() {},
    setAccessibilitySupportEnabled(enabled) {
      hidesKeyboard = !enabled;
      for (const window of windows.keys()) window.setHidesKeyboard(hidesKeyboard);
    },
    blockSuspension,
  };
}

async function openExternal(url: string): Promise<void> {
  const [program, ...args]: [string, ...string[]] =
    process.platform === 'win32'
      ? ['rundll32', 'url.dll,FileProtocolHandler']
      : [process.platform === 'darwin' ? 'open' : 'xdg-open'];
  const opener = spawn(program, [...args, url], { detached: true, stdio: 'ignore' });
  await once(opener, 'spawn');
  opener.unref();
}
