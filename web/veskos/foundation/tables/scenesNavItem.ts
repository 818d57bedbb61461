import { ALL_RUNTIMES } from '../config/runtimeGroups';

/** The navigation entry of the scenes page. */
export const SCENES_NAV_ITEM = {
  localeKey: 'common-nav-scense',
  key: 'scense',
  sort: [0, 1, 2, 3],
  icon: 'nav-normal-scenes',
  iconSelected: 'nav-selected-scenes',
  runtime: ALL_RUNTIMES,
  isBadge: false,
  judgeXml: false,
} as const;
