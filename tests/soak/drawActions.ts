/*
 * Gathers the actions of all areas into one list and deals them out in random order without end.
 * The dice alone decide that order, so the same throws give the same sequence.
 */
import type { Action } from './action';
import { BACKUP_ACTIONS } from './actions/backupActions';
import { DEVICE_ACTIONS } from './actions/deviceActions';
import { LAYER_ACTIONS } from './actions/layerActions';
import { OUTPUT_ACTIONS } from './actions/outputActions';
import { PICTURE_ACTIONS } from './actions/pictureActions';
import { PRESET_ACTIONS } from './actions/presetActions';
import { SETTING_ACTIONS } from './actions/settingActions';
import { SWITCHING_ACTIONS } from './actions/switchingActions';
import { CHANGE_PAGE, VIEW_ACTIONS } from './actions/viewActions';
import type { Dice } from './Dice';

export const ACTIONS: readonly Action[] = [
  ...LAYER_ACTIONS,
  ...PRESET_ACTIONS,
  ...SWITCHING_ACTIONS,
  ...OUTPUT_ACTIONS,
  ...SETTING_ACTIONS,
  ...PICTURE_ACTIONS,
  ...BACKUP_ACTIONS,
  ...VIEW_ACTIONS,
  CHANGE_PAGE,
  ...DEVICE_ACTIONS,
];

/**
 * Compares by identity, which works because the packs repeat the action objects themselves and do
 * not copy them.
 */
export const leavesOperatingPage = (action: Action) =>
  action === CHANGE_PAGE || (action.route !== undefined && action.route !== '/editor');

/** Draws actions: first one of every kind, so that even a short run has them all, and then pack after shuffled pack. */
export function* drawActions(dice: Dice): Generator<Action, never> {
  yield* dice.shuffle(ACTIONS);
  // An action with five copies comes up five times in each pack, one with a single copy once.
  for (;;) yield* dice.shuffle(ACTIONS.flatMap((action) => Array<Action>(action.copies).fill(action)));
}
