import type { KitIconName } from '../../../../kit/controls/iconFont';
import type { Description, DeviceXmlConsumeReader } from '../../../device/utils/xml/readers';
import {
  getHomeRoute,
  isAboutShow,
  isConsoleRoute,
  matchesUpgradeRoute,
  ROUTES,
} from '../../../foundation/config/routes';
import { isRuntimeIn, type RuntimeGroup } from '../../../foundation/config/runtimeGroups';
import { SubcardOnlineState } from '../../../foundation/enums/cards';
import type { DeviceSeriesType } from '../../../foundation/enums/device';
import type { ScreenType } from '../../../foundation/enums/screen';
import type { MessageId } from '../../../foundation/messages/lookup';
import type { Atom } from '../../../foundation/stores/atom';
import { SCENES_NAV_ITEM } from '../../../foundation/tables/scenesNavItem';
import { EDITOR_KINDS } from '../../../foundation/tables/toolGroups';
import type { SubcardRecord } from '../../../foundation/types/device';

/** An entry of the navigation. Some of the fields say when it is there. Without them it always is. */
export interface NavItemConfig {
  /** The route, or a name where the item has no page of its own. */
  key: string;
  localeKey: MessageId;
  icon: KitIconName;
  serieal?: readonly DeviceSeriesType[];
  runtime?: RuntimeGroup;
  /** The feature that the device's description must support, such as "Features.Device.VPU". */
  judgeXml?: string;
  /** Says whether one of the project's devices offers what the page is about, for a page that shows them all. */
  judgeProject?(description: DeviceXmlConsumeReader): boolean;
  /** The type of screen that the project must have. */
  screenType?: ScreenType;
  /** The switch, for an item without a page of its own. */
  toggle?: NavToggle;
  /** The choice that has to be on for the item to be there. */
  offer?: { isOn(): boolean; subscribe(onChange: () => void): () => void };
  /** Opens the window of the item, if its page has one of its own. */
  open?(): void;
}

/** An item that shows something on another page, or hides it. Without a route it stands beside every page. */
export interface NavToggle {
  route?: string;
  isOpen: Atom<boolean>;
}

export interface EnteredDevice {
  seriesType: DeviceSeriesType | undefined;
  /** Those of all devices in the project. */
  projectSeries?: readonly DeviceSeriesType[];
  description: Description;
  /** Whether the device only converts between copper and fibre, and so has nothing to operate. */
  isConverter?: boolean;
  /** The descriptions of all devices in the project. */
  descriptions?: readonly Description[];
  /** The types of all screens in the project. They are missing while they are not known. */
  screenTypes?: readonly ScreenType[];
}

const GUARDED_ROUTES: readonly string[] = [
  ...[ROUTES.screen, ...EDITOR_KINDS.map((kind) => ROUTES[kind]), ROUTES.scense],
  SCENES_NAV_ITEM.key,
];

/**
 * Lists the items of the navigation. The way home is always there. Pages about devices need one that has what they are
 * about.
 */
export function listNavItems<Item extends NavItemConfig>(
  items: readonly Item[],
  device: EnteredDevice | undefined,
  runtime?: string,
): Item[] {
  return items.filter(
    (item) =>
      item.key === getHomeRoute() ||
      ((device || isConsoleRoute(item.key)) &&
        !isPageLacking(item, device, runtime) &&
        (!item.judgeXml || device?.description) &&
        (item.screenType === undefined || device?.screenTypes)),
  );
}

/**
 * Whether it is certain that the device or the runtime does not have a page. A device that is not loaded may have it.
 */
export function isPageLacking(item: NavItemConfig, device: EnteredDevice | undefined, runtime?: string): boolean {
  if (item.key === getHomeRoute()) return false;
  if (item.runtime && !isRuntimeIn(item.runtime, runtime)) return true;
  if (!device) return false;
  const isOfShow = isAboutShow(item.key);
  if (device.isConverter && !isOfShow && !matchesUpgradeRoute(item.key)) return true;
  const { seriesType, projectSeries = [], description, descriptions = [], screenTypes } = device;
  const { serieal, judgeXml, judgeProject, screenType } = item;
  const series = isOfShow && projectSeries.length > 0 ? projectSeries : [seriesType];
  if (serieal && series.every((one) => one !== undefined && !serieal.includes(one))) return true;
  if (judgeXml && description && !description.supports(judgeXml)) return true;
  if (screenType !== undefined && screenTypes && !screenTypes.includes(screenType)) return true;
  return Boolean(judgeProject && descriptions.length > 0 && descriptions.every((one) => one && !judgeProject(one)));
}

/** Whether a page cannot be opened, because a device with a card that it does not support must not be operated. */
export const isRouteBarred = (route: string, cards: readonly Pick<SubcardRecord, 'online'>[] = []) =>
  GUARDED_ROUTES.includes(route) && cards.some(({ online }) => online === SubcardOnlineState.notSupported);
