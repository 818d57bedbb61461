import { EventEmitter } from 'node:events';
import type {
  Bounds,
  Dialogs,
  Display,
  Installation,
  MenuItem,
  PageRules,
  Platform,
  PlatformEvents,
  PlatformWindow,
  WindowEvents,
  WindowOptions,
} from '../../platform/index';
import type { ShellEnd } from '../../platform/launcher';
import { isLockHeld, waitForLock } from '../../platform/locks.mjs';
import { getWellKnownFolder } from '../../platform/wellKnownFolders';

export const display = (label: string, x = 0, width = 1920, height = 1080): Display => ({
  label,
  bounds: { x, y: 0, width, height },
  workArea: { x, y: 0, width, height },
  isPrimary: x === 0,
});

let lastId = 0;

/** A window that only notes what it is told. A load lasts until the test ends it. */
export class FakeWindow implements PlatformWindow {
  readonly id = ++lastId;
  readonly events = new EventEmitter<WindowEvents>();
  readonly loads: string[] = [];
  readonly posted: unknown[] = [];
  readonly reloads: unknown[] = [];
  readonly state = {
    isMinimized: false,
    isMaximized: false,
    isFullScreen: false,
    isFocused: false,
    isAlwaysOnTop: false,
  };
  readonly now = { visible: false, opacity: 1, destroyed: false, crashed: false, resizable: true };
  bounds: Bounds;
  pageRules: PageRules | undefined;
  private url = '';
  private readonly moveListeners: ((bounds: Bounds) => void)[] = [];
  private load: { resolve(): void; reject(error: Error): void } | undefined;

  constructor(readonly options: WindowOptions) {
    const { x = 0, y = 0, width = 0, height = 0 } = options;
    this.bounds = { x, y, width, height };
  }

  get isSeen() {
    return this.isVisible() && this.now.opacity > 0;
  }

  isDestroyed = () => this.now.destroyed;
  isVisible = () => this.now.visible && !this.now.destroyed;
  isCrashed = () => this.now.crashed;
  isLoading = () => this.load !== undefined;
  getURL = () => this.url;
  getTitle = () => '';
  getProcessId = () => undefined;
  getDevToolsMode = () => undefined;
  getState = async () => ({
    ...this.state,
    bounds: this.bounds,
    contentSize: [this.bounds.width, this.bounds.height] as [number, number],
  });

  show = () => set(this.now, { visible: true });
  hide = () => set(this.now, { visible: false });
  setOpacity = (opacity: number) => set(this.now, { opacity });
  setResizable = (resizable: boolean) => set(this.now, { resizable });
  minimize = () => set(this.state, { isMinimized: true });
  restore = () => set(this.state, { isMinimized: false });
  setMaximized = (isMaximized: boolean) => set(this.state, { isMaximized });
  setFullScreen = (isFullScreen: boolean) => set(this.state, { isFullScreen });
  setAlwaysOnTop = (isAlwaysOnTop: boolean) => set(this.state, { isAlwaysOnTop });
  /** Gives the window the focus. Like that of a real window, this method works only on its own window. */
  focus(): Promise<void> {
    return set(this.state, { isFocused: true });
  }
  blur = () => set(this.state, { isFocused: false });
  setBounds = (bounds: Partial<Bounds>) => set(this.bounds, JSON.parse(JSON.stringify(bounds)));
  setContentSize = (width: number, height: number) => this.setBounds({ width, height });
  reload = async (options: unknown) => void this.reloads.push(options);
  postMessage = (message: unknown) => void this.posted.push(message);
  async setSkipTaskbar() {}
  async setIgnoreMouseEvents() {}
  async openDevTools() {}
  setShortcuts() {}
  followMoves = (listener: (bounds: Bounds) => void) => void this.moveListeners.push(listener);
  setPageRules(rules: PageRules): void {
    this.pageRules = rules;
  }

  /** Moves the window, as if the operator dragged it. */
  async move(x: number, y: number): Promise<void> {
    await this.setBounds({ x, y });
    for (const listener of this.moveListeners) listener(this.bounds);
  }

  async destroy(): Promise<void> {
    if (this.now.destroyed) return;
    this.now.destroyed = true;
    this.events.emit('closed');
  }

  loadURL(url: string): Promise<void> {
    this.loads.push(url);
    this.events.emit('did-start-loading');
    return new Promise((resolve, reject) => {
      this.load = { resolve, reject };
    });
  }

  endLoad(error?: Error): void {
    const { load } = this;
    this.load = undefined;
    if (error) load?.reject(error);
    else {
      if (!this.url) this.events.emit('ready-to-show');
      this.url = this.loads.at(-1) ?? '';
      load?.resolve();
    }
    this.events.emit('did-stop-loading');
  }
}

const set = async <T extends object>(target: T, values: Partial<T>) => void Object.assign(target, values);

/** A desktop in memory, for trying the shell's decisions without a browser. Its locks are real. */
export class FakePlatform implements Platform {
  readonly events = new EventEmitter<PlatformEvents>();
  /** Every window that was ever made. */
  readonly windows: FakeWindow[] = [];
  readonly errorBoxes: string[][] = [];
  readonly opened: string[] = [];
  readonly dialogs: Dialogs = {
    showOpenDialog: async () => [],
    showSaveDialog: async () => undefined,
    getWindows: () => [],
    showErrorBox: async (...texts) => this.errorBoxes.push(texts) > 0,
    showUnsavedFile: async (...texts) => this.errorBoxes.push(texts) > 0,
  };
  displays = [display('')];
  suspensionBlocks = 0;
  locale = 'en-US';
  menu: MenuItem[] | undefined;
  ended: { status: number; relaunch: boolean } | undefined;
  /** Closes the page host when the process exits, which takes a while in a browser. */
  closeHost = async () => {};
  /** The process around the shell, as the real platform tells it what becomes of the shell. */
  shellProcess = {
    announcePrimary() {},
    exit(_end: ShellEnd): unknown {
      return undefined;
    },
  };
  private readonly leaving = new AbortController();
  private isQuitting = false;

  constructor(
    readonly installation: Installation,
    private readonly home: string,
  ) {}

  getPath = (name: string) => getWellKnownFolder(name, this.home);
  quit = () => {
    this.isQuitting = true;
    this.events.emit('quit-request');
  };
  getAllWindows = () => this.windows.filter((window) => !window.isDestroyed());
  getDisplays = () => this.displays;
  getLocale = () => this.locale;
  getProcessMetrics = async () => [];
  isInstanceRunning = isLockHeld;
  openPageSession = async () => ({ fetchCached: async () => 200, async close() {} });
  getGpuStatus = async () => ({});
  openExternal = async (url: string) => void this.opened.push(url);
  async start() {}
  setApplicationMenu(menu: MenuItem[]): void {
    this.menu = menu;
  }
  setAccessibilitySupportEnabled() {}

  async requestSingleInstanceLock(userDataPath: string): Promise<boolean> {
    const onWaiting = (serve: () => void) => this.events.emit('second-instance', serve);
    const lock = await waitForLock(userDataPath, { signal: this.leaving.signal, onWaiting });
    if (lock) this.shellProcess.announcePrimary();
    return lock !== undefined;
  }

  async exit(status: number, options?: { relaunch: boolean }) {
    const relaunch = options?.relaunch ?? false;
    await this.closeHost();
    this.leaving.abort();
    if (!this.ended) this.shellProcess.exit({ status, relaunch, isQuitting: this.isQuitting });
    this.ended ??= { status, relaunch };
  }

  createWindow(options: WindowOptions): FakeWindow {
    const window = new FakeWindow(options);
    this.windows.push(window);
    window.events.on('closed', () =>
      queueMicrotask(() => this.getAllWindows().length || this.events.emit('window-all-closed')),
    );
    return window;
  }

  blockSuspension() {
    this.suspensionBlocks++;
    return () => void this.suspensionBlocks--;
  }
}
