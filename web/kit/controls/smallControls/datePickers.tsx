/*
 * Dresses antd's date and time pickers in the kit's icons, size, clear button and text fields. The
 * date pickers take their defaults from `usePickerProps`, while the time pickers swap only the
 * text field. The two single pickers also pass their value through `useSameMoment`, and the range
 * pickers hand theirs on as given.
 */
import { DatePicker, type DatePickerProps, type GetProps, TimePicker, type TimePickerProps } from 'antd';
import type { Dayjs } from 'dayjs';
import { type ReactNode, useState } from 'react';
import { useKitSize } from '../../config/componentConfig';
import { KitIcon } from '../iconFont';
import { joinClasses } from '../joinClasses';
import type { TesterIdProps } from '../testerId';
import { MOMENT_FIELDS } from './momentField';
import { withClearIcon } from './selectIcons';

interface OwnProps extends TesterIdProps {
  clearIcon?: ReactNode;
  suffixIcon?: ReactNode;
}
export type KitDatePickerProps = DatePickerProps<Dayjs, false> & OwnProps;
export type KitRangePickerProps = GetProps<typeof DatePicker.RangePicker> & OwnProps;

const CALENDAR_ICON = <KitIcon type="icon-calendar-line" />;
const PAGING_ICONS = {
  prevIcon: <KitIcon type="icon-arrow-left-s-line" />,
  nextIcon: <KitIcon type="icon-arrow-right-s-line" />,
  superPrevIcon: <KitIcon type="icon-arrow-left-double-line" />,
  superNextIcon: <KitIcon type="icon-arrow-right-double-line" />,
};

export function KitDatePicker({ className, value, ...props }: KitDatePickerProps) {
  return (
    <DatePicker
      components={props.showTime ? MOMENT_FIELDS.dateTime : MOMENT_FIELDS.date}
      {...usePickerProps(props)}
      value={useSameMoment(value)}
      className={joinClasses('date-picker', className)}
    />
  );
}

export function KitRangePicker(props: KitRangePickerProps) {
  return <DatePicker.RangePicker components={MOMENT_FIELDS.date} {...usePickerProps(props)} />;
}

export function KitTimePicker({ value, ...props }: TimePickerProps) {
  return <TimePicker components={MOMENT_FIELDS.time} {...props} value={useSameMoment(value)} />;
}

export function KitTimeRangePicker(props: GetProps<typeof TimePicker.RangePicker>) {
  return <TimePicker.RangePicker components={MOMENT_FIELDS.time} {...props} />;
}

/**
 * Gives the same object for as long as it is the same moment. A picker drops what is half typed or chosen whenever it is
 * given another one, and views often make it anew.
 */
function useSameMoment(value: Dayjs | null | undefined): Dayjs | null | undefined {
  const [same, setSame] = useState(value);
  // Compares milliseconds, so a new Dayjs of the same moment still gives back the stored object.
  if (same && value && same.valueOf() === value.valueOf()) return same;
  // Setting state while rendering makes React draw this component again at once. The check ends
  // that, because the stored value then equals the given one.
  if (same !== value) setSame(value);
  return value;
}

function usePickerProps<Props extends Pick<KitDatePickerProps, 'size' | 'allowClear'> & OwnProps>(props: Props) {
  // Only an absent `allowClear` turns into true. A caller's false stays false in `withClearIcon`,
  // and an object with its own `clearIcon` keeps that icon.
  const { size, allowClear = true, clearIcon, suffixIcon = CALENDAR_ICON, ...rest } = props;
  // The icons stand before `rest`, so that a caller's own `prevIcon` or `suffix` replaces them.
  return {
    ...PAGING_ICONS,
    suffix: suffixIcon,
    ...rest,
    size: useKitSize(size),
    allowClear: withClearIcon(allowClear, clearIcon),
  };
}
