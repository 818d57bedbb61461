import type { KeyStateMap } from '../types/deskKeys';
import { createAtom } from './atom';

export interface MediaCue {
  programIndex: number;
}

export interface MediaServer {
  serverId: string | number;
  name: string;
  programs: readonly MediaCue[];
}

/** By key code. Unset until the first report, which readers take as no states at all. */
export const keysStateAtom = createAtom<KeyStateMap | undefined>('keys-state-data', undefined);
export const mediaListAtom = createAtom<readonly MediaServer[]>('media-list-data', []);
export const selectedMediaAtom = createAtom<MediaServer | undefined>('select-media-data', undefined);
/** The cues of the selected media server. */
export const cueListAtom = createAtom<readonly MediaCue[]>('cue-list-data', []);
