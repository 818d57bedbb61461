import type { ConsoleKeyCode, ControlKind, KnobPushRodIndex, UiContextArea } from '../enums/desk';
import type {
  AreaCombination,
  CalibrationSensitivity,
  CompanionConsoleState,
  ConfigUseState,
  ConsoleDeviceModel,
  KeyOperationKind,
  LeverDirection,
} from '../enums/deskConfig';
import type { CommandCategory, ScreenNumber } from '../enums/keyArea';
import type { OnOff } from '../enums/screen';

export interface KeyConfig {
  /** The key's number on the panel. */
  keyCode: number;
  /** The position that the key has among the objects of its area, from 1. */
  keyIndex: number;
  pageIndex: number;
  keyMode: ConsoleKeyCode;
  /** Whether the key runs the macro `funcId`. */
  isMulKey?: boolean;
  funcId?: string;
  /** Whether the key is switched on. Only false switches it off. */
  open?: boolean;
  /** The key's look, as JSON text. */
  keyStyles?: string;
}

export interface KeyAreaConfig {
  /** The area's id, which the service gives it when it is first saved. */
  id?: number;
  areaFixId: ScreenNumber;
  areaType: CommandCategory;
  combination?: AreaCombination;
  keyList: KeyConfig[];
}

export interface KeyEventAction {
  command: number;
  preCondition?: UiContextArea;
  operation: KeyOperationKind;
  /** The duration of the press in milliseconds. */
  pressTime: number;
}

export interface KeyFunc {
  keyMode: ConsoleKeyCode;
  eventCmdList: KeyEventAction[];
  /** The state of the companion program. Only the companion key has it. */
  keyStatus?: CompanionConsoleState;
}

/** A macro. Its times are in milliseconds. */
export interface CustomFunc {
  funcId: string;
  operation: KeyOperationKind;
  pressTime: number;
  cmdList: { command: number; delayTime: number }[];
}

export interface BindEvent {
  event: number | string;
  midiPreCondition: UiContextArea;
  /** The other events of the control that count in the same place. Only the editor uses them, never the service. */
  conflictIds?: (number | string)[];
}

/** The value that one knob or fader controls. */
export interface CustomBind {
  midiType: ControlKind;
  midiIndex: KnobPushRodIndex;
  open: boolean;
  bindEventList: BindEvent[];
}

/** The MIDI settings of a control. An entry is identified by `id` and `page` together. */
export interface MusicMidiInfo {
  id?: number;
  deviceType: ControlKind;
  deviceIndex: number;
  page: number;
  channel: number;
  buttonType?: number;
  open: OnOff;
  values: { note: number; minVelocity: number; maxVelocity: number }[];
}

export interface CustomConfigEntry {
  configID: number;
  configName: string;
  isDefault: boolean;
  deviceModel: ConsoleDeviceModel;
  state?: ConfigUseState;
  /** The folder of the configuration's key pictures on the service. */
  resourceDir?: string;
}

/** A saved layout of the desk. */
export interface CustomConfig extends CustomConfigEntry {
  /** The serial number of the small console for which the page has loaded the configuration. */
  miniSn?: string;
  areaList: KeyAreaConfig[];
  keyFuncList: KeyFunc[];
  customFuncs: CustomFunc[];
  customBinds: CustomBind[];
  musicMIDIInfos: MusicMidiInfo[];
}

/** The keys of a configuration on which the objects of each project lie. */
export interface Habit {
  id: number;
  name: string;
  configId: number;
  state: ConfigUseState;
  /** Whether this is the default habit, which gives new objects a free key. In others only the operator places them. */
  defaultHabit: boolean;
}

export interface KeyPositionBinding {
  /** The id of the object: a screen's guid, the id of a layer or source, or a preset's serial. */
  businessId: string;
  businessType: CommandCategory;
  /** The type of the object: that of a source, or 1 for a preset. */
  businessDetailType: number;
  positions: number[] | null;
  habitId: number;
  /** The origin: a screen's or preset's project, a source's device, or a layer's screen, region and device. */
  originId: string;
  projectId: string;
  hide: OnOff;
  expandField?: string;
}

/** A value that a knob or fader controls at present. */
export interface MidiBindAttribute {
  unique: string;
  type: ControlKind;
  index: number;
}

export interface LeverPosition {
  /** The lever's number. 0 is the T-bar, and 1 to 8 are the faders. */
  index: number;
  mapValue: number;
  minValue: number;
  maxValue: number;
  direction: LeverDirection;
  percent: number;
}

export interface LeverTolerance {
  index: number;
  tolerance: CalibrationSensitivity;
}

export interface DiscoveredConsole {
  deviceIp: string;
  consoleModel: ConsoleDeviceModel;
}

/** The computer to which a small console belongs. An empty `uuid` means none. */
export interface MiniClientBinding {
  sn: string;
  uuid: string;
}
