// Knows which echoes to skip. The page draws the operator's changes before the device has them. The device reports, or
// echoes, each value that it takes. While a control moves, such an echo tells a value that the control has left
// already, and drawing it would pull the control back.
import { isEqual } from '../../../common/isEqual';

interface DrawnValues {
  /** The values that have not been echoed, oldest first. Some never will be, because not every one is sent. */
  values: unknown[];
  timer?: ReturnType<typeof setTimeout>;
}

/**
 * How long echoes are awaited after the last change. An echo that has not come by then is lost, or the device has
 * stored another value.
 */
const ECHO_WAIT_MS = 2000;

/** The values that await their echoes, by field. Its name says whose field it is, such as "interface 101 SN window". */
const pending = new Map<string, DrawnValues>();

/** Forgets what was drawn of a field. What is read or reported from now on is the truth. */
export function forgetOwnValue(field: string): void {
  clearTimeout(pending.get(field)?.timer);
  pending.delete(field);
}

/**
 * Notes a value that is drawn before the device has it, in the form in which it is stored. One that is taken back after
 * a refusal gets no echo. What the device reports then is the truth: it may have carried the change out after all, but
 * answered too late.
 */
export function noteOwnValue(field: string, value: unknown, isTakenBack = false): void {
  if (isTakenBack) {
    forgetOwnValue(field);
    return;
  }
  const drawn = pending.get(field) ?? { values: [] };
  pending.set(field, drawn);
  drawn.values.push(value);
  clearTimeout(drawn.timer);
  drawn.timer = setTimeout(() => pending.delete(field), ECHO_WAIT_MS);
}

export const awaitsEcho = (field: string) => pending.has(field);

/**
 * Notes an echo of this console's own request. True when it is to be skipped, since a newer value is drawn. `isTold`
 * says whether the echo tells a drawn value, and is needed where it names only a part of the field.
 */
export function isOldEcho(field: string, value: unknown, isTold = (drawn: unknown) => isEqual(drawn, value)): boolean {
  const drawn = pending.get(field);
  if (!drawn) return false;
  const newest = drawn.values.at(-1);
  drawn.values.splice(0, drawn.values.findIndex(isTold) + 1);
  if (drawn.values.length === 0) forgetOwnValue(field);
  return !isTold(newest);
}

/**
 * Whether a value in a report was drawn here and left again, and so is to be skipped. The report may tell more than was
 * asked for, and also hold values that this console never drew.
 */
export const isOvertaken = (field: string, value: unknown): boolean =>
  (pending.get(field)?.values.some((drawn) => isEqual(drawn, value)) ?? false) && isOldEcho(field, value);

/**
 * Takes in a whole record, with which many changes are answered. Fields that the page has changed again meanwhile keep
 * their stored value, so that no control is pulled back.
 */
export function withNewerValues<Entry extends object>(record: string, stored: object | undefined, entry: Entry): Entry {
  if (!stored) return entry;
  const newer = Object.entries(stored).filter(
    ([field]) => field in entry && isOvertaken(`${record} ${field}`, entry[field as keyof Entry]),
  );
  return { ...entry, ...Object.fromEntries(newer) };
}

/** Notes an echo that tells several fields of one record. True when any of them has a newer value on the page. */
export const hasOldEcho = (record: string, value: object, fields: readonly string[]): boolean =>
  // Every field is looked at, because each look notes an echo.
  fields.filter((field) => isOldEcho(`${record} ${field}`, value[field as keyof typeof value])).length > 0;

export function forgetOwnValues(): void {
  for (const { timer } of pending.values()) clearTimeout(timer);
  pending.clear();
}

/** The name of the smart screen's slide show, of which there is one. */
export const SLIDESHOW = 'slideshow';
export const nameInterface = (sn: string, interfaceId: number) => `interface ${interfaceId} ${sn}`;
export const nameScreenShare = (sn: string, guid: string) => `screen ${guid} ${sn}`;
export const nameCabinetField = (sn: string, field: string) => `cabinets ${sn} ${field}`;
export const nameSection = (sn: string, key: string) => `${key} ${sn}`;
