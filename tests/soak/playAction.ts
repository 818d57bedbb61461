import { setTimeout as sleep } from 'node:timers/promises';
import type { Page } from 'puppeteer-core';
import { vi } from 'vitest';
import { listDifferences } from '../support/show/compareShow';
import type { Action, Turn } from './action';
import { INTERRUPTIONS } from './actions/deviceActions';
import { Dice, NothingToChoose } from './Dice';
import { randomHandsOn } from './randomHands';
import type { Stage } from './startStage';

const PATIENCE = { timeout: 20_000, interval: 40 };
const INTERRUPTED_SHARE = 0.15;
/** What is in each page once it is complete. */
const SIGNS = { '/editor': '.layer-canvas', '/screen': '.screen-list', '/device': '.source-backup' };

export type Outcome = 'impossible' | 'changed nothing' | 'changed a device';

interface Play {
  stage: Stage;
  page: Page;
  /** The name of the action's own dice. An action that goes otherwise in a second run then changes no later ones. */
  diceName: string;
  note(detail: string): void;
}

/** Plays one action and checks what it has done. Fails with what is wrong. */
export async function playAction(action: Action, play: Play): Promise<Outcome> {
  const { stage, page, diceName } = play;
  const turn = createTurn(play, new Dice(diceName));
  if (action.route && !page.url().endsWith(action.route)) {
    await turn.goTo(action.route);
    await turn.until(SIGNS[action.route]);
    await turn.untilCalm();
  }

  const interruption = action.route && interrupt(play);
  const wasPossible = await attempt(action, turn);
  await interruption;
  await turn.untilCalm();
  const told = await page.$$eval('.toast', (notices) => notices.at(-1)?.textContent);
  if (told) play.note(`the page says "${told}"`);
  await vi.waitFor(async () => {
    failOn('The console and the devices disagree', await listDifferences(page, () => stage.simulator.service.state));
  }, PATIENCE);
  failOn('Errors stand in the logs', stage.listErrors());

  const { hasChangedShow, hasChangedAir } = stage.watch.takeEffects();
  if (hasChangedAir && action.reach !== 'air') throw new Error(`"${action.kind}" changed what is on air.`);
  if (hasChangedShow && action.reach === 'view') throw new Error(`"${action.kind}" changed a device.`);
  if (!wasPossible) return 'impossible';
  return hasChangedShow ? 'changed a device' : 'changed nothing';
}

export function failOn(title: string, findings: readonly string[]): void {
  if (findings.length > 0) throw new Error([`${title}:`, ...findings.slice(0, 10)].join('\n  '));
}

function createTurn({ stage: { simulator, watch }, page, note }: Play, dice: Dice): Turn {
  const hands = randomHandsOn(page, dice, note);
  async function untilCalm(): Promise<void> {
    await hands.passFrames(2);
    watch.stir();
    await vi.waitFor(async () => {
      if ((await hands.count('[aria-busy=true]')) > 0) throw new Error('The page stays busy.');
      if (!watch.isCalm) throw new Error('The devices do not come to rest.');
    }, PATIENCE);
  }
  const endPreparation = () => untilCalm().then(() => watch.forgetShowChange());
  return { ...hands, dice, simulator, note, untilCalm, endPreparation };
}

async function attempt(action: Action, turn: Turn): Promise<boolean> {
  try {
    await action.run(turn);
    return true;
  } catch (error) {
    if (error instanceof NothingToChoose) return false;
    throw error;
  }
}

/** Lets something happen in the middle of an action, since devices do not wait for the operator. */
async function interrupt(play: Play): Promise<void> {
  const dice = new Dice(`${play.diceName} meanwhile`);
  if (!dice.chance(INTERRUPTED_SHARE)) return;
  await sleep(dice.whole(0, 500));
  const action = dice.pick(INTERRUPTIONS);
  play.note(`meanwhile ${action.kind}`);
  let attempted: Promise<boolean> | undefined;
  play.stage.watch.lookAway(() => (attempted = attempt(action, createTurn(play, dice))));
  await attempted;
}
