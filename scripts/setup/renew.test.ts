import { spawnSync } from 'node:child_process';
import { chmodSync, cpSync } from 'node:fs';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { expect, test, vi } from 'vitest';
import { waitForLock } from '../../platform/locks.mjs';
import { makeFolder } from '../../tests/support/isolatedRun';
import { inProject } from './project.mjs';

/** The user id of somebody else. */
const NOBODY = 65534;

test('several starts at once renew a project once, and none while a console runs from it', async () => {
  const folder = makeFolder();
  for (const path of ['scripts/setup', 'platform/locks.mjs'])
    cpSync(inProject(path), join(folder, path), { recursive: true });
  const { CONSOLES_LOCK, renew } = await import(pathToFileURL(join(folder, 'scripts/setup/renew.mjs')).href);
  let isUpToDate = false;
  const make = vi.fn(async () => {
    await new Promise(setImmediate);
    isUpToDate = true;
  });
  const start = () => renew(() => isUpToDate, make);

  const running = new AbortController();
  await waitForLock(CONSOLES_LOCK, { signal: running.signal });
  await expect(start()).rejects.toThrow('Please quit it first');
  expect(make).not.toHaveBeenCalled();
  running.abort();
  await Promise.all([start(), start(), start()]);
  expect(make).toHaveBeenCalledTimes(1);
});

test.runIf(process.getuid?.() === 0)('a user who may not write to the project reads who can prepare it', () => {
  const folder = makeFolder();
  for (const path of ['scripts', 'package.json', 'package-lock.json', 'platform/locks.mjs'])
    cpSync(inProject(path), join(folder, path), { recursive: true });
  chmodSync(folder, 0o755);
  const options = { encoding: 'utf8', uid: NOBODY, gid: NOBODY, cwd: folder } as const;
  const { status, stderr } = spawnSync(process.execPath, ['scripts/start.mjs'], options);
  expect([status, stderr]).toEqual([1, expect.stringMatching(/^This project has to be prepared.* as that user\.\n$/)]);
});
