import { isEqual } from '../../../common/isEqual';

/** Gives a function that sends a value unless it says the same as the one sent before. */
export function onlyChanges<Value>(send: (value: Value) => void): (value: Value) => void {
  let last: { value: Value } | undefined;
  return (value) => {
    if (last && isEqual(last.value, value)) return;
    last = { value };
    send(value);
  };
}

/** Gives the fields that differ from what was sent, and notes them as sent. Gives nothing when none differs. */
export function takeChangedFields<Fields extends object>(sent: Partial<Fields>, now: Fields) {
  const changed = Object.entries(now).filter(([key, value]) => !isEqual(sent[key as keyof Fields], value));
  Object.assign(sent, now);
  return changed.length > 0 ? (Object.fromEntries(changed) as Partial<Fields>) : undefined;
}

/**
 * Makes a function that does the work once, however often it is called, when the code that is running now has ended.
 * That is before the page is drawn, so the operator never sees what the worker has not been sent.
 */
export function beforeNextPaint(work: () => void) {
  let isDue = false;
  function flush(): void {
    if (!isDue) return;
    isDue = false;
    work();
  }
  function request(): void {
    if (!isDue) queueMicrotask(flush);
    isDue = true;
  }
  function cancel(): void {
    isDue = false;
  }
  return { request, flush, cancel };
}
