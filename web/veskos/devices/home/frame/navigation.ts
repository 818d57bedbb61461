import type { KitIconName } from '../../../../kit/controls/iconFont';
import type { Description } from '../../../device/utils/xml/readers';
import { getHomeRoute, ROUTES } from '../../../foundation/config/routes';
import { isRuntimeIn, type RuntimeGroup } from '../../../foundation/config/runtimeGroups';
import { SubcardOnlineState } from '../../../foundation/enums/cards';
import type { DeviceSeriesType } from '../../../foundation/enums/device';
import type { MessageId } from '../../../foundation/messages/lookup';
import { EDITOR_KINDS } from '../../../foundation/tables/toolGroups';
import type { SubcardRecord } from '../../../foundation/types/device';

/** An item without one of the last three is not limited in that respect. */
export interface NavItemConfig {
  /** The route. */
  key: string;
  localeKey: MessageId;
  icon: KitIconName;
  serieal?: readonly DeviceSeriesType[];
  runtime?: RuntimeGroup;
  /** The feature that the device's description must support, such as "Features.Device.VPU". */
  judgeXml?: string;
}

interface EnteredDevice {
  seriesType: DeviceSeriesType | undefined;
  description: Description;
}

const GUARDED_ROUTES: readonly string[] = [ROUTES.screen, ...EDITOR_KINDS.map((kind) => ROUTES[kind]), ROUTES.scense];

/** The way home is always there. The other pages need a device that has what they are about. */
export function listNavItems(items: readonly NavItemConfig[], device: EnteredDevice | undefined, runtime?: string) {
  return items.filter(
    (item) =>
      item.key === getHomeRoute() ||
      (device &&
        (!item.serieal || item.serieal.some((series) => series === device.seriesType)) &&
        (!item.runtime || isRuntimeIn(item.runtime, runtime)) &&
        (!item.judgeXml || device.description?.supports(item.judgeXml))),
  );
}

/** A device with a card that it does not support must not be operated. */
export const isRouteBarred = (route: string, cards: readonly Pick<SubcardRecord, 'online'>[] = []) =>
  GUARDED_ROUTES.includes(route) && cards.some(({ online }) => online === SubcardOnlineState.notSupported);
