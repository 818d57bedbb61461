import { hostname } from 'node:os';
import { readProcessMetrics } from '../chromium/processMetrics';
import { type Clock, pause, systemClock } from '../clock';
import { createHostBase, type HostOptions } from '../createHostBase';
import { createWindowDialogs } from '../dialogs/createWindowDialogs';
import { getDialogTexts, setSystemLocale } from '../dialogs/dialogTexts';
import type { Display, Platform, TabAnswer, TabBrowser, TabHost, WindowOptions } from '../index';
import { type TabKeeper, TabWindow } from './TabWindow';
import { describeEnd, describeOtherTab } from './tabNotices';
import { buildTabScript, JUST_LEFT, type Place, TAB_PATH, TAKE_OVER } from './tabScript';

const AREA = { x: 0, y: 0, width: 1920, height: 1080 };
/** No display is known. Windows are placed as if there was this one, and a browser keeps only their size. */
const DISPLAY: Display = { label: '', bounds: AREA, workArea: AREA, isPrimary: true };
const START_LIMIT_MS = 5000;
/** How long the end waits for a tab that shows a last message. There may be none. */
const LAST_MESSAGE_MS = 5000;
/** How often a box looks for the first tab. */
const TAB_PAUSE_MS = 200;
const TAKE_OVER_END = new RegExp(`[?&]${TAKE_OVER}$`);

/**
 * The host for a computer without a display. Its windows are tabs of any browser that has the key to the pages. The main
 * window is shown by one of them at a time, and the others say so.
 */
export function createTabPlatform(options: HostOptions & { clock?: Clock }): Platform & { tabs: TabHost } {
  const { clock = systemClock } = options;
  const base = createHostBase({ ...options, outlivesTerminal: true }, async () => {});
  const windows = new Set<TabWindow>();
  let focused: TabWindow | undefined;
  let wasStarted = false;
  /** What came up when no tab showed a window any more. The page about the end shows it. */
  const lastMessages: { text: string; noteTold(): void }[] = [];

  const getAllWindows = () => [...windows].filter(({ place }) => place !== 'frame');
  const getDisplays = () => [DISPLAY];
  const findTab = (isMain: boolean) =>
    [...windows].find(({ place, options: { preload } }) => place === 'tab' && Boolean(preload) === isMain);
  /** The window that a new tab shows: the main one, and the splash before that has an address. */
  const findFront = () => [findTab(true), findTab(false)].find((window) => window?.address);

  /** The window whose document can show a new one. */
  const findOpener = (of?: TabWindow) =>
    [focused, findTab(true), findTab(false)].find((one) => one !== of && one?.isConnected());

  const keeper: TabKeeper = {
    clock,
    bringUp(window) {
      const opener = findOpener(window);
      if (opener) opener.open(window);
      else if (window.place === 'frame') window.close();
    },
    noteFocus(window) {
      if (window.place !== 'frame') focused = window;
    },
    hasFocus: (window) => window === focused && window.isConnected(),
  };

  function addWindow(windowOptions: WindowOptions, place: Place): TabWindow {
    const window = new TabWindow(windowOptions, place, keeper);
    windows.add(window);
    wasStarted = true;
    window.events.once('closed', () => {
      windows.delete(window);
      if (focused === window) focused = undefined;
    });
    // A tab on the splash goes on to the main window as soon as that has an address.
    if (place === 'tab') window.events.on('did-start-loading', () => findTab(false)?.reload());
    if (place !== 'frame') base.noticeEnd(window, () => getAllWindows().length);
    return window;
  }

  async function answer(target: string, browser: TabBrowser): Promise<TabAnswer> {
    setSystemLocale(browser.language);
    const address = target.replace(TAKE_OVER_END, '');
    const takesOver = address !== target;
    const further = [...windows].find((one) => one.place !== 'tab' && one.address === address);
    if (!further && target.startsWith(TAB_PATH)) {
      if (await isSo(target)) return { status: 204 };
      for (const { noteTold } of lastMessages) noteTold();
      // The text may name a file of any kind, and a browser could take it for a page.
      return { status: 410, html: encodeURIComponent(lastMessages.map(({ text }) => text).join('\n')) };
    }
    const window = further ?? (await findStarted());
    if (!window) return { status: 200, html: describeEnd() };
    if (address.split('?')[0] !== window.address.split('?')[0]) {
      const end = takesOver ? (window.address.includes('?') ? '&' : '?') + TAKE_OVER : '';
      return { status: 302, location: window.address + end };
    }
    if (!takesOver && window.isTaken()) return { status: 200, html: describeOtherTab(window.line) };
    // The further windows may be in another browser, where they cannot work with this page.
    if (takesOver && window.place === 'tab') for (const one of windows) if (one.place === 'popup') one.close();

    const caption = getDialogTexts().onComputer.replace('{name}', hostname);
    const {
      place,
      options: { preload },
    } = window;
    const script = buildTabScript(
      { ...window.admit(), place, address: window.address, caption },
      preload && { ...preload, origin: `http://${browser.host}` },
    );
    if (place !== 'frame') return { script, lines: [...windows].flatMap((one) => one.getLines()) };
    const document = decodeURIComponent(window.getURL().replace(/^[^,]*,/, ''));
    return { status: 200, html: document.replace('<!doctype html>', (start) => `${start}<script>${script}</script>`) };
  }

  const findOwner = (line: string) => [...windows].find((one) => one.owns(line));

  /** Answers a document that asks whether there is a console, or whether a line still counts or is just being left. */
  async function isSo(target: string): Promise<boolean> {
    if (target === TAB_PATH) return findFront() !== undefined;
    const [line = '', isAboutEnd] = target.split(JUST_LEFT);
    const owner = findOwner(line);
    return owner !== undefined && (isAboutEnd === undefined || owner.isLeft(line));
  }

  /** The window for a new tab. A tab that has waited for the console can ask before the first window is there. */
  async function findStarted(): Promise<TabWindow | undefined> {
    const start = clock.now();
    while (!findFront() && !wasStarted && clock.now() - start < START_LIMIT_MS) await pause(clock, 20);
    return findFront();
  }

  const tabs: TabHost = {
    path: TAB_PATH,
    answer,
    connect(target, line) {
      const window = findOwner(target);
      if (window) window.connect(line);
      else line.close();
    },
  };

  const boxes = createWindowDialogs({
    createWindow: (given) => addWindow(given, 'frame'),
    getDisplays,
    getPath: base.shared.getPath,
  });

  async function showErrorBox(title: string, text: string): Promise<boolean> {
    if (!findFront()) {
      const told = new Promise<true>((resolve) => lastMessages.push({ text, noteTold: () => resolve(true) }));
      return Promise.race([told, pause(clock, LAST_MESSAGE_MS).then(() => false)]);
    }
    // After a start it may take a while until a tab is there, and the box can lie nowhere else.
    while (findFront() && !findOpener()) await pause(clock, TAB_PAUSE_MS);
    return findFront() ? boxes.showErrorBox(title, text) : false;
  }

  return {
    ...base.shared,
    tabs,
    dialogs: base.completeDialogs({ ...boxes, showErrorBox }),
    getAllWindows,
    getDisplays,
    getProcessMetrics: () => readProcessMetrics(),
    async start() {},
    createWindow: (given) => addWindow(given, given.preload && findTab(true) ? 'popup' : 'tab'),
    openPageSession: async () => undefined,
    getGpuStatus: async () => ({}),
    async openExternal(url) {
      (focused ?? findTab(true))?.post({ kind: 'link', url });
    },
    setAccessibilitySupportEnabled() {},
  };
}
