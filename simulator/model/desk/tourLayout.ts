import { FuncCommandCode } from '../../../web/veskos/foundation/enums/commands';
import {
  ControlKind,
  ConsoleKeyCode as Key,
  KnobPushRodIndex,
  UiContextArea,
} from '../../../web/veskos/foundation/enums/desk';
import {
  CompanionConsoleState,
  type ConsoleDeviceModel,
  KeyOperationKind,
  MidiButtonType,
} from '../../../web/veskos/foundation/enums/deskConfig';
import { OnOff } from '../../../web/veskos/foundation/enums/screen';
import type { CustomConfig, KeyConfig } from '../../../web/veskos/foundation/types/deskConfig';
import type { Files } from '../machine';
import { keepPainting } from '../pictures/imaging/keepPainting';
import { createDefaultLayout, type DeskLayout } from './defaultLayouts';

const PICTURE_SIZE = { width: 96, height: 96 };
const MACRO_ID = 'tour-blackout';

/** The codes of the values in the console's table of functions for knobs and faders. */
const LAYER_OPACITY = 464;
const INPUT_CONTRAST = 102;

/** The default layout with one of each thing that an operator can change on it. */
export function createTourLayout(model: ConsoleDeviceModel, files: Files): DeskLayout {
  const layout = createDefaultLayout(model);
  const keys = layout.areaList.flatMap(({ keyList }) => keyList);
  const change = (mode: Key, changes: Partial<KeyConfig>) =>
    Object.assign(keys.find(({ keyMode }) => keyMode === mode) ?? {}, changes);

  const picture = keepPainting(files, PICTURE_SIZE, 'emblem');
  change(Key.matchPGM, {
    keyMode: Key.multipleOperations,
    isMulKey: true,
    funcId: MACRO_ID,
    keyStyles: JSON.stringify({ title: 'Blackout', backgroundColor: '#8a1c1c' }),
  });
  change(Key.swap, { keyStyles: JSON.stringify({ title: 'Swap', backgroundImage: picture }) });
  change(Key.del, { open: false });
  const latch = keys.find(({ keyMode }) => keyMode === Key.frz);

  return {
    ...layout,
    keyFuncList: layout.keyFuncList?.map((func) =>
      func.keyMode === Key.companionPlugin ? { ...func, keyStatus: CompanionConsoleState.open } : func,
    ),
    customFuncs: [
      {
        funcId: MACRO_ID,
        operation: KeyOperationKind.shortPress,
        pressTime: 300,
        cmdList: [
          { command: FuncCommandCode.screenFreeze, delayTime: 0 },
          { command: FuncCommandCode.screenFTB, delayTime: 1000 },
        ],
      },
    ],
    customBinds: (layout.customBinds ?? []).map((bind) => ({ ...bind, bindEventList: listEvents(bind.midiIndex) })),
    musicMIDIInfos: layout.musicMIDIInfos?.map((info) =>
      info.deviceType === ControlKind.key && info.deviceIndex === latch?.keyCode
        ? { ...info, buttonType: MidiButtonType.latch, open: OnOff.on, values: LATCH_VALUES }
        : info,
    ),
  };
}

const LATCH_VALUES = [
  { note: 60, minVelocity: 127, maxVelocity: 127 },
  { note: 62, minVelocity: 64, maxVelocity: 64 },
];

function listEvents(midiIndex: KnobPushRodIndex): CustomConfig['customBinds'][number]['bindEventList'] {
  if (midiIndex === KnobPushRodIndex.knob1) {
    return [{ event: INPUT_CONTRAST, midiPreCondition: UiContextArea.inputAttrEffect }];
  }
  if (midiIndex === KnobPushRodIndex.pushRod1) {
    return [{ event: LAYER_OPACITY, midiPreCondition: UiContextArea.layerAttrEffect }];
  }
  return [];
}
