import { type Clock, pause } from '../../platform/clock';
import type { Platform } from '../../platform/index';
import { appLog, shutdown } from '../log';
import { getStore } from '../store';
import { finishWriting } from '../tool/writeWhole';

const MAX_RELAUNCHES = 3;
const RELAUNCH_WINDOW_MS = 60_000;
/** How long a relaunch waits for files that are being written. Nobody can control the devices meanwhile. */
const FILES_LIMIT_MS = 1000;

/**
 * Ends this instance without the quit sequence, so that the device service and the virtual devices go on, and starts a
 * new one. The windows of a crashed browser close meanwhile, and `quitting` keeps that from being taken for a quit.
 */
export async function relaunch(platform: Platform, clock: Clock, quitting: AbortController): Promise<void> {
  quitting.abort();
  await finishWriting(clock, FILES_LIMIT_MS);
  await Promise.race([getStore().finish(), pause(clock, FILES_LIMIT_MS)]);
  await shutdown();
  await platform.exit(0, { relaunch: true });
}

/**
 * Relaunches after a crashed page or child process. The count lives in the store, since each relaunch is a new process.
 */
export function crashHandler(platform: Platform, clock: Clock, quitting: AbortController, giveUp: () => void): void {
  let isHandled = false;
  platform.events.on('process-gone', ({ kind, ...details }) => {
    if (details.reason === 'killed') return;
    appLog.error(`[***崩溃***] ${kind === 'page' ? '渲染进程' : '子进程'}异常退出`, JSON.stringify(details));
    appLog.error('process-gone', { kind, ...details });
    // Windows that share a process crash together, and one relaunch is enough for them all. A console that the operator
    // has quit must not come back.
    if (details.reason === 'launch-failed' || isHandled || quitting.signal.aborted) return;
    isHandled = true;

    const now = clock.now();
    const stored = getStore().get('crashRelaunchTimes');
    const recent = (Array.isArray(stored) ? stored : []).filter((time) => Math.abs(now - time) < RELAUNCH_WINDOW_MS);
    const mayRelaunch = recent.length < MAX_RELAUNCHES;
    getStore().set({ crashRelaunchTimes: mayRelaunch ? [...recent, now] : [] });
    if (mayRelaunch) void relaunch(platform, clock, quitting);
    else giveUp();
  });
}
