import { readdirSync, symlinkSync, utimesSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { makeFolder } from '../tests/support/isolatedRun';
import { cleanStaleTempFiles, configureNamespacedAppTemp, sanitizeAppTempKey } from './cleanStaleTempFiles';

test('a name becomes one harmless folder name', () => {
  const names = [undefined, ' ', '..', '../..', '/etc/a:b', 'x\\y '];
  expect(names.map(sanitizeAppTempKey)).toEqual(['default', 'default', 'default', 'default', 'a_b', 'y']);
});

test("the clean-up empties the application's own folder, by age where asked, and follows no link", async () => {
  const system = makeFolder({ 'ect/upgrade/a/old': '123', 'ect/young': '1', 'dorazi/other': '' });
  for (const name of ['ORIGINAL_SYSTEM_TEMP', 'TMP', 'TEMP', 'TMPDIR']) vi.stubEnv(name, system);
  symlinkSync(join(system, 'dorazi'), join(system, 'ect/link'));
  utimesSync(join(system, 'ect/upgrade/a/old'), 1000, 1000);

  configureNamespacedAppTemp('ect');
  // This reads the folder as a child process would, with the variables that it inherits.
  expect([configureNamespacedAppTemp('ect'), process.env.TMPDIR]).toEqual([join(system, 'ect'), join(system, 'ect')]);
  expect(await cleanStaleTempFiles({ maxAgeMs: 60_000 })).toMatchObject({ removed: 1, bytesFreed: 3 });
  expect(await cleanStaleTempFiles()).toMatchObject({ removed: 1, bytesFreed: 1 });
  expect(['ect', 'dorazi'].map((name) => readdirSync(join(system, name)))).toEqual([['link'], ['other']]);
});
