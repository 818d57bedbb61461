// The fields of the MIDI tab, as sections.

import { section } from '../../device/settings/section';
import { ControlKind } from '../../foundation/enums/desk';
import { MidiButtonType } from '../../foundation/enums/deskConfig';
import type { MessageId } from '../../foundation/messages/lookup';
import type { MusicMidiInfo } from '../../foundation/types/deskConfig';
import type { DeskLever, KeyButton } from '../../foundation/types/deskKeys';
import { draftSetting } from './draftSetting';
import { findMidiInfo, getFirstMidiValue, MAX_CHANNEL, MIDI_MAX, type MidiValue, onMIDIChange } from './midiEntries';

/** A control of the desk. A knob and the T-bar may have the same number, so the kind tells them apart. */
export interface MidiControl {
  control: KeyButton | DeskLever;
  kind: ControlKind;
}

/** One of the values between which a latch key changes. Every other control has only the first. */
export interface ValueOfControl extends MidiControl {
  place: number;
}

export function nameMidiControl({ control, kind }: MidiControl): string {
  const { deviceIndex, page } = findMidiInfo(control, kind, undefined);
  return `${kind}/${deviceIndex}/${page}`;
}

export const midiInfoSetting = draftSetting<MidiControl, MusicMidiInfo>({
  nameOf: nameMidiControl,
  read: (config, { control, kind }) => findMidiInfo(control, kind, config),
  write: (config, _control, info) => onMIDIChange(config, info),
});

const BUTTON_TYPES: Record<ControlKind, { value: MidiButtonType; labelId: MessageId }[]> = {
  [ControlKind.key]: [
    { value: MidiButtonType.switch, labelId: 'switch' },
    { value: MidiButtonType.latch, labelId: 'latch' },
  ],
  [ControlKind.knob]: [],
  [ControlKind.pushRod]: [
    { value: MidiButtonType.vPot, labelId: 'v-pot' },
    { value: MidiButtonType.scrubWheel, labelId: 'scrub-wheel' },
  ],
};

export const midiSection = section<MidiControl, MusicMidiInfo>({
  titleId: 'event-setting',
  setting: midiInfoSetting,
  switchPath: 'open',
  fields: [
    { kind: 'number', path: 'channel', labelId: 'channel', range: () => ({ min: 0, max: MAX_CHANNEL }) },
    {
      kind: 'select',
      path: 'buttonType',
      labelId: 'button-type',
      isOffered: (_, { kind }) => BUTTON_TYPES[kind].length > 0,
      options: ({ kind }) => BUTTON_TYPES[kind],
    },
  ],
});

/** The section for the T-bar. It is the only one there, so its title says what it is about. */
export const tBarMidiSection = { ...midiSection, titleId: 'common-midi-management' } as const;

export const isLatch = ({ buttonType }: MusicMidiInfo) => buttonType === MidiButtonType.latch;

const valueSetting = draftSetting<ValueOfControl, MidiValue>({
  nameOf: (value) => `${nameMidiControl(value)}/${value.place}`,
  read(config, { control, kind, place }) {
    const info = findMidiInfo(control, kind, config);
    return info.values[place] ?? getFirstMidiValue(info);
  },
  write(config, { control, kind, place }, value) {
    const info = findMidiInfo(control, kind, config);
    return onMIDIChange(config, { ...info, values: isLatch(info) ? info.values.with(place, value) : [value] });
  },
  findObstacle: (value) => (midiInfoSetting.read(value).open ? undefined : 'form.switchedOff'),
});

const range = () => ({ min: 0, max: MIDI_MAX });
const isKey = (_: MidiValue, { kind }: MidiControl) => kind === ControlKind.key;
const isNoKey = (_: MidiValue, { kind }: MidiControl) => kind !== ControlKind.key;

export const valueSection = section<ValueOfControl, MidiValue>({
  titleId: 'value',
  setting: valueSetting,
  fields: [
    { kind: 'number', path: 'note', labelId: 'note', range },
    { kind: 'number', path: 'minVelocity', labelId: 'midi-value-on', range, isOffered: isKey },
    { kind: 'number', path: 'maxVelocity', labelId: 'midi-value-off', range, isOffered: isKey },
    { kind: 'number', path: 'minVelocity', labelId: 'midi-value-from', range, isOffered: isNoKey },
    { kind: 'number', path: 'maxVelocity', labelId: 'midi-value-to', range, isOffered: isNoKey },
  ],
});

/**
 * The section for a value of a latch key. It lacks the field for how the key tells that it is off, because all values
 * share that.
 */
export const latchValueSection = { ...valueSection, fields: valueSection.fields.slice(0, 2) };
