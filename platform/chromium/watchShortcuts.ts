import { findShortcut } from '../pageScript';
import type { BrowserSession } from './BrowserSession';

const BINDING = '__shortcut';

/** Tells of a window's shortcuts that are pressed in its developer tools, which then do not act on them themselves. */
export async function watchShortcuts(
  developerTools: BrowserSession,
  keys: readonly string[],
  onShortcut: (key: string) => void,
): Promise<void> {
  developerTools.on('Runtime.bindingCalled', ({ payload }) => onShortcut(payload));
  await developerTools.send('Runtime.enable');
  await developerTools.send('Runtime.addBinding', { name: BINDING });
  const expression = `(${listen})(${JSON.stringify(keys)}, ${findShortcut}, window.${BINDING})`;
  await developerTools.send('Runtime.evaluate', { expression });
}

/** Listens in the developer tools. It is copied there as text, so it uses nothing outside itself. */
function listen(keys: readonly string[], readShortcut: typeof findShortcut, tell: (key: string) => void): void {
  const take = (event: KeyboardEvent) => {
    const key = readShortcut(event, keys);
    if (!key) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    tell(key);
  };
  addEventListener('keydown', take, true);
}
