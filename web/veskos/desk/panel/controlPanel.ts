// The shared parts of the pictures of knobs and of faders.
import { ControlKind, KnobPushRodIndex } from '../../foundation/enums/desk';
import type { DeskUseType } from '../../foundation/enums/deskConfig';
import type { MidiBindAttribute } from '../../foundation/types/deskConfig';
import type { DeskLever } from '../../foundation/types/deskKeys';
import { MIDI_FUNCTION_TABLE } from '../../sync/binding/midiFunctions';
import type { ItemDrops } from './itemDrag';

export interface ControlPanelProps {
  /** Whether the numbers of the controls are shown. */
  isShowOrder?: boolean;
  /** The values that the controls move at present. */
  bindings?: readonly MidiBindAttribute[];
  useType: DeskUseType;
  /** The colour of each control's light. */
  lightColor?: readonly ControlLight[];
  /** Whether movements are sent to the service. Without it the controls can be moved, and nobody is told. */
  isSend?: boolean;
  /** The choice on a page that lays the controls out. They are then chosen and never moved. */
  choice?: ControlChoice;
}

export interface ControlChoice extends ItemDrops<DeskLever> {
  /** The controls that have functions. */
  boundIndices: readonly number[];
  selectedIndex: number | undefined;
  onSelect(control: DeskLever): void;
}

export interface ControlLight {
  type: ControlKind;
  index: KnobPushRodIndex;
  color?: string;
}

export interface ControlOnPanel {
  index: KnobPushRodIndex;
  /** The number that is printed on the desk, from 1. */
  number: number;
  binding: MidiBindAttribute | undefined;
  /** The message id of the field that the control moves. */
  fieldId: string | undefined;
  color: string | undefined;
}

const FIRST = { [ControlKind.knob]: KnobPushRodIndex.knob1, [ControlKind.pushRod]: KnobPushRodIndex.pushRod1 };
const COUNT = { [ControlKind.knob]: 4, [ControlKind.pushRod]: 8 };

export function listPanelControls(
  kind: ControlKind.knob | ControlKind.pushRod,
  { bindings = [], lightColor = [] }: Pick<ControlPanelProps, 'bindings' | 'lightColor'>,
): ControlOnPanel[] {
  return Array.from({ length: COUNT[kind] }, (_, place) => {
    const index: KnobPushRodIndex = FIRST[kind] + place;
    // A knob and the T-bar share a number, so only the kind tells them apart.
    const isThis = (control: { type: ControlKind; index: number }) => control.type === kind && control.index === index;
    const binding = bindings.find(isThis);
    return {
      index,
      number: place + 1,
      binding,
      fieldId: Object.values(MIDI_FUNCTION_TABLE).find(({ unique }) => unique === binding?.unique)?.title,
      color: lightColor.find(isThis)?.color,
    };
  });
}
