/*
 * Draws the MIDI form of one control. The control and its kind pick out an entry,
 * `midiInfoSetting` reads that entry, and its contents decide between a single group of value rows
 * and the form for latch keys. Edits do not stay here. They go to the draft in
 * `CustomConfigStore`, and the changed draft renders the tab again with fresh values. Only the
 * choice of how a latch key tells that it is off is also held as local state, so that form has to
 * be mounted anew whenever the values are replaced from outside it.
 */
import { useState } from 'react';
import { useStore } from 'zustand';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { KitInputNumber } from '../../../kit/controls/numberInput';
import { SelectWithSuffix } from '../../../kit/controls/smallControls';
import { FieldRows } from '../../../kit/form/FieldRows';
import { SettingSection } from '../../../kit/form/SettingSection';
import type { Section } from '../../../kit/form/section';
import { useSection } from '../../../kit/form/useSection';
import type { MusicMidiInfo } from '../../foundation/types/deskConfig';
import { IconButton } from '../../foundation/ui/IconButton';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { CustomConfigStore } from '../stores/customConfigStore';
import { isTBarControl } from './deskControls';
import { changeDraft } from './editorActions';
import {
  addLatchValue,
  getEventType,
  isExceedMaximum,
  type LatchEnd,
  MIDI_MAX,
  type MidiValue,
  readLatchEnd,
  resetMidiCommon,
  setMaxVelocity,
} from './midiEntries';
import {
  isLatch,
  latchValueSection,
  type MidiControl,
  midiInfoSetting,
  midiSection,
  nameMidiControl,
  tBarMidiSection,
  type ValueOfControl,
  valueSection,
} from './midiSections';
import './controlTabs.css';

/** The tab that says what a key, knob, fader or the T-bar sends when the desk poses as a MIDI controller. */
export function MidiTab({ control, kind }: MidiControl) {
  const formatMessage = useFormatMessage();
  // The draft itself is used only for the check on null, but the subscription matters too: the
  // setting below is read without being handed the draft, so this is what makes the tab read it
  // again after a change.
  const draftConfig = useStore(CustomConfigStore, (state) => state.draftConfig);
  // Counts the resets only to become part of the key of `LatchForm`.
  const [resetCount, setResetCount] = useState(0);
  // Both early returns stand after the hooks, because React needs the same hooks in the same order
  // on each render. A control with `keyIndex` 127 still gets the form, one with 128 gets the note.
  if (isExceedMaximum(control))
    return <p className="tab-note">{formatMessage({ id: 'midi-setting-exceed-maximum' })}</p>;
  if (!draftConfig) return null;

  const midiControl = { control, kind };
  const info = midiInfoSetting.read(midiControl);
  // A channel without an event type gives undefined here, and the row then keeps its label with
  // nothing next to it.
  const eventTypeId = getEventType(info.channel);
  return (
    <div className="control-tab">
      <SettingSection
        section={isTBarControl(kind, control) ? tBarMidiSection : midiSection}
        things={[midiControl]}
        note={isTBarControl(kind, control) ? formatMessage({ id: 'event-setting' }) : undefined}
        above={
          <div className="fenn-field-row">
            <span className="fenn-field-label">{formatMessage({ id: 'event-type' })}</span>
            <span>{eventTypeId && formatMessage({ id: eventTypeId })}</span>
          </div>
        }
      >
        {isLatch(info) ? (
          <LatchForm key={`${nameMidiControl(midiControl)}/${resetCount}`} control={control} kind={kind} info={info} />
        ) : (
          <ValueRows section={valueSection} value={{ control, kind, place: 0 }} />
        )}
      </SettingSection>
      <KitButton
        size="small"
        disabled={!info.open}
        onClick={() => {
          // This resets the values of all controls in the draft, not just of the one shown. The
          // default configuration is fetched at the click, so the tab need not subscribe to it.
          changeDraft((config) => resetMidiCommon(config, CustomConfigStore.getState().defaultConfig));
          // Changes the key of the latch form, say from a tail of `/0` to `/1`. React then mounts
          // it anew, and its local state is read from the values after the reset. Without this it
          // would still show the old choice.
          setResetCount(resetCount + 1);
        }}
      >
        {formatMessage({ id: 'common-action-reset' })}
      </KitButton>
    </div>
  );
}

/**
 * A component of its own because `useSection` is a hook. A latch key has a varying number of
 * values, and a hook must not be called in a loop over them.
 */
function ValueRows({ section, value }: { section: Section<ValueOfControl, MidiValue>; value: ValueOfControl }) {
  return <FieldRows rows={useSection(section, [value]).rows} />;
}

/** The values that a latch key sends in turn, and how it tells that it is off. */
function LatchForm({ control, kind, info }: MidiControl & { info: MusicMidiInfo }) {
  const formatMessage = useFormatMessage();
  const { values } = info;
  // Read once, when the form is mounted. Later changes of the values do not touch it, which is why
  // the parent gives each control and each reset another key.
  const [end, setEnd] = useState(() => readLatchEnd(values));
  const disabled = !info.open;
  // Replaces the whole list of values and leaves the other fields of the entry as they are at that
  // moment.
  const store = (next: MidiValue[]) =>
    void midiInfoSetting.set([{ control, kind }], (current) => ({ ...current, values: next }));

  // Choosing `custom` at first changes only the local state. Entering 5 afterwards writes 5 as
  // `maxVelocity` into each value. Going back to `follow` writes at once, and values with a
  // `minVelocity` of 1 and 2 then end with 1 and 2. The merged `next` is used for storing, since
  // `end` keeps its old contents until the next render.
  function changeEnd(change: Partial<LatchEnd>): void {
    const next = { ...end, ...change };
    setEnd(next);
    // Until the operator has said which value is to be the common one, each end keeps its own.
    if (next.isFollow || change.maxVelocity !== undefined) store(setMaxVelocity(values, next));
  }

  return (
    <>
      {values.map((_, place) => {
        const title = `${formatMessage({ id: 'event-setting' })}${place + 1}`;
        return (
          <section key={place} className="event-card" aria-label={title}>
            <header>
              <h3>{title}</h3>
              <IconButton
                size="small"
                icon="icon-shanchu"
                label={formatMessage({ id: 'delete' })}
                disabled={disabled}
                onClick={() => store(values.toSpliced(place, 1))}
              />
            </header>
            <ValueRows section={latchValueSection} value={{ control, kind, place }} />
          </section>
        );
      })}
      <KitButton size="small" disabled={disabled} onClick={() => store(addLatchValue(info, end))}>
        {formatMessage({ id: 'common-add' })}
      </KitButton>
      <div className="fenn-field-row" data-kind="select">
        <span className="fenn-field-label">{formatMessage({ id: 'value' })}</span>
        <SelectWithSuffix
          aria-label={formatMessage({ id: 'value' })}
          value={end.isFollow ? 'follow' : 'custom'}
          disabled={disabled}
          options={[
            { value: 'follow', label: formatMessage({ id: 'off-follow' }) },
            { value: 'custom', label: formatMessage({ id: 'custom' }) },
          ]}
          onChange={(choice) => changeEnd({ isFollow: choice === 'follow' })}
        />
      </div>
      {!end.isFollow && (
        <div className="fenn-field-row">
          <span className="fenn-field-label">{formatMessage({ id: 'midi-value-off' })}</span>
          <KitInputNumber
            aria-label={formatMessage({ id: 'midi-value-off' })}
            min={0}
            max={MIDI_MAX}
            value={end.maxVelocity}
            disabled={disabled}
            onComplete={(maxVelocity) => maxVelocity !== end.maxVelocity && changeEnd({ maxVelocity })}
          />
        </div>
      )}
    </>
  );
}
