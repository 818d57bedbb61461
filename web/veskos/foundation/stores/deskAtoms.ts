import type { KeyStateMap } from '../types/deskKeys';
import type { MediaProgramRecord, MediaServerDetail } from '../types/peripherals';
import { createAtom } from './atom';

/** The states of the desk's keys by key code. Unset until the first report, which means that no key has a state. */
export const keysStateAtom = createAtom<KeyStateMap | undefined>('keys-state-data', undefined);
export const mediaListAtom = createAtom<readonly MediaServerDetail[]>('media-list-data', []);
export const selectedMediaAtom = createAtom<MediaServerDetail | undefined>('select-media-data', undefined);
/** The cues of the selected media server. */
export const cueListAtom = createAtom<readonly MediaProgramRecord[]>('cue-list-data', []);
