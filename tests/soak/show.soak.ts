import { copyFileSync, mkdirSync } from 'node:fs';
import { join } from 'node:path';
import { test } from 'vitest';
import { getShellLogPath } from '../support/shellInProcess';
import { Dice } from './Dice';
import { ACTIONS, drawActions, leavesOperatingPage } from './drawActions';
import { judgeMemory } from './judgeMemory';
import { type MemorySample, measureMemory } from './measureMemory';
import { Player } from './Player';
import { failOn } from './playAction';
import { printTable } from './printTable';
import { type Stage, startStage } from './startStage';

const { SOAK_MINUTES: minutes, SOAK_SEED: seed = '' } = process.env;

const ACTIONS_PER_ROUND = 20;
/** How many samples are needed after the warm-up. A run that is too short for these goes on until it has them. */
const FEWEST_SAMPLES = 4;
const WARM_UP_SHARE = 0.25;
/** The share of the run after which the operating page is never left: leaving it frees whatever it has hoarded. */
const STAYING_SHARE = 0.7;
const EVIDENCE_FOLDER = 'dist/soak';

test('the console outlasts a long show', async () => {
  console.log(`Endurance run of ${minutes} min with seed ${seed}`);
  const stage = await startStage();
  const player = new Player(stage, seed);
  const actions = drawActions(new Dice(seed));
  const samples: MemorySample[] = [];
  const startedAtMs = performance.now();
  const readProgress = () => (performance.now() - startedAtMs) / (Number(minutes) * 60_000);

  try {
    let isStaying = false;
    while (readProgress() < 1 || samples.length < FEWEST_SAMPLES) {
      const round = Array.from({ length: ACTIONS_PER_ROUND }, () => actions.next().value);
      await player.playRound(round.filter((action) => !(isStaying && leavesOperatingPage(action))));
      if (player.actionCount < ACTIONS.length || readProgress() < WARM_UP_SHARE) continue;
      samples.push(await measureMemory(stage));
      isStaying = readProgress() > STAYING_SHARE;
    }
    failOn('Errors stand in the logs', stage.listErrors());
    failOn('The run did too little', player.tally.listFaults());
    const grown = judgeMemory(samples).filter(({ isFlat }) => !isFlat);
    failOn(
      'Memory is not flat',
      grown.map(({ name }) => name),
    );
  } catch (error) {
    await leaveEvidence(stage);
    const lines = ['The last actions:', ...player.lastActions].join('\n  ');
    const again = `Again with: npm run soak -- ${minutes} ${seed}\nScreenshot and log: ${EVIDENCE_FOLDER}/${seed}.*`;
    throw new Error(`\n${lines}\n${(error as Error).message}\n${again}`);
  } finally {
    printTable(player.tally.toTable());
    if (samples.length > 0) printMemory(samples);
    console.log(`\n${player.actionCount} actions in ${(readProgress() * Number(minutes)).toFixed(1)} min`);
  }
});

function printMemory(samples: readonly MemorySample[]): void {
  printTable([
    [`memory, ${samples.length} samples`, 'early', 'late', 'most', 'may grow by'],
    ...judgeMemory(samples).map(({ name, early, late, most, bound }) => [name, early, late, most, bound]),
  ]);
}

async function leaveEvidence({ run, page }: Stage): Promise<void> {
  mkdirSync(EVIDENCE_FOLDER, { recursive: true });
  copyFileSync(getShellLogPath(run), join(EVIDENCE_FOLDER, `${seed}.log`));
  await page
    .screenshot({ path: `${EVIDENCE_FOLDER}/${seed}.png` })
    .catch(({ message }) => console.error(`No screenshot could be taken: ${message}`));
}
