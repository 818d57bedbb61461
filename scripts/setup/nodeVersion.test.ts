/*
 * Compares the version check, which has to work before any package is installed, with the semver
 * package as the measure. The ranges come from the real package.json and package-lock.json, so
 * changing either can make these tests fail. The last test starts the console under a pretended
 * version and reads the refusal.
 */
import { spawnSync } from 'node:child_process';
import { createRequire } from 'node:module';
import { expect, test } from 'vitest';
import { engines } from '../../package.json';
import { packages } from '../../package-lock.json';
import { findVersionFlaw } from './nodeVersion.mjs';
import { inProject } from './project.mjs';

interface Semver {
  subset(range: string, of: string): boolean;
  satisfies(version: string, range: string): boolean;
}

/**
 * The package is loaded through require and typed by the interface above, which holds just what is
 * used here.
 */
const { subset, satisfies }: Semver = createRequire(import.meta.url)('semver');

test('every version of Node.js that the project names fits all of its packages', () => {
  const ranges = Object.entries(packages).map(([folder, entry]): [string, string] => {
    // A package that names no Node.js version accepts any, which "*" stands for.
    const needed = 'engines' in entry ? entry.engines : {};
    return [folder, 'node' in needed ? String(needed.node) : '*'];
  });
  // Comparing the list of misfits with an empty one makes a failure show each folder and its
  // range.
  expect(ranges.filter(([, range]) => !subset(engines.node, range))).toEqual([]);
});

// The versions lie on both sides of the limits: 20.18.3 is refused and 20.19.0 fits, 22.12.0 is
// refused and 22.13.0 fits.
test.for(['12.22.9', '20.18.3', '20.19.0', '21.7.3', '22.12.0', '22.13.0', '23.11.1', '24.0.0', '30.1.0'])(
  'Node.js %s is refused unless the project names it',
  (version) => {
    expect(findVersionFlaw(version) === undefined).toBe(satisfies(version, engines.node));
  },
);

test('a start under another version says what to install', () => {
  // --import runs this before the start script. It redefines the property, since a plain
  // assignment cannot change process.versions.
  const pretend = `data:text/javascript,Object.defineProperty(process, 'versions', { value: { node: '22.11.0' } })`;
  const { status, stderr } = spawnSync(process.execPath, ['--import', pretend, inProject('scripts/start.mjs')], {
    encoding: 'utf8',
  });
  expect([status, stderr]).toEqual([
    1,
    'This is Node.js 22.11.0, which does not fit. Please install version 20 from 20.19 on, or 22 from 22.13 on, or 24 or later.\n',
  ]);
});
