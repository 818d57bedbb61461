// Takes the measurements in tests/bench, or those that the arguments select.
import { prepare } from './setup/prepare.mjs';
import { succeeds } from './setup/project.mjs';

await prepare();
const command = ['node_modules/vitest/vitest.mjs', 'run', '--config', 'tests/bench/vitest.config.ts'];
process.exitCode = succeeds(process.execPath, [...command, ...process.argv.slice(2)]) ? 0 : 1;
