/*
 * Ensures the dependencies first, then runs the checks and gives up with the names of those that
 * failed.
 */
import { runChecks } from './runChecks.mjs';
import { ensureDependencies } from './setup/dependencies.mjs';
import { giveUp } from './setup/project.mjs';

await ensureDependencies();
const failed = await runChecks();
if (failed.length > 0) giveUp(`\nFailed: ${failed.join(', ')}.`);
