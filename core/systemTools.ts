import { type ChildProcess, execFile, type SpawnOptions, spawn } from 'node:child_process';
import { isThere } from './tool/isThere';

export interface ToolResult {
  /** The exit status of the tool, or null when it could not be run to its end. */
  status: number | null;
  stdout: string;
  stderr: string;
  error?: string;
  /** The signal that ended the tool, also when its time limit did. */
  signal?: string;
}

export interface ToolOptions {
  timeoutMs?: number;
}

/** The operating system as the shell drives it. Tests hand in another. */
export interface SystemTools {
  system: NodeJS.Platform;
  /** Runs a tool to its end. It never fails: what went wrong stands in the result. */
  run(program: string, args: string[], options?: ToolOptions): Promise<ToolResult>;
  spawn(program: string, args: string[], options: SpawnOptions): ChildProcess;
  exists(path: string): Promise<boolean>;
  /** Sends a signal, and fails like `process.kill`. With signal 0 it only asks whether the process is there. */
  kill(pid: number, signal: NodeJS.Signals | 0): void;
}

const MAX_OUTPUT_BYTES = 10 * 1024 * 1024;

export const systemTools: SystemTools = {
  system: process.platform,
  run: (program, args, { timeoutMs = 0 } = {}) =>
    new Promise((resolve) => {
      const options = { windowsHide: true, maxBuffer: MAX_OUTPUT_BYTES, timeout: timeoutMs };
      execFile(program, args, options, (error, stdout, stderr) => {
        const status = error ? (typeof error.code === 'number' ? error.code : null) : 0;
        resolve({ status, stdout, stderr, error: error?.message, signal: error?.signal ?? undefined });
      });
    }),
  spawn,
  exists: isThere,
  kill: process.kill,
};

/** Gives the first of these files that is there. */
export async function findFile(paths: string[], exists: SystemTools['exists']): Promise<string | undefined> {
  for (const path of paths) if (await exists(path)) return path;
  return undefined;
}
