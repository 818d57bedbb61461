/*
 * Works out the lights of the desk's function keys from the selected screens and from settings
 * that hold for all of them. The screens are narrowed to those a key can act on, their switches
 * are read as one common state, and the result is laid over the given records by key code. A
 * separate reset turns the keys off when their states no longer apply. Both return new lists and
 * leave the given records as they are.
 */
import { readLight } from '../../device/screenRules/commonState';
import { FuncKeyState } from '../../foundation/enums/businessSnapshot';
import { ConsoleKeyCode } from '../../foundation/enums/desk';
import { DeviceWorkMode } from '../../foundation/enums/device';
import { MixedSwitchState } from '../../foundation/enums/editor';
import { type OnOff, ScreenType } from '../../foundation/enums/screen';
import type { PanelFuncRecord } from '../../foundation/types/businessSnapshot';
import { toOnOff } from '../../foundation/utils/toOnOff';
import { hasProgrammeEdit } from '../../worker/commands/keyTargets';
import type { ManagedScreen } from './managedScreens';

const KEY_STATES = {
  [MixedSwitchState.unopen]: FuncKeyState.off,
  [MixedSwitchState.opened]: FuncKeyState.on,
  [MixedSwitchState.mix]: FuncKeyState.mixed,
} as const;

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
  // Screens without programme edit are left out, so that they have no say in the light of that
  // key.
  const editable = targets.filter(({ type }) => hasProgrammeEdit(type));
  // Keys without an entry keep their state. Programme edit is lit in switch mode only, and load to
  // programme is always on in splicer mode, whatever its setting.
  const states: Partial<Record<ConsoleKeyCode, number>> = {
    [ConsoleKeyCode.pgmEdit]:
      workMode === DeviceWorkMode.switch ? KEY_STATES[readLight(editable, ({ pgmEdit }) => pgmEdit)] : FuncKeyState.off,
    [ConsoleKeyCode.ftb]: KEY_STATES[readLight(targets, ({ ftb }) => ftb.enable)],
    [ConsoleKeyCode.frz]: KEY_STATES[readLight(targets, ({ freeze }) => freeze)],
    [ConsoleKeyCode.swap]: toOnOff(swapEnable),
    [ConsoleKeyCode.save]: saveEnable,
    [ConsoleKeyCode.loadToPgm]: toOnOff(loadToPgm || workMode === DeviceWorkMode.splicer),
  };
  // With `??` a computed state of zero still replaces the old one.
  return funcs.map((func) => ({ ...func, state: states[func.funcId] ?? func.state }));
}

/** The language and the lock belong to the desk, not to a project. */
export const resetFuncKeys = (funcs: readonly PanelFuncRecord[]): PanelFuncRecord[] =>
  funcs.map((func) =>
    func.funcId === ConsoleKeyCode.languageChange || func.funcId === ConsoleKeyCode.lockpanel
      ? func
      : { ...func, state: FuncKeyState.off },
  );
