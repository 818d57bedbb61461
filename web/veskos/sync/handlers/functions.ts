import { isEqual } from '../../../common/isEqual';
import { ConsoleKeyCode } from '../../foundation/enums/desk';
import type { OnOff } from '../../foundation/enums/screen';
import type { PanelFuncRecord } from '../../foundation/types/businessSnapshot';
import type { SwitchEffect } from '../../foundation/types/preset';
import type { DataChangeManager } from '../DataChangeManager';
import type { MiniEcho } from '../dataChangeCommands';
import type { ShowState } from '../showState';
import { rePutDataChangeTag } from './project';
import type { Reporter } from './reporter';

type Switch = { enable: OnOff } & MiniEcho;

export function setFuncList(manager: DataChangeManager, funcList: readonly PanelFuncRecord[]): void {
  if (isEqual(funcList, manager.state.funcList) && !manager.state.isCleared) return;
  show(manager, { funcList }, true);
  rePutDataChangeTag(manager);
}

export function swapTag(manager: DataChangeManager, { enable, isNotSendDataChange }: Switch): void {
  show(manager, { swapEnable: enable }, !isNotSendDataChange);
}

export function loadToPgmTag(manager: DataChangeManager, payload: Switch): void {
  manager.appLogger('info', `编辑区-，加载至PGM：${JSON.stringify(payload)}`);
  show(manager, { loadToPgm: payload.enable }, !payload.isNotSendDataChange);
}

export function saveTag(manager: DataChangeManager, { enable }: Switch): void {
  show(manager, { saveEnable: enable }, true);
}

export function effectDataTag(manager: DataChangeManager, swicthEffect: SwitchEffect): void {
  show(manager, { swicthEffect }, false);
}

export function lockPanelTag(manager: DataChangeManager, { enable }: Switch): void {
  const funcList = manager.state.funcList.map((func) =>
    func.funcId === ConsoleKeyCode.lockpanel ? { ...func, state: enable } : func,
  );
  show(manager, { funcList }, false);
}

export function renameDevcieTag(
  manager: DataChangeManager,
  body: { general: { name: string } },
  { sn }: Reporter,
): void {
  const device = manager.model.getCurrentPanelDevice();
  if (!device?.name || device.sn !== sn) return;
  manager.model.seCurrentPanelDevice({ ...device, name: body.general.name });
  manager.startDataChange();
}

function show(manager: DataChangeManager, fields: Partial<ShowState>, isMiniHandle: boolean): void {
  Object.assign(manager.state, fields, { isCleared: false });
  manager.startDataChange({ isMiniHandle });
}
