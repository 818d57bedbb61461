import type { KeyBizState, KeyStateMap } from '../../foundation/types/deskKeys';
import { IGNORED_KEY_STATES } from '../constants';

/** Adds a report to what is known of the keys. Two of the codes say nothing new. */
export const mergeKeyStates = (known: KeyStateMap | undefined, reported: readonly KeyBizState[]): KeyStateMap => ({
  ...known,
  ...Object.fromEntries(
    reported.filter(({ state }) => !IGNORED_KEY_STATES.includes(state)).map((state) => [state.key, state]),
  ),
});
