import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { makeFolder } from '../../tests/support/isolatedRun';
import { ManualClock } from '../../tests/support/ManualClock';
import { copyWhole, finishWriting, followWriting } from './writeWhole';

test('a copy that fails leaves the target as it was, and nothing behind that could fail later', async () => {
  const folder = makeFolder({ old: 'old', new: 'new' });
  const at = (name: string) => join(folder, name);
  // An error that nobody waits for would make this run fail. It would come only now and then.
  for (let count = 0; count < 100; count++) await expect(copyWhole(at('gone'), at('old'))).rejects.toThrow('ENOENT');
  expect([readdirSync(folder), readFileSync(at('old'), 'utf8')]).toEqual([['new', 'old'], 'old']);
  await copyWhole(at('new'), at('old'));
  expect(readFileSync(at('old'), 'utf8')).toBe('new');
});

test('a file that is complete just after the limit is not told as lost', async () => {
  const clock = new ManualClock();
  const written = (delayMs: number) => new Promise<void>((resolve) => clock.after(delayMs, resolve));
  followWriting('complete.log', written(1500));
  followWriting('endless.log', written(9000));
  const lost = finishWriting(clock, 1000);
  await clock.advance(3000);
  expect(await lost).toEqual([['endless.log', 'The console has ended.']]);
  await clock.advance(9000);
});
