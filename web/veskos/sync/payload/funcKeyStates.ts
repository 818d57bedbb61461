import { FuncKeyState } from '../../foundation/enums/businessSnapshot';
import { ConsoleKeyCode } from '../../foundation/enums/desk';
import { DeviceWorkMode } from '../../foundation/enums/device';
import { type OnOff, ScreenType } from '../../foundation/enums/screen';
import type { PanelFuncRecord } from '../../foundation/types/businessSnapshot';
import { toOnOff } from '../../foundation/utils/toOnOff';
import { hasProgrammeEdit } from '../../worker/commands/keyTargets';
import type { ManagedScreen } from './managedScreens';

interface FuncKeyFacts {
  screens: readonly ManagedScreen[];
  swapEnable: OnOff;
  saveEnable: OnOff;
  loadToPgm: OnOff;
  workMode: DeviceWorkMode | undefined;
}

/** The light of freeze, black-out and programme edit speaks of the screens on which that key would act. */
export function computeFuncKeyStates(
  funcs: readonly PanelFuncRecord[],
  { screens, swapEnable, saveEnable, loadToPgm, workMode }: FuncKeyFacts,
): PanelFuncRecord[] {
  const targets = screens.filter(
    ({ selected, isSuperScreen, type }) => selected && !isSuperScreen && type !== ScreenType.null,
  );
  const stateOf = (flag: 'pgmEdit' | 'ftb' | 'freeze', own = targets) => {
    const count = own.filter((screen) => screen[flag]).length;
    if (count === 0) return FuncKeyState.off;
    return count === own.length ? FuncKeyState.on : FuncKeyState.mixed;
  };
  const editable = targets.filter(({ type }) => hasProgrammeEdit(type));
  const states: Partial<Record<ConsoleKeyCode, number>> = {
    [ConsoleKeyCode.pgmEdit]: workMode === DeviceWorkMode.switch ? stateOf('pgmEdit', editable) : FuncKeyState.off,
    [ConsoleKeyCode.ftb]: stateOf('ftb'),
    [ConsoleKeyCode.frz]: stateOf('freeze'),
    [ConsoleKeyCode.swap]: toOnOff(swapEnable),
    [ConsoleKeyCode.save]: saveEnable,
    [ConsoleKeyCode.loadToPgm]: toOnOff(loadToPgm || workMode === DeviceWorkMode.splicer),
  };
  return funcs.map((func) => ({ ...func, state: states[func.funcId] ?? func.state }));
}

/** The language and the lock belong to the desk, not to a project. */
export const resetFuncKeys = (funcs: readonly PanelFuncRecord[]): PanelFuncRecord[] =>
  funcs.map((func) =>
    func.funcId === ConsoleKeyCode.languageChange || func.funcId === ConsoleKeyCode.lockpanel
      ? func
      : { ...func, state: FuncKeyState.off },
  );
