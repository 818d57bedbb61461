import { typeIntoField } from '../../../../kit/controls/keypadEvents';

/** How soon a scanner types its next character. */
const NEXT_LIMIT_MS = 100;

type Key = Pick<KeyboardEvent, 'key' | 'target' | 'timeStamp'>;

export const isNumberField = (target: EventTarget | null): target is HTMLInputElement =>
  target instanceof HTMLElement && target.matches('[role=spinbutton]');

/** Follows what is typed into fields for numbers, since only its end tells whether it is a scan. */
export function followDigits() {
  let burst: { field: HTMLInputElement; before: string; text: string; lastMs: number } | undefined;
  const goesOn = ({ target, timeStamp }: Key) =>
    burst && burst.field === target && timeStamp - burst.lastMs < NEXT_LIMIT_MS ? burst : undefined;

  return {
    note(event: Key): void {
      const { key, target, timeStamp: lastMs } = event;
      if (!isNumberField(target)) return;
      const { before, text } = goesOn(event) ?? { before: target.value, text: '' };
      burst = { field: target, before, text: text + key, lastMs };
    },

    /** Gives what was typed right before this key, if that is long enough. The field has its own number again. */
    takeBack(event: Key, leastLength: number): string {
      const last = goesOn(event);
      if (!last || last.text.length < leastLength) return '';
      burst = undefined;
      typeIntoField(last.field, { value: last.before });
      return last.text;
    },
  };
}
