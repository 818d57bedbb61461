/*
 * Gives names to the records of a desk's configuration. Apart from `DiscoveredConsole`, they are
 * derived with `Of` from the contract's shapes, so a change to a shape reaches them without an
 * edit here. Parts of a configuration are picked out of `CustomConfig` by indexed access, and a
 * single key out of `KeyAreaConfig`.
 */
import type {
  AREA,
  BOUND_CONTROL,
  CLIENT_BINDING,
  CONFIG_ENTRY,
  DESK_CONFIG,
  HABIT,
  KEY_POSITIONS,
  LEVER_POSITION,
  LEVER_TOLERANCE,
} from '../../api/contract/records/deskShapes';
import type { Of } from '../../api/contract/records/shape';
import type { ConsoleDeviceModel } from '../enums/deskConfig';

export type KeyConfig = KeyAreaConfig['keyList'][number];
export type KeyAreaConfig = Of<typeof AREA>;
/**
 * One command of one event: the type steps through two nested lists, so renaming either in the
 * shape stops this line from compiling.
 */
export type KeyEventAction = CustomConfig['keyFuncList'][number]['eventCmdList'][number];
export type KeyFunc = CustomConfig['keyFuncList'][number];
export type CustomFunc = CustomConfig['customFuncs'][number];
export type BindEvent = CustomConfig['customBinds'][number]['bindEventList'][number];
export type CustomBind = CustomConfig['customBinds'][number];
export type MusicMidiInfo = CustomConfig['musicMIDIInfos'][number];
export type CustomConfigEntry = Of<typeof CONFIG_ENTRY>;
export type CustomConfig = Of<typeof DESK_CONFIG>;
export type Habit = Of<typeof HABIT>;
export type KeyPositionBinding = Of<typeof KEY_POSITIONS>;
export type MidiBindAttribute = Of<typeof BOUND_CONTROL>;
export type LeverPosition = Of<typeof LEVER_POSITION>;
export type LeverTolerance = Of<typeof LEVER_TOLERANCE>;

export interface DiscoveredConsole {
  deviceIp: string;
  consoleModel: ConsoleDeviceModel;
}

export type MiniClientBinding = Of<typeof CLIENT_BINDING>;
