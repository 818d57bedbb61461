import { type ReactNode, useMemo, useRef, useState } from 'react';
import { hasPart, isEqual } from '../../../common/isEqual';
import { newestOnly } from '../../../common/newestOnly';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { SectionRows } from '../../../kit/form/SectionRows';
import { SettingSection } from '../../../kit/form/SettingSection';
import { useDraft } from '../../../kit/form/useDraft';
import { toast } from '../../../kit/toast/toast';
import { TimingSelect } from '../../foundation/enums/timing';
import type { MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import { useDeviceValue } from '../../foundation/stores/useDeviceValue';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import type { DeviceInterface } from '../settings/interfaceSetting';
import { keepDrafts } from '../settings/keepDrafts';
import { isAdvancedTimingClosed } from './groupTiming';
import { RefreshRateInput } from './RefreshRateInput';
import { reviewTiming } from './reviewTiming';
import { type BothTimings, doubleTimingForSplit, halveTimingForSplit } from './splitTiming';
import { readTimingOffer, type TimingChoice, toTimingChoice } from './timingChoice';
import { createTimingSections, type TimingEntry, type TimingSection } from './timingFields';
import './timingForm.css';

const left = keepDrafts<TimingEntry>();

export interface TimingFormProps {
  /** The name of the thing that the timing belongs to, such as a screen. With another name the form starts anew. */
  name: string;
  /** The timing that the thing has now, and the name of the file that describes its stream, if it was given one. */
  stored: BothTimings & { select: TimingSelect; fileName?: string };
  /** All connectors that get the timing. The first one bounds the form. */
  interfaces: readonly DeviceInterface[];
  /** Whether the connectors have different timings, so that the timing can be applied without a change. */
  isMixed?: boolean;
  /** A note for the operator about the present timing. */
  note?: string;
  /** The reason why nothing can be changed now. */
  obstacle?: MessageId;
  /**
   * Whether the timing is that of an IP stream, which cannot be measured. The form is then part of the stream's own
   * section, takes any frame rate, and can be applied without a change to look for the stream again.
   */
  isOfStream?: boolean;
  /** The reason why the timing has to stay, while the settings that are applied with it can change. */
  bar?: MessageId;
  /** The settings that are applied together with the timing. */
  children?: ReactNode;
  /** Sends the choice, and tells the operator of a refusal. Answers whether everything was accepted. */
  apply(choice: TimingChoice): Promise<boolean>;
}

/** The form for the timing of an input, an output or a screen: a standard, a custom size, or every length by itself. */
export function TimingForm(props: TimingFormProps) {
  const {
    name,
    stored,
    interfaces,
    isMixed = false,
    note,
    obstacle,
    isOfStream = false,
    bar = obstacle,
    children,
    apply,
  } = props;
  const formatMessage = useFormatMessage();
  const [first] = interfaces;
  // The offer also changes with the description and the work mode of the device.
  const description = useDeviceSection(first?.sn, DeviceStoreKey.xml);
  const workMode = useDeviceValue(first?.sn, DeviceStoreKey.baseInfo, (device) => device?.mode?.workMode);
  const offer = useMemo(() => readTimingOffer(first), [first, description, workMode]);
  const base = useMemo((): TimingEntry => {
    const choice = toTimingChoice(halveTimingForSplit(stored, first), stored.select, offer.entries);
    const file = stored.fileName || stored.select === TimingSelect.edidFile;
    return { choice, found: { rates: [], notes: [] }, file };
  }, [stored, first, offer]);

  const reviewed = useRef({ name, base, choice: base.choice });
  const [reviews] = useState(newestOnly);
  /** The choice that was on display when Apply was pressed. */
  const pressed = useRef(base.choice);
  const draft = useDraft(base, name, {
    async review({ choice: now }) {
      const known = reviewed.current;
      // The name is compared too, because two screens may have the same timing and must not share an unsaved entry.
      const isSame = known.name === name && isEqual(known.base, base);
      // What was kept of the draft before goes on from the last review there.
      const isKept = known.name === name && !isEqual(now, base.choice);
      if (!isSame) Object.assign(known, { name, base, choice: isKept ? known.choice : base.choice });
      const isNewest = reviews.begin();
      const { choice, rates, notes, suggestion, ranges, error, warning } = await reviewTiming({
        offer,
        interfaces,
        before: known.choice,
        now,
      });
      if (!isNewest()) return undefined;
      known.choice = choice;
      if (warning) toast.warning(warning);
      return { value: { choice, found: { rates, notes, suggestion } }, ranges, error };
    },
    async apply({ choice }) {
      // A review that was still running may have changed the choice, and nobody has seen the new one yet.
      if (!isEqual(choice, pressed.current)) {
        toast.warning(formatMessage({ id: 'timing-changed-not-applied' }));
        return false;
      }
      return apply({ ...choice, ...doubleTimingForSplit(choice, first) });
    },
    keepEdits,
    left,
  });

  const hasAdvanced = !isOfStream && interfaces.some((connector) => !isAdvancedTimingClosed(connector));
  const [picture, ...axes] = useMemo(
    () => createTimingSections({ offer, hasAdvanced, hasFreeRate: isOfStream, obstacle: bar }),
    [offer, hasAdvanced, isOfStream, bar],
  );
  if (!picture) return null;
  const { value, error, isApplying, things } = draft;
  const { notes, suggestion } = value.found;
  const isChanged = isMixed || isOfStream || !isEqual(value.choice, base.choice);
  const toRows = (section: TimingSection) => (
    <fieldset key={section.titleId} className="timing-axis">
      <legend>{formatMessage({ id: section.titleId as MessageId })}</legend>
      <SectionRows section={draft.toSection(section)} things={things} />
    </fieldset>
  );
  const setRate = (frame: number) =>
    draft.setting.set(things, ({ choice, ...entry }) => ({
      ...entry,
      choice: { ...choice, thumbTiming: { ...choice.thumbTiming, frame } },
    }));
  const rest = (
    <>
      {isOfStream && (
        <RefreshRateInput
          {...offer.ranges.presetRanges.frame}
          value={value.choice.thumbTiming.frame}
          refreshList={value.found.rates}
          isDisabled={Boolean(bar) || isApplying}
          onChange={(frame) => void setRate(frame)}
        />
      )}
      {children}
      {value.choice.select === TimingSelect.presetTiming && axes.map(toRows)}
      {isMixed && <p className="timing-note">{formatMessage({ id: 'multiple-values' })}</p>}
      {note && !notes.includes(note) && <p className="timing-note">{note}</p>}
      {notes.length > 0 && (
        <p className="timing-note">
          {formatMessage({ id: 'device-attribute-error-tips-prex' })}
          {notes.join('; ')}
        </p>
      )}
      {error && (
        <p className="timing-error" role="alert">
          {error}
        </p>
      )}
      {error && suggestion && (
        <KitButton
          size="small"
          onClick={() => draft.setting.set(things, (entry) => ({ ...entry, choice: suggestion }))}
        >
          {formatMessage({ id: 'timing-use-suggestion' })}
        </KitButton>
      )}
      <KitButton
        type="primary"
        disabled={!isChanged || draft.isFlawed || Boolean(error ?? obstacle)}
        title={obstacle && formatMessage({ id: obstacle })}
        loading={isApplying}
        onClick={() => {
          pressed.current = draft.store.getState().value.choice;
          void draft.apply();
        }}
      >
        {formatMessage({ id: 'device-attribute-edid-apply' })}
      </KitButton>
    </>
  );
  if (!isOfStream) {
    return (
      <SettingSection section={draft.toSection(picture)} things={things}>
        {rest}
      </SettingSection>
    );
  }
  return (
    <>
      {toRows(picture)}
      {rest}
    </>
  );
}

/**
 * Keeps what was edited while another console sets a timing. It stays whole, since a mix of two timings is one that nobody
 * has chosen. Only a file replaces it, and the same timing once that is stored.
 */
function keepEdits(stored: TimingEntry, { choice }: TimingEntry, before: TimingEntry): TimingEntry {
  const { select, thumbTiming, timing } = choice;
  const isAdvanced = select === TimingSelect.presetTiming;
  const wish = isAdvanced ? { select, timing: { ...timing, hBlank: undefined } } : { thumbTiming };
  const isStored = hasPart(stored.choice, wish) && (isAdvanced || stored.choice.select !== TimingSelect.presetTiming);
  return stored.file || isStored || isEqual(choice, before.choice) ? stored : { ...stored, choice };
}
