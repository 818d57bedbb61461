// Starts the endurance run in tests/soak: `npm run soak -- [minutes] [seed]`.
import { randomInt } from 'node:crypto';
import { prepare } from './setup/prepare.mjs';
import { giveUp, succeeds } from './setup/project.mjs';

const [minutes = '10', seed = String(randomInt(1_000_000)), ...rest] = process.argv.slice(2);
if (!(Number(minutes) > 0 && Number(minutes) <= 7 * 24 * 60) || !/^\d+$/.test(seed) || rest.length > 0) {
  giveUp('Usage: npm run soak -- [minutes, up to a week] [seed, a whole number]');
}

await prepare();
const command = ['node_modules/vitest/vitest.mjs', 'run', '--config', 'tests/soak/vitest.config.ts'];
const env = { ...process.env, SOAK_MINUTES: minutes, SOAK_SEED: seed };
process.exitCode = succeeds(process.execPath, command, { env }) ? 0 : 1;
