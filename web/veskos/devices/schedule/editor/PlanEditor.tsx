/*
 * Shows the dialog in which a plan is made or changed. One draft, begun from initial, holds the
 * input for the plan; the groups of fields draw from it and send back only the parts that change,
 * which are merged into it. The kind of the draft decides whether the fields for relays or for
 * brightness are shown, and the same fields for the dates follow both. The draft leaves the dialog
 * only when it acts and save gets the whole of it. For a brightness plan on a wall with HDR10, a
 * choice about HDR has to be made first.
 */
import { Radio, Select } from 'antd';
import { type ReactNode, useState } from 'react';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { KitInputNumber } from '../../../../kit/controls/numberInput';
import { ActionDialog } from '../../../api/changes/ActionDialog';
import type { Failure } from '../../../api/client/serviceReply';
import { toDate } from '../../../api/contract/led/planTimes';
import { useEmptyText } from '../../../device/hooks/useEmptyText';
import {
  BrightnessAdjustMode,
  PlanStrategyKind,
  RelayStrategyKind,
  TemperatureKind,
} from '../../../foundation/enums/schedule';
import type { MessageId } from '../../../foundation/messages/lookup';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { weekdayTextId } from '../calendar/calendarDates';
import { BRIGHTNESS_PERCENT_LIMITS, HUMIDITY_LIMITS, REPEAT_DAYS_LIMITS, TEMPERATURE_LIMITS } from '../planRules';
import type { WallSchedule } from '../useWallSchedule';
import { ALL_DAY, type PlanDraft, type PlanTarget, RepeatKind } from './planDraft';
import { PlanDatePicker, PlanMultiSelect, PlanTimeRangePicker } from './planPickers';
import { RelayRanges } from './RelayRanges';
import './planEditor.css';

/** The choice for a wall that shows HDR10, on which its brightness has no effect. */
export enum HdrChoice {
  /**
   * The values are ids of messages too: the editor shows each choice with the text of its value,
   * in the order of this list.
   */
  closeHdr = 'plan-hdr10-close-hdr-and-enable',
  direct = 'plan-hdr10-direct-enable',
}

interface PlanEditorProps {
  /**
   * Read only when the editor is first drawn. To start with another draft, the editor has to be
   * mounted anew.
   */
  initial: PlanDraft;
  /** Whether the plan is new. One that exists keeps its kind. */
  isNew: boolean;
  /** Whether the plan can repeat. A single day of a repeated plan cannot. */
  canRepeat: boolean;
  whole: PlanTarget;
  subScreens: readonly PlanTarget[];
  channels: readonly PlanTarget[];
  sensors: WallSchedule['sensors'];
  isHdr: boolean;
  /** Saves the plan. Gives the reason when it did not work. */
  save(draft: PlanDraft, choice: HdrChoice | undefined): Promise<Failure | string | undefined>;
  onClose(): void;
}

const KINDS = [
  [PlanStrategyKind.brightness, 'brightness'],
  [PlanStrategyKind.replay, 'relay'],
] as const;
const CONTROL_TYPES = [
  [RelayStrategyKind.time, 'control-type-time'],
  [RelayStrategyKind.temperature, 'control-type-temperature'],
  [RelayStrategyKind.humidity, 'control-type-humidity'],
] as const;
const MONTH_DAYS = Array.from({ length: 31 }, (_, index) => ({ value: index + 1, label: String(index + 1) }));
/** The date of a Sunday in January 1970, which began on a Thursday. The names of the weekdays are made from there. */
const ANY_SUNDAY = 3;

export function PlanEditor({ initial, isNew, canRepeat, isHdr, save, onClose, ...choices }: PlanEditorProps) {
  const formatMessage = useFormatMessage();
  const [draft, setDraft] = useState(initial);
  // Stays as it is when the kind changes to relay and back, but is handed to save only while the
  // question is shown.
  const [hdrChoice, setHdrChoice] = useState<HdrChoice>();
  // Builds on the latest draft and not on the one last drawn, so two changes in a row do not undo
  // each other. A list in the part replaces the old one as a whole.
  const change = (part: Partial<PlanDraft>) => setDraft((old) => ({ ...old, ...part }));
  const isRelay = draft.type === PlanStrategyKind.replay;
  const asksAboutHdr = isHdr && !isRelay;

  // The targets are emptied when the kind changes, because they are keys of channels for a relay
  // and of sub-screens otherwise. The rest of the draft stays, so nothing else that was entered is
  // lost on the way back. While the question about HDR has no answer, its text also serves as the
  // obstacle.
  return (
    <ActionDialog
      ignoresEscape
      titleId={isNew ? 'create-plan' : 'common-action-edit'}
      okId="common-action-save"
      widthPx={600}
      obstacle={asksAboutHdr && !hdrChoice ? formatMessage({ id: 'plan-hdr10-warning-content' }) : undefined}
      act={() => save(draft, asksAboutHdr ? hdrChoice : undefined)}
      onClose={onClose}
    >
      <div className="plan-editor">
        {isNew && (
          <Radio.Group
            optionType="button"
            buttonStyle="solid"
            value={draft.type}
            options={KINDS.map(([value, id]) => ({ value, label: formatMessage({ id }) }))}
            onChange={({ target }) => change({ type: target.value, targets: [] })}
          />
        )}
        {isRelay ? (
          <RelayFields draft={draft} change={change} channels={choices.channels} />
        ) : (
          <BrightnessFields draft={draft} change={change} {...choices} />
        )}
        <RepeatFields draft={draft} change={change} canRepeat={canRepeat} />
        {asksAboutHdr && (
          <fieldset>
            <legend>{formatMessage({ id: 'plan-hdr10-warning-content' })}</legend>
            <Radio.Group
              vertical
              value={hdrChoice}
              options={Object.values(HdrChoice).map((value) => ({ value, label: formatMessage({ id: value }) }))}
              onChange={({ target }) => setHdrChoice(target.value)}
            />
          </fieldset>
        )}
      </div>
    </ActionDialog>
  );
}

interface FieldsProps {
  draft: PlanDraft;
  /**
   * Takes only the fields that change. One given as undefined is set to undefined, which is how
   * the end date can be removed.
   */
  change(part: Partial<PlanDraft>): void;
}

/**
 * Shows the name as a plain span that is not tied to the control. The selects and number fields
 * below therefore carry the same text as their aria-label.
 */
export function PlanField({ labelId, children }: { labelId: MessageId; children: ReactNode }) {
  const formatMessage = useFormatMessage();
  return (
    <div className="plan-field" data-field={labelId}>
      <span>{formatMessage({ id: labelId })}</span>
      {children}
    </div>
  );
}

/**
 * Lists the light sensors that a plan for these parts can name. Each device uses its own sensor of that number, so one
 * that a device lacks is not offered.
 */
function listCommonSensors(parts: readonly PlanTarget[], sensors: WallSchedule['sensors']) {
  // Parts can share a device, which is counted once. Without parts this list is empty, and so is
  // the result.
  const snList = [...new Set(parts.map(({ sn }) => sn))];
  const own = sensors.filter(({ sn }) => snList.includes(sn));
  // Say that devices A and B both have a sensor 1 and only A has a sensor 2. Number 1 is then
  // found twice and number 2 once. Fewer finds than devices means that one lacks it, so only 1 is
  // offered, with the places of both joined. The count relies on a device listing each number
  // once.
  return [...new Set(own.map(({ id }) => id))].flatMap((id) => {
    const alike = own.filter((sensor) => sensor.id === id);
    return alike.length < snList.length ? [] : { id, place: alike.map(({ place }) => place).join(', ') };
  });
}

function BrightnessFields(props: FieldsProps & Pick<PlanEditorProps, 'whole' | 'subScreens' | 'sensors'>) {
  const { draft, change, whole, subScreens } = props;
  const formatMessage = useFormatMessage();
  const describeEmpty = useEmptyText();
  const { lightProbe, specifiedLight } = BrightnessAdjustMode;
  // No targets means the whole wall. When targets are named but their sub-screens are all gone, no
  // parts are left, and with them no sensors, so the light probe cannot be picked.
  const parts = draft.targets.length > 0 ? subScreens.filter(({ key }) => draft.targets.includes(key)) : [whole];
  const sensors = listCommonSensors(parts, props.sensors);
  // Fills in the first common sensor when none has been chosen yet, so that a change to the light
  // probe starts with one. A number that is already there stays. Without sensors it remains
  // undefined.
  const choose = (adjustMode: BrightnessAdjustMode) =>
    change({ adjustMode, lightSensorId: draft.lightSensorId ?? sensors[0]?.id });
  // The field for sub-screens also appears when there are none but the draft still names some, so
  // that these do not stay hidden. The times are a single range here: the first is shown, and a
  // change puts a list with the new range alone in place of the old one. Without a range the
  // picker shows ALL_DAY, but the draft takes up a range only on a change.
  return (
    <>
      {(subScreens.length > 0 || draft.targets.length > 0) && (
        <PlanField labelId="sub-screen-label">
          <PlanMultiSelect
            label={formatMessage({ id: 'sub-screen-label' })}
            placeholder={formatMessage({ id: 'plan-whole-screen' })}
            goneLabel={formatMessage({ id: 'plan-log-error-subScreenNotExist' })}
            values={draft.targets}
            options={subScreens.map(({ key, label }) => ({ value: key, label }))}
            onChange={(targets) => change({ targets })}
          />
        </PlanField>
      )}
      <PlanField labelId="adjust-type">
        <Select
          aria-label={formatMessage({ id: 'adjust-type' })}
          value={draft.adjustMode}
          options={[
            { value: specifiedLight, label: formatMessage({ id: 'specify-brightness' }) },
            {
              value: lightProbe,
              label: formatMessage({ id: 'adjust-light-probe' }),
              disabled: sensors.length === 0,
              title: sensors.length === 0 ? describeEmpty('plan-sensor-empty') : undefined,
            },
          ]}
          onChange={choose}
        />
      </PlanField>
      {draft.adjustMode === lightProbe ? (
        <PlanField labelId="plan-guang-tan-tou">
          <Select
            aria-label={formatMessage({ id: 'plan-guang-tan-tou' })}
            // The number of a sensor that is not there would say nothing.
            value={sensors.find(({ id }) => id === draft.lightSensorId)?.id}
            options={sensors.map(({ id, place }) => ({
              value: id,
              label: `${formatMessage({ id: 'plan-guang-tan-tou-channel' })} ${place}`,
            }))}
            onChange={(lightSensorId) => change({ lightSensorId })}
          />
        </PlanField>
      ) : (
        <PlanField labelId="brightness-adjust">
          <KitInputNumber
            aria-label={formatMessage({ id: 'brightness-adjust' })}
            min={BRIGHTNESS_PERCENT_LIMITS.MIN}
            max={BRIGHTNESS_PERCENT_LIMITS.MAX}
            step={BRIGHTNESS_PERCENT_LIMITS.STEP}
            precision={1}
            suffix="%"
            value={draft.brightness}
            onComplete={(brightness) => change({ brightness: Number(brightness) })}
          />
        </PlanField>
      )}
      <PlanField labelId="panel-time">
        <PlanTimeRangePicker range={draft.times[0] ?? ALL_DAY} onChange={(range) => change({ times: [range] })} />
      </PlanField>
    </>
  );
}

function RelayFields({ draft, change, channels }: FieldsProps & Pick<PlanEditorProps, 'channels'>) {
  const formatMessage = useFormatMessage();
  const describeEmpty = useEmptyText();
  const { time, temperature } = RelayStrategyKind;
  // Only the fields of the chosen control are drawn. The values of the others stay in the draft,
  // so trying another control loses nothing. The rows of times are known by their place in the
  // list, and with and toSpliced give new lists, which leaves the old draft as it was. A single
  // row has no button to delete it, and a new row starts with both ends empty.
  return (
    <>
      <PlanField labelId="start-item">
        <PlanMultiSelect
          label={formatMessage({ id: 'start-item' })}
          placeholder={channels.length === 0 ? describeEmpty('relay-config-empty-tip') : undefined}
          goneLabel={formatMessage({ id: 'plan-log-error-relayInvalid' })}
          values={draft.targets}
          options={channels.map(({ key, label }) => ({ value: key, label }))}
          onChange={(targets) => change({ targets })}
        />
      </PlanField>
      <PlanField labelId="control-type">
        <Select
          aria-label={formatMessage({ id: 'control-type' })}
          value={draft.controlMode}
          options={CONTROL_TYPES.map(([value, id]) => ({ value, label: formatMessage({ id }) }))}
          onChange={(controlMode) => change({ controlMode })}
        />
      </PlanField>
      {draft.controlMode === time && (
        <fieldset>
          <legend>{formatMessage({ id: 'time-strategy' })}</legend>
          <PlanField labelId="open-close-time">
            <div className="plan-list">
              {draft.times.map((range, at) => (
                <div key={at}>
                  <PlanTimeRangePicker
                    range={range}
                    onChange={(changed) => change({ times: draft.times.with(at, changed) })}
                  />
                  {draft.times.length > 1 && (
                    <KitButton size="small" onClick={() => change({ times: draft.times.toSpliced(at, 1) })}>
                      {formatMessage({ id: 'common-delete' })}
                    </KitButton>
                  )}
                </div>
              ))}
              <KitButton size="small" onClick={() => change({ times: [...draft.times, ['', '']] })}>
                {formatMessage({ id: 'common-add' })}
              </KitButton>
            </div>
          </PlanField>
        </fieldset>
      )}
      {draft.controlMode === temperature && (
        <fieldset>
          <legend>{formatMessage({ id: 'temperature-strategy' })}</legend>
          <PlanField labelId="temperature-type">
            <Select
              aria-label={formatMessage({ id: 'temperature-type' })}
              value={draft.temperatureType}
              options={[
                { value: TemperatureKind.average, label: formatMessage({ id: 'average-temperature' }) },
                { value: TemperatureKind.max, label: formatMessage({ id: 'max-temperature' }) },
              ]}
              onChange={(temperatureType) => change({ temperatureType })}
            />
          </PlanField>
          <PlanField labelId="relay-config-strategy-temperature-table">
            <RelayRanges
              unit="℃"
              limits={TEMPERATURE_LIMITS}
              ranges={draft.temperatureRanges}
              onChange={(temperatureRanges) => change({ temperatureRanges })}
            />
          </PlanField>
        </fieldset>
      )}
      {draft.controlMode === RelayStrategyKind.humidity && (
        <PlanField labelId="control-type-humidity">
          <RelayRanges
            unit="%"
            limits={HUMIDITY_LIMITS}
            ranges={draft.humidityRanges}
            onChange={(humidityRanges) => change({ humidityRanges })}
          />
        </PlanField>
      )}
    </>
  );
}

/**
 * Which fields appear follows from the kind of repetition: a number of days, weekdays or days of
 * the month, and an end date for all but never. What a hidden field holds remains in the draft.
 */
function RepeatFields({ draft, change, canRepeat }: FieldsProps & { canRepeat: boolean }) {
  const formatMessage = useFormatMessage();
  const { repeatKind, everyDays } = draft;
  // The value 0 is Sunday, as in getUTCDay. The value 1 gives day 3 + 1 = 4, which is 5 January
  // 1970, a Monday. The Z matters, because the weekday is read from the UTC fields.
  const weekdays = Array.from({ length: 7 }, (_, value) => ({
    value,
    label: formatMessage({ id: weekdayTextId(new Date(`${toDate(ANY_SUNDAY + value)}T00:00:00Z`)) }),
  }));
  // Fills the gap in the name of each kind of repetition. Weekdays 1 and 3 give the names of
  // Monday and Wednesday with a comma between them, and days 1 and 15 of the month give '1, 15'. A
  // kind with nothing chosen gets '…', and so does never, which has no entry.
  const days = {
    [RepeatKind.weekly]: weekdays.filter(({ value }) => draft.weekdays.includes(value)).map(({ label }) => label),
    [RepeatKind.monthly]: draft.monthDays,
    [RepeatKind.everyDays]: [everyDays],
  } as Partial<Record<RepeatKind, readonly unknown[]>>;
  // An undefined start date is ignored, so the draft keeps the last one, while the end date may
  // become undefined. The chosen days are sorted as numbers, since a sort without a comparison
  // goes by text and would put 10 before 2.
  return (
    <>
      <PlanField labelId="create-date">
        <PlanDatePicker
          isRequired
          label={formatMessage({ id: 'create-date' })}
          date={draft.startDate}
          onChange={(startDate) => startDate !== undefined && change({ startDate })}
        />
      </PlanField>
      {canRepeat && (
        <PlanField labelId="repeat">
          <Select
            aria-label={formatMessage({ id: 'repeat' })}
            value={repeatKind}
            options={Object.values(RepeatKind).map((value) => ({
              value,
              label: formatMessage({ id: value }, { days: days[value]?.join(', ') || '…' }),
            }))}
            onChange={(kind) => change({ repeatKind: kind })}
          />
        </PlanField>
      )}
      {canRepeat && repeatKind === RepeatKind.everyDays && (
        <PlanField labelId="repeat-date">
          <KitInputNumber
            aria-label={formatMessage({ id: 'repeat-date' })}
            min={REPEAT_DAYS_LIMITS.MIN}
            max={REPEAT_DAYS_LIMITS.MAX}
            step={REPEAT_DAYS_LIMITS.STEP}
            precision={0}
            value={everyDays}
            onComplete={(value) => change({ everyDays: Number(value) })}
          />
        </PlanField>
      )}
      {canRepeat && repeatKind === RepeatKind.weekly && (
        <PlanField labelId="repeat-date">
          <PlanMultiSelect
            label={formatMessage({ id: 'repeat-date' })}
            values={draft.weekdays}
            options={weekdays}
            onChange={(chosen) => change({ weekdays: chosen.toSorted((a, b) => a - b) })}
          />
        </PlanField>
      )}
      {canRepeat && repeatKind === RepeatKind.monthly && (
        <PlanField labelId="repeat-date">
          <PlanMultiSelect
            label={formatMessage({ id: 'repeat-date' })}
            values={draft.monthDays}
            options={MONTH_DAYS}
            onChange={(chosen) => change({ monthDays: chosen.toSorted((a, b) => a - b) })}
          />
        </PlanField>
      )}
      {canRepeat && repeatKind !== RepeatKind.never && (
        <PlanField labelId="end-with">
          <PlanDatePicker
            label={formatMessage({ id: 'end-with' })}
            date={draft.endDate}
            onChange={(endDate) => change({ endDate })}
          />
        </PlanField>
      )}
    </>
  );
}
