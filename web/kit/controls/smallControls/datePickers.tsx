import { DatePicker, type DatePickerProps, type GetProps } from 'antd';
import type { Dayjs } from 'dayjs';
import type { ReactNode } from 'react';
import { useKitSize } from '../../config/componentConfig';
import { KitIcon } from '../iconFont';
import { joinClasses } from '../joinClasses';
import type { TesterIdProps } from '../testerId';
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

export function KitDatePicker({ className, ...props }: KitDatePickerProps) {
  return <DatePicker {...usePickerProps(props)} className={joinClasses('date-picker', className)} />;
}

export function KitRangePicker(props: KitRangePickerProps) {
  return <DatePicker.RangePicker {...usePickerProps(props)} />;
}

function usePickerProps<Props extends Pick<KitDatePickerProps, 'size' | 'allowClear'> & OwnProps>(props: Props) {
  const { size, allowClear = true, clearIcon, suffixIcon = CALENDAR_ICON, ...rest } = props;
  return {
    ...PAGING_ICONS,
    suffix: suffixIcon,
    ...rest,
    size: useKitSize(size),
    allowClear: withClearIcon(allowClear, clearIcon),
  };
}
