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
const KEPT_FILE = 'tests/support/virtual/shows.txt';
/** A fault of which so many shows were found is no longer looked for in this search, for the sake of all others. */
const ENOUGH = 5;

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
  const found = readShows(FOUND_FILE);
  const known = [...readShows(KEPT_FILE), ...found].map(({ line, fault }) => {
    const kinds = listKinds(readShow(line));
    return { fault, kinds, troubles: kinds.filter((kind) => kind.startsWith('fault.')) };
  });
  return (steps) => {
    const kinds = listKinds(steps);
    return (fault) => {
      if (found.filter((one) => one.fault === fault).length >= ENOUGH) return true;
      const same = known.filter((one) => one.fault === fault);
      const inSameTrouble = same.filter(({ troubles }) => troubles.length > 0 && holdsInOrder(kinds, troubles));
      return inSameTrouble.length > 1 || same.some((one) => holdsInOrder(kinds, one.kinds));
    };
  };
}

/** Plays shows in a page that has played no other, and tells their stories. */
const tellInNewProcess = (lines: readonly string[]) =>
  execFileSync(
    process.execPath,
    ['node_modules/vitest/vitest.mjs', 'run', '--config', `${import.meta.dirname}/vitest.config.ts`],
    { env: { ...process.env, SOAK_SHOW: lines.join('\n'), VITEST: undefined }, encoding: 'utf8' },
  );

test('search', async () => {
  mkdirSync(FOLDER, { recursive: true });
  // The first page of a process fills caches, and so takes another way than all later ones.
  await playShow([]);
  const startMs = readRealMs();
  const startCpu = process.cpuUsage();
  const readMinutes = () => (readRealMs() - startMs) / 60_000;
  const readCpuMinutes = () => {
    const { user, system } = process.cpuUsage(startCpu);
    return (user + system) / 60_000_000;
  };
  const lines: string[] = [];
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
    const { trace, detail } = await playShow(shortest, isOther(shortest));
    lines.push(line);
    appendFileSync(FOUND_FILE, `${line}\n`);
    writeFileSync(`${FOLDER}/${seed}.txt`, [line, ...trace, '', JSON.stringify(detail, null, 1)].join('\n'));
    const times = `${readMinutes().toFixed(1)} min (${readCpuMinutes().toFixed(1)} of this core)`;
    console.log(`\n${times}, seed ${seed}: ${fault}\n${writeShow(shortest)}`);
  }
  console.log(`core ${SOAK_CORE}: ${showCount} shows`);
  if (lines.length === 0) return;
  const stories = tellInNewProcess(lines);
  const leftOver = lines.filter((line) => !stories.includes(`Found again: ${line}\n`));
  if (leftOver.length > 0)
    console.log(`\nOnly after other shows, so something of them is left:\n${leftOver.join('\n')}`);
}, 0);
