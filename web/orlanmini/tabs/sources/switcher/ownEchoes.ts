// Knows which echoes to skip. The page draws the operator's changes before the switcher has them. The switcher reports, or
// echoes, each value that it takes. While a control moves, such an echo tells a value that the control has left already,
// and drawing it would pull the control back.
import { isEqual } from '../../../../common/isEqual';

interface DrawnValues {
  /** The values that have not been echoed, oldest first. Some never will be, because not every one is sent. */
  values: unknown[];
  timer?: ReturnType<typeof setTimeout>;
}

/** How long echoes are awaited after the last change. One that has not come by then is lost. */
const ECHO_WAIT_MS = 2000;

/** The values that await their echoes, by the name of their field. */
const pending = new Map<string, DrawnValues>();

/** Notes a value that is drawn before the switcher has it, in the form in which it is stored. */
export function noteOwnValue(field: string, value: unknown): void {
  const drawn = pending.get(field) ?? { values: [] };
  pending.set(field, drawn);
  drawn.values.push(value);
  clearTimeout(drawn.timer);
  drawn.timer = setTimeout(() => pending.delete(field), ECHO_WAIT_MS);
}

/** Notes an echo of this page's own request. True when it is to be skipped, since a newer value is drawn. */
function isOldEcho(field: string, value: unknown): boolean {
  const drawn = pending.get(field);
  if (!drawn) return false;
  const newest = drawn.values.at(-1);
  drawn.values.splice(0, drawn.values.findIndex((one) => isEqual(one, value)) + 1);
  if (drawn.values.length === 0) {
    clearTimeout(drawn.timer);
    pending.delete(field);
  }
  return !isEqual(newest, value);
}

/** Notes an echo that tells several fields of one record. True when any of them has a newer value on the page. */
export const hasOldEcho = (record: string, value: object, fields: readonly string[]): boolean =>
  // Every field is looked at, because each look notes an echo.
  fields.filter((field) => isOldEcho(`${record} ${field}`, value[field as keyof typeof value])).length > 0;
