/*
 * Checks with a real second process that a console starts while another user's process listens at
 * its lock address. Further launches must find that console both before and after the stranger
 * goes. All launches run in this one process, each with its own host, and share the user data
 * folder.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { expect, onTestFinished, test, vi } from 'vitest';
import { makeFolder } from '../tests/support/isolatedRun';
import { createHostBase } from './createHostBase';
import { getLockAddress, isLockHeld } from './locks.mjs';

/** The user id of somebody else. */
const NOBODY = 65534;

/** Another user's process, which listens where the holder of a lock does. */
async function holdAsStranger(key: string) {
  const script = `require('node:net').createServer(() => {}).listen(${JSON.stringify(getLockAddress(key))}, () => console.log())`;
  const stranger = spawn(process.execPath, ['-e', script], { uid: NOBODY, gid: NOBODY, cwd: '/' });
  onTestFinished(() => void stranger.kill('SIGKILL'));
  // The script prints an empty line once it listens, so the address is taken before the first
  // launch.
  await once(stranger.stdout, 'data');
  return stranger;
}

/** Launches a console on this user data. Gives whether it runs, or else has found a running one. */
async function launch(userDataPath: string) {
  const exit = vi.fn(async () => {});
  const shellProcess = { onQuitRequest() {}, announcePrimary() {}, exit };
  const installation = { isPackaged: true, resourcesPath: '', appRoot: '' };
  const { shared } = createHostBase({ installation, shellProcess }, async () => {});
  shared.events.on('second-instance', (serve) => serve());
  onTestFinished(() => shared.exit(0));
  const runs = await shared.requestSingleInstanceLock(userDataPath);
  if (!runs) await shared.exit(0);
  return runs;
}

// Only root can start a process under another uid.
test.runIf(process.platform === 'linux' && process.getuid?.() === 0)(
  'a console starts though another user holds its lock, and is found by further launches until after that',
  async () => {
    const userDataPath = makeFolder();
    const stranger = await holdAsStranger(userDataPath);
    expect(await launch(userDataPath)).toBe(true);
    expect(await launch(userDataPath)).toBe(false);
    stranger.kill('SIGKILL');
    await once(stranger, 'exit');
    // The freed address passes to the first console with some delay. Without this wait, the last
    // launch could take it and return true.
    await expect.poll(() => isLockHeld(userDataPath)).toBe(true);
    expect(await launch(userDataPath)).toBe(false);
  },
);
