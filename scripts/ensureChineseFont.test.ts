/*
 * Checks how a start gets the Chinese font, with shell scripts put first on the `PATH` in place of
 * `fc-list` and `apt-get`. Files in a temporary folder carry the state: `font` means installed,
 * `network` lets `apt-get` succeed, and `asked` collects its arguments. The tests work inside that
 * folder, because the mark of the first try has a relative path.
 */
import { chmodSync, existsSync, readFileSync } from 'node:fs';
import { delimiter, join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { makeFolder, writeFiles } from '../tests/support/isolatedRun';
import { ensureChineseFont } from './ensureChineseFont';
import { canInstallDebianPackages } from './installDebianPackages';

/** Goes to a fresh project on a computer without a Chinese font, whose packages come from a registry that may be away. */
function enterProject(files: Record<string, string> = {}) {
  const folder = makeFolder(files);
  const path = (name: string) => join(folder, name);
  const programs = {
    'bin/fc-list': `[ -f '${path('font')}' ] && echo WenQuanYi; exit 0`,
    'bin/apt-get': `echo "$*" >> '${path('asked')}'; [ -f '${path('network')}' ] && touch '${path('font')}'; exit 0`,
  };
  for (const [name, text] of Object.entries(programs)) {
    writeFiles(folder, { [name]: `#!/bin/sh\n${text}\n` });
    chmodSync(path(name), 0o755);
  }
  vi.stubEnv('PATH', path('bin') + delimiter + process.env.PATH);
  const home = process.cwd();
  process.chdir(folder);
  onTestFinished(() => process.chdir(home));
  vi.spyOn(process.stdout, 'write').mockReturnValue(true);
  const told = vi.spyOn(console, 'log').mockImplementation(() => {});
  // Only lines with `install` count, so an update and the install after it are one try.
  const countTries = () => (existsSync('asked') ? readFileSync('asked', 'utf8').match(/^.*\binstall\b/gm)?.length : 0);
  return { folder, told, countTries };
}

test.runIf(canInstallDebianPackages())(
  'a Chinese font that the network has lost comes with the next start',
  async () => {
    const { folder, told, countTries } = enterProject();
    await ensureChineseFont();
    expect([countTries(), told.mock.calls.join()]).toEqual([1, expect.stringContaining('The next start fetches it.')]);
    // The first start has left its mark, so the next one installs in a detached process and
    // returns early. Its results must be polled.
    writeFiles(folder, { network: '' });
    await ensureChineseFont();
    await expect.poll(() => existsSync('font')).toBe(true);
    // The update already creates `font`, so the install may still be to come when that file
    // appears.
    await expect.poll(countTries).toBe(2);
    await ensureChineseFont();
    expect(countTries()).toBe(2);
  },
);

test.runIf(process.platform === 'linux')('a user who may not write to the project starts all the same', async () => {
  enterProject({ font: '', dist: 'a file, in which not even root can make a folder' });
  await ensureChineseFont();
});
