// The screens that a function key is about.
import { DeviceWorkMode } from '../../foundation/enums/device';
import { ScreenType } from '../../foundation/enums/screen';
import type { DeskScreen, WorkerEditorModel } from '../modelTypes';

const WITHOUT_PROGRAMME_EDIT = [ScreenType.null, ScreenType.AUX, ScreenType.MVR];

export const hasProgrammeEdit = (type: ScreenType) => !WITHOUT_PROGRAMME_EDIT.includes(type);

const pick = ({ screenListModel }: WorkerEditorModel, guids: readonly string[]) =>
  screenListModel.filter(({ guid }) => guids.includes(guid));

/** The first device of the first screen in view. Its work mode is that of the desk. */
export const getViewDevice = ({ screenListModel, viewScreenList }: WorkerEditorModel) =>
  screenListModel.find(({ guid }) => guid === viewScreenList[0])?.deviceList[0];

export const isSplicing = (editor: WorkerEditorModel) => getViewDevice(editor)?.workMode === DeviceWorkMode.splicer;

export const hasViewAndSelection = (editor: WorkerEditorModel) =>
  getViewDevice(editor) !== undefined && editor.screenEditSelectEdit.selectScreenslist.length > 0;

/** The keys of a small console are about its own switcher alone, which is named then. */
export const isOnSwitcher = ({ deviceList }: Pick<DeskScreen, 'deviceList'>, switcherSn: string | undefined) =>
  switcherSn === undefined || deviceList.some(({ sn }) => sn === switcherSn);

export const getSelectedScreens = (editor: WorkerEditorModel) =>
  pick(editor, editor.screenEditSelectEdit.selectScreenslist);

export const getProgrammeEditScreens = (editor: WorkerEditorModel) =>
  getSelectedScreens(editor).filter(({ screenIdObj }) => hasProgrammeEdit(screenIdObj.type));

/** For freeze and fade to black. A splicer has no selection to speak of, so there it is the screens in view. */
export function getHoldTargets(editor: WorkerEditorModel): DeskScreen[] {
  if (editor.isTBarStart || !getViewDevice(editor)?.workMode) return [];
  const screens = isSplicing(editor) ? pick(editor, editor.viewScreenList) : getSelectedScreens(editor);
  return screens.filter(({ screenIdObj }) => screenIdObj.type !== ScreenType.null);
}
