/*
 * Lays out folders on disk to check where findBrowser looks on each system and how requireBrowser
 * words its failure.
 */
import { chmodSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { makeFolder } from '../../tests/support/isolatedRun';
import { findBrowser, requireBrowser } from './findBrowser';

test.runIf(process.platform === 'linux').for([
  ['linux', 'PATH', 'google-chrome'],
  ['win32', 'LOCALAPPDATA', 'Google/Chrome/Application/chrome.exe'],
  ['win32', 'ProgramFiles(x86)', 'Microsoft/Edge/Application/msedge.exe'],
  ['darwin', 'HOME', 'Applications/Google Chrome.app/Contents/MacOS/Google Chrome'],
] as const)('on %s a browser is found below %s', ([system, variable, program]) => {
  // Only the name of the system is changed; paths are still joined in the manner of Linux.
  vi.spyOn(process, 'platform', 'get').mockReturnValue(system);
  const folder = makeFolder({ [program]: '' });
  // Without the right to execute, findBrowser would pass the file over.
  chmodSync(join(folder, program), 0o755);
  expect(findBrowser({ [variable]: folder })).toBe(join(folder, program));
});

test('a folder is no browser, and is named as the mistake', () => {
  const folder = makeFolder();
  expect(() => requireBrowser({ VESKO_BROWSER: folder })).toThrow(`There is no program ${folder}. Please install`);
});
