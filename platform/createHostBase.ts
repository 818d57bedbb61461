import { EventEmitter } from 'node:events';
import { blockSuspension } from './blockSuspension';
import { describeUnsavedFile, getSystemLocale } from './dialogs/dialogTexts';
import type { Dialogs, Platform, PlatformEvents, PlatformWindow } from './index';
import { ownProcess, type ShellProcess } from './launcher';
import { isLockHeld } from './locks.mjs';
import { waitForOwnLock } from './waitForOwnLock';
import { getWellKnownFolder } from './wellKnownFolders';

export interface HostOptions {
  installation: Platform['installation'];
  /** The folder that stands for the user's home. */
  home?: string;
  /** Whether the console goes on when the terminal is lost in which it was started. */
  outlivesTerminal?: boolean;
  shellProcess?: ShellProcess;
}

/** What every host does alike, because it is about the process and not about how windows are shown. */
export function createHostBase(options: HostOptions, closePages: () => Promise<void>) {
  const { installation, shellProcess = ownProcess } = options;
  const events = new EventEmitter<PlatformEvents>();
  /** Aborted when this process gives the instance lock back. */
  const ended = new AbortController();
  let exiting: Promise<void> | undefined;
  let isQuitting = false;
  function quit(): void {
    isQuitting = true;
    events.emit('quit-request');
  }
  shellProcess.onQuitRequest(quit, options.outlivesTerminal);

  async function end(status: number, relaunch: boolean): Promise<void> {
    await closePages();
    ended.abort();
    await shellProcess.exit({ status, relaunch, isQuitting });
  }

  return {
    isExiting: () => exiting !== undefined,

    /** Tells when the last window has closed. A listener of the window itself may open another one before. */
    noticeEnd(window: PlatformWindow, countWindows: () => number): void {
      window.events.once('closed', () =>
        queueMicrotask(() => {
          if (!exiting && countWindows() === 0) events.emit('window-all-closed');
        }),
      );
    },

    completeDialogs: (boxes: Omit<Dialogs, 'showUnsavedFile'>): Dialogs => ({
      ...boxes,
      showUnsavedFile(name, reason) {
        const [title, text] = describeUnsavedFile(name);
        // The reason comes from the system or a device, mostly in English, so the box leaves it out.
        console.error(`${title}: ${text} (${reason})`);
        return boxes.showErrorBox(title, text);
      },
    }),

    shared: {
      installation,
      events,
      quit,
      getPath: (name: string) => getWellKnownFolder(name, options.home),
      getLocale: getSystemLocale,
      async requestSingleInstanceLock(userDataPath: string): Promise<boolean> {
        const lock = await waitForOwnLock(userDataPath, {
          signal: ended.signal,
          onWaiting: (serve) => events.emit('second-instance', serve),
        });
        if (lock) shellProcess.announcePrimary();
        return lock !== undefined;
      },
      isInstanceRunning: isLockHeld,
      exit(status: number, { relaunch } = { relaunch: false }): Promise<void> {
        exiting ??= end(status, relaunch);
        return exiting;
      },
      setApplicationMenu() {},
      blockSuspension,
    },
  };
}
