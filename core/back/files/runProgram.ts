import { execFile, spawn } from 'node:child_process';
import { once } from 'node:events';
import type { Clock } from '../../../platform/clock';

/** Runs a program to its end. Fails when it cannot start, ends with an error or takes too long, and then ends it. */
export async function runProgram(program: string, args: string[], timeoutMs: number, clock: Clock): Promise<void> {
  const isWindows = process.platform === 'win32';
  const child = spawn(program, args, { detached: !isWindows, windowsHide: true, stdio: ['ignore', 'ignore', 'pipe'] });
  let complaint = '';
  child.stderr.setEncoding('utf8').on('data', (text: string) => {
    complaint = (complaint + text).slice(-2000);
  });
  let isLate = false;
  const cancel = clock.after(timeoutMs, () => {
    isLate = true;
    if (!child.pid) return;
    // The program may only have started another one, which must end too.
    if (isWindows) execFile('taskkill', ['/PID', String(child.pid), '/T', '/F'], () => {});
    else process.kill(-child.pid, 'SIGKILL');
  });
  try {
    const [code] = await once(child, 'close');
    if (isLate) throw new Error(`${program} did not end within ${timeoutMs / 1000} s.`);
    if (code !== 0) throw new Error(`${program} ended with ${code}. ${complaint}`.trim());
  } finally {
    cancel();
  }
}
