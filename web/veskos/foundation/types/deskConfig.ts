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
  /** The business position that it stands for, from 1. */
  keyIndex: number;
  pageIndex: number;
  keyMode: ConsoleKeyCode;
  /** The key runs the macro `funcId`. */
  isMulKey?: boolean;
  funcId?: string;
  /** Only false switches the key off. */
  open?: boolean;
  /** The key's look, as JSON text. */
  keyStyles?: string;
}

export interface KeyAreaConfig {
  /** Given by the service when the area is first saved. */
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
  /** In milliseconds. */
  pressTime: number;
}

export interface KeyFunc {
  keyMode: ConsoleKeyCode;
  eventCmdList: KeyEventAction[];
  /** Only of the companion key. */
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
  /** Set by the editor: the other events of the control that count in the same place. The service never gets it. */
  conflictIds?: (number | string)[];
}

/** What one knob or fader drives. */
export interface CustomBind {
  midiType: ControlKind;
  midiIndex: KnobPushRodIndex;
  open: boolean;
  bindEventList: BindEvent[];
}

/** The MIDI identity of a control. An entry is known by `id` and `page` together. */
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
  /** The folder of its key pictures on the service. */
  resourceDir?: string;
}

/** A saved layout of the desk. */
export interface CustomConfig extends CustomConfigEntry {
  /** Set by the page: the small console that it was loaded for. */
  miniSn?: string;
  areaList: KeyAreaConfig[];
  keyFuncList: KeyFunc[];
  customFuncs: CustomFunc[];
  customBinds: CustomBind[];
  musicMIDIInfos: MusicMidiInfo[];
}

/** Says, for each project, on which keys of a configuration its objects lie. */
export interface Habit {
  id: number;
  name: string;
  configId: number;
  state: ConfigUseState;
  /** The default habit gives new objects a free key. Another one is laid out by the operator alone. */
  defaultHabit: boolean;
}

export interface KeyPositionBinding {
  /** A screen's guid, the id of a layer or source, or a preset's serial. */
  businessId: string;
  businessType: CommandCategory;
  /** The type of a source; 1 for a preset. */
  businessDetailType: number;
  positions: number[] | null;
  habitId: number;
  /** The project of a screen or preset, the device of a source, or a layer's screen, region and device. */
  originId: string;
  projectId: string;
  hide: OnOff;
  expandField?: string;
}

/** A value that a knob or fader moves at present. */
export interface MidiBindAttribute {
  unique: string;
  type: ControlKind;
  index: number;
}

export interface LeverPosition {
  /** 0 is the T-bar, 1 to 8 are the faders. */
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

/** The computer that a small console works for. An empty `uuid` is none. */
export interface MiniClientBinding {
  sn: string;
  uuid: string;
}
