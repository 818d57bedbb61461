import { existsSync, readdirSync, symlinkSync, utimesSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { makeFolder, writeFiles } from '../tests/support/isolatedRun';
import { cleanStaleTempFiles, configureNamespacedAppTemp, sanitizeAppTempKey } from './cleanStaleTempFiles';

test('a name becomes one harmless folder name', () => {
  const names = [undefined, ' ', '..', '../..', '/etc/a:b', 'x\\y '];
  expect(names.map(sanitizeAppTempKey)).toEqual(['default', 'default', 'default', 'default', 'a_b', 'y']);
});

function makeSystemTemp(files: Record<string, string>) {
  const system = makeFolder(files);
  for (const name of ['ORIGINAL_SYSTEM_TEMP', 'TMP', 'TEMP', 'TMPDIR']) vi.stubEnv(name, system);
  return system;
}

test("the clean-up empties the application's own folder, by age where asked, and follows no link", async () => {
  const system = makeSystemTemp({ 'dorazi/other': '' });
  configureNamespacedAppTemp('ect');
  writeFiles(system, { 'ect/upgrade/a/old': '123', 'ect/young': '1' });
  symlinkSync(join(system, 'dorazi'), join(system, 'ect/link'));
  utimesSync(join(system, 'ect/upgrade/a/old'), 1000, 1000);

  // This reads the folder as a child process would, with the variables that it inherits.
  expect([configureNamespacedAppTemp('ect'), process.env.TMPDIR]).toEqual([join(system, 'ect'), join(system, 'ect')]);
  expect(await cleanStaleTempFiles({ maxAgeMs: 60_000 })).toMatchObject({ removed: 1, bytesFreed: 3 });
  expect(await cleanStaleTempFiles()).toMatchObject({ removed: 1, bytesFreed: 1 });
  expect(['ect', 'dorazi'].map((name) => readdirSync(join(system, name)))).toEqual([
    ['chromium-disk-cache', 'link'],
    ['other'],
  ]);
});

test("another program's folder of the same name is left alone, at this start and at later ones", async () => {
  const system = makeSystemTemp({ 'production/upgrade/orders.db': '' });
  symlinkSync(join(system, 'nowhere'), join(system, 'production-2'));
  for (const removed of [0, 1]) {
    const root = configureNamespacedAppTemp('production');
    expect(root).toBe(join(system, 'production-3'));
    expect((await cleanStaleTempFiles()).removed).toBe(removed);
    writeFiles(root, { 'left behind': '' });
  }
  expect(existsSync(join(system, 'production/upgrade/orders.db'))).toBe(true);
});
