// What the page says about screens.
import { ActiveRegion } from '../../foundation/enums/businessSnapshot';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { CommandCategory } from '../../foundation/enums/keyArea';
import { ScreenType } from '../../foundation/enums/screen';
import type { DataChangeManager } from '../DataChangeManager';
import type { MiniEcho, ScreenActivation } from '../dataChangeCommands';
import { dropTemporaryBindings } from '../keyBindings/temporaryBindings';
import { type ReportedScreen, type ScreenFacts, toManagedScreen } from '../payload/managedScreens';
import { changeDeviceTag } from './inputs';
import { replaceLayers } from './layers';
import { clearDataChangeBodyData } from './project';

export function updateActivedScreen(manager: DataChangeManager, activation: ScreenActivation): void {
  const { activatedScreen, panelAllLayers, layersNumber = manager.state.layersNumber } = activation;
  if (panelAllLayers?.length) replaceLayers(manager, panelAllLayers);
  manager.state.layersNumber = layersNumber;
  manager.state.activeScreen = activatedScreen && {
    uid: activatedScreen.guid,
    region: activatedScreen.sceneType === RegionFlag.PVW ? ActiveRegion.PVW : ActiveRegion.PGM,
  };
  changeDeviceTag(manager, activation);
  manager.startDataChange();
}

/** Takes the choice of screens that a small console has made, before the page sends the rest of what it changes. */
export function selectScreen(manager: DataChangeManager, payload: { guidList?: readonly string[] } & MiniEcho): void {
  manager.appLogger('info', `selectScreen${JSON.stringify(payload)}`);
  const selectScreenslist = [...(payload.guidList ?? [])];
  manager.model.editorModel.setState({ screenEditSelectEdit: { selectScreenslist } });
  manager.startDataChange(payload.shownBy);
}

/** Removes screens and all that is noted of them, so that a later screen with the same guid begins anew. */
export function deleteScreen(manager: DataChangeManager, uids: readonly string[]): void {
  const { state, projectId } = manager;
  for (const uid of uids) {
    state.screens.delete(uid);
    if (state.activeScreen?.uid === uid) state.activeScreen = undefined;
    if (state.emptyScreenInfo?.uid === uid) state.emptyScreenInfo = undefined;
  }
  const objects = uids.map((id) => ({ id, originId: projectId }));
  dropTemporaryBindings(state, CommandCategory.screen, objects);
  void manager.emptyBizBind(CommandCategory.screen, objects);
}

export function createEmptyScreenTag(manager: DataChangeManager, record: ReportedScreen): void {
  const originId = manager.projectId;
  const screen = toManagedScreen(record, { takesKeyPosition: true, originId });
  clearDataChangeBodyData(manager);
  manager.state.emptyScreenInfo = screen;
  manager.state.screens.set(screen.uid, screen);
  manager.startDataChange();
  if (screen.index.length === 0) return;
  manager.setTemporaryBindingData([
    { businessId: screen.uid, businessType: CommandCategory.screen, originId, positions: screen.index },
  ]);
}

export function mvrModeChangeTag(manager: DataChangeManager, payload: { allScreenList: readonly ScreenFacts[] }): void {
  const { screens } = manager.state;
  for (const { uid, type } of screens.values()) if (type === ScreenType.MVR) screens.delete(uid);
  for (const screen of payload.allScreenList) if (screen.type === ScreenType.MVR) screens.set(screen.uid, screen);
  manager.startDataChange();
}
