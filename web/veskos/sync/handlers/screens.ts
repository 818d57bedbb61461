// What the page says about screens.
import { CommandCategory } from '../../foundation/enums/keyArea';
import type { DataChangeManager } from '../DataChangeManager';
import type { MiniEcho, ReportedScreen } from '../dataChangeCommands';
import { dropTemporaryBindings } from '../keyBindings/temporaryBindings';
import { clearDataChangeBodyData } from './project';

/** Takes the choice of screens that a small console has made, before the page sends the rest of what it changes. */
export function selectScreen(manager: DataChangeManager, payload: { guidList?: readonly string[] } & MiniEcho): void {
  manager.appLogger('info', `selectScreen${JSON.stringify(payload)}`);
  const selectScreenslist = [...(payload.guidList ?? [])];
  manager.model.editorModel.setState({ screenEditSelectEdit: { selectScreenslist } });
  manager.startDataChange(payload.shownBy);
}

/** Removes screens and all that is noted of them, so that a later screen with the same guid begins anew. */
export function deleteScreen(manager: DataChangeManager, uids: readonly string[]): void {
  const { model, state, projectId } = manager;
  const { screenListModel } = model.getEditorModel();
  model.editorModel.setState({ screenListModel: screenListModel.filter(({ guid }) => !uids.includes(guid)) });
  if (uids.includes(state.emptyScreenInfo?.uid ?? '')) state.emptyScreenInfo = undefined;
  const objects = uids.map((id) => ({ id, originId: projectId }));
  dropTemporaryBindings(state, CommandCategory.screen, objects);
  void manager.emptyBizBind(CommandCategory.screen, objects);
}

/** Notes the empty screen, which comes with the page's list, and puts it on the key on which it was created. */
export function createEmptyScreenTag(manager: DataChangeManager, record: ReportedScreen): void {
  const { guid: uid, general, snList = [], keyPosition } = record;
  clearDataChangeBodyData(manager);
  manager.state.emptyScreenInfo = { uid, name: general.name, snList };
  manager.startDataChange();
  const [position] = [keyPosition ?? []].flat();
  if (!position) return;
  manager.setTemporaryBindingData([
    { businessId: uid, businessType: CommandCategory.screen, originId: manager.projectId, positions: [position] },
  ]);
}
