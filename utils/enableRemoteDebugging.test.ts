/*
 * Runs the port search against a real settings file and ports that are really occupied, and checks
 * both results of each call: the number returned and what the file holds afterwards.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { claimRun, holdPort, makeFolder } from '../tests/support/isolatedRun';
import { EnableRemoteDebugging } from './enableRemoteDebugging';

test.for([
  ['switched off', { turnOn: false }, 0, undefined],
  ['no port', { ect: 'soon' }, 0, undefined],
  ['the port is taken', {}, 2, 2],
  ['ten ports are taken', {}, 10, undefined],
] as const)('%s', async ([, entries, taken, offset]) => {
  vi.spyOn(console, 'log').mockImplementation(() => {});
  const first = (await claimRun()).ports.page;
  // With two ports held, the third is the answer, hence offset 2. Ten use up the whole range of
  // attempts.
  for (let port = first; port < first + taken; port++) await holdPort(port);
  const config = { turnOn: true, ect: first, other: 1, ...entries };
  const desktop = makeFolder({ 'DebuggingJson.json': JSON.stringify(config) });

  expect(await EnableRemoteDebugging('ect', desktop)).toBe(offset ? first + offset : 0);
  const written = JSON.parse(readFileSync(join(desktop, 'DebuggingJson.json'), 'utf8'));
  // A found port is written as text, although the file gave a number. Without one the file keeps
  // its values.
  expect(written).toEqual(offset ? { ...config, ect: String(first + offset) } : config);
});
