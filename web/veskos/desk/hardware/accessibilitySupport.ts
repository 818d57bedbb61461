import { pageStorage } from '../../foundation/storage/pageStorage';
import { createAtom } from '../../foundation/stores/atom';

const STORAGE_KEY = 'AccessibilitySupport';
/** It says what is hidden, and not what is supported. */
const HIDDEN = '1';

/** Whether the system may show its own keyboard. It does so only for a browser that supports accessibility. */
export const isAccessibilitySupportOn = () => pageStorage.getItem(STORAGE_KEY) !== HIDDEN;

export const accessibilitySupportAtom = createAtom('accessibility-support', true);

const tellShell = (isOn: boolean) => void window.desktopBridge?.setAccessibilitySupportEnabled(isOn);

/** The shell forgets the setting when it ends, so each start of the page tells it anew. */
export function startAccessibilitySupport(): void {
  accessibilitySupportAtom.set(isAccessibilitySupportOn());
  tellShell(accessibilitySupportAtom.get());
}

export function toggleHideVirtualKeyboard(): void {
  const isOn = !accessibilitySupportAtom.get();
  tellShell(isOn);
  pageStorage.setItem(STORAGE_KEY, isOn ? '0' : HIDDEN);
  accessibilitySupportAtom.set(isOn);
}
