/*
 * Runs the dialogs' folder logic on folders that `makeFolder` fills. Verdicts, start folders and
 * listings come from real file calls; the spied `stat` and `readFile` are replaced only where a
 * test must count readings or feign a disk's number.
 */
import { readFile, stat } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { makeFolder } from '../../tests/support/isolatedRun';
import { findStart, identifyFolder, judgeChoice, listFolder } from './fileChoice';

vi.mock('node:fs/promises', { spy: true });

const OPEN = { isSaving: false, takesFiles: true, takesFolders: false, takesMany: false };
const RULES = {
  open: OPEN,
  save: { ...OPEN, isSaving: true },
  folder: { ...OPEN, takesFiles: false, takesFolders: true },
};

// For "Foyer 2.0" the ending ".0" is not in the filter, so the first extension is added: "Foyer
// 2.0.bin". "a" becomes "a.bin" before the check for an existing file, hence `replaces`.
test.for([
  ['open', [], { kind: 'nothing' }],
  ['open', ['sub'], { kind: 'enter', folder: '~/sub' }],
  ['open', ['none.bin'], { kind: 'missing', name: 'none.bin' }],
  ['open', ['a.bin', 'sub/b.bin'], { kind: 'chosen', paths: ['~/a.bin'] }],
  ['folder', [], { kind: 'chosen', paths: ['~'] }],
  ['folder', ['a.bin'], { kind: 'missing', name: 'a.bin' }],
  ['save', ['new'], { kind: 'chosen', paths: ['~/new.bin'] }],
  ['save', ['Foyer 2.0'], { kind: 'chosen', paths: ['~/Foyer 2.0.bin'] }],
  ['save', ['new.DAT'], { kind: 'chosen', paths: ['~/new.DAT'] }],
  ['save', ['a'], { kind: 'replaces', name: 'a.bin' }],
  ['save', ['none/a.bin'], { kind: 'missing', name: '~/none' }],
] as const)('%s with %j', async ([kind, names, expected]) => {
  const folder = makeFolder({ 'a.bin': '', 'sub/b.bin': '' });
  const verdict = await judgeChoice(
    { folder, names: [...names], filter: { extensions: ['bin', 'dat'] }, mayReplace: false },
    RULES[kind],
  );
  // The folder's path is swapped for "~", so that the expected verdicts do not depend on where it
  // lies.
  expect(JSON.parse(JSON.stringify(verdict).replaceAll(folder, '~'))).toEqual(expected);
});

test('a dialog starts in the nearest folder that exists', async () => {
  const home = makeFolder({ 'sub/b.bin': '' });
  // "sub/gone" does not exist, so the search climbs to "sub", while the suggested name still comes
  // from the full path.
  expect(await findStart(join(home, 'sub/gone/EDID.bin'), home)).toEqual({
    folder: join(home, 'sub'),
    name: 'EDID.bin',
  });
  expect(await findStart(undefined, home)).toEqual({ folder: home, name: '' });
});

test('a folder with many entries leaves the shell most of its readings for other files', async () => {
  const names = Array.from({ length: 100 }, (_, index) => `${index}.bin`);
  const folder = makeFolder(Object.fromEntries(names.map((name) => [name, ''])));
  const { stat: read } = await vi.importActual<typeof import('node:fs/promises')>('node:fs/promises');
  let [underWay, most] = [0, 0];
  vi.mocked(stat).mockImplementation(async (path) => {
    most = Math.max(most, ++underWay);
    return read(path).finally(() => underWay--);
  });
  // The names run 0 to 99, so this order also needs numeric sorting: "2.bin" before "10.bin".
  expect((await listFolder(folder, OPEN)).map(({ name }) => name)).toEqual(names);
  expect(most).toBeLessThan(16);
});

test.for([
  ['a disk', /^\/sys\/dev\/block\/\d+:\d+\/diskseq$/],
  ['a partition', /^\/sys\/dev\/block\/\d+:\d+\/\.\.\/diskseq$/],
] as const)('%s with the same folder at the same place as the last one is still told from it', async ([, place]) => {
  const folder = makeFolder();
  let plugged = 7;
  vi.mocked(readFile).mockImplementation(async (path) => {
    if (!place.test(String(path))) throw new Error('ENOENT');
    return `${plugged}\n`;
  });
  // For a partition the first reading fails, and the number comes from the path with "/..".
  const first = await identifyFolder(folder);
  expect(await identifyFolder(folder)).toBe(first);
  // Device and inode stay the same; only the plug number goes from 7 to 8.
  plugged++;
  expect(await identifyFolder(folder)).not.toBe(first);
});
