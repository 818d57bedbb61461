/*
 * Starts a copy of the project from a folder with "#" in its name and expects a refusal in one
 * sentence.
 */
import { spawnSync } from 'node:child_process';
import { cpSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { makeFolder } from '../../tests/support/isolatedRun';
import { inProject } from './project.mjs';

test('in a folder where no page can be built, a start says so before it fetches anything', () => {
  const folder = join(makeFolder(), 'Show #1');
  // package-lock.json is not copied. A start that got as far as the installation would fail on
  // reading it, with another message.
  for (const path of ['scripts', 'package.json', 'platform/locks.mjs'])
    cpSync(inProject(path), join(folder, path), { recursive: true });
  const { status, stderr } = spawnSync(process.execPath, [join(folder, 'scripts/start.mjs')], { encoding: 'utf8' });
  expect([status, stderr]).toEqual([1, 'Please move the project to a folder without "#" in its path.\n']);
});
