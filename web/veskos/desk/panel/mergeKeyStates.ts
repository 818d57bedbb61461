import { KeyStateCode } from '../../foundation/enums/deskKeys';
import type { KeyBizState, KeyStateMap } from '../../foundation/types/deskKeys';

const UNRECORDED: readonly number[] = [KeyStateCode.none, KeyStateCode.unchanged];

/** What is known of the keys after a report. Two of the codes say nothing new. */
export const mergeKeyStates = (known: KeyStateMap | undefined, reported: readonly KeyBizState[]): KeyStateMap => ({
  ...known,
  ...Object.fromEntries(reported.filter(({ state }) => !UNRECORDED.includes(state)).map((state) => [state.key, state])),
});
