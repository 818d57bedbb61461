import { type ChildProcess, execFile, type SpawnOptions, spawn } from 'node:child_process';
import { existsSync } from 'node:fs';

export interface ToolResult {
  /** Null when the tool could not be run to its end. */
  status: number | null;
  stdout: string;
  stderr: string;
  error?: string;
  /** Names the signal that ended the tool, also that of its time limit. */
  signal?: string;
}

export interface ToolOptions {
  timeoutMs?: number;
}

/** The operating system as the shell drives it. Tests hand in another. */
export interface SystemTools {
  system: NodeJS.Platform;
  /** Never fails. */
  run(program: string, args: string[], options?: ToolOptions): Promise<ToolResult>;
  spawn(program: string, args: string[], options: SpawnOptions): ChildProcess;
  exists(path: string): boolean;
  /** Fails like `process.kill`. With signal 0 it only asks whether the process is there. */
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
  exists: existsSync,
  kill: process.kill,
};
