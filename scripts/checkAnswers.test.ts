/*
 * Starts the check for dropped answers as a program in a small project of its own. Its exit status
 * and its lines on stderr are compared with what is expected. One project mixes lines that drop an
 * answer with lines that use it, the other has nothing to read.
 */
import { spawnSync } from 'node:child_process';
import { resolve } from 'node:path';
import { expect, test, vi } from 'vitest';
import { makeFolder } from '../tests/support/isolatedRun';

// Each test starts the check as a program, which takes long on a busy machine.
vi.setConfig({ testTimeout: 120_000 });

function check(files: Record<string, string>) {
  const config = JSON.stringify({ compilerOptions: { strict: true, target: 'ES2023', types: [] }, include: ['web'] });
  const cwd = makeFolder({ 'tsconfig.json': config, ...files });
  const { status, stderr } = spawnSync(process.execPath, [resolve('scripts/checkAnswers.mjs')], {
    cwd,
    encoding: 'utf8',
  });
  return [status, stderr.trim().split('\n')];
}

test('an answer that nobody looks at is refused, also when it comes through others', () => {
  const lines = {
    dropped: [
      'void change();',
      'await change();',
      'void Promise.all([change(), read()]);',
      'void inTurn(() => change());',
      'onPress(() => change());',
      'onPress(async () => await change());',
      'void change().catch(() => {});',
    ],
    taken: [
      'void confirm(change());',
      'void confirm(inTurn(() => change()));',
      'await read();',
      'onPress(() => read());',
    ],
  };
  const start = `
    interface ChangeReply<Data> { message: string; data?: Data }
    declare const change: () => Promise<ChangeReply<number>>;
    declare const read: () => Promise<number>;
    declare const confirm: (request: Promise<ChangeReply<number>>) => Promise<boolean>;
    declare const inTurn: <Answer>(run: () => Promise<Answer>) => Promise<Answer>;
    declare const onPress: (run: () => unknown) => void;
    export {};`.replaceAll('\n', ' ');
  const refused = lines.dropped.map(
    (_, index) => `web/page.ts:${index + 2}: who looks at this answer? See api/changes/`,
  );
  expect(check({ 'web/page.ts': [start, ...lines.dropped, ...lines.taken].join('\n') })).toEqual([1, refused]);
});

test('a check that has read nothing fails', () => {
  // The check leaves out web/common/, so no file name remains.
  expect(check({ 'web/common/a.ts': '' })).toEqual([1, [expect.stringContaining('nothing was checked')]]);
});
