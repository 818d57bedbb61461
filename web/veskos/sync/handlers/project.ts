import { isOutsideShow } from '../../foundation/config/routes';
import type { DataChangeManager } from '../DataChangeManager';
import { getOriginScreenUid } from '../keyBindings/layerOriginId';
import { dropTemporaryLayerBindings } from '../keyBindings/temporaryBindings';
import { resetFuncKeys } from '../payload/funcKeyStates';
import { createProjectState } from '../showState';

export function clearPanelBusinessData(manager: DataChangeManager): void {
  const { model, state } = manager;
  const wasLit = model.panelModel !== undefined || !state.isCleared;
  model.panelModel = undefined;
  Object.assign(state, createProjectState(), { funcList: resetFuncKeys(state.funcList) });
  if (wasLit) manager.sender.replaceClosedProject();
  else manager.startDataChange();
}

/** Forgets what the desk was sent, so that the next snapshot goes out even if it equals the last one. */
export function clearDataChangeBodyData({ model, state, sender }: DataChangeManager): void {
  const { selectScreenslist } = model.getEditorModel().screenEditSelectEdit;
  dropTemporaryLayerBindings(state, ({ originId }) => selectScreenslist.includes(getOriginScreenUid(originId)));
  sender.forget();
}

export function rePutDataChangeTag(manager: DataChangeManager): void {
  clearDataChangeBodyData(manager);
  manager.orlanminiHandler.clearMiniDedupCache();
  manager.startDataChange();
}

/** Notes the page's route, also while there is no desk: one that comes later must find the true one. */
export function setIsClearConsoleData(manager: DataChangeManager, route: string | undefined): void {
  const { model, appLogger } = manager;
  appLogger('info', `路由切换dataChange下发，当前路由：${JSON.stringify(route ?? '')}`);
  if (!route || route === model.currentRoute) return;
  const wasBlocked = isOutsideShow(model.currentRoute);
  model.currentRoute = route;

  if (isOutsideShow(route)) {
    clearDataChangeBodyData(manager);
    manager.sender.darkenDesk();
    appLogger('info', `dataChange下发被阻止，当前路由：${JSON.stringify(route)}`);
  } else if (wasBlocked) {
    appLogger('info', `dataChange下发回归正常，当前路由：${JSON.stringify(route)}`);
    manager.startDataChange();
  }
}
