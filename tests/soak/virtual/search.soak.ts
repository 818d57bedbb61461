// Searches for short shows in which something goes wrong. Each core runs this file, with shows of its own.
import { execFileSync } from 'node:child_process';
import { appendFileSync, existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { test, vi } from 'vitest';
import { drawShow } from '../../support/virtual/drawShow';
import { playShow } from '../../support/virtual/playShow';
import type { Step } from '../../support/virtual/Stage';
import { shortenShow } from '../../support/virtual/shortenShow';
import { readKnownShows, readShow, writeShow } from '../../support/virtual/showText';
import { readRealMs } from '../../support/virtual/virtualTime';

vi.mock('../../../web/veskos/foundation/logging/logger');

const { SOAK_MINUTES, SOAK_SEED, SOAK_CORE, SOAK_CORES } = process.env;
const STEP_COUNT = 12;
const FOLDER = 'dist/soak/virtual';
/** What all cores have found in this search. */
const FOUND_FILE = `${FOLDER}/shows.txt`;
/** What goes wrong only in a page that has played other shows before. */
const LEFT_OVER_FILE = `${FOLDER}/leftOver.txt`;
const KEPT_FILE = 'tests/support/virtual/shows.txt';

const listKinds = (steps: readonly Step[]) => steps.map(({ by, name }) => `${by}.${name}`);

/** Whether these kinds of steps come in this order, with others between them or not. */
function holdsInOrder(all: readonly string[], wanted: readonly string[]): boolean {
  let at = 0;
  for (const one of all) if (one === wanted[at]) at++;
  return at === wanted.length;
}

/**
 * Tells which faults of a show are no news: those of a known show whose steps come in it, and those that two known shows
 * have with the same trouble on the way, whatever the other steps are.
 */
function readKnownFaults(): (steps: readonly Step[]) => (fault: string) => boolean {
  const files = [KEPT_FILE, FOUND_FILE, LEFT_OVER_FILE].filter((file) => existsSync(file));
  const shows = files.flatMap((file) => readKnownShows(readFileSync(file, 'utf8')));
  const known = shows.map(({ line, fault }) => {
    const kinds = listKinds(readShow(line));
    return { fault, kinds, troubles: kinds.filter((kind) => kind.startsWith('fault.')) };
  });
  return (steps) => {
    const kinds = listKinds(steps);
    return (fault) => {
      const same = known.filter((one) => one.fault === fault);
      const inSameTrouble = same.filter(({ troubles }) => troubles.length > 0 && holdsInOrder(kinds, troubles));
      return inSameTrouble.length > 1 || same.some((one) => holdsInOrder(kinds, one.kinds));
    };
  };
}

/** Tells the story of a show in a page that has played no other. */
const tellInNewProcess = (line: string) =>
  execFileSync(
    process.execPath,
    ['node_modules/vitest/vitest.mjs', 'run', '--config', `${import.meta.dirname}/vitest.config.ts`],
    {
      env: { ...process.env, SOAK_SHOW: line, VITEST: undefined },
      encoding: 'utf8',
    },
  );

test('search', async () => {
  mkdirSync(FOLDER, { recursive: true });
  // The first page of a process fills caches, and so takes another way than all later ones.
  await playShow([]);
  const startMs = readRealMs();
  const readMinutes = () => (readRealMs() - startMs) / 60_000;
  let showCount = 0;

  for (
    let seed = Number(SOAK_SEED) + Number(SOAK_CORE);
    readMinutes() < Number(SOAK_MINUTES);
    seed += Number(SOAK_CORES)
  ) {
    const steps = drawShow(seed, STEP_COUNT);
    showCount++;
    const { fault } = await playShow(steps, readKnownFaults()(steps));
    if (!fault) continue;

    const isKnown = readKnownFaults();
    const isOther = (fewer: readonly Step[]) => (one: string) => one !== fault || isKnown(fewer)(one);
    const shortest = await shortenShow(steps, async (fewer) => (await playShow(fewer, isOther(fewer))).fault === fault);
    // Another core may have found the same meanwhile.
    if (readKnownFaults()(shortest)(fault)) continue;
    const line = `${writeShow(shortest)} ! ${fault}`;
    const story = tellInNewProcess(line);
    const isLeftOver = !story.includes(`!! ${fault}\n`);
    appendFileSync(isLeftOver ? LEFT_OVER_FILE : FOUND_FILE, `${line}\n`);
    writeFileSync(`${FOLDER}/${seed}.txt`, `${line}\n${story}`);
    const remark = isLeftOver ? ' (only after other shows, so something of them is left)' : '';
    console.log(`\n${readMinutes().toFixed(1)} min, seed ${seed}: ${fault}${remark}\n${writeShow(shortest)}`);
  }
  console.log(`core ${SOAK_CORE}: ${showCount} shows`);
}, 0);
