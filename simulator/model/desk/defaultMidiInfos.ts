import { ControlKind, KnobPushRodIndex } from '../../../web/veskos/foundation/enums/desk';
import { MidiButtonType } from '../../../web/veskos/foundation/enums/deskConfig';
import { OnOff } from '../../../web/veskos/foundation/enums/screen';
import type { KeyAreaConfig, MusicMidiInfo } from '../../../web/veskos/foundation/types/deskConfig';

const LARGEST_VALUE = 127;
const KEY_CHANNEL = 0;
/** The channel of knobs and faders, which report controllers in place of notes. */
const KNOB_CHANNEL = 9;
const LEVER_CHANNEL = 10;
/** The index of the T-bar, which counts as the lever before the first fader. */
const TBAR_INDEX = KnobPushRodIndex.pushRod1 - 1;

const toInfo = (
  deviceType: ControlKind,
  deviceIndex: number,
  { page = 0, channel, buttonType }: Pick<MusicMidiInfo, 'channel' | 'buttonType'> & { page?: number },
): MusicMidiInfo => ({
  deviceType,
  deviceIndex,
  page,
  channel,
  buttonType,
  open: OnOff.off,
  // A key sends the first value when it goes down, and the second when it comes up.
  values: [
    deviceType === ControlKind.key
      ? { note: deviceIndex, minVelocity: LARGEST_VALUE, maxVelocity: 0 }
      : { note: deviceIndex, minVelocity: 0, maxVelocity: LARGEST_VALUE },
  ],
});

/** How a desk can pose as a MIDI controller. Every control has an identity of its own and is switched off. */
export function listDefaultMidiInfos(areas: readonly KeyAreaConfig[]): MusicMidiInfo[] {
  const { knob1, pushRod1, pushRod8 } = KnobPushRodIndex;
  const keys = areas.flatMap(({ keyList }) => keyList).filter(({ keyCode }) => keyCode <= LARGEST_VALUE);
  const run = (first: number, last: number) => Array.from({ length: last - first + 1 }, (_, offset) => first + offset);
  return [
    ...keys.map(({ keyCode, pageIndex: page }) =>
      toInfo(ControlKind.key, keyCode, { page, channel: KEY_CHANNEL, buttonType: MidiButtonType.switch }),
    ),
    ...run(knob1, pushRod1 - 1).map((index) => toInfo(ControlKind.knob, index, { channel: KNOB_CHANNEL })),
    ...run(TBAR_INDEX, pushRod8).map((index) =>
      toInfo(ControlKind.pushRod, index, { channel: LEVER_CHANNEL, buttonType: MidiButtonType.vPot }),
    ),
  ];
}
