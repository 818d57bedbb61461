// Takes the pictures of the manual anew: `npm run pictures`.
import { prepare } from './setup/prepare.mjs';
import { succeeds } from './setup/project.mjs';

await prepare();
const command = ['node_modules/vitest/vitest.mjs', 'run', '--config', 'tests/pictures/vitest.config.ts'];
process.exitCode = succeeds(process.execPath, command) ? 0 : 1;
