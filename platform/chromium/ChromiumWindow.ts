import { EventEmitter } from 'node:events';
import { setTimeout as delay } from 'node:timers/promises';
import type { Bounds, PageRules, PlatformWindow, WindowEvents, WindowOptions, WindowState } from '../index';
import { type BrowserProcess, evaluate } from './BrowserProcess';
import type { BrowserSession } from './BrowserSession';
import { findPageProcess } from './processMetrics';
import { type FrameMode, WindowFrame } from './WindowFrame';
import { WindowPage } from './WindowPage';
import { watchShortcuts } from './watchShortcuts';

/** How long a question about a window waits for the page. A busy page must not hold the answer up. */
const PAGE_ANSWER_LIMIT_MS = 300;
/** How often the place of a window is looked at while somebody follows it. The browser does not tell of moves. */
const LOOK_FOR_MOVES_MS = 250;

interface Opened {
  session: BrowserSession;
  frame: WindowFrame;
  page: WindowPage;
}

let lastWindowId = 0;

/**
 * A window of the application, over a window of the browser. The browser cannot hide its windows. So the real window
 * opens only when it has something to load or is shown. While it should be hidden it stays minimized, and its place and
 * mode are only noted.
 */
export class ChromiumWindow implements PlatformWindow {
  readonly id = ++lastWindowId;
  readonly events = new EventEmitter<WindowEvents>();
  targetId: string | undefined;

  private opened: Opened | undefined;
  private queue: Promise<unknown> = Promise.resolve();
  private shown = false;
  private opacity = 1;
  /** The place and mode that the window gets when it comes into sight. Absent while it is in sight. */
  private noted: { bounds: Partial<Bounds>; mode: FrameMode } | undefined;
  private shortcuts: string[] = [];
  private hidesKeyboard = false;
  private wasFullScreen = false;
  /** The mode from which the window was minimized. The browser forgets that it was in full screen. */
  private wasMinimizedFrom: FrameMode = 'normal';
  private title = '';
  private pageProcess: { url: string; id?: number } | undefined;
  private devToolsId: string | undefined;
  private pageRules: PageRules | undefined;
  private crashed = false;
  private destroyed = false;

  constructor(
    private readonly browser: BrowserProcess,
    private readonly options: WindowOptions,
    private readonly onLockScreen: (isLocked: boolean) => void,
  ) {
    const { x, y, width, height, fullscreen } = options;
    this.noted = { bounds: { x, y, width, height }, mode: fullscreen ? 'fullscreen' : 'normal' };
  }

  isDestroyed = () => this.destroyed;
  isVisible = () => this.shown && !this.destroyed;
  isCrashed = () => this.crashed;
  isLoading = () => this.opened?.page.isLoading ?? false;
  getURL = () => this.opened?.page.url ?? '';
  getTitle = () => this.title;
  getProcessId = () => this.pageProcess?.id;
  getDevToolsMode = () => (this.devToolsId ? ('detached' as const) : undefined);

  getState(): Promise<WindowState> {
    return this.inTurn(async () => {
      const { mode, bounds: known } = this.noted ?? (await this.inSight().frame.read());
      const { x = 0, y = 0, width = 0, height = 0 } = known;
      const inPage = this.noted ? undefined : await this.askPage();
      return {
        bounds: { x, y, width, height },
        contentSize: inPage?.size ?? [width, height],
        isMinimized: mode === 'minimized',
        isMaximized: mode === 'maximized',
        isFullScreen: mode === 'fullscreen',
        isFocused: mode !== 'minimized' && inPage?.hasFocus === true,
        isAlwaysOnTop: false,
      };
    });
  }

  show = () => this.setShown(true);
  hide = () => this.setShown(false);

  setOpacity(opacity: number): Promise<void> {
    this.opacity = opacity;
    return this.inTurn(() => this.updateSight());
  }

  minimize = () =>
    this.changeMode((current) => {
      if (current !== 'minimized') this.wasMinimizedFrom = current;
      return 'minimized';
    });
  setMaximized = (on: boolean) => this.switchMode('maximized', on);
  setFullScreen = (on: boolean) => this.switchMode('fullscreen', on);

  restore(): Promise<void> {
    return this.inTurn(async () => {
      if (this.noted) {
        if (this.noted.mode === 'minimized') this.noted.mode = this.wasMinimizedFrom;
        return;
      }
      await this.inSight().frame.restore();
      await this.returnToFullScreen();
    });
  }

  setBounds(bounds: Partial<Bounds>): Promise<void> {
    const given = Object.fromEntries(Object.entries(bounds).filter(([, value]) => value !== undefined));
    return this.inTurn(async () => {
      if (this.noted) return void Object.assign(this.noted.bounds, given);
      const { frame } = this.inSight();
      const { mode } = await frame.read();
      await frame.place(given);
      if (mode === 'fullscreen' || mode === 'minimized') await frame.setMode(mode);
    });
  }

  setContentSize(width: number, height: number): Promise<void> {
    return this.inTurn(async () => {
      if (this.noted) Object.assign(this.noted.bounds, { width, height });
      else await this.inSight().frame.setContentSize(width, height);
    });
  }

  followMoves(listener: (bounds: Bounds) => void): void {
    let last = '';
    let isLooking = false;
    const look = async () => {
      if (this.noted || !this.opened || isLooking) return;
      isLooking = true;
      const { bounds, mode } = await this.opened.frame.read().finally(() => {
        isLooking = false;
      });
      if (mode !== 'normal') return;
      const place = `${bounds.x} ${bounds.y}`;
      if (last && place !== last) listener(bounds);
      last = place;
    };
    const timer = setInterval(() => void look().catch(() => {}), LOOK_FOR_MOVES_MS).unref();
    this.events.once('closed', () => clearInterval(timer));
  }

  focus(): Promise<void> {
    return this.inTurn(async () => {
      if (!this.noted) await this.inSight().session.send('Page.bringToFront');
    });
  }

  blur = () => this.accept();
  setAlwaysOnTop = () => this.accept();
  setSkipTaskbar = () => this.accept();
  setResizable = () => this.accept();
  setIgnoreMouseEvents = () => this.accept();

  async destroy(): Promise<void> {
    if (this.destroyed) return;
    this.markDestroyed();
    await this.closeTarget();
  }

  async loadURL(url: string): Promise<void> {
    const { page } = await this.inTurn(() => this.open());
    await page.load(url);
  }

  reload(options: { ignoreCache: boolean }): Promise<void> {
    return this.inTurn(async () => {
      // The page must not take it for the end of its window.
      const told = this.opened?.page.post({ kind: 'leaving' });
      await Promise.race([told, delay(PAGE_ANSWER_LIMIT_MS, undefined, { ref: false })]);
      await this.opened?.session.send('Page.reload', options);
    });
  }

  postMessage(message: unknown): void {
    this.opened?.page.post({ kind: 'message', message });
  }

  setShortcuts(keys: string[]): void {
    this.shortcuts = keys;
    this.opened?.page.post(this.getSetting());
  }

  /** Sets whether the system's own keyboard stays away from the text fields of the page. */
  setHidesKeyboard(hidesKeyboard: boolean): void {
    this.hidesKeyboard = hidesKeyboard;
    this.opened?.page.post(this.getSetting());
  }

  openDevTools(): Promise<void> {
    return this.inTurn(async () => {
      if (!this.targetId) return;
      const opened = await this.browser.session.send('Target.openDevTools', { targetId: this.targetId });
      if (this.devToolsId === opened.targetId) return;
      this.devToolsId = opened.targetId;
      const session = await this.browser.attach(opened.targetId);
      await watchShortcuts(session, this.shortcuts, (key) => this.events.emit('shortcut', key));
    });
  }

  setPageRules(rules: PageRules): void {
    this.pageRules = rules;
    if (this.opened && this.targetId) {
      this.browser.pageRules.set(this.targetId, this.opened.session, rules).catch(() => {});
    }
  }

  setTitle(title: string): void {
    this.title = title;
  }

  /** Learns which process runs the page. Another address may be served by another process. */
  async learnProcess(): Promise<void> {
    const url = this.getURL();
    if (!this.opened || !url || this.pageProcess?.url === url) return;
    const found = findPageProcess(this.browser.session, this.opened.session).catch(() => undefined);
    const id = await Promise.race([found, delay(PAGE_ANSWER_LIMIT_MS, undefined, { ref: false })]);
    this.pageProcess = id === undefined ? undefined : { url, id };
  }

  markDevToolsClosed(targetId: string): void {
    if (this.devToolsId === targetId) this.devToolsId = undefined;
  }

  /** Notes that the window was closed from outside the shell. */
  markClosed(): void {
    if (this.destroyed) return;
    this.events.emit('close');
    this.markDestroyed();
  }

  markCrashed(): void {
    this.crashed = true;
    this.opened?.page.abortLoad();
  }

  private markDestroyed(): void {
    if (this.destroyed) return;
    this.destroyed = true;
    this.opened?.page.abortLoad();
    if (this.targetId && this.pageRules) this.browser.pageRules.forget(this.targetId).catch(() => {});
    this.events.emit('closed');
  }

  private async closeTarget(): Promise<void> {
    const { targetId } = this;
    if (targetId) await this.browser.session.send('Target.closeTarget', { targetId }).catch(() => {});
  }

  private getSetting = () => ({
    kind: 'setting' as const,
    shortcuts: this.shortcuts,
    hidesKeyboard: this.hidesKeyboard,
  });

  private accept = () => this.inTurn(async () => {});

  private inTurn<T>(step: () => Promise<T>): Promise<T> {
    const result = this.queue.then(() => {
      if (this.destroyed) throw new Error('The window has been destroyed.');
      return step();
    });
    this.queue = result.catch(() => {});
    return result;
  }

  private inSight(): Opened {
    if (!this.opened) throw new Error('The window is not open.');
    return this.opened;
  }

  private setShown(shown: boolean): Promise<void> {
    const changed = shown !== this.shown;
    this.shown = shown;
    return this.inTurn(async () => {
      await this.updateSight();
      if (changed) this.events.emit(shown ? 'show' : 'hide');
    });
  }

  private switchMode = (mode: FrameMode, on: boolean) =>
    this.changeMode((current) => (on ? mode : current === mode ? 'normal' : current));

  private changeMode(choose: (current: FrameMode) => FrameMode): Promise<void> {
    return this.inTurn(async () => {
      if (this.noted) {
        this.noted.mode = choose(this.noted.mode);
        return;
      }
      const { frame } = this.inSight();
      const { mode } = await frame.read();
      const wanted = choose(mode);
      // Nothing is sent when the mode stays the same, because that would undo a change that is still under way.
      if (wanted !== mode) await frame.setMode(wanted);
    });
  }

  private belongsInSight = () => this.shown && this.opacity > 0;

  private async updateSight(): Promise<void> {
    const { noted } = this;
    if (this.belongsInSight() && noted) {
      const { frame, session } = await this.open();
      await frame.place(noted.bounds);
      await frame.setMode(noted.mode);
      this.noted = undefined;
      // This is not awaited, because a page that is busy starting answers late.
      session.send('Emulation.setFocusEmulationEnabled', { enabled: false }).catch(() => {});
    } else if (!this.belongsInSight() && !noted) {
      this.noted = await this.inSight().frame.read();
      await putOutOfSight(this.inSight());
    }
  }

  private async open(): Promise<Opened> {
    if (this.opened) return this.opened;
    const { targetId, windowId, page: session } = await this.browser.openWindow(this.options);
    this.targetId = targetId;
    if (this.destroyed) {
      await this.closeTarget();
      throw new Error('The window has been destroyed.');
    }

    // The operator can also reload a crashed page, with the button that the browser shows in its place.
    session.on('Page.frameNavigated', () => {
      this.crashed = false;
    });
    const page = new WindowPage(session, targetId, this.options.preload, {
      events: this.events,
      getSetting: this.getSetting,
      onResize: () => void this.reportFullScreen().catch(() => {}),
      onSeen: () => void this.inTurn(() => this.returnToFullScreen()).catch(() => {}),
      onLockScreen: this.onLockScreen,
      onCloseRequest: () => {
        this.markClosed();
        void this.closeTarget();
      },
    });
    const opened = { session, page, frame: new WindowFrame(this.browser.session, windowId) };
    await Promise.all([
      page.prepare(),
      this.options.preload && this.browser.trustPages(this.options.preload.origin),
      this.belongsInSight() || this.openOutOfSight(opened),
      this.pageRules && this.browser.pageRules.set(targetId, session, this.pageRules),
    ]);
    this.opened = opened;
    return opened;
  }

  /** Opens the window minimized, but at its later size, so that the page lays itself out for that. */
  private async openOutOfSight(opened: Opened): Promise<void> {
    await opened.frame.place(this.noted?.bounds ?? {});
    await putOutOfSight(opened);
  }

  /** Puts a restored window back into full screen, also one that was restored through the task bar. */
  private async returnToFullScreen(): Promise<void> {
    if (this.noted || this.wasMinimizedFrom !== 'fullscreen') return;
    const { frame } = this.inSight();
    if ((await frame.read()).mode !== 'normal') return;
    this.wasMinimizedFrom = 'normal';
    await frame.setMode('fullscreen');
  }

  private async reportFullScreen(): Promise<void> {
    const isFullScreen = (await this.inSight().frame.read()).mode === 'fullscreen';
    if (isFullScreen === this.wasFullScreen) return;
    this.wasFullScreen = isFullScreen;
    this.events.emit('full-screen', isFullScreen);
  }

  private askPage() {
    const answer = evaluate<{ size: [number, number]; hasFocus: boolean }>(
      this.inSight().session,
      '({ size: [innerWidth, innerHeight], hasFocus: document.hasFocus() })',
    );
    return Promise.race([answer.catch(() => undefined), delay(PAGE_ANSWER_LIMIT_MS, undefined, { ref: false })]);
  }
}

/** Minimizes a window. With emulated focus its page counts as visible and goes on drawing. */
async function putOutOfSight({ frame, session }: Opened): Promise<void> {
  session.send('Emulation.setFocusEmulationEnabled', { enabled: true }).catch(() => {});
  await frame.setMode('minimized');
}
