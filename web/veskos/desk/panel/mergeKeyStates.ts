import type { KeyBizState, KeyStateMap } from '../../foundation/types/deskKeys';
import { IGNORED_KEY_STATES } from '../constants';
import { isWholePanel } from '../keys/layouts';

/**
 * Adds a report to what is known of the keys. Two of the codes say nothing new. A report of a whole panel may be the first
 * one of another model, so keys that it does not name are gone.
 */
export function mergeKeyStates(known: KeyStateMap = {}, reported: readonly KeyBizState[]): KeyStateMap {
  const named = new Set(reported.map(({ key }) => key));
  const isWhole = isWholePanel(named);
  return Object.fromEntries([
    ...Object.entries(known).filter(([key]) => !isWhole || named.has(Number(key))),
    ...reported.filter(({ state }) => !IGNORED_KEY_STATES.includes(state)).map((state) => [state.key, state]),
  ]);
}
