export const ROUTES = {
  device: '/device',
  screen: '/screen',
  editor: '/editor',
  mvr: '/mvr',
  scense: '/scense',
  ledScreen: '/screen-led',
  monitor: '/monitor',
  plan: '/plan',
  deviceUpgrade: '/device-upgrade',
  uniformControl: '/uniform-control',
  linkSetting: '/link-setting',
  userMode: '/user-mode',
  deskConfig: '/desk-config',
} as const;

const ROUTES_IN_ANY_STATE: readonly string[] = [ROUTES.deviceUpgrade, ROUTES.userMode];

/**
 * Says whether a page shows whatever the state of the entered device, and also without one. On these pages a device
 * that cannot be worked with is put right.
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
