import { pageStorage } from '../../foundation/storage/pageStorage';
import { createAtom } from '../../foundation/stores/atom';

const STORAGE_KEY = 'AccessibilitySupport';
/** The stored value for "off", since the entry says what is hidden. */
const HIDDEN = '1';

/** Whether the system may show its own keyboard. It does so only for a browser that supports accessibility. */
export const isAccessibilitySupportOn = () => pageStorage.getItem(STORAGE_KEY) !== HIDDEN;

export const accessibilitySupportAtom = createAtom('accessibility-support', true);

const tellShell = (isOn: boolean) => void window.desktopBridge?.setAccessibilitySupportEnabled(isOn);

/** Tells the shell of the setting at each start of the page, because the shell forgets it when it ends. */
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
