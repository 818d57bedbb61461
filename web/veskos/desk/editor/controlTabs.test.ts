// The rules behind the tabs of a knob or fader, and of the MIDI identity of any control.
import { expect, test } from 'vitest';
import { createDefaultLayout } from '../../../../simulator/model/desk/defaultLayouts';
import { ControlKind, UiContextArea as Place } from '../../foundation/enums/desk';
import { ConsoleDeviceModel, MidiButtonType } from '../../foundation/enums/deskConfig';
import type { CustomConfig, MusicMidiInfo } from '../../foundation/types/deskConfig';
import type { KeyButton } from '../../foundation/types/deskKeys';
import { bindControl } from './controlEdits';
import { onRemoveCustomBind, resetEventAttr, toggleOpen, updateCustomBindAttr } from './controlEvents';
import { findCustomBind } from './deskControls';
import * as midi from './midiEntries';

const deviceModel = ConsoleDeviceModel.orlan;
const { areaList, customBinds = [], musicMIDIInfos = [] } = createDefaultLayout(deviceModel);
/**
 * The tests share this object. The edits of knobs and faders go through Immer, which returns a new
 * configuration and leaves this one as it was. As `isDefault` is false, a reset frees a control
 * unless a test says otherwise.
 */
const CONFIG: CustomConfig = {
  configID: 5,
  configName: 'Show',
  isDefault: false,
  deviceModel,
  areaList,
  customBinds,
  musicMIDIInfos,
  keyFuncList: [],
  customFuncs: [],
};
/**
 * Names the same fader as `bindFader` and `conflictsOf` do with their index 4, so the three have
 * to change together.
 */
const FADER = { midiType: ControlKind.pushRod, midiIndex: 4 };

/**
 * Only `id` and `midiPreCondition` count for `bindControl`. The mode and the name are there to
 * satisfy the type.
 */
const bindFader = (config: CustomConfig, id: number, midiPreCondition: Place) =>
  bindControl(config, { id, keyMode: id, name: '', midiPreCondition }, { index: 4 }, ControlKind.pushRod);
/**
 * An empty list and undefined mean different paths: binding always writes a list, even an empty
 * one, while the later edits delete the field when there is nothing to tell.
 */
const conflictsOf = (config: CustomConfig) =>
  findCustomBind(4, ControlKind.pushRod, config)?.bindEventList.map(({ conflictIds }) => conflictIds);

test('a function conflicts with one whose place it covers, until one of them goes or gets another place', () => {
  // Only the function that is added gets the mark. So 410 names 460, while 460 keeps the empty
  // list from when it was alone.
  const config = bindFader(bindFader(CONFIG, 460, Place.layerAttrEffect), 410, Place.layer);
  expect(conflictsOf(config)).toEqual([[], [460]]);
  expect(conflictsOf(onRemoveCustomBind(config, FADER, 0))).toEqual([undefined]);

  // The edit first deletes the marks of both functions, then computes that of the moved one alone.
  // It finds no conflict, so neither has the field.
  const moved = updateCustomBindAttr(config, FADER, 1, 'midiPreCondition', Place.layerAttrBase);
  expect(conflictsOf(moved)).toEqual([undefined, undefined]);
  // Now the first function is the one that changes, so the mark is on 460 and names 410.
  expect(conflictsOf(updateCustomBindAttr(moved, FADER, 0, 'midiPreCondition', Place.edit))).toEqual([
    [410],
    undefined,
  ]);
});

test('a control that the configuration has not known gets its function too', () => {
  const config = bindFader({ ...CONFIG, customBinds: [] }, 460, Place.layerAttrEffect);
  expect(config.customBinds).toMatchObject([{ ...FADER, open: true, bindEventList: [{ event: 460 }] }]);
});

test('a reset frees a control and switches it on; in the default configuration it gets its first functions back', () => {
  // Starts with a function bound and the fader switched off, so that a reset has both to undo.
  const config = toggleOpen(bindFader(CONFIG, 460, Place.layerAttrEffect), FADER, false);
  const read = (isDefault: boolean) =>
    findCustomBind(4, ControlKind.pushRod, resetEventAttr({ ...config, isDefault }, FADER, CONFIG));
  expect(read(false)).toMatchObject({ open: true, bindEventList: [] });
  // `CONFIG` itself has no function on this fader, as the two entries in the first test show. So
  // 303 comes from what `listDefaultBinds` adds.
  expect(read(true)?.bindEventList.map(({ event }) => event)).toContain(303);
});

const key = { key: 42, index: 11, keyIndex: 11, pageIndex: 1, areaFixId: 2 } as KeyButton;

test('new entries of several controls stand side by side, without what belongs to the form', () => {
  const found = midi.findMidiInfo(key, ControlKind.key, CONFIG);
  expect(found).toMatchObject({ deviceIndex: 42, page: 1, channel: 0, open: 0, values: [{ note: 42 }] });
  // The note stops at 127, though the key has the number 200.
  expect(midi.findMidiInfo({ ...key, key: 200 }, ControlKind.key, CONFIG).values[0]?.note).toBe(127);

  const edited = { ...found, open: true as unknown as 1, isFollow: true };
  const other = midi.findMidiInfo({ ...key, key: 43 }, ControlKind.key, CONFIG);
  // The third call has the identity of the first, so it replaces that entry in its place instead
  // of adding a third. `isFollow` must not be left over from the first call.
  const config = midi.onMIDIChange(midi.onMIDIChange(midi.onMIDIChange(CONFIG, edited), other), {
    ...found,
    channel: 3,
    open: 1,
  });
  expect(config.musicMIDIInfos.slice(musicMIDIInfos.length)).toEqual([{ ...found, channel: 3, open: 1 }, other]);
});

test('a control beyond the numbers of MIDI has no identity, and the channel says what the others report', () => {
  // What counts is `keyIndex`, not `key`: 127 is the last that fits.
  expect([127, 128].map((keyIndex) => midi.isExceedMaximum({ ...key, keyIndex }))).toEqual([false, true]);
  expect([undefined, 8, 9, 10].map(midi.getEventType)).toEqual([
    ...[undefined, 'event-type-note'],
    ...['event-type-scrub-wheel', 'event-type-fader'],
  ]);
});

test('a latch key says that it is off by each value itself, or by one for all', () => {
  const values = [
    { note: 60, minVelocity: 1, maxVelocity: 9 },
    { note: 61, minVelocity: 2, maxVelocity: 9 },
  ];
  // Following takes each `minVelocity` and ignores the 5. Otherwise the 5 goes into all values.
  const offs = (end: midi.LatchEnd) => midi.setMaxVelocity(values, end).map(({ maxVelocity }) => maxVelocity);
  expect(offs({ isFollow: true, maxVelocity: 5 })).toEqual([1, 2]);
  expect(offs({ isFollow: false, maxVelocity: 5 })).toEqual([5, 5]);
  expect(midi.readLatchEnd(values)).toEqual({ isFollow: false, maxVelocity: 9 });

  const info: MusicMidiInfo = { ...midi.findMidiInfo(key, ControlKind.key, CONFIG), values };
  // The new value takes its note from the first one, 60, or from the key, 42, when the list is
  // empty. Since it follows, its `maxVelocity` equals its `minVelocity` of 0, not the 9.
  const add = (own: typeof values) => midi.addLatchValue({ ...info, values: own }, { isFollow: true, maxVelocity: 9 });
  expect([add(values).at(-1), add([])]).toEqual([
    { note: 60, minVelocity: 0, maxVelocity: 0 },
    [{ note: 42, minVelocity: 0, maxVelocity: 0 }],
  ]);
});

test('a reset gives all controls their first values, and leaves how they report', () => {
  const [first, second] = musicMIDIInfos as [MusicMidiInfo, MusicMidiInfo];
  // Differs from the default entry in its id, channel and button type, yet must still be matched
  // with it and keep all three.
  const own = { ...first, id: 9, channel: 7, buttonType: MidiButtonType.latch, values: [] };
  // No default entry has this page, so the reset has to leave it alone, even with its empty
  // values.
  const stranger = { ...second, page: 5, values: [] };
  const reset = midi.resetMidiCommon({ ...CONFIG, musicMIDIInfos: [own, stranger] }, CONFIG);
  expect(reset.musicMIDIInfos).toEqual([{ ...own, values: first.values }, stranger]);
});
