/**
 * The interface to the desktop: all that the shell asks of it. The host in `./chromium` provides it over an installed
 * browser, which cannot do everything. What is marked "not in a browser" is accepted there and has no effect.
 */
import type { EventEmitter } from 'node:events';
import type { MessagePort } from 'node:worker_threads';

export interface Platform {
  readonly installation: Installation;
  readonly events: EventEmitter<PlatformEvents>;
  readonly dialogs: Dialogs;
  /** Present where the windows are tabs of any browser. */
  readonly tabs?: TabHost;

  /** A well-known folder such as "documents", "desktop" or "appData". Fails for an unknown name. */
  getPath(name: string): string;

  /**
   * One process per user-data folder gets the lock. A further request raises "second-instance" in the holder and waits:
   * it is refused once the holder has served it, and gets the lock when the holder ends before.
   */
  requestSingleInstanceLock(userDataPath: string): Promise<boolean>;
  /** Whether some process holds the lock of this user-data folder. Its windows stay where they are. */
  isInstanceRunning(userDataPath: string): Promise<boolean>;
  /** Starts the page host. Windows, displays and dialogs exist from then on. */
  start(options: PageHostOptions): Promise<void>;
  /** Raises "quit-request"; whoever listens ends the process with `exit`. */
  quit(): void;
  /** Ends the page host and then the process. With `relaunch` a new instance starts with the same arguments. */
  exit(status: number, options?: { relaunch: boolean }): Promise<void>;

  /** The window starts hidden. */
  createWindow(options: WindowOptions): PlatformWindow;
  getAllWindows(): PlatformWindow[];
  getDisplays(): Display[];
  /** The language tag of the system, such as "zh-Hant-TW". */
  getLocale(): string;
  /** The shell's own process and those of the page host. Private memory is told on Linux only. */
  getProcessMetrics(): Promise<ProcessMetrics[]>;

  /** A session that fetches through the HTTP cache of the pages of an origin. Tabs have none. */
  openPageSession(origin: string): Promise<PageSession | undefined>;
  getGpuStatus(): Promise<Record<string, string>>;
  openExternal(url: string): Promise<void>;

  /** Sets the menu of the application. It has no effect in a browser. */
  setApplicationMenu(menu: MenuItem[]): void;
  /**
   * Turns accessibility on or off. Without it the system shows no keyboard of its own for text fields. That is all that
   * it does in a browser, which otherwise decides by itself for assistive tools.
   */
  setAccessibilitySupportEnabled(enabled: boolean): void;
  /** Keeps the computer from going to sleep until the result is called. */
  blockSuspension(onFailure: (error: Error) => void): () => void;
}

/** What the page server leaves to a host whose windows are tabs. It lets nobody through who lacks the key. */
export interface TabHost {
  /** The beginning of the addresses at which documents ask about themselves. */
  path: string;
  /**
   * Decides what a document at this address gets, or whether the one that it belongs to still counts. Below its line a
   * document reaches the services, so that one that has lost its window reaches none.
   */
  answer(target: string, browser: TabBrowser): Promise<TabAnswer>;
  /** Takes the line of a document. It carries text both ways, and at last the code with which the browser has ended it. */
  connect(target: string, line: MessagePort): void;
}

/** What the shell knows of the browser that asks for a tab. */
export interface TabBrowser {
  /** The name and port by which it knows this computer. */
  host: string;
  /** The language that its user prefers, as a tag. It may name none. */
  language?: string;
}

/**
 * The file at the address with a script that runs before its own, or else all that the browser gets. With a new document,
 * `lines` names all those that count from now on.
 */
export type TabAnswer = { script: string; lines: string[] } | { status: number; location?: string; html?: string };

export interface Installation {
  isPackaged: boolean;
  resourcesPath: string;
  /** The folder that holds `static` and `web`. */
  appRoot: string;
}

export interface PlatformEvents {
  'quit-request': [];
  'second-instance': [serve: () => void];
  'window-all-closed': [];
  'display-added': [];
  'display-removed': [];
  /** A browser learns of a sleep only afterwards, and of the lock screen while it shows a page of the console. */
  power: [change: 'suspend' | 'resume' | 'lock-screen' | 'unlock-screen'];
  'process-gone': [details: ProcessGone];
}

export interface ProcessGone {
  kind: 'page' | 'child';
  reason: 'crashed' | 'oom' | 'killed' | 'launch-failed';
  exitCode: number | null;
  name?: string;
}

/** A cookie for the console's own pages. */
export interface PageCookie {
  name: string;
  value: string;
}

export interface PageHostOptions {
  userDataPath: string;
  crashDumpsPath: string;
  /** Without it the HTTP cache is off. */
  diskCache?: { path: string; sizeBytes: number };
  /** The port for remote debugging by clients on this machine. Without one it stays closed. */
  debuggingPort?: number;
  acceptsCertificateError(url: string): boolean;
  /** What the page server asks of every page. No other browser on the computer has it. */
  pageCookie: PageCookie;
  /**
   * The port of the page server, as soon as it has one. The cookie is for that alone: whoever listens on another port of
   * this computer, such as that of the companion, would otherwise get the key to the console.
   */
  pagePort?: Promise<number | undefined>;
}

export interface PageSession {
  /** Reads the whole body, from the cache at any age or else into it. Resolves to the HTTP status. */
  fetchCached(url: string): Promise<number>;
  close(): Promise<void>;
}

export interface ProcessMetrics {
  pid: number;
  /** "Browser" is the shell's main process, "Tab" one that runs pages. */
  type: 'Browser' | 'GPU' | 'Tab' | 'Utility';
  /** What a process of the type "Utility" does. */
  serviceName?: string;
  /** The processor time of the process since it started, in seconds. */
  cpu: { cumulativeCPUUsage: number };
  /** In KiB. */
  memory: { workingSetSize?: number; peakWorkingSetSize?: number; privateBytes?: number };
}

export interface MenuItem {
  type?: 'separator';
  label?: string;
  /** A standard action of the desktop. */
  role?: string;
  submenu?: MenuItem[];
  click?(): void;
}

export interface Bounds {
  x: number;
  y: number;
  width: number;
  height: number;
}

export interface Display {
  label: string;
  bounds: Bounds;
  /** The bounds without task bars and the like. */
  workArea: Bounds;
  isPrimary: boolean;
}

export interface WindowOptions extends Partial<Bounds> {
  backgroundColor?: string;
  /**
   * What the window shows before its page. A document of the page's own origin lets the browser start the process of
   * the page together with the window. Without one, the window shows its background.
   */
  emptyPage?: string;
  fullscreen?: boolean;
  preload?: Preload;
  /** The icon of the window. A browser ignores it and takes the icon from the page. */
  icon?: string;
  /** Whether the window has a frame. A browser ignores this option and the three below. */
  frame?: boolean;
  transparent?: boolean;
  alwaysOnTop?: boolean;
  resizable?: boolean;
}

/** A script that runs before the page's own, in documents of one origin only. No other document is heard. */
export interface Preload {
  origin: string;
  /** The body of a function whose one argument is `link`, a `PageLink`. */
  source: string;
}

/** A page's end of the line to the shell. JSON values, `undefined` in lists and byte arrays pass, as copies. */
export interface PageLink {
  send(message: unknown): void;
  onMessage(listener: (message: unknown) => void): void;
  /**
   * Hears when the line is cut, which happens only to tabs. Nothing is answered then, and `send` fails until the line is
   * back.
   */
  onCut?(listener: () => void): void;
  /** Whether the window had no page for a while before this one. */
  wasAway?: boolean;
  /** What the addresses of services begin with for this document. Only one in a tab has that. */
  servicePrefix?: string;
}

export interface WindowState {
  bounds: Bounds;
  contentSize: [width: number, height: number];
  isMinimized: boolean;
  isMaximized: boolean;
  isFullScreen: boolean;
  isFocused: boolean;
  isAlwaysOnTop: boolean;
}

export interface WindowEvents {
  /** Raised once, when the first page has its content. */
  'ready-to-show': [];
  'did-start-loading': [];
  'did-stop-loading': [];
  show: [];
  hide: [];
  /** Raised when the operator, the system or the page closes the window; "closed" follows. */
  close: [];
  closed: [];
  'full-screen': [isFullScreen: boolean];
  /** A line on the page's console. The levels are 0 verbose, 1 info, 2 warning and 3 error. */
  'console-message': [level: number, message: string, line: number];
  'page-message': [message: unknown, reply: (message: unknown) => void];
  shortcut: [key: string];
}

/** What becomes of what a page opens and downloads. Both rules are asked once for each window or file. */
export interface PageRules {
  /** What becomes of a window that the page wants to open. "hidden" lets its page run unseen. */
  judgeWindow?(url: string): 'open' | 'hidden' | 'refuse';
  /**
   * Where a file goes that the page, or a window of it, downloads. Without a path it goes the usual way. `ended` settles
   * when the download is over, and fails when no file has come.
   */
  placeDownload?(fileName: string, ended: Promise<void>): string | undefined | Promise<string | undefined>;
}

/** Changes take effect in the order of the calls. Every request to a destroyed window is rejected. */
export interface PlatformWindow {
  readonly id: number;
  readonly events: EventEmitter<WindowEvents>;

  isDestroyed(): boolean;
  isVisible(): boolean;
  getState(): Promise<WindowState>;
  /** The title of the page in the window. */
  getTitle(): string;
  /** The id of the process that runs the page, as far as `getProcessMetrics` could tell. */
  getProcessId(): number | undefined;
  /** Where the developer tools are, while they are open. A browser always gives them a window of their own. */
  getDevToolsMode(): 'detached' | 'docked' | undefined;

  /** Shows the window. A browser has no hidden windows: it keeps them minimized, with their page running. */
  show(): Promise<void>;
  hide(): Promise<void>;
  /** Sets the opacity. A browser knows only 0, which keeps a shown window out of sight, and fully opaque. */
  setOpacity(opacity: number): Promise<void>;
  minimize(): Promise<void>;
  /** Brings the window back from the minimized state. */
  restore(): Promise<void>;
  setMaximized(maximized: boolean): Promise<void>;
  setFullScreen(fullScreen: boolean): Promise<void>;
  setBounds(bounds: Partial<Bounds>): Promise<void>;
  setContentSize(width: number, height: number): Promise<void>;
  /** Tells where the window is whenever it has been moved, some moments later. */
  followMoves(listener: (bounds: Bounds) => void): void;
  /** Moves the window to the top of the stack and gives it the focus. */
  focus(): Promise<void>;
  destroy(): Promise<void>;

  /** Takes the focus from the window. This function and the four below have no effect in a browser. */
  blur(): Promise<void>;
  setAlwaysOnTop(onTop: boolean): Promise<void>;
  setSkipTaskbar(skip: boolean): Promise<void>;
  setResizable(resizable: boolean): Promise<void>;
  setIgnoreMouseEvents(ignore: boolean): Promise<void>;

  /** Resolves when the page has loaded; fails with a `LoadError`. */
  loadURL(url: string): Promise<void>;
  reload(options: { ignoreCache: boolean }): Promise<void>;
  /** The address of the page. It is empty before the first load. */
  getURL(): string;
  isLoading(): boolean;
  isCrashed(): boolean;
  /** Delivers a message to the preload script of the page; without a page it is dropped. */
  postMessage(message: unknown): void;
  /** Keys, in lower case, that raise "shortcut" with Ctrl or Cmd alone. The page does not see those presses. */
  setShortcuts(keys: string[]): void;
  openDevTools(): Promise<void>;
  /** Without rules a page may open any window, and its downloads go the usual way. */
  setPageRules(rules: PageRules): void;
}

export class LoadError extends Error {
  constructor(
    readonly code: string,
    description: string,
  ) {
    super(description);
  }
}

export interface FileFilter {
  name?: string;
  extensions?: string[];
}

export interface FileDialogOptions {
  title?: string;
  defaultPath?: string;
  buttonLabel?: string;
  filters?: FileFilter[];
  /** What can be chosen in an open dialog: "openFile", "openDirectory", "multiSelections". */
  properties?: string[];
}

export interface Dialogs {
  /**
   * Asks for files or folders, and resolves to their paths, or to none when the operator cancelled. The dialog lies
   * over its parent and closes with it.
   */
  showOpenDialog(options: FileDialogOptions, parent?: PlatformWindow): Promise<string[]>;
  showSaveDialog(options: FileDialogOptions, parent?: PlatformWindow): Promise<string | undefined>;
  /** The windows of the open dialogs. */
  getWindows(): PlatformWindow[];
  /** Shows an error until its box is closed. Gives whether the operator did that, so that an unread one can come again. */
  showErrorBox(title: string, text: string): Promise<boolean>;
  /**
   * Tells the operator, in the system's language, that a file is not where it was meant to be saved. The reason is for the
   * terminal alone.
   */
  showUnsavedFile(name: string, reason: string): Promise<boolean>;
}
