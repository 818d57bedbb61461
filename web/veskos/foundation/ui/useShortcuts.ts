import { useEffect, useEffectEvent } from 'react';
import { isTypedInto } from './isTypedInto';

/**
 * The shortcuts by their keys: "Ctrl+", "Alt+" and "Shift+" in this order, and then the key, with letters in upper
 * case, such as "Ctrl+Shift+Z".
 */
export type Shortcuts = Readonly<Record<string, ((event: KeyboardEvent) => void) | undefined>>;

const OWNS_ITS_KEYS = 'input, textarea, select, [contenteditable], [role=menu], [role=listbox]';

/** What takes all keys while it is open, wherever the focus is. A menu that fades away does not. */
const TAKES_ALL_KEYS = '[role=dialog], .ant-dropdown:not([class*=-leave]) [role=menu]';

const isUndoKey = ({ ctrlKey, metaKey, key }: KeyboardEvent) => (ctrlKey || metaKey) && /^[zy]$/i.test(key);

/** Whether a key is meant for a field, a menu or a dialog, and not for the page behind it. */
export function isKeyTaken(event: KeyboardEvent): boolean {
  const { target, defaultPrevented, isComposing, ctrlKey, metaKey, key } = event;
  // The shell stops the browser's reaction to keys such as Ctrl+F before the page gets them, which may still use them.
  if ((defaultPrevented && !ctrlKey && !metaKey) || isComposing) return true;
  // A slider keeps the focus after a drag. Keys such as Ctrl+Z do nothing in it, so they can undo that drag.
  const isForSlider = !((ctrlKey || metaKey) && key.length === 1);
  const owners = isForSlider ? `${OWNS_ITS_KEYS}, [role=slider]` : OWNS_ITS_KEYS;
  const owner = target instanceof Element && target.closest(owners);
  // The browser would else change the text of an earlier field, and the layer that was moved there would stay.
  const isForPage = owner instanceof HTMLInputElement && isUndoKey(event) && !isTypedInto(owner);
  if (owner && !isForPage) return true;
  return [...document.querySelectorAll(TAKES_ALL_KEYS)].some((open) => open.checkVisibility());
}

/** Gives the name of the pressed keys. The command key of a Mac counts as Ctrl. */
function toChord({ ctrlKey, metaKey, altKey, shiftKey, key }: KeyboardEvent): string {
  const parts = [(ctrlKey || metaKey) && 'Ctrl', altKey && 'Alt', shiftKey && 'Shift'];
  return [...parts.filter(Boolean), key.length === 1 ? key.toUpperCase() : key].join('+');
}

/** Handles shortcuts for the whole page while the calling view is shown. */
export function useShortcuts(shortcuts: Shortcuts): void {
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    // A browser that fills in a form sends key events without a key.
    const run = event.key ? shortcuts[toChord(event)] : undefined;
    if (!run || isKeyTaken(event)) return;
    event.preventDefault();
    run(event);
  });
  useEffect(() => {
    window.addEventListener('keydown', onKeyDown);
    return () => window.removeEventListener('keydown', onKeyDown);
  }, []);
}
