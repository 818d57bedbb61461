/*
 * Opens, raises and closes three windows beside the main one, and carries questions from the small
 * device's window to the page in the main window. Each opener takes a packaged window record,
 * chooses between a development server and a packaged page, and then raises the live window or
 * opens a new one. When the small device's window appears, its look is asked of the main page and
 * passed on. The result is split into `requests`, which hand back an answer, and `notes`, which
 * only act on a window.
 */
import type { Platform, PlatformWindow } from '../../platform/index';
import { GetWebFileUrl } from '../../utils/getWebFileUrl';
import { DEV_SERVER_ORIGIN, isDevelopment, SMALL_DEVICE_DEV_ORIGIN } from '../config';
import { appLog, messageOf } from '../log';
import { getWindowRecord, type WindowOptionsRecord } from '../packagedConfig';
import { WindowSlot, WindowSlotMap } from '../store';
import { createMainPageRelay } from './askMainPage';
import { MainPageQuestion, ShellMessage } from './bridgeProtocol';
import { ChildWindow, type ChildWindowHost, failedToOpen, mergeWindowRecord, withQuery } from './ChildWindow';
import { sendToPage } from './pageMessages';

/** When the page of the small device is told how the console looks. It may not listen yet at the first time. */
const APPEARANCE_PUSHES_MS = [0, 400, 1000];

/**
 * Narrowed to the two platform calls used here, so a caller need not supply a whole platform.
 */
interface Host extends ChildWindowHost {
  platform: Pick<Platform, 'getAllWindows' | 'getDisplays'>;
}

/**
 * `router` is joined to the path of the page as it stands, so it has to bring its own leading
 * separator. `locale` and `theme` go into the query.
 */
export interface VirtualConsoleRequest {
  router?: string;
  locale?: string;
  theme?: string | number;
}

/** The windows beside the main one: desk on screen, small device and user manual. Each exists at most once. */
export function createChildWindows(host: Host, system = process.platform) {
  const { platform, clock, getConfig } = host;
  const virtualConsole = new ChildWindow(host, WindowSlot.virtualConsole, '虚拟控台已关闭，销毁窗口对象和缓存');
  const orlanMini = new ChildWindow(host, WindowSlot.orlanMini, 'Orlan Mini 设置子窗已关闭');
  const userManual = new ChildWindow(host, WindowSlot.userManual, '用户手册窗口已关闭，销毁窗口对象和缓存');

  // A function rather than a value, so that the relay can look for the main window when it has a
  // question. It gives undefined while no window has the id kept in the main slot.
  const findMainWindow = () => platform.getAllWindows().find(({ id }) => id === WindowSlotMap.get(WindowSlot.main));
  // Both halves must come from the same relay: a question goes out through the first, and the main
  // page's answer returns to the second with the question's `requestId`.
  const { requestOrlanMiniMainRenderer, resolveOrlanMiniMainIpcResponse } = createMainPageRelay(host, findMainWindow);

  // Gives undefined once the window is raised or opened, and the result of `failedToOpen` when
  // opening throws.
  function openVirtualConsole({ router, locale = '', theme = '' }: VirtualConsoleRequest = {}) {
    const record = mergeWindowRecord(getWindowRecord(getConfig(), 'virtual'));
    appLog.info('openVirtualConsole config', JSON.stringify(record));
    // `??` passes over a missing value only, so a `router` of `''` still wins over the route in
    // the record.
    const routerData = router ?? record.routerData ?? '';
    const url = isDevelopment()
      ? `${DEV_SERVER_ORIGIN}/entry/virtual-console${routerData}`
      : GetWebFileUrl({ ...record, routerData }).url;
    // An open window already has the new route, from the main page.
    if (virtualConsole.live) {
      virtualConsole.bringUp();
      return undefined;
    }
    try {
      // `locale` and `theme` reach the page through this query alone, so they count for a newly
      // opened window and not for a raised one.
      const query = { t: clock.now(), locale, theme };
      virtualConsole.open({ record, url: withQuery(url, query), prepare: placeAtRightEdge });
    } catch (error) {
      return failedToOpen('openVirtualConsole', error, '打开虚拟控台窗口失败');
    }
    return undefined;
  }

  async function placeAtRightEdge(window: PlatformWindow): Promise<void> {
    const area = platform.getDisplays().find(({ isPrimary }) => isPrimary)?.workArea;
    // Elsewhere than on macOS, or without a primary display, the window stays where it was opened.
    if (system !== 'darwin' || !area) return;
    const { width, height } = (await window.getState()).bounds;
    // In a work area of 1920 by 1055, a window of 400 by 700 goes to x = 1520 and y = 177, which
    // is 177.5 cut to a whole number. A window 1200 high would get y = -72, and `Math.max` turns
    // that into 0 so that its top edge stays within reach.
    await window.setBounds({ x: area.width - width, y: Math.max(0, Math.trunc((area.height - height) / 2)) });
  }

  function openOrlanMini(options: WindowOptionsRecord & { devPort?: number } = {}) {
    const record = mergeWindowRecord(getWindowRecord(getConfig(), 'orlanmini'), options);
    appLog.info('openOrlanMini config', JSON.stringify(record));
    // A `devPort` of 0 counts as none and leaves the usual origin in place.
    const devOrigin = options.devPort ? `http://127.0.0.1:${options.devPort}` : SMALL_DEVICE_DEV_ORIGIN;
    const url = isDevelopment() ? `${devOrigin}/` : GetWebFileUrl(record).url;
    if (orlanMini.live) {
      orlanMini.bringUp();
      // `onShown` is handed over only with `open` below, so a window that is merely raised gets
      // its pushes from here.
      schedulePushOrlanMiniAppearanceToChild();
      return undefined;
    }
    try {
      orlanMini.open({
        record,
        url: withQuery(url, { t: clock.now() }),
        devOrigin,
        tellsFullScreen: false,
        onShown: schedulePushOrlanMiniAppearanceToChild,
      });
    } catch (error) {
      return failedToOpen('openOrlanMini', error, '打开 Orlan Mini 设置窗口失败');
    }
    return undefined;
  }

  // Fetches the look from the main page and forwards it. Errors end in the log, because the timers
  // that call this drop its promise and nobody else would catch a rejection.
  async function pushOrlanMiniAppearanceToChild(): Promise<void> {
    if (!orlanMini.live) return;
    try {
      const data = await requestOrlanMiniMainRenderer(MainPageQuestion.appearance);
      // `live` is read again after the wait, since the window may have closed while the main page
      // was answering. An empty answer is not forwarded.
      if (data) sendToPage(orlanMini.live, ShellMessage.appearance, { type: 'full', data });
    } catch (error) {
      appLog.error('pushOrlanMiniAppearanceToChild error', messageOf(error));
    }
  }

  function schedulePushOrlanMiniAppearanceToChild(): void {
    // The delays all count from this call, not from one another. Each push asks the main page
    // afresh and checks for itself that the window is still there, so closing the window needs no
    // timer to be cancelled.
    for (const delayMs of APPEARANCE_PUSHES_MS) {
      clock.after(delayMs, () => void pushOrlanMiniAppearanceToChild(), { background: true });
    }
  }

  function openUserMenusWindow(options: WindowOptionsRecord = {}) {
    // These options are spread over the merged record, so a field present in them replaces the
    // record's field even when its value is undefined.
    const record = { ...mergeWindowRecord(getWindowRecord(getConfig(), 'userMenus')), ...options };
    appLog.info('openUserMenusWindow config', JSON.stringify(record));
    // The URL is built inside the `try`, so an error from `GetWebFileUrl` also becomes a failure
    // result.
    try {
      if (userManual.live) {
        userManual.bringUp();
        return undefined;
      }
      // In development its page comes from the same server as the others.
      const url = isDevelopment() ? `${DEV_SERVER_ORIGIN}/entry/user-manual` : GetWebFileUrl(record).url;
      userManual.open({ record, url: withQuery(url, { t: clock.now() }) });
    } catch (error) {
      return failedToOpen('openUserMenusWindow', error, '打开用户手册窗口失败');
    }
    return undefined;
  }

  // When `close` throws, the log holds the first line without the second.
  function closeLogged(window: ChildWindow, name: string): void {
    appLog.info(`${name} close: before`);
    window.close();
    appLog.info(`${name} close: after`);
  }

  // Several window methods are passed on below without their object, so `ChildWindow` has to keep
  // `minimize`, `maximize` and `restore` working when they are called that way.
  return {
    requests: {
      openVirtualConsole,
      openOrlanMini,
      openUserMenusWindow,
      orlanminiGetPCUUID: () => requestOrlanMiniMainRenderer(MainPageQuestion.getPcUuid),
      orlanminiSetPCUUID: (uuid: string) => requestOrlanMiniMainRenderer(MainPageQuestion.setPcUuid, { uuid }),
      orlanminiGetLocalTokenBySn: (sn: string, refused?: string) =>
        requestOrlanMiniMainRenderer(MainPageQuestion.token, { sn, refused }),
      orlanminiGetSourceId: () => requestOrlanMiniMainRenderer(MainPageQuestion.sourceId),
      orlanminiGetAppearance: () => requestOrlanMiniMainRenderer(MainPageQuestion.appearance),
      // The main page calls this to answer one of the questions above. `requestId` tells the relay
      // which one.
      orlanminiMainIpcResponse: (answer: { requestId: number; result?: unknown; error?: string }) =>
        resolveOrlanMiniMainIpcResponse(answer.requestId, answer.result, answer.error),
    },
    notes: {
      minimizeWindow: virtualConsole.minimize,
      maximizeWindow: virtualConsole.maximize,
      virtualWindowRestore: virtualConsole.restore,
      closeWindow: () => closeLogged(virtualConsole, 'virtual console'),
      orlanminiMinimizeWindow: orlanMini.minimize,
      orlanminiMaximizeWindow: orlanMini.maximize,
      orlanminiWindowRestore: orlanMini.restore,
      orlanminiCloseWindow: () => closeLogged(orlanMini, 'Orlan Mini'),
      userManualMinimizeWindow: userManual.minimize,
      userManualMaximizeWindow: userManual.maximize,
      userManualWindowRestore: userManual.restore,
      userManualCloseWindow: () => closeLogged(userManual, 'user manual'),
    },
  };
}
