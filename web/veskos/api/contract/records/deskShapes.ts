import type { ControlKind, KnobPushRodIndex, UiContextArea } from '../../../foundation/enums/desk';
import { ConsoleKeyCode } from '../../../foundation/enums/desk';
import type {
  AreaCombination,
  CalibrationSensitivity,
  CompanionConsoleState,
  ConfigUseState,
  ConsoleDeviceModel,
  KeyOperationKind,
  LeverDirection,
} from '../../../foundation/enums/deskConfig';
import type { KeyStateCode } from '../../../foundation/enums/deskKeys';
import type { CommandCategory, ScreenNumber } from '../../../foundation/enums/keyArea';
import type { OnOff } from '../../../foundation/enums/screen';
import type { LayerSourceType } from '../../../foundation/enums/source';
import { anything, ID, KEY_TEXT, optional, required, type Shape, shapeOf } from './shape';

const CONFIG_HEAD = {
  configID: ID,
  configName: '',
  isDefault: false,
  deviceModel: 0 as ConsoleDeviceModel,
  state: optional(0 as ConfigUseState),
  /** The folder of the configuration's key pictures on the service. */
  resourceDir: optional(''),
};

export const CONFIG_ENTRY = shapeOf(CONFIG_HEAD);

export const AREA = shapeOf({
  /** The area's id, which the service gives it when it is first saved. */
  id: optional(0),
  areaFixId: ID as Shape<ScreenNumber>,
  areaType: 0 as CommandCategory,
  combination: optional(0 as AreaCombination),
  keyList: [
    {
      /** The key's number on the panel. */
      keyCode: 0,
      /** The position that the key has among the objects of its area, from 1. */
      keyIndex: 0,
      pageIndex: 0,
      keyMode: ConsoleKeyCode.unbind,
      /** Whether the key runs the macro `funcId`. */
      isMulKey: optional(false),
      funcId: optional(''),
      /** The key's look, as JSON text. */
      keyStyles: optional(''),
      /** Whether the key is switched on. Only false switches it off. */
      open: optional(false),
    },
  ],
});

/**
 * A saved layout of the desk. One without areas would leave the desk without keys, so a configuration that does not tell
 * them is none.
 */
export const DESK_CONFIG = shapeOf({
  ...CONFIG_HEAD,
  areaList: required([AREA]),
  keyFuncList: [
    {
      keyMode: ConsoleKeyCode.unbind,
      eventCmdList: [
        {
          command: 0,
          preCondition: optional(0 as UiContextArea),
          operation: 0 as KeyOperationKind,
          /** The duration of the press in milliseconds. */
          pressTime: 0,
        },
      ],
      /** The state of the companion program. Only the companion key has it. */
      keyStatus: optional(0 as CompanionConsoleState),
    },
  ],
  /** The macros. Their times are in milliseconds. */
  customFuncs: [
    { funcId: KEY_TEXT, operation: 0 as KeyOperationKind, pressTime: 0, cmdList: [{ command: 0, delayTime: 0 }] },
  ],
  /** The value that each knob or fader controls. */
  customBinds: [
    {
      midiType: 0 as ControlKind,
      midiIndex: 0 as KnobPushRodIndex,
      open: false,
      bindEventList: [
        {
          event: anything<string | number>(),
          midiPreCondition: 0 as UiContextArea,
          /** The other events of the control that count in the same place. Only the editor uses them, never the service. */
          conflictIds: anything<(string | number)[] | undefined>(),
        },
      ],
    },
  ],
  /** The MIDI settings of the controls. An entry is identified by `id` and `page` together. */
  musicMIDIInfos: [
    {
      id: optional(0),
      deviceType: 0 as ControlKind,
      deviceIndex: 0,
      page: 0,
      channel: 0,
      buttonType: optional(0),
      open: 0 as OnOff,
      values: [{ note: 0, minVelocity: 0, maxVelocity: 0 }],
    },
  ],
  /** The serial number of the small console for which the page has loaded the configuration. */
  miniSn: anything<string | undefined>(),
});

/** The keys of a configuration on which the objects of each project lie. */
export const HABIT = shapeOf({
  id: ID,
  name: '',
  configId: 0,
  state: 0 as ConfigUseState,
  /** Whether this is the default habit, which gives new objects a free key. In others only the operator places them. */
  defaultHabit: false,
});

export const KEY_POSITIONS = shapeOf({
  /** The id of the object: a screen's guid, the id of a layer or source, or a preset's serial. */
  businessId: KEY_TEXT,
  businessType: 0 as CommandCategory,
  /** The type of the object: that of a source, or 1 for a preset. */
  businessDetailType: 0,
  positions: shapeOf([ID]) as Shape<number[] | null>,
  habitId: 0,
  /** The origin: a screen's or preset's project, a source's device, or a layer's screen, region and device. */
  originId: '',
  projectId: '',
  hide: 0 as OnOff,
  expandField: optional(''),
});

/** The state that the service reports for one desk key. The first key of the desk has the number 0. */
export const KEY_STATE = shapeOf({
  key: 0,
  state: 0 as KeyStateCode,
  /** The page that the key's area shows, from 0. */
  page: optional(0),
  text: optional(''),
  businessType: optional(0 as LayerSourceType),
  businessID: anything<string | number | undefined>(),
});

/** A value that a knob or fader controls at present. */
export const BOUND_CONTROL = shapeOf({ unique: KEY_TEXT, type: 0 as ControlKind, index: 0 });

/** The T-bar has the number 0. */
export const LEVER_POSITION = shapeOf({
  /** The lever's number. 0 is the T-bar, and 1 to 8 are the faders. */
  index: 0,
  mapValue: 0,
  minValue: 0,
  maxValue: 0,
  direction: 0 as LeverDirection,
  percent: 0,
});

/** No sensitivity is 0, so a lever without one has not told it. */
export const LEVER_TOLERANCE = shapeOf({ index: 0, tolerance: ID as Shape<CalibrationSensitivity> });

/** The computer to which a small console belongs. An empty `uuid` means none. */
export const CLIENT_BINDING = shapeOf({ sn: '', uuid: '' });
