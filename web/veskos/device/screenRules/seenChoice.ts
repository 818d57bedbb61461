import type { ActivatedScreen } from '../../foundation/types/screenRecord';

/** A choice of screens in whose place somebody else has put another one, since the operator has last chosen any. */
export interface ReplacedChoice {
  guids: readonly string[];
  /** The region that was active with it. */
  region?: ActivatedScreen;
  /** When that was, by the clock of the page. */
  endedAtMs: number;
}

/**
 * Finds the screens that a press is meant for by somebody who has seen what others had chosen up to a moment. A later
 * choice of theirs does not count for it.
 */
export const findSeenChoice = (
  chosen: readonly string[],
  replacedChoices: readonly ReplacedChoice[],
  seenUntilMs: number,
) => replacedChoices.find(({ endedAtMs }) => endedAtMs > seenUntilMs)?.guids ?? chosen;
