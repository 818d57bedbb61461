import type { PageLink, Preload } from './index';
import { decodeMessage, encodeMessage } from './wire';

export const TO_SHELL = '__toShell';
export const TO_PAGE = '__toPage';

export type FromPage =
  | { kind: 'hello' | 'close' | 'resize' | 'seen' | 'hold' | 'focus' }
  | { kind: 'shortcut'; key: string }
  | { kind: 'lock-screen'; isLocked: boolean }
  | { kind: 'message'; message: unknown };
export type ToPage =
  | { kind: 'setting'; shortcuts: string[]; hidesKeyboard: boolean }
  | { kind: 'message'; message: unknown }
  | { kind: 'leaving' | 'kept' | 'cut' };

interface PageFacts extends Pick<PageLink, 'wasAway' | 'servicePrefix'> {
  /** Whether the window itself is a frame of another one. */
  isFrame?: boolean;
}

/**
 * The script that runs in every document of a window before the document's own. Whoever uses it makes the function
 * `TO_SHELL` there, which takes text to the shell, and calls `TO_PAGE` with text from there.
 */
export function buildPageScript(preload: Preload | undefined, facts?: PageFacts): string {
  const names = JSON.stringify({ toShell: TO_SHELL, toPage: TO_PAGE, origin: preload?.origin, ...facts });
  const tools = [encodeMessage, decodeMessage, findShortcut].join(', ');
  return `(${runInPage})(${names}, ${tools}, function (link) {\n${preload?.source ?? ''}\n});`;
}

/** Which of these keys was pressed with Ctrl or Cmd alone. The function is copied into pages as text. */
export function findShortcut(event: KeyboardEvent, keys: readonly string[]): string | undefined {
  const key = event.key?.toLowerCase();
  const isShortcut = (event.ctrlKey || event.metaKey) && !event.altKey && !event.shiftKey && keys.includes(key);
  return isShortcut ? key : undefined;
}

interface LockWatch extends EventTarget {
  readonly screenState: 'locked' | 'unlocked' | null;
  start(options: { threshold: number }): Promise<void>;
}

/** Connects a page with the shell. The function is copied into the page as text, so it uses nothing outside itself. */
function runInPage(
  names: { toShell: string; toPage: string; origin?: string } & PageFacts,
  encode: typeof encodeMessage,
  decode: typeof decodeMessage,
  readShortcut: typeof findShortcut,
  preload: (link: PageLink) => void,
) {
  const toShell: ((text: string) => unknown) | undefined = Reflect.get(window, names.toShell);
  Reflect.deleteProperty(window, names.toShell);
  if (!toShell) return;

  const send = (message: FromPage) => toShell(encode(message));
  const isWindow = window === window.top || names.isFrame;
  const listeners: ((message: unknown) => void)[] = [];
  const cutListeners: (() => void)[] = [];
  let shortcuts: string[] = [];
  let hidesKeyboard = false;
  let isLeaving = false;
  /** Another document comes into the window, or this one again. If it does not, the page stays as it was. */
  function noteLeaving(): void {
    isLeaving = true;
    setTimeout(() => {
      isLeaving = false;
    }, 1000);
  }
  Object.defineProperty(window, names.toPage, {
    value: (text: string) => {
      const received = decode(text) as ToPage;
      if (received.kind === 'setting') ({ shortcuts, hidesKeyboard } = received);
      else if (received.kind === 'leaving') noteLeaving();
      else if (received.kind === 'kept') dispatchEvent(new Event('kept-open'));
      else if (received.kind === 'cut') for (const listener of cutListeners) listener();
      else if (received.kind === 'message') for (const listener of listeners) listener(received.message);
    },
  });

  /** Has the system show no keyboard for the field that gets the focus. Afterwards the field is as it was. */
  function keepKeyboardAway({ target }: FocusEvent): void {
    if (!hidesKeyboard || !(target instanceof HTMLElement)) return;
    const usual = target.getAttribute('inputmode');
    target.setAttribute('inputmode', 'none');
    const restore = () =>
      usual === null ? target.removeAttribute('inputmode') : target.setAttribute('inputmode', usual);
    target.addEventListener('focusout', restore, { once: true });
  }

  if (isWindow) {
    const takeShortcut = (event: KeyboardEvent) => {
      const key = readShortcut(event, shortcuts);
      if (!key) return;
      event.preventDefault();
      event.stopImmediatePropagation();
      if (event.isTrusted) send({ kind: 'shortcut', key });
    };
    addEventListener('keydown', takeShortcut, true);
    addEventListener('focusin', keepKeyboardAway, true);
    addEventListener('resize', () => send({ kind: 'resize' }));
    document.addEventListener('visibilitychange', () => document.hidden || send({ kind: 'seen' }));
    window.close = () => send({ kind: 'close' });
    // The desktop's own button closes the window at once, unless the page prevents this event. It then
    // hears that it was kept open, and can ask the operator.
    navigation.addEventListener('navigate', ({ destination }) => destination.sameDocument || noteLeaving());
    addEventListener('beforeunload', (event) => {
      if (isLeaving || dispatchEvent(new Event('closing', { cancelable: true }))) return;
      event.preventDefault();
      send({ kind: 'hold' });
    });
    send({ kind: 'hello' });
  }

  // Whether a key press would make the browser act. The page still sees such events, but in a show a stray Ctrl+W or F5
  // must not take the console away.
  const isBrowserKey = ({ key, ctrlKey, metaKey, altKey, shiftKey }: KeyboardEvent) =>
    /^(F[13567]|F12|Browser\w+)$/.test(key) ||
    ((ctrlKey || metaKey) && !altKey && (/^[dfghjlnoprstuw0=+-]$/i.test(key) || (shiftKey && /^[ciq]$/i.test(key)))) ||
    (altKey && !navigator.platform.startsWith('Mac') && /^(ArrowLeft|ArrowRight|Home)$/.test(key));
  addEventListener('keydown', (event) => isBrowserKey(event) && event.preventDefault(), true);
  addEventListener('contextmenu', (event) => event.preventDefault());
  // The two side buttons of a mouse would go back in the history, to the empty page that the window opened with.
  addEventListener('mouseup', (event) => event.button > 2 && event.preventDefault(), true);
  // A file or address that is dropped beside its place would open in a browser window over the console.
  addEventListener('dragover', (event) => {
    const isField = event.target instanceof Element && event.target.closest('input, textarea, [contenteditable]');
    if (event.defaultPrevented || isField || !event.dataTransfer) return;
    event.preventDefault();
    event.dataTransfer.dropEffect = 'none';
  });

  /** Tells the shell of the lock screen: first how it is, then every change. The browser tells that only to pages. */
  function followLockScreen() {
    const IdleDetector: (new () => LockWatch) | undefined = Reflect.get(window, 'IdleDetector');
    if (!IdleDetector) return;
    const watch = new IdleDetector();
    watch.addEventListener('change', () => send({ kind: 'lock-screen', isLocked: watch.screenState === 'locked' }));
    // The shortest time that the browser accepts. It is about the operator's idle hands, which do not matter here.
    watch.start({ threshold: 60_000 }).catch(() => {});
  }

  if (location.origin !== names.origin) return;
  if (isWindow) {
    followLockScreen();
    // Otherwise the browser deletes what the page has stored, such as the operator's settings, when the disk runs full.
    navigator.storage?.persist().catch(() => {});
  }
  preload({
    send(message) {
      if (send({ kind: 'message', message }) === false) throw new Error('The connection to the shell is cut.');
    },
    onMessage: (listener) => void listeners.push(listener),
    wasAway: names.wasAway,
    servicePrefix: names.servicePrefix,
    onCut: (listener) => void cutListeners.push(listener),
  });
}
