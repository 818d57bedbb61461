// What the page says about screens.
import { CommandCategory } from '../../foundation/enums/keyArea';
import type { DataChangeManager } from '../DataChangeManager';
import type { MiniEcho } from '../dataChangeCommands';
import { dropTemporaryBindings } from '../keyBindings/temporaryBindings';
import { type ReportedScreen, type ScreenFacts, toManagedScreen } from '../payload/managedScreens';
import { clearDataChangeBodyData } from './project';

/** Takes the choice of screens that a small console has made, before the page sends the rest of what it changes. */
export function selectScreen(manager: DataChangeManager, payload: { guidList?: readonly string[] } & MiniEcho): void {
  manager.appLogger('info', `selectScreen${JSON.stringify(payload)}`);
  const selectScreenslist = [...(payload.guidList ?? [])];
  manager.model.editorModel.setState({ screenEditSelectEdit: { selectScreenslist } });
  manager.startDataChange(payload.shownBy);
}

/** Changes the worker's copy of the screens, which knows some things sooner than the page tells them. */
export function changeScreens(
  { model }: DataChangeManager,
  change: (screens: readonly ScreenFacts[]) => readonly ScreenFacts[],
): void {
  const { panelModel } = model;
  if (panelModel) model.panelModel = { ...panelModel, allScreenList: change(panelModel.allScreenList) };
}

/** Removes screens and all that is noted of them, so that a later screen with the same guid begins anew. */
export function deleteScreen(manager: DataChangeManager, uids: readonly string[]): void {
  const { state, projectId } = manager;
  changeScreens(manager, (screens) => screens.filter(({ uid }) => !uids.includes(uid)));
  if (uids.includes(state.emptyScreenInfo?.uid ?? '')) state.emptyScreenInfo = undefined;
  const objects = uids.map((id) => ({ id, originId: projectId }));
  dropTemporaryBindings(state, CommandCategory.screen, objects);
  void manager.emptyBizBind(CommandCategory.screen, objects);
}

export function createEmptyScreenTag(manager: DataChangeManager, record: ReportedScreen): void {
  const originId = manager.projectId;
  const screen = toManagedScreen(record, { takesKeyPosition: true, originId });
  clearDataChangeBodyData(manager);
  manager.state.emptyScreenInfo = screen;
  changeScreens(manager, (screens) => [...screens.filter(({ uid }) => uid !== screen.uid), screen]);
  manager.startDataChange();
  if (screen.index.length === 0) return;
  manager.setTemporaryBindingData([
    { businessId: screen.uid, businessType: CommandCategory.screen, originId, positions: screen.index },
  ]);
}
