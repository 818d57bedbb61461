import { ownedBy } from '../../api/stores/owners';
import { REACTION_MS, readPressTime } from '../../foundation/utils/readInputTime';

/** When somebody else has last switched each screen, as far as is reported. */
const switchedAtMs = ownedBy('project', new Map<string, number>());

export function noteOthersSwitch(guids: readonly string[]): void {
  for (const guid of guids) switchedAtMs.set(guid, performance.now());
}

/**
 * Whether somebody else has switched one of these screens before the operator of a press can have seen it. Two have then
 * followed the same cue, and the later switch would bring the old look back.
 */
export const isSwitchUnseen = (guids: readonly string[], pressedAtMs = readPressTime() ?? performance.now()) =>
  guids.some((guid) => pressedAtMs < (switchedAtMs.get(guid) ?? -Infinity) + REACTION_MS);
