import { isEqual } from '../../../common/isEqual';
import { ConsoleKeyCode } from '../../foundation/enums/desk';
import type { OnOff } from '../../foundation/enums/screen';
import type { PanelFuncRecord } from '../../foundation/types/businessSnapshot';
import type { SwitchEffect } from '../../foundation/types/preset';
import type { DataChangeManager } from '../DataChangeManager';
import { type DataChangeOptions, type MiniEcho, toMiniOptions } from '../dataChangeCommands';
import type { ShowState } from '../showState';
import { rePutDataChangeTag } from './project';

type Switch = { enable: OnOff } & MiniEcho;

const FOR_ALL: DataChangeOptions = { isMiniHandle: true };

export function setFuncList(manager: DataChangeManager, funcList: readonly PanelFuncRecord[]): void {
  if (isEqual(funcList, manager.state.funcList) && !manager.state.isCleared) return;
  show(manager, { funcList }, FOR_ALL);
  rePutDataChangeTag(manager);
}

export function swapTag(manager: DataChangeManager, { enable, ...echo }: Switch): void {
  show(manager, { swapEnable: enable }, toMiniOptions(echo));
}

export function loadToPgmTag(manager: DataChangeManager, payload: Switch): void {
  manager.appLogger('info', `编辑区-，加载至PGM：${JSON.stringify(payload)}`);
  show(manager, { loadToPgm: payload.enable }, toMiniOptions(payload));
}

export function saveTag(manager: DataChangeManager, { enable }: Switch): void {
  show(manager, { saveEnable: enable }, FOR_ALL);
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

function show(manager: DataChangeManager, fields: Partial<ShowState>, options?: DataChangeOptions): void {
  Object.assign(manager.state, fields, { isCleared: false });
  manager.startDataChange(options);
}
