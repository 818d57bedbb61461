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

/** Says whether a page is about the hardware console and what is plugged into it, and so needs no device. */
export const isConsoleRoute = (path: string) => CONSOLE_ROUTES.includes(path);

const ROUTES_IN_ANY_STATE: readonly string[] = [ROUTES.deviceUpgrade, ROUTES.userMode, ...CONSOLE_ROUTES];

/**
 * Says whether a page shows whatever the state of the entered device, and also without one. It is about the console, or
 * puts a device right that cannot be worked with.
 */
export const matchesUpgradeRoute = (path: string, force = false) =>
  force || ROUTES_IN_ANY_STATE.some((route) => path.endsWith(route));

export const getHomeRoute = () => ROUTES.device;

/** A page is also active on the pages below it, but "/device" is not on "/device-upgrade". */
export const isNavItemActive = (pathname: string, key: string) => `${pathname}/`.startsWith(`${key}/`);

/** What the operator is working on. Each text is looked for in the path. */
export enum PageMode {
  screen = 'screen',
  mvr = 'mvr',
  edit = 'edit',
}

export const getPageMode = (pathname: string) =>
  Object.values(PageMode).find((mode) => pathname.toLowerCase().includes(mode)) ?? PageMode.edit;
