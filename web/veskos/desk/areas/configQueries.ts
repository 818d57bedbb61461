// Questions about a configuration of the desk.
import { ConsoleKeyCode, ControlKind, KnobPushRodIndex } from '../../foundation/enums/desk';
import { ConsoleDeviceModel, ConsoleType } from '../../foundation/enums/deskConfig';
import { CommandCategory } from '../../foundation/enums/keyArea';
import type { CustomBind, CustomConfig, KeyConfig } from '../../foundation/types/deskConfig';
import { isPageKeyMode } from '../keys/definitions';
import { MINI_FN_AREA_ID } from '../keys/layouts';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';

/** Gives the function of a key. One with a macro may have an older function stored. */
export const modeOf = ({ isMulKey, keyMode }: KeyConfig) => (isMulKey ? ConsoleKeyCode.multipleOperations : keyMode);

/** Counts the keys with this function. Only page keys also lie in areas of objects. */
export function countKeysBoundTo(
  mode: ConsoleKeyCode | undefined,
  { areaList }: Pick<CustomConfig, 'areaList'>,
): number {
  if (!mode) return 0;
  const isMini = useConsoleConfigStore.getState().consoleType === ConsoleType.orlanmini;
  return areaList
    .filter(({ areaFixId, areaType }) => {
      if (isPageKeyMode(mode)) return true;
      return isMini ? areaFixId === MINI_FN_AREA_ID : areaType === CommandCategory.custom;
    })
    .reduce((count, { keyList }) => count + keyList.filter((key) => modeOf(key) === mode).length, 0);
}

/**
 * Lists the knobs and faders that a configuration uses, each with what it drives. The default configuration uses all.
 */
export function listControlBinds({ isDefault, customBinds }: Pick<CustomConfig, 'isDefault' | 'customBinds'>) {
  const binds = isDefault ? listUnboundControls() : (customBinds ?? []).filter(({ open }) => open);
  return binds.toSorted((a, b) => a.midiType - b.midiType || a.midiIndex - b.midiIndex);
}

/** Gives a default configuration that names no knobs and faders those of the desk. A small console has none. */
export const withAllControls = (config: CustomConfig): CustomConfig =>
  config.isDefault && config.customBinds.length === 0 && config.deviceModel !== ConsoleDeviceModel.orlanmini
    ? { ...config, customBinds: listUnboundControls() }
    : config;

const listUnboundControls = (): CustomBind[] =>
  Array.from({ length: KnobPushRodIndex.pushRod8 + 1 }, (_, midiIndex) => ({
    midiType: midiIndex < KnobPushRodIndex.pushRod1 ? ControlKind.knob : ControlKind.pushRod,
    midiIndex,
    open: true,
    bindEventList: [],
  }));
