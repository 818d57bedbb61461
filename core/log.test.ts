import { existsSync, readdirSync, readFileSync, rmSync, symlinkSync } from 'node:fs';
import { join } from 'node:path';
import log4js from 'log4js';
import { expect, onTestFinished, test, vi } from 'vitest';
import { makeFolder } from '../tests/support/isolatedRun';
import { ManualClock } from '../tests/support/ManualClock';
import { appLog, init, shutdown } from './log';
import { createLogRateLimiter } from './rendererLogRateLimiter';

test('a full log file becomes a compressed backup with its number before the extension', async () => {
  const folder = makeFolder();
  init(folder, 100);
  appLog.info('x'.repeat(100));
  appLog.info('next');
  await shutdown();
  expect(readdirSync(folder).sort()).toEqual(['DefaultLog.1.log.gz', 'DefaultLog.log', 'MemoryLog.log']);
});

test.runIf(process.platform === 'linux')('the log goes on once its disk is no longer full', async () => {
  const folder = makeFolder();
  const path = join(folder, 'DefaultLog.log');
  const failures = vi.spyOn(console, 'error').mockImplementation(() => {});
  symlinkSync('/dev/full', path);
  init(folder);
  appLog.info('lost');
  await expect.poll(() => failures.mock.calls.length).toBeGreaterThan(0);

  rmSync(path);
  appLog.info('opens the file again');
  await expect.poll(() => existsSync(path)).toBe(true);
  appLog.info('kept');
  await shutdown();
  expect(readFileSync(path, 'utf8')).toMatch(/^\[[\d-]+T[\d:.]+] \[INFO] default - kept\n$/);
});

test('a log file that never closes does not hold the exit up for ever', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  vi.spyOn(console, 'log').mockImplementation(() => {});
  vi.spyOn(log4js, 'shutdown').mockImplementation(() => {});
  const closed = vi.fn();
  void shutdown().then(closed);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(closed).toHaveBeenCalled();
});

test.for([
  ['request ids', (n: number) => `lost ${n}2345678-abcd-abcd-abcd-abcdefabcdef`, 3],
  ['query values', (n: number) => `GET /a?b=${n}&c=x${n}`, 3],
  ['drive paths', (n: number) => `no C:\\shows\\${n}.vprj`, 3],
  ['long numbers', (n: number) => `layer ${1000 + n}`, 3],
  ['short numbers', (n: number) => `layer ${100 + n}`, 9],
] as const)('of nine lines that differ in %s', ([, line, allowed]) => {
  const limiter = createLogRateLimiter();
  expect([0, 1, 2, 3, 4, 5, 6, 7, 8].map(line).filter(limiter.shouldLog)).toHaveLength(allowed);
});

test('a hundred lines pass in a minute; the rest is counted, reported once and forgiven', async () => {
  const [clock, warn] = [new ManualClock(), vi.fn()];
  const limiter = createLogRateLimiter({ clock, logger: { warn }, label: 'page', reportStats: true });
  expect(Array.from({ length: 150 }, (_, n) => `line ${n}`).filter(limiter.shouldLog)).toHaveLength(100);
  await clock.advance(120_000);
  expect(warn.mock.calls).toEqual([
    ['[page限流统计]', expect.objectContaining({ globalCount: 100, droppedCount: 50, dropRate: '33.3%' })],
  ]);
  expect(limiter.shouldLog('line 0')).toBe(true);
});

test('a very long line does not hold the shell up', () => {
  const start = performance.now();
  expect(createLogRateLimiter().shouldLog('why? '.repeat(60_000))).toBe(true);
  expect(performance.now() - start).toBeLessThan(1000);
});
