import { atHandSpeed, isPress } from './coincidences';
import type { Step } from './Stage';

/** A pause as an operator makes it between two presses. What goes wrong all the same is no matter of haste. */
const CALM_MS = 300;

/** Leaves out and simplifies steps for as long as the show still fails in the same way. */
export async function shortenShow(
  steps: readonly Step[],
  failsStill: (steps: readonly Step[]) => Promise<boolean>,
): Promise<Step[]> {
  let best = [...steps];
  async function accept(next: Step[]): Promise<boolean> {
    const shorter = atHandSpeed(next);
    if (!(await failsStill(shorter))) return false;
    best = shorter;
    return true;
  }
  /** What comes after keeps its moment, since many faults are a matter of time. */
  async function leaveOut(at: number, size: number): Promise<void> {
    const before = best[at - 1];
    const pauseMs = best.slice(at, at + size).reduce((sum, { waitMs }) => sum + Math.max(waitMs, 40), 0);
    const shorter = best.toSpliced(at, size);
    if (await accept(shorter)) return;
    if (before) await accept(shorter.with(at - 1, { ...before, waitMs: Math.max(before.waitMs, 40) + pauseMs }));
  }
  for (let size = Math.ceil(best.length / 2); size >= 1; size = size > 1 ? Math.ceil(size / 2) : 0) {
    for (let at = best.length - size; at >= 0; at -= size) {
      if (best.length > size) await leaveOut(at, size);
    }
  }
  // A step may only have become superfluous when a later one had gone.
  for (let at = best.length - 1; at >= 0 && best.length > 1; at--) await leaveOut(at, 1);
  for (let at = 0; at < best.length; at++) {
    const step = best[at] as Step;
    for (const waitMs of isPress(step) ? [CALM_MS, 0] : [0, CALM_MS])
      if (step.waitMs === waitMs || (await accept(best.with(at, { ...step, waitMs })))) break;
    if (step.lot > 0) await accept(best.with(at, { ...(best[at] as Step), lot: 0 }));
  }
  return best;
}
