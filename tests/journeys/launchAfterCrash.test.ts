import { symlinkSync } from 'node:fs';
import { join } from 'node:path';
import { describe, expect, test } from 'vitest';
import { getUserDataPath } from '../../core/userDataPath';
import { getProfilePath } from '../../platform/chromium/browserArguments';
import { getWellKnownFolder } from '../../platform/wellKnownFolders';
import { claimRun, type TestRun, writeFiles } from '../support/isolatedRun';
import { allowAttaching, attach, findConsolePage, listProcesses, startConsole } from '../support/runningConsole';

const findShells = (run: TestRun) => listProcesses(run).filter(({ command }) => command.includes('app.mjs'));
const end = (processes: { pid: number }[], signal: NodeJS.Signals) => {
  for (const { pid } of processes) process.kill(pid, signal);
};

describe.runIf(process.platform === 'linux')('the console comes up with its devices', () => {
  test('for the launch that waited while the one before hung, as soon as that is killed', async () => {
    const run = await claimRun();
    const first = startConsole(run);
    await expect.poll(() => first.output()).toContain('The console is running');
    const hanging = findShells(run);
    end(hanging, 'SIGSTOP');
    const second = startConsole(run);
    await expect.poll(() => second.output()).toContain('Waiting until it responds or ends');

    allowAttaching(run);
    end(hanging, 'SIGKILL');
    await findConsolePage(await attach(run));
    await expect.poll(() => findShells(run)).toHaveLength(1);
  });

  test('although the launcher that ran them for another application is killed', async () => {
    const run = await claimRun();
    const first = startConsole(run, { command: 'exec node scripts/start.mjs APP=ect' });
    await expect.poll(() => first.output()).toContain('The console is running');
    allowAttaching(run);
    const second = startConsole(run);
    const page = await findConsolePage(await attach(run));
    first.signal('SIGKILL');
    await expect.poll(() => second.output()).toContain('devices are simulated');
    await page.reload();
    await page.waitForSelector('[data-sn]');
  });

  test('although a crash has left the lock of its browser behind and the computer has a new name', async () => {
    const run = await claimRun();
    const profile = getProfilePath(getUserDataPath(getWellKnownFolder('appData', run.folder), 'vesko-ec'));
    writeFiles(profile, { 'First Run': '' });
    symlinkSync('former-name-4711', join(profile, 'SingletonLock'));
    allowAttaching(run);
    startConsole(run);
    await findConsolePage(await attach(run));
  });
});
