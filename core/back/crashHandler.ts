import type { Clock } from '../../platform/clock';
import type { Platform } from '../../platform/index';
import { appLog, shutdown } from '../log';
import { getStore } from '../store';

const MAX_RELAUNCHES = 3;
const RELAUNCH_WINDOW_MS = 60_000;

/** Ends this instance without the quit sequence, so that the device service goes on, and starts a new one. */
export async function relaunch(platform: Platform): Promise<void> {
  await shutdown();
  await platform.exit(0, { relaunch: true });
}

/** Relaunches after a crashed page or child process. The count lives in the store, since each relaunch is a new process. */
export function crashHandler(platform: Platform, clock: Clock, giveUp: () => void): void {
  let isHandled = false;
  platform.events.on('process-gone', ({ kind, ...details }) => {
    if (details.reason === 'killed') return;
    appLog.error(`[***崩溃***] ${kind === 'page' ? '渲染进程' : '子进程'}异常退出`, JSON.stringify(details));
    appLog.error('process-gone', { kind, ...details });
    // Windows that share a process crash together, and one relaunch is enough for them all.
    if (details.reason === 'launch-failed' || isHandled) return;
    isHandled = true;

    const now = clock.now();
    const stored = getStore().get('crashRelaunchTimes');
    const recent = (Array.isArray(stored) ? stored : []).filter((time) => Math.abs(now - time) < RELAUNCH_WINDOW_MS);
    const mayRelaunch = recent.length < MAX_RELAUNCHES;
    getStore().set('crashRelaunchTimes', mayRelaunch ? [...recent, now] : []);
    if (mayRelaunch) void relaunch(platform);
    else giveUp();
  });
}
