// Binds programmes of media servers to preset keys of the desk. The service reports what a key then shows.
import { changeInTurn } from '../../../api/changes/changeOrTell';
import { ALL_CUE_KEYS } from '../../../api/contract/desk/peripherals';
import { putMediaKeyBind, putMediaKeyUnbind } from '../../../api/endpoints/videoStation';
import { isPageKeyMode } from '../../../desk/keys/definitions';
import type { KeyButton } from '../../../foundation/types/deskKeys';
import type { MediaProgramRecord } from '../../../foundation/types/peripherals';

export const bindCue = (serverId: number, { programId, programName }: MediaProgramRecord, key: number) =>
  changeInTurn('', () => putMediaKeyBind([{ serverId, programId, key, programName }]));

export const unbindCue = (serverId: number, key: number) =>
  changeInTurn('', () => putMediaKeyUnbind([{ serverId, key }]));

export const unbindAllCues = (serverId: number) => unbindCue(serverId, ALL_CUE_KEYS);

export type CueKeyAction = 'bind' | 'ask' | 'unbind' | undefined;

/** Binds the chosen programme to a key when that is released. Without a programme the key is freed. */
export function chooseCueKeyAction(key: KeyButton, isBound: boolean, hasProgramme: boolean): CueKeyAction {
  if (key.disabled || isPageKeyMode(key.keyMode) || key.type !== PRESET_KEY) return undefined;
  if (hasProgramme) return isBound ? 'ask' : 'bind';
  return isBound ? 'unbind' : undefined;
}

const PRESET_KEY = 'preset';
