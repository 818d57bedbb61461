import { isEqual } from '../../../common/isEqual';
import { ConsoleKeyCode } from '../../foundation/enums/desk';
import type { OnOff } from '../../foundation/enums/screen';
import type { PanelFuncRecord } from '../../foundation/types/businessSnapshot';
import type { DataChangeManager } from '../DataChangeManager';
import type { ShowState } from '../showState';
import { rePutDataChangeTag } from './project';

export function setFuncList(manager: DataChangeManager, funcList: readonly PanelFuncRecord[]): void {
  if (isEqual(funcList, manager.state.funcList) && !manager.state.isCleared) return;
  show(manager, { funcList });
  rePutDataChangeTag(manager);
}

export function saveTag(manager: DataChangeManager, { enable }: { enable: OnOff }): void {
  show(manager, { saveEnable: enable });
}

export function lockPanelTag(manager: DataChangeManager, { enable }: { enable: OnOff }): void {
  const funcList = manager.state.funcList.map((func) =>
    func.funcId === ConsoleKeyCode.lockpanel ? { ...func, state: enable } : func,
  );
  show(manager, { funcList });
}

function show(manager: DataChangeManager, fields: Partial<ShowState>): void {
  Object.assign(manager.state, fields, { isCleared: false });
  manager.startDataChange();
}
