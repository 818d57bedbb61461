// Finds the screens on which a function key acts.

import { DeviceWorkMode } from '../../foundation/enums/device';
import { ScreenType } from '../../foundation/enums/screen';
import type { DeskScreen, WorkerEditorModel } from '../modelTypes';

const WITHOUT_PROGRAMME_EDIT = [ScreenType.null, ScreenType.AUX, ScreenType.MVR];

export const hasProgrammeEdit = (type: ScreenType) => !WITHOUT_PROGRAMME_EDIT.includes(type);

const pick = ({ screenListModel }: WorkerEditorModel, guids: readonly string[]) =>
  screenListModel.filter(({ guid }) => guids.includes(guid));

/** Finds the first device of the first screen in view. */
const getViewDevice = ({ screenListModel, viewScreenList }: WorkerEditorModel) =>
  screenListModel.find(({ guid }) => guid === viewScreenList[0])?.deviceList[0];

export const hasViewAndSelection = (editor: WorkerEditorModel) =>
  getViewDevice(editor) !== undefined && editor.screenEditSelectEdit.selectScreenslist.length > 0;

/** Whether a screen is on the small console's switcher. Without a switcher every screen counts. */
export const isOnSwitcher = ({ deviceList }: Pick<DeskScreen, 'deviceList'>, switcherSn: string | undefined) =>
  switcherSn === undefined || deviceList.some(({ sn }) => sn === switcherSn);

const getSelectedScreens = (editor: WorkerEditorModel): readonly DeskScreen[] =>
  pick(editor, editor.screenEditSelectEdit.selectScreenslist);

const isOfSplicer = ({ deviceList }: DeskScreen) => deviceList[0]?.workMode === DeviceWorkMode.splicer;

/**
 * Gives the work mode of the chosen screens, or without a choice that of those in view. Splicers give it only where there are
 * no others.
 */
export function getWorkMode(editor: WorkerEditorModel): DeviceWorkMode | undefined {
  const chosen = getSelectedScreens(editor);
  const meant = chosen.length > 0 ? chosen : pick(editor, editor.viewScreenList);
  return (meant.find((screen) => !isOfSplicer(screen)) ?? meant[0])?.deviceList[0]?.workMode;
}

export const isSplicing = (editor: WorkerEditorModel) => getWorkMode(editor) === DeviceWorkMode.splicer;

export const getProgrammeEditScreens = (editor: WorkerEditorModel) =>
  getSelectedScreens(editor).filter(({ type }) => hasProgrammeEdit(type));

/** Why a key finds no screen to act on, in the words of the page's buttons. */
export const NO_TARGET = 'editor-please-select-the-screen-first';

/**
 * Finds the screens for freeze and fade to black: the chosen ones, or those of splicers that are in view. Where others are
 * chosen, a splicer that is in view does not matter.
 */
export function getHoldTargets(editor: WorkerEditorModel): DeskScreen[] {
  const chosen = getSelectedScreens(editor);
  const inView = pick(editor, editor.viewScreenList).filter(isOfSplicer);
  const screens = inView.length > 0 && chosen.every(isOfSplicer) ? inView : chosen;
  return screens.filter(({ type }) => type !== ScreenType.null);
}
