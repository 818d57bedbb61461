/*
 * Tests how files are replaced as a whole and how unfinished ones are remembered, across a failed
 * copy, an orderly quit and a sudden loss of power. The quit runs on a manual clock. The loss of
 * power is played by promises that never settle and a store that is opened a second time at the
 * same path, so the order of the steps in that test matters.
 */
import { readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { makeFolder } from '../../tests/support/isolatedRun';
import { ManualClock } from '../../tests/support/ManualClock';
import { getStore, openStore } from '../store';
import { copyWhole, findLoss, finishWriting, followWriting, listUnsaved, writeWhole } from './writeWhole';

test('a copy that fails leaves the target as it was, and nothing behind that could fail later', async () => {
  const folder = makeFolder({ old: 'old', new: 'new' });
  const at = (name: string) => join(folder, name);
  // An error that nobody waits for would make this run fail. It would come only now and then.
  for (let count = 0; count < 100; count++) await expect(copyWhole(at('gone'), at('old'))).rejects.toThrow('ENOENT');
  // The listing also shows that none of the hundred attempts left its `.part` file behind.
  expect([readdirSync(folder), readFileSync(at('old'), 'utf8')]).toEqual([['new', 'old'], 'old']);
  await copyWhole(at('new'), at('old'));
  expect(readFileSync(at('old'), 'utf8')).toBe('new');
});

test('a file that is complete just after the limit is not told as lost', async () => {
  const clock = new ManualClock();
  const written = (delayMs: number) => new Promise<void>((resolve) => clock.after(delayMs, resolve));
  followWriting('complete.log', written(1500));
  followWriting('endless.log', written(9000));
  const broken = written(9000).then(() => Promise.reject(new Error('broken')));
  followWriting('broken.log', broken);
  // The limit ends at 1000 ms, and the aborted writings get 1000 ms more. The file done at 1500 is
  // therefore struck off, while the other two are noted as lost at 2000.
  const finished = finishWriting(clock, 1000);
  await clock.advance(3000);
  await finished;
  const reason = 'The console has ended.';
  expect(listUnsaved()).toEqual(['endless.log', 'broken.log'].map((path) => ({ path, reason })));
  await clock.advance(9000);
  // Both late writings have settled by now. Success strikes the file off, but a late failure
  // leaves the reason from the quit in place.
  expect(listUnsaved()).toEqual([{ path: 'broken.log', reason }]);
});

test('the next start learns from the disks which files the end of the power has cut off, and tidies up', async () => {
  const folder = makeFolder({ 'Old.vprj': 'old' });
  const at = (name: string) => join(folder, name);
  openStore(at('settings'));
  // The content never comes, but `replaceFile` opens its `.part` file first, so each of the three
  // writings below leaves one on the disk.
  const endless = () => new Promise<never>(() => {});
  for (const name of ['New.vprj', 'Old.vprj', 'Whole.vprj']) writeWhole(at(name), endless).catch(() => {});
  followWriting('/gone/stick/Show.vprj', endless());
  followWriting(at('log.log'), endless());
  await writeWhole(at('Done.vprj'), Buffer.from('done'));
  // The caller has received this error and no quit is under way, so the file is struck off rather
  // than listed.
  await expect(copyWhole(at('nothing'), at('Refused.vprj'))).rejects.toThrow();
  // `writeWhole` returns before its `.part` file is open, so the test has to wait for all three.
  await expect.poll(() => readdirSync(folder).filter((name) => name.endsWith('.part'))).toHaveLength(3);
  await getStore().finish();

  // The power fails in the moment in which one file is complete. The device service completes another one later.
  openStore(at('settings'));
  // `listUnsaved` hides files that are still in `writings`, compared by identity. The entries of
  // the reopened store are other objects, so they show up although the old promises are still
  // pending.
  const whole = listUnsaved().find(({ path }) => path === at('Whole.vprj'));
  renameSync(whole?.unfinished as string, at('Whole.vprj'));
  // A followed file without an `unfinished` name counts as there when some name in its folder
  // starts with its stem: `log-VD1.log` starts with `log`.
  writeFileSync(at('log-VD1.log'), '');
  const lost = await Promise.all(listUnsaved().map(async (file) => [file.path, await findLoss(file)]));
  // `Old.vprj` is lost although a file of that name exists, because its `.part` file was still
  // there. The folder of `Show.vprj` cannot be read, which counts as missing.
  expect(lost.filter(([, reason]) => reason).map(([path]) => path)).toEqual([
    at('New.vprj'),
    at('Old.vprj'),
    '/gone/stick/Show.vprj',
  ]);
  // The box may close unread, and a later look finds an older file in the place of the lost one.
  const old = listUnsaved().find(({ path }) => path === at('Old.vprj')) ?? expect.unreachable();
  // The first look removed the `.part` file, so only the reason it noted still tells of the loss.
  expect(await findLoss(old)).toBeTruthy();
  await writeWhole(at('New.vprj'), Buffer.from('saved again'));
  // A successful save also strikes off earlier losses of the same path, but in a later step than
  // the promise awaited above, hence the polling.
  await expect.poll(() => listUnsaved().map(({ path }) => path)).not.toContain(at('New.vprj'));
  rmSync(at('New.vprj'));
  // No `.part` file remains: one was renamed, and `findLoss` removed the other two.
  expect(readdirSync(folder).sort()).toEqual(['Done.vprj', 'Old.vprj', 'Whole.vprj', 'log-VD1.log', 'settings']);
  expect(readFileSync(at('Old.vprj'), 'utf8')).toBe('old');
});
