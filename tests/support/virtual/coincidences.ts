import type { Step } from './Stage';

/** No operator presses faster. */
const FASTEST_HAND_MS = 40;
/** Presses that follow each other faster come together by chance: a hand takes longer from one control to the next. */
const SAME_MOMENT_MS = 100;
/**
 * From so many coincidences on, an accident is too rare for a guard, since each guard costs something in every show.
 */
const TOO_MANY = 3;

/** Whether somebody presses something, at this console or another. */
export const isPress = ({ by }: Step) => by !== 'fault';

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
