import type { KitIconName } from '../../../../kit/controls/iconFont';
import type { Description, DeviceXmlConsumeReader } from '../../../device/utils/xml/readers';
import {
  getHomeRoute,
  isAboutDevice,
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
  /** Whether the item stands at the foot of the navigation, where it stays when others come. */
  isAtFoot?: boolean;
  serieal?: readonly DeviceSeriesType[];
  runtime?: RuntimeGroup;
  /** Says by the description of a device whether that has what the page is about. */
  judgeXml?(description: DeviceXmlConsumeReader): boolean;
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

/** What decides which pages a device has. */
export interface PageDevice {
  seriesType: DeviceSeriesType | undefined;
  /** Whether the device only converts between copper and fibre, and so has nothing to operate. */
  isConverter?: boolean;
  description?: Description;
  cards?: readonly Pick<SubcardRecord, 'online'>[];
}

export interface PageFacts {
  /** All devices of the project. */
  devices: readonly PageDevice[];
  entered?: PageDevice;
  /** The types of all screens in the project. They are missing while they are not known. */
  screenTypes?: readonly ScreenType[];
}

const GUARDED_ROUTES: readonly string[] = [
  ...[ROUTES.screen, ...EDITOR_KINDS.map((kind) => ROUTES[kind]), ROUTES.scense],
  SCENES_NAV_ITEM.key,
];

/** The devices that a page is about. */
const listMeant = ({ key }: NavItemConfig, { devices, entered }: PageFacts) =>
  isAboutDevice(key) ? [entered].flatMap((device) => device ?? []) : devices;

/** Whether a device has a page. Nothing while its description is awaited. */
function hasPage({ key, serieal, judgeXml }: NavItemConfig, { seriesType, isConverter, description }: PageDevice) {
  if (isConverter && !matchesUpgradeRoute(key)) return false;
  if (serieal && seriesType !== undefined && !serieal.includes(seriesType)) return false;
  return judgeXml ? description && judgeXml(description) : true;
}

/** Lists the items of the navigation: the way home, and each page that one of the devices that it is about has. */
export const listNavItems = <Item extends NavItemConfig>(items: readonly Item[], facts: PageFacts, runtime?: string) =>
  items.filter(
    (item) =>
      item.key === getHomeRoute() ||
      (!isPageLacking(item, facts, runtime) &&
        (item.screenType === undefined || facts.screenTypes) &&
        (isConsoleRoute(item.key) || listMeant(item, facts).some((device) => hasPage(item, device)))),
  );

/** Whether it is certain that the project or the runtime does not have a page. A device that is not loaded may have it. */
export function isPageLacking(item: NavItemConfig, facts: PageFacts, runtime?: string): boolean {
  if (item.key === getHomeRoute()) return false;
  if (item.runtime && !isRuntimeIn(item.runtime, runtime)) return true;
  if (isConsoleRoute(item.key)) return false;
  if (item.screenType !== undefined && facts.screenTypes?.includes(item.screenType) === false) return true;
  const meant = listMeant(item, facts);
  return meant.length > 0 && meant.every((device) => hasPage(item, device) === false);
}

/**
 * Whether a page cannot be opened. A device with a card that it does not support must not be operated, but keeps nobody from
 * the others.
 */
export const isRouteBarred = (route: string, devices: readonly PageDevice[]) =>
  GUARDED_ROUTES.includes(route) &&
  devices.length > 0 &&
  devices.every(({ cards }) => cards?.some(({ online }) => online === SubcardOnlineState.notSupported));
