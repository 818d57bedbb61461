export const ROUTES = {
  device: '/device',
  screen: '/screen',
  editor: '/editor',
  mvr: '/mvr',
  scense: '/scense',
  ledScreen: '/screen-led',
  monitor: '/monitor',
  plan: '/plan',
  audioMatrix: '/audio-matrix',
  deviceUpgrade: '/device-upgrade',
  uniformControl: '/uniform-control',
  linkSetting: '/link-setting',
  userMode: '/user-mode',
  deskConfig: '/desk-config',
  companionConsole: '/companion-console',
  externalSetting: '/external-setting',
  deviceSetting: '/device-setting',
} as const;

const CONSOLE_ROUTES: readonly string[] = [ROUTES.externalSetting, ROUTES.deviceSetting];

/** Whether a page is about the hardware console and what is plugged into it, and so needs no device. */
export const isConsoleRoute = (path: string) => CONSOLE_ROUTES.includes(path);

/** Whether a page is about other things than the show. A desk neither shows nor changes the show meanwhile. */
export const isOutsideShow = (path: string) => path === ROUTES.deviceUpgrade || isConsoleRoute(path);

/** Whether a page is about the entered device. For all others it does not matter which one was entered last. */
export const isAboutDevice = (path: string) =>
  [ROUTES.device, ROUTES.audioMatrix].some((route) => isNavItemActive(path, route));

const ROUTES_IN_ANY_STATE: readonly string[] = [ROUTES.deviceUpgrade, ROUTES.userMode, ...CONSOLE_ROUTES];

/**
 * Whether a page is shown in every state of the entered device, and also without a device. Such a page is about the
 * console, or repairs a device that cannot be used.
 */
export const matchesUpgradeRoute = (path: string, force = false) =>
  force || ROUTES_IN_ANY_STATE.some((route) => path.endsWith(route));

export const getHomeRoute = () => ROUTES.device;

/** Whether an entry of the navigation is active, which it also is on the pages below its own. */
export const isNavItemActive = (pathname: string, key: string) => `${pathname}/`.startsWith(`${key}/`);

/** The operator's present task, by a text that the path of the page contains. */
export enum PageMode {
  screen = 'screen',
  mvr = 'mvr',
  edit = 'edit',
}

export const getPageMode = (pathname: string) =>
  Object.values(PageMode).find((mode) => pathname.toLowerCase().includes(mode)) ?? PageMode.edit;
