import type { Preload } from '../index';
import { buildPageScript, TO_PAGE, TO_SHELL } from '../pageScript';
import { decodeMessage } from '../wire';

/** Below this path the tabs ask the host about themselves. */
export const TAB_PATH = '/tab/';
/** The end of an address by which a document takes its window over from another one. */
export const TAKE_OVER = 'use-here';
/** The end of the address at which the next document of a tab asks whether the last one has left its window. */
export const JUST_LEFT = '?left';

/** How a browser shows a window: in a tab, in a pop-up window, or in a frame over the page that has the focus. */
export type Place = 'tab' | 'popup' | 'frame';

export interface TabSetup {
  place: Place;
  /** The document's own address below `TAB_PATH`. It stands for the document as long as that may show its window. */
  line: string;
  /** The address of the window. That of the document may be longer, by `TAKE_OVER`. */
  address: string;
  /** Whether no document has shown the window for a while. */
  wasAway: boolean;
  /** What stands above the page of a frame. "{title}" is the title of that page. */
  caption: string;
}

export interface Opening {
  name: string;
  address: string;
  isFrame: boolean;
  width: number;
  height: number;
}

/** What the host tells a document itself. All else is for the page in it. */
export type ToTab = { kind: 'open'; opening: Opening } | { kind: 'link'; url: string } | { kind: 'anew' | 'over' };

/** The script that connects a document with the shell and then does what it does in every window. */
export function buildTabScript(setup: TabSetup, preload: Preload | undefined): string {
  const { place, wasAway, line } = setup;
  const names = { toShell: TO_SHELL, toPage: TO_PAGE };
  const facts = { isFrame: place === 'frame', wasAway, servicePrefix: line };
  return `(${runInTab})(${JSON.stringify({ ...setup, ...names })}, ${decodeMessage});\n${buildPageScript(preload, facts)}`;
}

/** Keeps the line to the shell. It is copied into the page as text, so it uses nothing outside itself. */
function runInTab(setup: TabSetup & { toShell: string; toPage: string }, decode: typeof decodeMessage): void {
  const { place, line, address, caption } = setup;
  const closeWindow = window.close.bind(window);
  const unsent: string[] = [];
  let socket: WebSocket;
  let wasOpen = false;
  let isLeaving = false;

  /** Gives whether the text has been sent, or will be as soon as the line stands for the first time. */
  function toShell(text: string): boolean {
    if (socket.readyState === WebSocket.OPEN) socket.send(text);
    else if (wasOpen) return false;
    else unsent.push(text);
    return true;
  }

  /** Loads the document anew. The host decides what comes then. */
  function loadAnew(): void {
    isLeaving = true;
    location.reload();
  }

  /** Ends this document, because it no longer shows its window. */
  function leave(): void {
    isLeaving = true;
    if (place === 'frame') frameElement?.parentElement?.remove();
    else if (place === 'popup') closeWindow();
    else loadAnew();
  }

  function open(opening: Opening): void {
    const { name, width, height, isFrame } = opening;
    if (isFrame) {
      openFrame(opening);
      return;
    }
    // A window of this name that is open already stays as it is and comes forward.
    const popup = window.open('', name, `popup,width=${width},height=${height}`);
    // The browser has blocked the window and says so. A click makes up for that.
    if (!popup) {
      addEventListener('click', () => open(opening), { capture: true, once: true });
      return;
    }
    if (popup.location.href === 'about:blank') popup.location.replace(opening.address);
    popup.focus();
  }

  function openFrame({ address: src, width, height }: Opening): void {
    const style = `width:min(${width}px,96vw);height:min(${height}px,92vh);padding:0;border:1px solid #323b4b;border-radius:8px;overflow:hidden`;
    // The page stays in use beside it, like beside a window: a folder that is slow to open must not hold up a CUT.
    const box = Object.assign(document.createElement('div'), { style, popover: 'manual' });
    const frame = Object.assign(document.createElement('iframe'), { src, style: 'width:100%;height:100%;border:0' });
    box.append(frame);
    document.body.append(box);
    box.showPopover();
  }

  function connect(): void {
    socket = new WebSocket(location.origin.replace('http', 'ws') + line);
    socket.addEventListener('open', () => {
      for (const text of unsent.splice(0)) socket.send(text);
      if (wasOpen) dispatchEvent(new Event('reconnected'));
      wasOpen = true;
    });
    socket.addEventListener('message', ({ data }) => {
      const message = decode(data) as ToTab;
      if (message.kind === 'open') open(message.opening);
      else if (message.kind === 'link') window.open(message.url, '_blank', 'noopener');
      else if (message.kind === 'anew') loadAnew();
      else if (message.kind === 'over') leave();
      else Reflect.get(window, setup.toPage)(data);
    });
    socket.addEventListener('close', () => {
      if (isLeaving) return;
      if (wasOpen) Reflect.get(window, setup.toPage)('{"kind":"cut"}');
      // A frame belongs to a request, which has failed with the line.
      if (place === 'frame') leave();
      else void reconnect();
    });
  }

  /** Waits until the host answers again. It tells whether this document may go on. */
  async function reconnect(): Promise<void> {
    const reply = await fetch(line).catch(() => undefined);
    if (reply?.status === 204) connect();
    else if (reply) leave();
    else setTimeout(reconnect, 1000);
  }

  // Ctrl+W reaches the browser alone, and in a show a stray one must not take the console away.
  let isShortcut = false;
  const noteKeys = ({ ctrlKey, metaKey }: KeyboardEvent | PointerEvent) => {
    isShortcut = ctrlKey || metaKey;
  };
  for (const type of ['keydown', 'keyup', 'pointermove'] as const) addEventListener(type, noteKeys, true);
  addEventListener('beforeunload', (event) => {
    // Nothing may ask the operator whether to leave a document that no longer counts.
    if (isLeaving) return event.stopImmediatePropagation();
    if (isShortcut) event.preventDefault();
  });
  if (place !== 'frame') history.replaceState(history.state, '', address + location.hash);
  if (place === 'frame') {
    addEventListener('load', () => {
      const style = 'padding:12px 12px 0;font-weight:600';
      const textContent = caption.replace('{title}', () => document.title);
      document.body.prepend(Object.assign(document.createElement('div'), { style, textContent }));
    });
  }
  Reflect.set(window, setup.toShell, toShell);
  addEventListener('focus', () => toShell('{"kind":"focus"}'));
  connect();
}
