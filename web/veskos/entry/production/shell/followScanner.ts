import { toast } from '../../../../kit/toast/toast';
import { formatProductionText } from '../runner/productionText';

/** How soon the Enter of a scanner follows its last character. */
const ENTER_LIMIT_MS = 300;

/** Whether a character is meant for the field that has the focus. One for numbers takes no letters. */
const isForField = (target: EventTarget | null, key: string) =>
  target instanceof HTMLElement &&
  target.matches('input, textarea') &&
  (target.role !== 'spinbutton' || /[\d.-]/.test(key));

/**
 * Leads what a scanner types to its field, wherever the focus is: its Enter would otherwise press the button that was used
 * last, such as that for "Pass". While a test runs or a question is open, the scan is dropped, and the operator hears of
 * it. Gives the function that ends this.
 */
export function followScanner(field: HTMLInputElement): () => void {
  let droppedMs = Number.NEGATIVE_INFINITY;

  function lead(event: KeyboardEvent): void {
    const { key, target, ctrlKey, metaKey, altKey, timeStamp } = event;
    const drop = () => {
      event.preventDefault();
      event.stopPropagation();
    };
    if (key === 'Enter' && timeStamp - droppedMs < ENTER_LIMIT_MS) {
      drop();
      const id = field.disabled ? 'production-test-card-testing' : 'production-scan-dropped';
      toast.warning(formatProductionText({ id }));
    }
    // A space presses the button that has the focus, as the operator may want. No number has any.
    if (key.length !== 1 || key === ' ' || ctrlKey || metaKey || altKey || isForField(target, key)) return;
    if (field.disabled || document.querySelector('[role=dialog]')) {
      droppedMs = timeStamp;
      drop();
    } else {
      field.focus();
      field.select();
    }
  }
  window.addEventListener('keydown', lead, { capture: true });
  return () => window.removeEventListener('keydown', lead, { capture: true });
}
