import { Checkbox, Select, Tag } from 'antd';
import dayjs, { type Dayjs } from 'dayjs';
import { type ComponentProps, useContext, useState } from 'react';
import { findLanguage, SHARED_LANGUAGES } from '../../../../kit/config/sharedDictionaries/languages';
import { completeMoment, KitDatePicker, KitTimeRangePicker } from '../../../../kit/controls/smallControls';
import { LocaleContext } from '../../../foundation/instances/localeContext';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { ALL_DAY, type TimePair } from './planDraft';

const ALL = 'ALL';

/** A day on which the clock is changed in no time zone. */
const STEADY_DAY = '2024-01-10';
const toTime = (time: string) => (time ? dayjs(`${STEADY_DAY}T${time}`) : null);
const [DATE, TIME] = ['YYYY-MM-DD', 'HH:mm:ss'];
const fromTime = (time: Dayjs | null | undefined) => time?.format(TIME) ?? '';

/**
 * Whether a picker is left with a text that is no date or time. It then shows its old value again, which nobody has
 * meant, and a plan must not be saved with that.
 */
const isMisread = (field: HTMLElement, format: string) =>
  field instanceof HTMLInputElement && field.value.trim() !== '' && !completeMoment(field.value.trim(), format);

/** Gives the language of the date pickers of the schedule. */
export const usePlanDatePickerLocale = () =>
  findLanguage(SHARED_LANGUAGES, useContext(LocaleContext).locale).frameworkLocale.DatePicker;

export function PlanDatePicker(props: {
  label: string;
  date: string | undefined;
  isRequired?: boolean;
  /** Is given the date, nothing when there shall be none, and an empty text for what is no date. */
  onChange(date: string | undefined): void;
}) {
  const locale = usePlanDatePickerLocale();
  return (
    <KitDatePicker
      aria-label={props.label}
      locale={locale}
      allowClear={!props.isRequired}
      value={props.date ? dayjs(props.date) : null}
      // The picker tells of its last value only a moment after it was left, which may be after a click on Save.
      onCalendarChange={(date) => props.onChange((date as Dayjs | null)?.format(DATE))}
      onBlur={({ target }) => {
        if (isMisread(target, DATE)) props.onChange('');
        // Left empty, the field says that no date is meant after all.
        else if (props.date === '' && target instanceof HTMLInputElement && !target.value) props.onChange(undefined);
      }}
    />
  );
}

export function PlanTimeRangePicker({ range, onChange }: { range: TimePair; onChange(range: TimePair): void }) {
  const formatMessage = useFormatMessage();
  const locale = usePlanDatePickerLocale();
  const isAllDay = range.every((time, index) => time === ALL_DAY[index]);
  /** The times that "all day" has replaced. They come back when it is taken off. */
  const [replaced, setReplaced] = useState<TimePair>(['08:00:00', '18:00:00']);
  return (
    <div className="plan-times">
      <KitTimeRangePicker
        aria-label={formatMessage({ id: 'open-close-time' })}
        locale={locale}
        // The picker leaves an end before the start as it is, so that the operator is told of it.
        order={false}
        needConfirm={false}
        allowClear={false}
        disabled={isAllDay}
        placeholder={[
          formatMessage({ id: 'time-range-picker-start-placeholder' }),
          formatMessage({ id: 'time-range-picker-end-placeholder' }),
        ]}
        value={[toTime(range[0]), toTime(range[1])]}
        onCalendarChange={(times) => onChange([fromTime(times?.[0]), fromTime(times?.[1])])}
        onBlur={({ target }, { range: end }) => {
          if (isMisread(target, TIME)) onChange(end === 'start' ? ['', range[1]] : [range[0], '']);
        }}
      />
      <Checkbox
        checked={isAllDay}
        onChange={({ target }) => {
          if (target.checked) setReplaced(range);
          onChange(target.checked ? ALL_DAY : replaced);
        }}
      >
        {formatMessage({ id: 'all-day' })}
      </Checkbox>
    </div>
  );
}

type TagRender = NonNullable<ComponentProps<typeof Select>['tagRender']>;

/** Draws a chosen value in a selector of several. "ALL" stands beside the values themselves, so it has no tag. */
export const renderPlanSelectionTag: TagRender = ({ value, label, closable, onClose }) =>
  value === ALL ? (
    <span />
  ) : (
    <Tag closable={closable} onClose={onClose}>
      {label}
    </Tag>
  );

interface PlanMultiSelectProps<Value> {
  label: string;
  placeholder?: string;
  values: readonly Value[];
  options: readonly { value: Value; label: string }[];
  /** The label for a chosen value that is no longer offered. */
  goneLabel?: string;
  onChange(values: Value[]): void;
}

/** A selector of several values, with an entry that takes all of them. */
export function PlanMultiSelect<Value extends string | number>(props: PlanMultiSelectProps<Value>) {
  const { label, placeholder, values, options, goneLabel, onChange } = props;
  const formatMessage = useFormatMessage();
  const isAll = options.length > 0 && options.every(({ value }) => values.includes(value));
  const gone = values
    .filter((chosen) => !options.some(({ value }) => value === chosen))
    .map((value) => ({ value, label: goneLabel }));
  return (
    <Select<(Value | typeof ALL)[]>
      mode="multiple"
      aria-label={label}
      placeholder={placeholder}
      maxTagCount="responsive"
      tagRender={renderPlanSelectionTag}
      value={isAll ? [ALL, ...values] : [...values]}
      options={[{ value: ALL, label: formatMessage({ id: 'common-action-All' }) }, ...options, ...gone]}
      onChange={(chosen) => {
        const own = chosen.filter((value): value is Value => value !== ALL);
        if (chosen.includes(ALL) === isAll) onChange(own);
        else onChange(isAll ? [] : options.map(({ value }) => value));
      }}
    />
  );
}
