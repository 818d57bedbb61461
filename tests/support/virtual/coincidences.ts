import type { Step } from './Stage';

/** No operator presses faster. */
const FASTEST_HAND_MS = 40;
/** Presses that follow each other faster come together by chance: a hand takes longer from one control to the next. */
const SAME_MOMENT_MS = 100;
/** A project that is opened shows nothing to press before that. */
const OPENING_MS = 1000;
/**
 * From so many coincidences on, an accident is too rare for a guard, since each guard costs something in every show.
 */
const TOO_MANY = 3;

/** Whether somebody presses something, at this console or another. */
export const isPress = ({ by }: Step) => by !== 'fault';

/** What a hand does where it is already. */
const WITHOUT_A_WAY = ['letGo', 'enter', 'escape'];

/**
 * Gives a hand on the page the time to get from one control to another. Nobody drags a layer in the moment in which he lets
 * go of the T-bar. Only a busy page gets at once what was pressed one after the other.
 */
export function atHandSpeed(steps: readonly Step[]): Step[] {
  const paced = [...steps];
  if (paced.some(({ name }) => name === 'busyPage')) return paced;
  let last: string | undefined;
  let sinceMs = 0;
  for (const [at, step] of steps.entries()) {
    if (step.by === 'own') {
      const before = paced[at - 1];
      const isElsewhere = last !== undefined && last !== step.name && !WITHOUT_A_WAY.includes(step.name);
      const wayMs = last === 'reopenProject' ? OPENING_MS : SAME_MOMENT_MS;
      if (before && isElsewhere && sinceMs < wayMs)
        paced[at - 1] = { ...before, waitMs: findWaitMs(before) + wayMs - sinceMs };
      last = step.name;
      sinceMs = 0;
    }
    sinceMs += findWaitMs(step);
  }
  return paced;
}

/** The time until the next step. */
export const findWaitMs = ({ by, waitMs }: Step) =>
  Math.max(waitMs, by === 'own' || by === 'desk' ? FASTEST_HAND_MS : 0);

/**
 * Whether too much has to come together for what goes wrong in a show. What counts is each trouble on the way, and each
 * press in the same moment as the one before, whoever makes it. Two people at work on one show are no chance, nor is how
 * strict the devices are.
 */
export function isRareAccident(steps: readonly Step[]): boolean {
  let count = 0;
  let sincePressMs = Number.POSITIVE_INFINITY;
  for (const step of steps) {
    if (isPress(step) ? sincePressMs < SAME_MOMENT_MS : step.name !== 'strictDevices') count++;
    if (isPress(step)) sincePressMs = 0;
    sincePressMs += findWaitMs(step);
  }
  return count >= TOO_MANY;
}
