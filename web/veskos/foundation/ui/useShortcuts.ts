import { useEffect, useEffectEvent } from 'react';

/** By chord: "Ctrl+", "Alt+" and "Shift+" in this order, then the key, a letter in upper case: "Ctrl+Shift+Z". */
export type Shortcuts = Readonly<Record<string, ((event: KeyboardEvent) => void) | undefined>>;

const OWNS_ITS_KEYS = 'input, textarea, select, [contenteditable], [role=menu], [role=listbox]';

/** The key is meant for a field, a menu or a dialog, and not for the page behind it. */
export function isKeyTaken(event: KeyboardEvent): boolean {
  const { target, defaultPrevented, isComposing, ctrlKey, metaKey, key } = event;
  // The shell keeps chords such as Ctrl+F from the browser before the page sees them. That does not use them up.
  if ((defaultPrevented && !ctrlKey && !metaKey) || isComposing) return true;
  // A slider keeps the focus after a drag. Chords such as Ctrl+Z mean nothing to it, and undo that drag.
  const isForSlider = !((ctrlKey || metaKey) && key.length === 1);
  const owners = isForSlider ? `${OWNS_ITS_KEYS}, [role=slider]` : OWNS_ITS_KEYS;
  if (target instanceof Element && target.closest(owners)) return true;
  return [...document.querySelectorAll('[role=dialog]')].some((dialog) => dialog.checkVisibility());
}

/** The command key of a Mac counts as Ctrl. */
function toChord({ ctrlKey, metaKey, altKey, shiftKey, key }: KeyboardEvent): string {
  const parts = [(ctrlKey || metaKey) && 'Ctrl', altKey && 'Alt', shiftKey && 'Shift'];
  return [...parts.filter(Boolean), key.length === 1 ? key.toUpperCase() : key].join('+');
}

/** Keys that hold for the whole page while the calling view is shown. */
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
