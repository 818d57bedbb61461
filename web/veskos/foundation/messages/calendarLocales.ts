import en from 'dayjs/locale/en';
import zhCn from 'dayjs/locale/zh-cn';

const NOON_HOUR = 12;

/** The words of the calendar views: the names of the days, Sunday first, and of the halves of a day. */
export const CALENDAR_LOCALES = {
  'zh-cn': {
    ...zhCn,
    weekdays: '星期日_星期一_星期二_星期三_星期四_星期五_星期六'.split('_'),
    meridiem(hour: number, _minute: number, isLowercase: boolean) {
      if (isLowercase) return hour < NOON_HOUR ? '上午' : '下午';
      return hour < NOON_HOUR ? 'am' : 'pm';
    },
  },
  'en-us': {
    ...en,
    name: 'en-us',
    weekdays: 'Sunday_Monday_Tuesday_Wednesday_Thursday_Friday_Saturday'.split('_'),
    meridiem: (hour: number) => (hour < NOON_HOUR ? 'a.m.' : 'p.m.'),
  },
};
