import { typeIntoField } from '../../../../kit/controls/keypadEvents';
import { toast } from '../../../../kit/toast/toast';
import { formatProductionText } from '../runner/productionText';
import { followDigits, isNumberField } from './digitsInNumbers';

/** How soon the Enter of a scanner follows its last character. */
const ENTER_LIMIT_MS = 300;

/** No number that is typed into a test is as long. */
const SHORTEST_SCAN = 6;

/**
 * Whether a character is meant for the field that has the focus. One for numbers takes no letters, and that of a list of
 * choices takes nothing.
 */
const isForField = (target: EventTarget | null, key: string) =>
  target instanceof HTMLElement &&
  target.matches(':is(input, textarea):not([readonly], [type=radio], [type=checkbox])') &&
  (!isNumberField(target) || /[\d.-]/.test(key));

/**
 * Leads what a scanner types to its field, wherever the focus is: its Enter would otherwise press the button that was used
 * last, such as that for "Pass". While a test runs or a question is open, the scan is dropped, and the operator hears of
 * it. Gives the function that ends this.
 */
export function followScanner(field: HTMLInputElement): () => void {
  let droppedMs = Number.NEGATIVE_INFINITY;
  const digits = followDigits();
  const isBarred = () => field.disabled || document.querySelector('[role=dialog]') !== null;

  function begin(scan: string): void {
    field.focus();
    field.select();
    if (scan) typeIntoField(field, { value: scan, selectionStart: scan.length, selectionEnd: scan.length });
  }

  function lead(event: KeyboardEvent): void {
    const { key, target, ctrlKey, metaKey, altKey, timeStamp } = event;
    const drop = () => {
      event.preventDefault();
      event.stopPropagation();
    };
    if (key === 'Enter') {
      const scan = digits.takeBack(event, SHORTEST_SCAN);
      if (scan && !isBarred()) {
        drop();
        begin(scan);
        field.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }));
      } else if (scan || timeStamp - droppedMs < ENTER_LIMIT_MS) {
        drop();
        const id = field.disabled ? 'production-test-card-testing' : 'production-scan-dropped';
        toast.warning(formatProductionText({ id }));
      }
    }
    // A space presses the button that has the focus, as the operator may want. No number has any.
    if (key.length !== 1 || key === ' ' || ctrlKey || metaKey || altKey) return;
    if (isForField(target, key)) {
      digits.note(event);
      return;
    }
    const scan = digits.takeBack(event, 1);
    if (isBarred()) {
      droppedMs = timeStamp;
      drop();
    } else {
      // A field for numbers would take the letter away.
      event.stopPropagation();
      begin(scan);
    }
  }
  window.addEventListener('keydown', lead, { capture: true });
  return () => window.removeEventListener('keydown', lead, { capture: true });
}
