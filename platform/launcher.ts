import { spawn } from 'node:child_process';
import type { EventEmitter } from 'node:events';

/** What the shell and the launcher that started it tell each other. Only "quit" goes to the shell. */
export type LauncherMessage = 'primary' | 'quit' | ShellEnd;

/** The last word of a shell. Its process may stay for a while, because Node.js waits for every disk that it has asked. */
export interface ShellEnd {
  status: number;
  /** Whether the launcher is to start a new shell, so that Ctrl+C still reaches it. */
  relaunch: boolean;
  /** Whether this shell was asked to quit. The new one then does that, since it takes over what still runs. */
  isQuitting: boolean;
}

export const QUIT_SIGNALS = ['SIGINT', 'SIGTERM', 'SIGHUP'] as const;

/**
 * Has a listener called when this process is asked to end. The loss of its terminal asks for that too, except where the
 * windows are tabs: their operator sits elsewhere, and a show must not end with the connection that started it.
 */
export function onQuitSignal(signals: EventEmitter, listener: () => void, outlivesTerminal = false): void {
  // A signal that has any listener no longer ends the process by itself.
  for (const signal of QUIT_SIGNALS) signals.on(signal, signal === 'SIGHUP' && outlivesTerminal ? () => {} : listener);
}

/** The process around the shell. A shell that runs inside a test gets a stand-in. */
export interface ShellProcess {
  onQuitRequest(listener: () => void, outlivesTerminal?: boolean): void;
  announcePrimary(): void;
  exit(end: ShellEnd): Promise<void>;
}

const tellLauncher = (message: LauncherMessage) =>
  new Promise<void>((resolve) => {
    if (process.connected) process.send?.(message, undefined, undefined, () => resolve());
    else resolve();
  });

export const ownProcess: ShellProcess = {
  onQuitRequest(listener, outlivesTerminal) {
    onQuitSignal(process, listener, outlivesTerminal);
    process.on('message', (message) => message === 'quit' && listener());
    process.on('disconnect', listener);
    // A launcher that was killed at once is gone by now, and nobody else could end this process.
    if (process.connected === false) setImmediate(listener);
  },
  announcePrimary: () => void tellLauncher('primary'),
  async exit(end) {
    if (process.connected) await tellLauncher(end);
    else if (end.relaunch && !end.isQuitting)
      spawn(process.execPath, process.argv.slice(1), { detached: true, stdio: 'ignore' }).unref();
    process.exit(end.status);
  },
};
