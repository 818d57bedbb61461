import type { ChildProcess } from 'node:child_process';
import { type EventEmitter, once } from 'node:events';
import { setTimeout as delay } from 'node:timers/promises';
import { mustKeepService } from '../app/mustKeepService';
import { type LauncherMessage, onQuitSignal, QUIT_SIGNALS, type ShellEnd } from '../platform/launcher';
import { waitForOwnLock } from '../platform/waitForOwnLock';

const LOOK_FOR_OTHERS_MS = 100;
/** How long the process of a shell may stay after its last word. */
const END_LIMIT_MS = 1000;

type Devices = { stop(): Promise<void> } | undefined;

export interface Launch {
  /** Raises the signals with which this process is asked to end. */
  signals: EventEmitter;
  /** Whether the console goes on when the terminal of this process is lost. */
  outlivesTerminal?: boolean;
  startShell(): ChildProcess;
  /** Starts the simulated devices. Where there is a real service it gives none. */
  startDevices(): Promise<Devices>;
  /** The name of the lock that whoever runs the simulated devices holds. */
  devicesLock: string;
}

/**
 * Stays beside a shell until it ends, and starts it anew when it asks for that. Resolves to its exit status. The
 * simulated devices live in this process, so that they outlast a relaunch, and end with the last application.
 */
export async function accompanyShell({ signals, outlivesTerminal, startShell, ...devices }: Launch): Promise<number> {
  let shell: ChildProcess;
  let leaveDevices: ReturnType<typeof shareDevices> | undefined;
  let isQuitting = false;
  let isRelaunch = false;
  let end: ShellEnd | undefined;
  let status: number | null;

  function quit(): void {
    isQuitting = true;
    if (shell.connected) shell.send('quit' satisfies LauncherMessage, () => {});
  }
  onQuitSignal(signals, quit, outlivesTerminal);
  do {
    end = undefined as ShellEnd | undefined;
    let killing: ReturnType<typeof setTimeout> | undefined;
    shell = startShell();
    shell.on('message', (message: LauncherMessage) => {
      if (typeof message === 'object') {
        end = message;
        isQuitting ||= message.isQuitting;
        killing = setTimeout(() => shell.kill('SIGKILL'), END_LIMIT_MS);
      }
      // A launch that only brings the running console forward needs no devices.
      if (message === 'primary') leaveDevices ??= shareDevices(devices);
      if (message === 'primary' && isQuitting) quit();
    });
    const [ownStatus, signal] = await once(shell, 'close');
    status = ownStatus;
    clearTimeout(killing);
    // A quit during a relaunch is carried out by the new shell, which takes over what still runs. A signal ends only one
    // that cannot hear it yet, so that needs a further one.
    isRelaunch = end ? end.relaunch : isRelaunch && QUIT_SIGNALS.includes(signal);
  } while (isRelaunch);

  const interrupted = new Promise<true>((resolve) => onQuitSignal(signals, () => resolve(true), outlivesTerminal));
  await leaveDevices?.(interrupted);
  return end?.status ?? status ?? (isQuitting ? 0 : 1);
}

/**
 * Shares the simulated devices with the other applications. The launcher that holds their lock runs them, and the others
 * wait for it. So the holder knows whether they are still used, and when it is killed, the next one runs them. No
 * devices run while the lock is free, so a new application never counts on some that are just ending.
 */
function shareDevices({ startDevices, devicesLock }: Pick<Launch, 'startDevices' | 'devicesLock'>) {
  const leaving = new AbortController();
  const { signal } = leaving;
  let running: Promise<Devices> | undefined;
  let isWanted = () => false;

  waitForOwnLock(devicesLock, { signal }).then(
    async (lock) => {
      if (!lock || signal.aborted) return;
      isWanted = lock.isWanted;
      running = startDevices();
      if (!(await running)) leaving.abort();
    },
    () => {},
  );
  return async (interrupted: Promise<true>) => {
    // Without this line the lock could be had in the very moment in which it is given up.
    if (!running) return leaving.abort();
    const devices = await running;
    if (devices) await waitForOthers(() => mustKeepService() || isWanted(), interrupted);
    await devices?.stop();
    leaving.abort();
  };
}

/** Waits for the other applications: like a real service, the simulated one ends with the last. Ctrl+C ends it at once. */
async function waitForOthers(areThere: () => boolean, interrupted: Promise<true>): Promise<void> {
  if (!areThere()) return;
  console.log('Another console uses the simulated devices, so they keep running. Press Ctrl+C to end them.');
  while (areThere()) {
    if (await Promise.race([interrupted, delay(LOOK_FOR_OTHERS_MS, false)])) return;
  }
}
