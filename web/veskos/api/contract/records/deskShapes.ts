import { ConsoleKeyCode } from '../../../foundation/enums/desk';
import type {
  CustomConfig,
  CustomConfigEntry,
  Habit,
  KeyAreaConfig,
  KeyPositionBinding,
  LeverPosition,
  LeverTolerance,
  MidiBindAttribute,
  MiniClientBinding,
} from '../../../foundation/types/deskConfig';
import type { KeyBizState } from '../../../foundation/types/deskKeys';
import { ANYTHING, ID, KEY_TEXT, optional, required, shapeOf } from './shape';

const CONFIG_HEAD = {
  ...{ configID: ID, configName: '', isDefault: false, deviceModel: 0 },
  ...{ state: optional<number>(0), resourceDir: optional<string>('') },
};

export const CONFIG_ENTRY = shapeOf<CustomConfigEntry>(CONFIG_HEAD);

const AREA = shapeOf<KeyAreaConfig>({
  ...{ id: optional<number>(0), areaFixId: ID, areaType: 0, combination: optional<number>(0) },
  keyList: [
    {
      ...{ keyCode: 0, keyIndex: 0, pageIndex: 0, keyMode: ConsoleKeyCode.unbind },
      ...{ isMulKey: optional(false), funcId: optional<string>(''), keyStyles: optional<string>('') },
      // A key is on unless this is false.
      open: optional(false),
    },
  ],
});

/** A desk without areas would have no keys, so a configuration that does not tell them is none. */
export const DESK_CONFIG = shapeOf<CustomConfig>({
  ...CONFIG_HEAD,
  areaList: required<KeyAreaConfig[]>([AREA]),
  keyFuncList: [
    {
      keyMode: ConsoleKeyCode.unbind,
      eventCmdList: [{ command: 0, preCondition: optional<number>(0), operation: 0, pressTime: 0 }],
      keyStatus: optional<number>(0),
    },
  ],
  customFuncs: [{ funcId: KEY_TEXT, operation: 0, pressTime: 0, cmdList: [{ command: 0, delayTime: 0 }] }],
  customBinds: [{ midiType: 0, midiIndex: 0, open: false, bindEventList: [{ event: ANYTHING, midiPreCondition: 0 }] }],
  musicMIDIInfos: [
    {
      ...{ id: optional<number>(0), deviceType: 0, deviceIndex: 0, page: 0, channel: 0 },
      ...{ buttonType: optional<number>(0), open: 0, values: [{ note: 0, minVelocity: 0, maxVelocity: 0 }] },
    },
  ],
});

export const HABIT = shapeOf<Habit>({ id: ID, name: '', configId: 0, state: 0, defaultHabit: false });

export const KEY_POSITIONS = shapeOf<KeyPositionBinding>({
  ...{ businessId: KEY_TEXT, businessType: 0, businessDetailType: 0, positions: [ID], habitId: 0 },
  ...{ originId: '', projectId: '', hide: 0, expandField: optional<string>('') },
});

/** The state of a key. The first key of the desk has the number 0. */
export const KEY_STATE = shapeOf<KeyBizState>({
  ...{ key: 0, state: 0, page: optional<number>(0), text: optional<string>(''), businessType: optional<number>(0) },
});

export const BOUND_CONTROL = shapeOf<MidiBindAttribute>({ unique: KEY_TEXT, type: 0, index: 0 });

/** The T-bar has the number 0. */
export const LEVER_POSITION = shapeOf<LeverPosition>({
  ...{ index: 0, mapValue: 0, minValue: 0, maxValue: 0, direction: 0, percent: 0 },
});

/** No sensitivity is 0, so a lever without one has not told it. */
export const LEVER_TOLERANCE = shapeOf<LeverTolerance>({ index: 0, tolerance: ID });

export const CLIENT_BINDING = shapeOf<MiniClientBinding>({ sn: '', uuid: '' });
