import { randomUUID } from 'node:crypto';
import { EventEmitter } from 'node:events';
import type { MessagePort } from 'node:worker_threads';
import { type Clock, pause } from '../clock';
import type { Bounds, PlatformWindow, WindowEvents, WindowOptions } from '../index';
import type { FromPage, ToPage } from '../pageScript';
import { decodeMessage, encodeMessage } from '../wire';
import { type Place, TAB_PATH, type TabSetup, type ToTab } from './tabScript';

/** How long a window waits for its next document after one has left. A reload takes less. */
export const RELOAD_MS = 1000;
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
  /** The line of the document that counts, and how far that has come. */
  private line = '';
  private state: 'coming' | 'there' | 'leaving' | 'away' = 'away';
  private port: MessagePort | undefined;
  /** When the last document left. */
  private leftMs: number | undefined;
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
    this.line = '';
    this.state = 'leaving';
    this.post({ kind: 'anew' });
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
  isTaken = () => this.state === 'there';
  owns = (line: string) => line === this.line && !this.destroyed;

  /** Waits whether the document that counts is just being left. */
  async untilLeft(): Promise<void> {
    const { clock } = this.keeper;
    const start = clock.now();
    while (['coming', 'there'].includes(this.state) && clock.now() - start < RELOAD_MS) await pause(clock, 20);
  }

  /** Makes way for another document, and gives its line and what it has to know. */
  admit(): Pick<TabSetup, 'line' | 'wasAway'> {
    const wasAway = this.leftMs !== undefined && this.keeper.clock.now() - this.leftMs > RELOAD_MS;
    if (this.state !== 'leaving') this.post({ kind: 'over' });
    this.forgetDocument('coming');
    this.line = TAB_PATH + randomUUID();
    return { line: this.line, wasAway };
  }

  connect(port: MessagePort): void {
    this.port = port;
    this.state = 'there';
    this.leftMs = undefined;
    port.on('message', (data: string | number) => {
      if (typeof data === 'string') this.receive(decodeMessage(data) as FromPage, port);
      else void this.noteEnd(port, data);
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

  private async noteEnd(port: MessagePort, code: number): Promise<void> {
    if (this.port !== port) return;
    this.forgetDocument('away');
    this.leftMs = this.keeper.clock.now();
    if (this.place === 'frame') this.close();
    if (this.place !== 'popup' || code !== DOCUMENT_LEFT) return;
    const { line } = this;
    await pause(this.keeper.clock, RELOAD_MS);
    if (this.line === line && !this.isConnected()) this.close();
  }

  private forgetDocument(state: 'coming' | 'away'): void {
    this.port = undefined;
    this.state = state;
    for (const frame of this.frames) frame.close();
    this.frames.clear();
  }

  private receive(received: FromPage, port: MessagePort): void {
    if (received.kind === 'message') {
      // The answer must reach the very document that asked.
      const reply = (message: unknown) => port.postMessage(encodeMessage({ kind: 'message', message }));
      this.events.emit('page-message', received.message, reply);
    }
    if (received.kind === 'leaving' && this.port === port) this.state = 'leaving';
    if (received.kind === 'staying') {
      if (this.port === port) this.state = 'there';
      else port.postMessage(encodeMessage({ kind: 'over' }));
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
