/*
 * Checks who may renew a project, when, and to whom the result belongs. The tests work on copies
 * of the setup scripts, whose locks lie in the copy, so a console or build in this checkout does
 * not disturb them. Two tests need root, because they act as another user or give files away.
 */
import { spawnSync } from 'node:child_process';
import { chmodSync, chownSync, cpSync, lstatSync, symlinkSync } from 'node:fs';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { expect, onTestFinished, test, vi } from 'vitest';
import { waitForLock } from '../../platform/locks.mjs';
import { makeFolder, writeFiles } from '../../tests/support/isolatedRun';
import { inProject } from './project.mjs';

/** The user id of somebody else. */
const NOBODY = 65534;

async function makeProject() {
  const folder = makeFolder();
  for (const path of ['scripts/setup', 'platform/locks.mjs'])
    cpSync(inProject(path), join(folder, path), { recursive: true });
  // The exports of the copied module are spread in, so `renew` and `CONSOLES_LOCK` belong to the
  // new folder.
  return { folder, ...(await import(pathToFileURL(join(folder, 'scripts/setup/renew.mjs')).href)) };
}

test('several starts at once renew a project once, and none while a console runs from it', async () => {
  const { CONSOLES_LOCK, renew } = await makeProject();
  let isUpToDate = false;
  const make = vi.fn(async () => {
    // Being up to date only a turn later leaves the other starts time to find the project stale as
    // well.
    await new Promise(setImmediate);
    isUpToDate = true;
  });
  const start = () => renew('dist', () => isUpToDate, make);

  // The test plays the running console: it holds the lock until the signal is aborted.
  const running = new AbortController();
  await waitForLock(CONSOLES_LOCK, { signal: running.signal });
  await expect(start()).rejects.toThrow('Please quit it first');
  expect(make).not.toHaveBeenCalled();
  running.abort();
  // All three find the project stale. One gets the lock and makes it, and the others look again
  // after their wait and return.
  await Promise.all([start(), start(), start()]);
  expect(make).toHaveBeenCalledTimes(1);
});

test.runIf(process.getuid?.() === 0)('a user who may not write to the project reads who can prepare it', () => {
  const folder = makeFolder();
  for (const path of ['scripts', 'package.json', 'package-lock.json', 'platform/locks.mjs'])
    cpSync(inProject(path), join(folder, path), { recursive: true });
  // Others may enter and read the folder but not write to it, so the start fails at the check for
  // writing and not earlier.
  chmodSync(folder, 0o755);
  const options = { encoding: 'utf8', uid: NOBODY, gid: NOBODY, cwd: folder } as const;
  const { status, stderr } = spawnSync(process.execPath, ['scripts/start.mjs'], options);
  expect([status, stderr]).toEqual([1, expect.stringMatching(/^This project has to be prepared.* as that user\.\n$/)]);
});

test.runIf(process.getuid?.() === 0)('what root has built belongs to the owner of the project', async () => {
  const { folder, renew } = await makeProject();
  chownSync(folder, NOBODY, NOBODY);
  // This folder belongs to root and is reached only through a link in dist, to show that the
  // change of owner does not follow links.
  const elsewhere = makeFolder({ file: '' });
  await renew(
    'dist',
    () => false,
    async () => {
      writeFiles(folder, { 'dist/tools/launch.mjs': '' });
      symlinkSync(elsewhere, join(folder, 'dist/link'));
    },
  );
  // lstat reads a link itself and not what it points to.
  const readOwner = (path: string) => lstatSync(path).uid;
  expect(['dist', 'dist/tools', 'dist/tools/launch.mjs'].map((path) => readOwner(join(folder, path)))).toEqual(
    Array(3).fill(NOBODY),
  );
  expect(readOwner(join(elsewhere, 'file'))).toBe(0);
});

test.skipIf(process.platform === 'win32')('others can read what a user with strict files has built', async () => {
  const { folder, renew } = await makeProject();
  const before = process.umask(0o077);
  // The mask holds for the whole process, so it has to be put back even when the test fails.
  onTestFinished(() => void process.umask(before));
  await renew(
    'dist',
    () => false,
    async () => writeFiles(folder, { 'dist/stamps/shell': '' }),
  );
  // Under the mask 0o022 a new folder gets 0o777 without the write bits of others, which is 0o755.
  // The user's own mask would have given 0o700.
  expect(lstatSync(join(folder, 'dist/stamps')).mode & 0o777).toBe(0o755);
  expect(process.umask()).toBe(0o077);
});
