import { type ChildProcess, execFile, type SpawnOptions, spawn } from 'node:child_process';
import { existsSync } from 'node:fs';

export interface ToolResult {
  /** Null when the tool could not be run to its end. */
  status: number | null;
  stdout: string;
  stderr: string;
  error?: string;
}

/** The operating system as the shell drives it. Tests hand in another. */
export interface SystemTools {
  system: NodeJS.Platform;
  /** Never fails. */
  run(program: string, args: string[]): Promise<ToolResult>;
  spawn(program: string, args: string[], options: SpawnOptions): ChildProcess;
  exists(path: string): boolean;
}

const MAX_OUTPUT_BYTES = 10 * 1024 * 1024;

export const systemTools: SystemTools = {
  system: process.platform,
  run: (program, args) =>
    new Promise((resolve) => {
      execFile(program, args, { windowsHide: true, maxBuffer: MAX_OUTPUT_BYTES }, (error, stdout, stderr) => {
        const status = error ? (typeof error.code === 'number' ? error.code : null) : 0;
        resolve({ status, stdout, stderr, error: error?.message });
      });
    }),
  spawn,
  exists: existsSync,
};
