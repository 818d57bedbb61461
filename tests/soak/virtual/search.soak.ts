// Searches for short shows in which something goes wrong. Each run has shows and a process of its own. It also ends
// when a page has got stuck, since that stops all later ones.
import { appendFileSync, existsSync, mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { test, vi } from 'vitest';
import { isRareAccident } from '../../support/virtual/coincidences';
import type { Step } from '../../support/virtual/Stage';
import { shortenShow } from '../../support/virtual/shortenShow';
import { type KnownShow, readKnownShows, readShow, writeShow } from '../../support/virtual/showText';

vi.mock('../../../web/veskos/foundation/logging/logger');

const { SOAK_END_MS, SOAK_SEED, SOAK_RUN } = process.env;
const readRealMs = performance.now.bind(performance);
/** After so many shows a run ends, since a page may leave something behind for the next ones. */
const SHOWS_A_RUN = 300;
const STEP_COUNT = 12;
const FOLDER = 'dist/soak/virtual';
const CPU_FOLDER = `${FOLDER}/cpu`;
/** What all runs have found in this search. */
const FOUND_FILE = `${FOLDER}/shows.txt`;
/** What goes wrong only when too much comes together. This is told, but fails no search. */
const RARE_FILE = `${FOLDER}/rare.txt`;
/** How many shows each run has played. */
const PLAYED_FILE = `${FOLDER}/played.txt`;
const KEPT_FILE = 'tests/support/virtual/shows.txt';
/** A fault of which so many shows were found is no longer looked for in this search, for the sake of all others. */
const ENOUGH = 3;

const listKinds = (steps: readonly Step[]) => steps.map(({ by, name }) => `${by}.${name}`);

/** Whether these kinds of steps come in this order, with others between them or not. */
function holdsInOrder(all: readonly string[], wanted: readonly string[]): boolean {
  let at = 0;
  for (const one of all) if (one === wanted[at]) at++;
  return at === wanted.length;
}

const readShows = (file: string) => (existsSync(file) ? readKnownShows(readFileSync(file, 'utf8')) : []);

/**
 * Tells which faults of a show are no news: those of a known show whose steps come in it, and those that two known shows
 * have with the same trouble on the way, whatever the other steps are.
 */
function readKnownFaults(): (steps: readonly Step[]) => (fault: string) => boolean {
  const describe = ({ line, fault }: KnownShow) => {
    const kinds = listKinds(readShow(line));
    return { fault, kinds, troubles: kinds.filter((kind) => kind.startsWith('fault.')) };
  };
  const found = readShows(FOUND_FILE);
  const known = [...readShows(KEPT_FILE), ...found].map(describe);
  // These say nothing of an accident that needs less.
  const rare = readShows(RARE_FILE).map(describe);
  return (steps) => {
    const kinds = listKinds(steps);
    return (fault) => {
      if (found.filter((one) => one.fault === fault).length >= ENOUGH) return true;
      const inSameTrouble = known.filter(
        (one) => one.fault === fault && one.troubles.length > 0 && holdsInOrder(kinds, one.troubles),
      );
      return (
        inSameTrouble.length > 1 ||
        [...known, ...rare].some((one) => one.fault === fault && holdsInOrder(kinds, one.kinds))
      );
    };
  };
}

function noteCpuMinutes(): void {
  const { user, system } = process.cpuUsage();
  writeFileSync(`${CPU_FOLDER}/${SOAK_RUN}`, String((user + system) / 60_000_000));
}

/** The processor time that all runs of this search have used so far, of which each notes its own. */
const countCpuMinutes = () =>
  readdirSync(CPU_FOLDER).reduce((sum, run) => sum + Number(readFileSync(`${CPU_FOLDER}/${run}`, 'utf8')), 0);

test('search', async () => {
  const endMs = readRealMs() + Number(SOAK_END_MS) - Date.now();
  if (readRealMs() > endMs) return;
  mkdirSync(CPU_FOLDER, { recursive: true });
  const { drawShow } = await import('../../support/virtual/drawShow');
  const { playShow } = await import('../../support/virtual/playShow');
  // The first page of a process fills caches, and so takes another way than all later ones.
  await playShow([]);
  let isStuck = false;
  let playedCount = 0;

  const firstSeed = Number(SOAK_SEED) + Number(SOAK_RUN) * SHOWS_A_RUN;
  for (let seed = firstSeed; !isStuck && playedCount < SHOWS_A_RUN && readRealMs() < endMs; seed++) {
    const steps = drawShow(seed, STEP_COUNT);
    playedCount++;
    noteCpuMinutes();
    const outcome = await playShow(steps, readKnownFaults()(steps));
    const { fault } = outcome;
    isStuck = outcome.isStuck;
    if (!fault) continue;

    const isKnown = readKnownFaults();
    const isOther = (fewer: readonly Step[]) => (one: string) => one !== fault || isKnown(fewer)(one);
    let { trace } = outcome;
    async function failsStill(fewer: readonly Step[]): Promise<boolean> {
      playedCount++;
      const shorter = await playShow(fewer, isOther(fewer));
      isStuck ||= shorter.isStuck;
      if (shorter.fault === fault) trace = shorter.trace;
      return shorter.fault === fault;
    }
    const shortest = isStuck ? steps : await shortenShow(steps, failsStill);
    // Another run may have found the same meanwhile.
    if (readKnownFaults()(shortest)(fault)) continue;
    const line = `${writeShow(shortest)} ! ${fault}`;
    const isRare = isRareAccident(shortest);
    appendFileSync(isRare ? RARE_FILE : FOUND_FILE, `${line}\n`);
    writeFileSync(`${FOLDER}/${seed}.txt`, [line, ...trace].join('\n'));
    if (isRare) continue;
    console.log(`\n${countCpuMinutes().toFixed(1)} min of one core, seed ${seed}: ${fault}\n${writeShow(shortest)}`);
  }
  noteCpuMinutes();
  appendFileSync(PLAYED_FILE, `${playedCount}\n`);
}, 0);
