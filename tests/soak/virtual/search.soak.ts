// Searches for short shows in which something goes wrong. Each core runs this file, with shows of its own.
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
const KEPT_FILE = 'tests/support/virtual/shows.txt';

const listKinds = (steps: readonly Step[]) => steps.map(({ by, name }) => `${by}.${name}`);

/** Whether these kinds of steps come in this order, with others between them or not. */
function holdsInOrder(all: readonly string[], wanted: readonly string[]): boolean {
  let at = 0;
  for (const one of all) if (one === wanted[at]) at++;
  return at === wanted.length;
}

/** Tells which faults of a show are no news, since a known show with the same fault is in it. */
function readKnownFaults(): (steps: readonly Step[]) => (fault: string) => boolean {
  const files = [KEPT_FILE, FOUND_FILE].filter((file) => existsSync(file));
  const shows = files.flatMap((file) => readKnownShows(readFileSync(file, 'utf8')));
  const known = shows.map(({ line, fault }) => ({ fault, kinds: listKinds(readShow(line)) }));
  return (steps) => (fault) => known.some((one) => one.fault === fault && holdsInOrder(listKinds(steps), one.kinds));
}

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
    appendFileSync(FOUND_FILE, `${line}\n`);
    const { detail, trace } = await playShow(shortest, (one) => one !== fault);
    writeFileSync(`${FOLDER}/${seed}.txt`, [line, JSON.stringify(detail, null, 1), ...trace, ''].join('\n'));
    console.log(`\n${readMinutes().toFixed(1)} min, seed ${seed}: ${fault}\n${writeShow(shortest)}`);
  }
  console.log(`core ${SOAK_CORE}: ${showCount} shows`);
}, 0);
