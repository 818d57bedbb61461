// What the page says about screens.
import { ActiveRegion } from '../../foundation/enums/businessSnapshot';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { CommandCategory } from '../../foundation/enums/keyArea';
import { ScreenType } from '../../foundation/enums/screen';
import type { DataChangeManager } from '../DataChangeManager';
import type { MiniEcho, ScreenActivation } from '../dataChangeCommands';
import { dropTemporaryBindings } from '../keyBindings/temporaryBindings';
import { type ReportedScreen, type ScreenFacts, toManagedScreen } from '../payload/managedScreens';
import type { ScreenOrder } from '../payload/sortPanelScreens';
import { changeDeviceTag } from './inputs';
import { replaceLayers } from './layers';
import { clearDataChangeBodyData } from './project';

export function updateActivedScreen(manager: DataChangeManager, activation: ScreenActivation): void {
  const { activatedScreen, panelAllLayers, snList } = activation;
  if (panelAllLayers?.length) replaceLayers(manager, panelAllLayers, activation.layersNumber);
  manager.state.activeScreen = activatedScreen && {
    uid: activatedScreen.guid,
    region: activatedScreen.sceneType === RegionFlag.PVW ? ActiveRegion.PVW : ActiveRegion.PGM,
  };
  manager.model.setActiveScreenSnList(snList);
  changeDeviceTag(manager, activation);
  manager.startDataChange();
}

export function selectScreen(manager: DataChangeManager, payload: { guidList?: readonly string[] } & MiniEcho): void {
  manager.appLogger('info', `selectScreen${JSON.stringify(payload)}`);
  manager.state.selectedUids = new Set(payload.guidList);
  showSelection(manager, payload.miniSn);
}

/**
 * Shows a new selection of screens. Before the first list of layers it waits, or the active screen would look as if it
 * had no layers.
 */
export function showSelection(manager: DataChangeManager, shownBy?: string): void {
  if (manager.state.hasLayerList || !manager.state.activeScreen) manager.startDataChange(shownBy);
  else {
    const text = 'selectScreen：Worker 图层未同步且存在激活屏，跳过本次 data-change，等待 activeScreen';
    manager.appLogger('info', text);
  }
}

/**
 * Removes screens and all that is noted of them, so that a later screen with the same guid begins anew. Gives the guids
 * of those that were known.
 */
export function deleteScreen(manager: DataChangeManager, uids: readonly string[]): string[] {
  const { state } = manager;
  const removed = uids.flatMap((uid) => state.screens.get(uid) ?? []);
  for (const { uid } of removed) {
    state.screens.delete(uid);
    state.selectedUids.delete(uid);
    if (state.activeScreen?.uid === uid) state.activeScreen = undefined;
    if (state.emptyScreenInfo?.uid === uid) state.emptyScreenInfo = undefined;
  }
  const objects = removed
    .filter(({ type }) => type !== ScreenType.MVR)
    .map(({ uid, originId }) => ({ id: uid, originId: originId || manager.projectId }));
  dropTemporaryBindings(state, CommandCategory.screen, objects);
  void manager.emptyBizBind(CommandCategory.screen, objects);
  return objects.map(({ id }) => id);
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

export function screenSortTag(manager: DataChangeManager, { storList }: { storList: ScreenOrder | undefined }): void {
  manager.state.orderData = storList;
  manager.startDataChange();
}

export function mvrModeChangeTag(manager: DataChangeManager, payload: { allScreenList: readonly ScreenFacts[] }): void {
  const { screens } = manager.state;
  for (const { uid, type } of screens.values()) if (type === ScreenType.MVR) screens.delete(uid);
  for (const screen of payload.allScreenList) if (screen.type === ScreenType.MVR) screens.set(screen.uid, screen);
  manager.startDataChange();
}
