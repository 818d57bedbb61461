// Everything in this folder runs before any package is installed, so it imports only Node.js at the top.
import { spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname, join, resolve } from 'node:path';
import { fileURLToPath } from 'node:url';

const root = resolve(dirname(fileURLToPath(import.meta.url)), '../..');

export const inProject = (...parts) => join(root, ...parts);

export const digest = (...parts) => createHash('sha256').update(parts.join('\n')).digest('hex');

export const hasStamp = (file, stamp) => existsSync(file) && readFileSync(file, 'utf8') === stamp;

export function writeStamp(file, stamp) {
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(file, stamp);
}

/** Runs a program in the project folder and tells whether it succeeded. */
export const succeeds = (program, args, options) =>
  spawnSync(program, args, { cwd: root, stdio: 'inherit', ...options }).status === 0;

export function giveUp(sentence) {
  console.error(sentence);
  process.exit(1);
}
