import { randomUUID } from 'node:crypto';
import { EventEmitter } from 'node:events';
import type { MessagePort } from 'node:worker_threads';
import { type Clock, pause } from '../clock';
import type { Bounds, PlatformWindow, WindowEvents, WindowOptions } from '../index';
import type { FromPage, ToPage } from '../pageScript';
import { decodeMessage, encodeMessage } from '../wire';
import { type Place, TAB_PATH, type TabSetup, type ToTab } from './tabScript';

/** How long a window waits for its next document after one has left. A reload takes less. */
const RELOAD_MS = 1000;
/** How long a document may take from its first byte to its line. One whose tab was closed meanwhile never has a line. */
const COMING_MS = 10_000;
/** The code with which a browser ends the line of a document that it leaves, in contrast to a line that is cut. */
const DOCUMENT_LEFT = 1001;

export interface TabKeeper {
  clock: Clock;
  /** Shows a window that its browser has not opened yet, and brings any other forward. */
  bringUp(window: TabWindow): void;
  noteFocus(window: TabWindow): void;
  hasFocus(window: TabWindow): boolean;
}

let lastWindowId = 0;

/**
 * A window that any browser shows. It lasts while its documents come and go, and only one of them counts at a time.
 * Where it lies and how large it is decides the browser, so what the shell wants of that is only noted.
 */
export class TabWindow implements PlatformWindow {
  readonly id = ++lastWindowId;
  readonly events = new EventEmitter<WindowEvents>();

  private url = '';
  private bounds: Bounds;
  private readonly modes = { isMinimized: false, isMaximized: false, isFullScreen: false, isAlwaysOnTop: false };
  private shown = false;
  private destroyed = false;
  private wasReady = false;
  private shortcuts: string[] = [];
  /** The line of the document that counts. It has a port while the document is there. */
  line = '';
  private port: MessagePort | undefined;
  /** When this document was let in. It is absent once the document has been there. */
  private admittedMs: number | undefined;
  /** When the last document left. */
  private leftMs: number | undefined;
  /** The line of the last document that was left by its own tab. What it said at that moment may still be on its way. */
  private leftLine = '';
  private readonly frames = new Set<TabWindow>();

  constructor(
    readonly options: WindowOptions,
    readonly place: Place,
    private readonly keeper: TabKeeper,
  ) {
    const { x = 0, y = 0, width = 0, height = 0 } = options;
    this.bounds = { x, y, width, height };
  }

  /** The address at which the page server has the document. */
  get address(): string {
    if (!this.url.startsWith('http')) return this.url && `${TAB_PATH}frame-${this.id}`;
    const { pathname, search } = new URL(this.url);
    return pathname + search;
  }

  isDestroyed = () => this.destroyed;
  isVisible = () => this.shown && !this.destroyed;
  isCrashed = () => false;
  isLoading = () => false;
  getURL = () => this.url;
  getTitle = () => '';
  getProcessId = () => undefined;
  getDevToolsMode = () => undefined;
  getState = async () => ({
    ...this.modes,
    bounds: this.bounds,
    contentSize: [this.bounds.width, this.bounds.height] as [number, number],
    isFocused: this.keeper.hasFocus(this),
  });

  show = () => this.setShown(true);
  hide = () => this.setShown(false);
  minimize = () => this.note({ isMinimized: true });
  restore = () => this.note({ isMinimized: false });
  setMaximized = (isMaximized: boolean) => this.note({ isMaximized });
  setFullScreen = (isFullScreen: boolean) => this.note({ isFullScreen });
  setAlwaysOnTop = (isAlwaysOnTop: boolean) => this.note({ isAlwaysOnTop });
  async setBounds(bounds: Partial<Bounds>): Promise<void> {
    const given = Object.entries(bounds).filter(([, value]) => value !== undefined);
    this.bounds = { ...this.bounds, ...Object.fromEntries(given) };
  }
  setContentSize = (width: number, height: number) => this.setBounds({ width, height });
  async focus(): Promise<void> {
    if (this.url && this.place !== 'frame') this.keeper.bringUp(this);
  }
  async setOpacity() {}
  async blur() {}
  async setSkipTaskbar() {}
  async setResizable() {}
  async setIgnoreMouseEvents() {}
  async openDevTools() {}
  followMoves() {}
  setPageRules() {}

  async loadURL(url: string): Promise<void> {
    this.url = url;
    this.events.emit('did-start-loading');
    if (this.place === 'tab') {
      await this.reload();
      this.markReady();
    } else this.keeper.bringUp(this);
    this.events.emit('did-stop-loading');
  }

  async reload(): Promise<void> {
    // A document that has no line yet is refused when it asks for that, and then loads anew as well.
    if (this.port) this.post({ kind: 'anew' });
    else this.line = '';
  }

  postMessage(message: unknown): void {
    this.post({ kind: 'message', message });
  }

  setShortcuts(keys: string[]): void {
    this.shortcuts = keys;
    this.postSetting();
  }

  async destroy(): Promise<void> {
    if (this.destroyed) return;
    this.destroyed = true;
    this.post({ kind: 'over' });
    this.events.emit('closed');
  }

  isConnected = () => this.port !== undefined;
  owns = (line: string) => line === this.line && !this.destroyed;
  /** The lines whose documents may use the services. */
  getLines = () => [this.line, this.leftLine].filter(Boolean);

  /** Whether a document shows the window, or is about to. */
  isTaken(): boolean {
    const isComing = this.admittedMs !== undefined && this.keeper.clock.now() - this.admittedMs < COMING_MS;
    return this.isConnected() || (this.line !== '' && isComing);
  }

  /** Waits a moment whether this document is just being left, as it is in a reload. */
  async isLeft(line: string): Promise<boolean> {
    const { clock } = this.keeper;
    const start = clock.now();
    while (this.leftLine !== line && clock.now() - start < RELOAD_MS) await pause(clock, 20);
    return this.leftLine === line;
  }

  /** Takes the window from its document and gives it to a new one. Returns what that has to know. */
  admit(): Pick<TabSetup, 'line' | 'wasAway'> {
    const now = this.keeper.clock.now();
    const wasAway = this.leftMs !== undefined && now - this.leftMs > RELOAD_MS;
    this.post({ kind: 'over' });
    this.forgetDocument();
    this.line = TAB_PATH + randomUUID();
    this.admittedMs = now;
    return { line: this.line, wasAway };
  }

  connect(port: MessagePort): void {
    this.port = port;
    this.admittedMs = undefined;
    this.leftMs = undefined;
    port.on('message', (data: string | number) => {
      // A document that has lost its window may not know it yet: a question of its browser can hold it up for long.
      if (this.port !== port) return;
      if (typeof data === 'string') this.receive(decodeMessage(data) as FromPage, port);
      else void this.noteEnd(data);
    });
    this.markReady();
  }

  /** Has the document open a window, or show it in a frame that goes with the document. */
  open(window: TabWindow): void {
    const isFrame = window.place === 'frame';
    if (isFrame) this.frames.add(window);
    const { width, height } = window.bounds;
    this.post({
      kind: 'open',
      opening: { name: `window-${window.id}`, address: window.address, isFrame, width, height },
    });
  }

  post(message: ToPage | ToTab): void {
    this.port?.postMessage(encodeMessage(message));
  }

  private async noteEnd(code: number): Promise<void> {
    const { line } = this;
    this.forgetDocument();
    this.leftMs = this.keeper.clock.now();
    if (code === DOCUMENT_LEFT) this.leftLine = line;
    if (this.place === 'frame') this.close();
    if (this.place !== 'popup' || code !== DOCUMENT_LEFT) return;
    await pause(this.keeper.clock, RELOAD_MS);
    if (this.line === line && !this.isConnected()) this.close();
  }

  private forgetDocument(): void {
    this.port = undefined;
    for (const frame of this.frames) frame.close();
    this.frames.clear();
  }

  private receive(received: FromPage, port: MessagePort): void {
    if (received.kind === 'message') {
      // The answer must reach the very document that asked.
      const reply = (message: unknown) => port.postMessage(encodeMessage({ kind: 'message', message }));
      this.events.emit('page-message', received.message, reply);
    }
    if (received.kind === 'hello') this.postSetting();
    if (received.kind === 'focus') this.keeper.noteFocus(this);
    if (received.kind === 'shortcut') this.events.emit('shortcut', received.key);
    if (received.kind === 'close') this.close();
  }

  /** Ends the window because its page or its browser has closed it. */
  close(): void {
    if (this.destroyed) return;
    this.events.emit('close');
    void this.destroy();
  }

  private postSetting = () => this.post({ kind: 'setting', shortcuts: this.shortcuts, hidesKeyboard: false });

  private markReady(): void {
    if (this.wasReady) return;
    this.wasReady = true;
    this.events.emit('ready-to-show');
  }

  private async setShown(shown: boolean): Promise<void> {
    if (shown === this.shown) return;
    this.shown = shown;
    this.events.emit(shown ? 'show' : 'hide');
  }

  private async note(modes: Partial<TabWindow['modes']>): Promise<void> {
    Object.assign(this.modes, modes);
  }
}
