import { isEqual } from '../../../common/isEqual';
import { ConsoleKeyCode } from '../../foundation/enums/desk';
import type { OnOff } from '../../foundation/enums/screen';
import type { PanelFuncRecord } from '../../foundation/types/businessSnapshot';
import type { SwitchEffect } from '../../foundation/types/preset';
import type { DeviceStatus } from '../../worker/protocol';
import type { DataChangeManager } from '../DataChangeManager';
import type { MiniEcho } from '../dataChangeCommands';
import type { ShowState } from '../showState';
import { rePutDataChangeTag } from './project';

type Switch = { enable: OnOff } & MiniEcho;

export function setFuncList(manager: DataChangeManager, funcList: readonly PanelFuncRecord[]): void {
  if (isEqual(funcList, manager.state.funcList) && !manager.state.isCleared) return;
  show(manager, { funcList });
  rePutDataChangeTag(manager);
}

export function swapTag(manager: DataChangeManager, { enable, shownBy }: Switch): void {
  show(manager, { swapEnable: enable }, shownBy);
}

export function loadToPgmTag(manager: DataChangeManager, payload: Switch): void {
  manager.appLogger('info', `编辑区-，加载至PGM：${JSON.stringify(payload)}`);
  show(manager, { loadToPgm: payload.enable }, payload.shownBy);
}

export function saveTag(manager: DataChangeManager, { enable }: Switch): void {
  show(manager, { saveEnable: enable });
}

export function effectDataTag(manager: DataChangeManager, swicthEffect: SwitchEffect): void {
  show(manager, { swicthEffect });
}

export function lockPanelTag(manager: DataChangeManager, { enable }: Switch): void {
  const funcList = manager.state.funcList.map((func) =>
    func.funcId === ConsoleKeyCode.lockpanel ? { ...func, state: enable } : func,
  );
  show(manager, { funcList });
}

function show(manager: DataChangeManager, fields: Partial<ShowState>, shownBy?: DeviceStatus): void {
  Object.assign(manager.state, fields, { isCleared: false });
  manager.startDataChange(shownBy);
}
