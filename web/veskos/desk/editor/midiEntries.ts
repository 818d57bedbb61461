// The identities under which the controls of a desk pose as a MIDI controller.
import { produce } from 'immer';
import { ControlKind } from '../../foundation/enums/desk';
import { MidiButtonType } from '../../foundation/enums/deskConfig';
import { OnOff } from '../../foundation/enums/screen';
import type { MessageId } from '../../foundation/messages/lookup';
import type { CustomConfig, MusicMidiInfo } from '../../foundation/types/deskConfig';
import type { DeskLever, KeyButton } from '../../foundation/types/deskKeys';
import { isPageKeyMode } from '../keys/definitions';

export const MIDI_MAX = 127;
export const MAX_CHANNEL = 15;
const SCRUB_WHEEL_CHANNEL = 9;

type Control = KeyButton | DeskLever;
type MidiConfig = Pick<CustomConfig, 'musicMIDIInfos'>;
export type MidiValue = MusicMidiInfo['values'][number];

/** An entry as the form has it. */
type EditedInfo = MusicMidiInfo & { isFollow?: boolean };

/** The fields that say which control an entry is about. A new entry gets its `id` only from the service. */
type Identity = Pick<MusicMidiInfo, 'deviceType' | 'deviceIndex' | 'page'>;

const isSameControl = (a: Identity) => (b: Identity) =>
  a.deviceType === b.deviceType && a.deviceIndex === b.deviceIndex && a.page === b.page;

/** Whether a control has no number left for MIDI, which counts to 127. Some areas go on for more keys than that. */
export const isExceedMaximum = (control: Control): boolean =>
  'keyIndex' in control && (control.keyIndex ?? 0) > MIDI_MAX;

const FIRST_BUTTON_TYPES = {
  [ControlKind.key]: MidiButtonType.switch,
  [ControlKind.knob]: undefined,
  [ControlKind.pushRod]: MidiButtonType.vPot,
};

function identify(control: Control, kind: ControlKind): Identity {
  if (kind !== ControlKind.key) return { deviceType: kind, deviceIndex: control.index, page: 0 };
  const { key, keyMode, pageIndex = 0 } = control as KeyButton;
  return { deviceType: kind, deviceIndex: key, page: isPageKeyMode(keyMode) ? 0 : pageIndex };
}

/**
 * Gives the first amount that a control sends. A key sends it when it goes down, and the second amount when it comes
 * up. All others move from one to the other.
 */
export function getFirstMidiValue({ deviceType, deviceIndex }: Identity): MidiValue {
  const note = Math.min(MIDI_MAX, deviceIndex);
  const isKey = deviceType === ControlKind.key;
  return { note, minVelocity: isKey ? MIDI_MAX : 0, maxVelocity: isKey ? 0 : MIDI_MAX };
}

/** Gives the entry of a control, or the one that it begins with: switched off, and with its own number as its note. */
export function findMidiInfo(control: Control, kind: ControlKind, config: MidiConfig | undefined): MusicMidiInfo {
  const identity = identify(control, kind);
  return {
    ...identity,
    channel: 0,
    open: OnOff.off,
    buttonType: FIRST_BUTTON_TYPES[kind],
    values: [getFirstMidiValue(identity)],
    ...config?.musicMIDIInfos?.find(isSameControl(identity)),
  };
}

/** Stores an entry in place of that of the same control. */
export const onMIDIChange = <Config extends MidiConfig>(
  config: Config,
  { isFollow: _ofForm, ...edited }: EditedInfo,
): Config => {
  const info = { ...edited, open: edited.open ? OnOff.on : OnOff.off };
  const { musicMIDIInfos = [] } = config;
  const place = musicMIDIInfos.findIndex(isSameControl(info));
  return { ...config, musicMIDIInfos: place < 0 ? [...musicMIDIInfos, info] : musicMIDIInfos.with(place, info) };
};

/** Names what a control reports on its channel. */
export function getEventType(channel: number | undefined): MessageId | undefined {
  if (channel === undefined) return undefined;
  if (channel < SCRUB_WHEEL_CHANNEL) return 'event-type-note';
  return channel === SCRUB_WHEEL_CHANNEL ? 'event-type-scrub-wheel' : 'event-type-fader';
}

/**
 * How a latch key tells that it is off: with the value that it sends when on, or with one that all its values share.
 */
export interface LatchEnd {
  isFollow: boolean;
  maxVelocity: number;
}

export const setMaxVelocity = (values: readonly MidiValue[], { isFollow, maxVelocity }: LatchEnd): MidiValue[] =>
  values.map((value) => ({ ...value, maxVelocity: isFollow ? value.minVelocity : maxVelocity }));

export const readLatchEnd = (values: readonly MidiValue[]): LatchEnd => ({
  isFollow: values.every(({ minVelocity, maxVelocity }) => minVelocity === maxVelocity),
  maxVelocity: values[0]?.maxVelocity ?? 0,
});

/** Adds a value to a latch key. It begins with the note of the first one. */
export function addLatchValue(info: MusicMidiInfo, { isFollow, maxVelocity }: LatchEnd): MidiValue[] {
  const { values, deviceIndex } = info;
  const note = Math.min(MIDI_MAX, values[0]?.note || deviceIndex || 0);
  return [...values, { note, minVelocity: 0, maxVelocity: isFollow ? 0 : maxVelocity }];
}

/** Gives all controls the values of the default configuration. How and where they report stays. */
export const resetMidiCommon = (config: CustomConfig, defaultConfig: MidiConfig | undefined): CustomConfig =>
  produce(config, (draft) => {
    draft.musicMIDIInfos = (draft.musicMIDIInfos ?? []).map((info) => {
      const standard = defaultConfig?.musicMIDIInfos?.find(isSameControl(info));
      if (!standard) return info;
      const { id, deviceType, deviceIndex, page } = info;
      const { channel = standard.channel, buttonType = standard.buttonType } = info;
      return { ...standard, id, deviceType, deviceIndex, page, channel, buttonType };
    });
  });
