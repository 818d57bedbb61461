// Starts the endurance run in tests/soak: `npm run soak -- [minutes] [seed]`. With `--virtual` it searches for short
// shows in which something goes wrong, without a browser and in virtual time, or tells the story of one such show.
import { randomInt } from 'node:crypto';
import { existsSync, readFileSync, rmSync } from 'node:fs';
import { availableParallelism } from 'node:os';
import { parseArgs } from 'node:util';
import { ensureDependencies } from './setup/dependencies.mjs';
import { prepare } from './setup/prepare.mjs';
import { giveUp, inProject, succeeds } from './setup/project.mjs';

const USAGE = `Usage: npm run soak -- [minutes, up to a week] [seed, a whole number]
       npm run soak -- --virtual [minutes] [seed]
       npm run soak -- --virtual "a show as it was printed"`;

const { values, positionals } = parseArgs({ options: { virtual: { type: 'boolean' } }, allowPositionals: true });
const show = values.virtual && positionals[0]?.includes('(') ? positionals.shift() : undefined;
const [minutes = '10', seed = String(randomInt(1_000_000)), ...rest] = positionals;
if (!(Number(minutes) > 0 && Number(minutes) <= 7 * 24 * 60) || !/^\d+$/.test(seed) || rest.length > 0) giveUp(USAGE);

await (values.virtual ? ensureDependencies() : prepare());
const config = values.virtual ? 'tests/soak/virtual/vitest.config.ts' : 'tests/soak/vitest.config.ts';
const env = {
  ...process.env,
  SOAK_MINUTES: minutes,
  SOAK_SEED: seed,
  SOAK_SHOW: show,
  SOAK_CORES: String(availableParallelism()),
};
if (values.virtual && !show) {
  rmSync(inProject('dist/soak/virtual'), { recursive: true, force: true });
  console.log(`Searching for ${minutes} min with seed ${seed}`);
}
const hasWorked = succeeds(process.execPath, ['node_modules/vitest/vitest.mjs', 'run', '--config', config], { env });
const foundCount = values.virtual && !show ? tellWhatWasFound() : 0;
process.exitCode = hasWorked && foundCount === 0 ? 0 : 1;

/** Says how much was played, since a search that finds nothing is silent, and gives the number of shows that it kept. */
function tellWhatWasFound() {
  const readLines = (name) => {
    const file = inProject('dist/soak/virtual', name);
    return existsSync(file) ? readFileSync(file, 'utf8').trim().split('\n') : [];
  };
  const playedCount = readLines('played.txt').reduce((sum, count) => sum + Number(count), 0);
  const { length } = readLines('shows.txt');
  console.log(`${playedCount} shows were played. ${length || 'None'} went wrong in a new way.`);
  if (length > 0) console.log('They stand in dist/soak/virtual/shows.txt.');
  const rareCount = readLines('rare.txt').length;
  if (rareCount > 0)
    console.log(`${rareCount} more only when three things or more come together: see rare.txt beside it.`);
  return length;
}
