// Without arguments every check runs; with arguments only the tests that they select.
import { runChecks } from './runChecks.mjs';
import { prepare } from './setup/prepare.mjs';
import { giveUp, succeeds } from './setup/project.mjs';

const filters = process.argv.slice(2);

await prepare();
const failed = filters.length > 0 ? [] : await runChecks();
console.log('\n== tests');
const command = ['node_modules/vitest/vitest.mjs', 'run', ...filters];
if (!succeeds(process.execPath, command, { env: { ...process.env, NODE_ENV: 'test' } })) failed.push('tests');
if (failed.length > 0) giveUp(`\nFailed: ${failed.join(', ')}.`);
