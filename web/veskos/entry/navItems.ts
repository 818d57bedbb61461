import { companionConsoleChoice, isCompanionConsoleOpenAtom } from '../desk/companion/companionConsole';
import { openVirtualConsoleRoute } from '../desk/windows/openVirtualConsoleRoute';
import { crossWindowMessenger } from '../desk/windows/windowMessengers';
import type { DeviceXmlConsumeReader } from '../device/utils/xml/readers';
import type { NavItemConfig } from '../devices/home/frame/navigation';
import { getHomeRoute, isNavItemActive, ROUTES } from '../foundation/config/routes';
import { CONSOLE_RUNTIMES } from '../foundation/config/runtimeGroups';
import { ScreenType } from '../foundation/enums/screen';
import { VIDEO_SERIES } from '../foundation/tables/modelSeries';
import { SCENES_NAV_ITEM } from '../foundation/tables/scenesNavItem';
import { isScenePanelOpenAtom } from '../scenes/panel/scenePanel';
import { onDemand, type ViewOnDemand } from './onDemand';

interface ConsolePage extends NavItemConfig {
  /** The content of the page. An entry without it has no page of its own. */
  Content?: ViewOnDemand;
  /** Stands left of the content, also when there is none. */
  Panel?: ViewOnDemand;
}

const OperatingPage = onDemand(async () => (await import('../workspace/mainLayout/PCMainLayout')).PCMainLayout);

const ofVideo = { serieal: VIDEO_SERIES };
const ofLed = {
  ...ofVideo,
  judgeXml: (description: DeviceXmlConsumeReader) => Boolean(description.screen(ScreenType.LED)),
};

/**
 * The console's pages in the order of the navigation. A row here gives a page its entry and its route. Entries that depend
 * on what the devices tell come late, so they stand where they push no other one away from under the pointer.
 */
export const NAV_ITEMS: readonly ConsolePage[] = [
  {
    key: ROUTES.device,
    localeKey: 'common-nav-devices',
    icon: 'icon-shebeiicon',
    Content: onDemand(async () => (await import('../devices/home/details/DeviceDetails')).DeviceDetails),
    // The content beside it shows that the page is loading.
    Panel: onDemand(
      async () => (await import('../devices/home/list/DeviceListPanel')).DeviceListPanel,
      () => null,
    ),
  },
  {
    key: ROUTES.screen,
    localeKey: 'frame-nav-screens',
    icon: 'nav-screens',
    ...ofVideo,
    Content: onDemand(async () => (await import('../screens/page/ScreenEditPage')).ScreenEditPage),
  },
  { key: ROUTES.editor, localeKey: 'frame-nav-operate', icon: 'nav-operate', ...ofVideo, Content: OperatingPage },
  {
    key: SCENES_NAV_ITEM.key,
    localeKey: SCENES_NAV_ITEM.localeKey,
    icon: SCENES_NAV_ITEM.icon,
    runtime: SCENES_NAV_ITEM.runtime,
    ...ofVideo,
    toggle: { route: ROUTES.editor, isOpen: isScenePanelOpenAtom },
  },
  {
    key: ROUTES.mvr,
    localeKey: 'common-nav-mvr',
    icon: 'nav-multiviewer',
    ...ofVideo,
    screenType: ScreenType.MVR,
    Content: onDemand(async () => (await import('../workspace/multiviewer/MultiviewerPage')).MultiviewerPage),
  },
  {
    key: ROUTES.ledScreen,
    localeKey: 'nav-led-walls',
    icon: 'nav-led-walls',
    ...ofLed,
    Content: onDemand(async () => (await import('../workspace/wall/page/LedWallPage')).LedWallPage),
  },
  {
    key: ROUTES.monitor,
    localeKey: 'common-nav-monitor',
    icon: 'nav-monitor',
    ...ofLed,
    Content: onDemand(async () => (await import('../devices/monitor/MonitorPage')).MonitorPage),
  },
  {
    key: ROUTES.plan,
    localeKey: 'common-nav-plan',
    icon: 'nav-plan',
    ...ofLed,
    Content: onDemand(async () => (await import('../devices/schedule/PlanPage')).PlanPage),
  },
  {
    key: ROUTES.audioMatrix,
    localeKey: 'common-nav-audio-matrix',
    icon: 'nav-audio',
    ...ofVideo,
    judgeXml: (description) => description.supports('Audio'),
    Content: onDemand(async () => (await import('../devices/audioMatrix/AudioMatrixPage')).AudioMatrixPage),
  },
  {
    key: ROUTES.deviceUpgrade,
    localeKey: 'maintain-nav',
    icon: 'nav-maintain',
    isAtFoot: true,
    Content: onDemand(async () => (await import('../devices/maintain/DeviceMaintenancePage')).DeviceMaintenancePage),
  },
  {
    key: ROUTES.externalSetting,
    localeKey: 'common-nav-external-setting',
    icon: 'nav-peripherals',
    isAtFoot: true,
    runtime: CONSOLE_RUNTIMES,
    Content: onDemand(async () => (await import('../devices/peripherals/ExternalSettingPage')).ExternalSettingPage),
  },
  {
    key: ROUTES.deviceSetting,
    localeKey: 'common-nav-panel',
    icon: 'nav-console-settings',
    isAtFoot: true,
    runtime: CONSOLE_RUNTIMES,
    Content: onDemand(async () => (await import('../devices/consoleSettings/DeviceConsolePage')).DeviceConsolePage),
  },
  {
    key: ROUTES.companionConsole,
    localeKey: 'companion-title',
    icon: 'nav-companion-console',
    isAtFoot: true,
    ...ofVideo,
    toggle: { isOpen: isCompanionConsoleOpenAtom },
    offer: companionConsoleChoice,
  },
  {
    key: 'virtual-console',
    localeKey: 'virtual-console',
    icon: 'nav-virtual-console',
    isAtFoot: true,
    ...ofVideo,
    // A hardware console has the keys themselves, so only a computer offers them on the screen.
    runtime: ['pc'],
    open: () => void openVirtualConsoleRoute({ router: '/keys', ...crossWindowMessenger }),
  },
];

/** Fetches what the console shows first while everything else gets ready. A page without a panel shows its content. */
export async function fetchFirstView(): Promise<void> {
  const routes = [location.hash.slice(1).split('?')[0] ?? '', getHomeRoute()];
  const [page] = routes.flatMap((route) => NAV_ITEMS.find(({ key }) => isNavItemActive(route, key)) ?? []);
  // What fails here is fetched again, and told, when the view is drawn.
  await (page?.Panel ?? page?.Content)?.fetchCode().catch(() => {});
}

/** Going to the operating page must never wait, so its code is fetched as soon as the console has nothing to do. */
export function fetchOperatingPageWhenIdle(): void {
  requestIdleCallback(
    () => {
      // What fails here is fetched again, and told, when the page is opened.
      OperatingPage.fetchCode().catch(() => {});
      import('../workspace/canvas/drawing/createCanvasRenderer').catch(() => {});
    },
    { timeout: 10_000 },
  );
}
