// Without arguments every check runs; with arguments only the tests that they select.
import { prepare } from './setup/prepare.mjs';
import { giveUp, succeeds } from './setup/project.mjs';

const filters = process.argv.slice(2);
const checks = [
  ['types', 'node_modules/typescript/bin/tsc'],
  ['format and lint', 'node_modules/@biomejs/biome/bin/biome', 'check', '--error-on-warnings', '.'],
  ['floors and circles', 'scripts/checkFloors.mjs'],
];
const tests = ['tests', 'node_modules/vitest/vitest.mjs', 'run', ...filters];

await prepare();
const failed = [];
for (const [name, ...command] of filters.length > 0 ? [tests] : [...checks, tests]) {
  console.log(`\n== ${name}`);
  if (!succeeds(process.execPath, command, { env: { ...process.env, NODE_ENV: 'test' } })) failed.push(name);
}
if (failed.length > 0) giveUp(`\nFailed: ${failed.join(', ')}.`);
