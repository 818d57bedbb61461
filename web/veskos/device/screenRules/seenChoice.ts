import type { ActivatedScreen } from '../../foundation/types/screenRecord';

/** A choice of screens in whose place somebody else has put another one, since the operator has last chosen any. */
export interface ReplacedChoice {
  guids: readonly string[];
  /** The region that was active with it. */
  region?: ActivatedScreen;
  /** When that was, by the clock of the page. */
  endedAtMs: number;
}

/** Finds the choice that somebody still saw who had seen what others had chosen up to a moment, and not the newer one. */
export const findReplacedChoice = (replacedChoices: readonly ReplacedChoice[], seenUntilMs: number) =>
  replacedChoices.find(({ endedAtMs }) => endedAtMs > seenUntilMs);

/** Finds the screens that a press of somebody is meant for who had seen what others had chosen up to a moment. */
export const findSeenChoice = (
  chosen: readonly string[],
  replacedChoices: readonly ReplacedChoice[],
  seenUntilMs: number,
) => findReplacedChoice(replacedChoices, seenUntilMs)?.guids ?? chosen;
