export const ROUTES = {
  device: '/device',
  screen: '/screen',
  editor: '/editor',
  mvr: '/mvr',
  scense: '/scense',
  ledScreen: '/screen-led',
  monitor: '/monitor',
  deviceUpgrade: '/device-upgrade',
  uniformControl: '/uniform-control',
  linkSetting: '/link-setting',
  userMode: '/user-mode',
} as const;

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
