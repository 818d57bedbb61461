// What other consoles have just frozen, blacked or released. A press means what its operator had seen. So where two press
// BLACK at once, the later press does not bring the picture back.
//
// `readTurned` does the same for what a press changes on the page at once. A hold shows only when the devices have it, so
// here the press itself ends what others did before. And the command worker has no history of its sections.
import { HOLDS, type Hold, type HoldShare } from './commonState';

export interface HoldChange {
  hold: Hold;
  guid: string;
  wasOn: boolean;
  /** When that was, by the clock of the thread that has noted it. */
  atMs: number;
}

/** So many changes are kept. Those before were seen long ago. */
const KEPT_COUNT = 100;

/** Adds what somebody else has changed, by the shares of screens before and after. */
export function noteOthersHolds(
  changes: readonly HoldChange[],
  before: readonly HoldShare[],
  now: readonly HoldShare[],
): readonly HoldChange[] {
  const atMs = performance.now();
  const added = now.flatMap((share, at) => {
    const old = before[at];
    if (!old || old === share || old.guid !== share.guid) return [];
    const { guid } = share;
    return (Object.keys(HOLDS) as Hold[])
      .filter((hold) => HOLDS[hold](old) !== HOLDS[hold](share))
      .map((hold) => ({ hold, guid, wasOn: HOLDS[hold](old), atMs }));
  });
  return added.length > 0 ? [...changes, ...added].slice(-KEPT_COUNT) : changes;
}

/** Each of these ends the other. */
const EXCLUSIVE: readonly Hold[] = ['freeze', 'black'];

/**
 * Leaves out what came before the operator's own press on these screens. The next press means what that has done. What
 * others have done with another key stays, since the operator may not have seen it yet. But FREEZE also ends the black
 * that its operator still saw, and the other way round.
 */
export const forgetOthersHolds = (changes: readonly HoldChange[], pressed: Hold, guids: readonly string[]) =>
  changes.filter(({ hold, guid, wasOn }) => {
    const isEnded = wasOn && EXCLUSIVE.includes(hold) && EXCLUSIVE.includes(pressed);
    return !guids.includes(guid) || (hold !== pressed && !isEnded);
  });

/** Makes the function that tells whether a share had a hold on, for somebody who has seen all changes up to a moment. */
export const asSeen =
  (changes: readonly HoldChange[], hold: Hold, seenUntilMs: number) =>
  (share: HoldShare): boolean =>
    changes.find((change) => change.hold === hold && change.guid === share.guid && change.atMs > seenUntilMs)?.wasOn ??
    HOLDS[hold](share);
