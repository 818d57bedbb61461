/** The routes of the pages on which the desk shows nothing of the show. */
export const DATA_CHANGE_BLOCKED_ROUTES: readonly string[] = [
  '/engineering',
  '/device-upgrade',
  '/device-setting',
  '/external-setting',
];

export const isBlockedRoute = (route: string) => DATA_CHANGE_BLOCKED_ROUTES.includes(route);
