import { spawn } from 'node:child_process';
import { isDeepStrictEqual } from 'node:util';
import { appLog } from '../log';

/** The commands that pages may start, each a program with its exact arguments. No page needs one so far. */
const ALLOWED_COMMANDS: readonly string[][] = [];

/** What a command reports: status 0 is standard output, 1 error output, and 2 the end with its exit code. */
export type CommandOutput = { status: 0 | 1; info: string } | { status: 2; info: number | null };

/** Starts an allowed command, which the shell neither waits for nor stops. Tells whether it was allowed. */
export function runCMD(
  command: string[],
  report: (output: CommandOutput) => void,
  allowed = ALLOWED_COMMANDS,
): boolean {
  const [program, ...args] = allowed.find((entry) => isDeepStrictEqual(entry, command)) ?? [];
  if (!program) {
    appLog.warn('[runCMD] refused:', JSON.stringify(command));
    return false;
  }
  const child = spawn(program, args, { detached: true, windowsHide: true, stdio: ['ignore', 'pipe', 'pipe'] });
  child.stdout.setEncoding('utf8').on('data', (info: string) => report({ status: 0, info }));
  child.stderr.setEncoding('utf8').on('data', (info: string) => report({ status: 1, info }));
  // A program that cannot start ends like any other, with its reason as error output and a negative code.
  child.on('error', (error) => report({ status: 1, info: error.message }));
  child.on('close', (info) => report({ status: 2, info }));
  child.unref();
  return true;
}
