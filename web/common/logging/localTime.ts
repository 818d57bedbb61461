export const padNumber = (value: number, digits = 2) => String(value).padStart(digits, '0');

/** The local day, such as "2024-03-05". */
export const formatLocalDay = (at: Date, separator = '-') =>
  [padNumber(at.getFullYear(), 4), padNumber(at.getMonth() + 1), padNumber(at.getDate())].join(separator);

/** The local time, such as "09:07:02". */
export const formatLocalTime = (at: Date) =>
  [at.getHours(), at.getMinutes(), at.getSeconds()].map((value) => padNumber(value)).join(':');

/** The time zone, such as "GMT+0800". */
export function formatTimeZone(at: Date): string {
  const minutes = -at.getTimezoneOffset();
  const [hours, rest] = [Math.floor(Math.abs(minutes) / 60), Math.abs(minutes) % 60];
  return `GMT${minutes < 0 ? '-' : '+'}${padNumber(hours)}${padNumber(rest)}`;
}
