import { setGlobalTheme } from '../../../kit/theme/tokens';
import { getConsoleType } from '../../desk/resolveConsoleType';
import { useBizModelStore } from '../../desk/stores/bizModelStore';
import { useConsoleConfigStore } from '../../desk/stores/consoleConfigStore';
import { followMainPage } from '../../desk/windows/followMainPage';
import {
  afterEachCut,
  crossWindowMessenger,
  listenToRouterChange,
  listenToVesko,
} from '../../desk/windows/windowMessengers';
import { awaitAbsence, keepPresence } from '../../desk/windows/windowPresence';
import { connectDeskControls } from '../../device/settings/deskControls';
import { ConfigManage, cfg } from '../../foundation/config/runtimeConfig';
import { ConsoleType } from '../../foundation/enums/deskConfig';
import { ConsoleStatusTag, VirtualConsoleTag } from '../../foundation/enums/messages';
import type { LocaleId } from '../../foundation/messages/localeId';
import { createAtom } from '../../foundation/stores/atom';
import { showPageLanguage } from '../../foundation/ui/PageLanguage';

/** What is known of the main page, which alone carries out the keys. @owner page */
export const consolePageAtom = createAtom<'gone' | 'loading' | 'ready'>('console-page', 'loading');

type Look = { locale: LocaleId; theme: Parameters<typeof setGlobalTheme>[0] };

function follow({ locale, theme }: Look): void {
  setGlobalTheme(theme);
  void showPageLanguage(locale);
}

/** The window's own pages. */
interface Router {
  navigate(route: string): unknown;
  subscribe(onChange: (state: { location: { pathname: string } }) => void): unknown;
}

/** Joins the window to the main page for as long as both run. Either may be reloaded at any time. */
export function startDeskWindow(router: Router): void {
  const consoleType = getConsoleType({ ...cfg, ...ConfigManage.getCfg() });
  useConsoleConfigStore.setState({ consoleType });
  const { setCurrentVirtualRoute } = useBizModelStore.getState();
  router.subscribe((state) => setCurrentVirtualRoute(state.location.pathname));
  // The address that the window was opened with ends with the route.
  void router.navigate(`/${location.pathname.split('/').at(-1)}`);

  followMainPage();
  listenToRouterChange(({ router: route, ...look }) => {
    void router.navigate(route);
    follow(look);
  });

  let stopWaiting = () => {};
  function join(): void {
    consolePageAtom.set('loading');
    stopWaiting();
    stopWaiting = awaitAbsence('console', () => consolePageAtom.set('gone'));
    void crossWindowMessenger.sendMessageToVesko({ tag: VirtualConsoleTag.virtualConsoleReady });
    // The window binds knobs and faders only while it calibrates them. Otherwise the command worker of the main page
    // does.
    connectDeskControls(({ isHeld = false }) => {
      const { consoleType: shown, orlanminiSelectedSn } = useConsoleConfigStore.getState();
      const miniSn = shown === ConsoleType.orlanmini ? orlanminiSelectedSn : undefined;
      void crossWindowMessenger.sendMessageToVesko({
        tag: VirtualConsoleTag.controlsHeldTag,
        data: { isHeld, miniSn },
      });
    });
  }
  listenToVesko({
    [VirtualConsoleTag.changeLangTag]: follow,
    [VirtualConsoleTag.pcVeskoReload]: join,
    [ConsoleStatusTag.isVirtualConsoleReady]: (isReady) => consolePageAtom.set(isReady ? 'ready' : 'loading'),
    [VirtualConsoleTag.closePcVirtualWinow]: () => window.desktopBridge?.closeWindow(),
  });
  keepPresence('desk');
  afterEachCut(join);
  join();
}
