import {
  readDeviceBaseInfo,
  readDeviceInterfaceList,
  readDeviceSubcardList,
} from '../../foundation/stores/readDeviceSections';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { compareByPlace } from '../connectors/compareByPlace';
import { readSilkscreenKeyOrder } from '../connectors/silkscreenKeys';
import type { Description } from '../utils/xml/readers';

/** Gives the cards and interfaces of a device in the order in which they are placed on it. */
export function getSortedSubcardsAndInterfaces(sn: string) {
  if (!readDeviceBaseInfo(sn)) return { subcards: [], interfaces: [] };
  return {
    subcards: readDeviceSubcardList(sn).toSorted((a, b) => a.slotId - b.slotId),
    interfaces: readDeviceInterfaceList(sn).toSorted(compareByPlace),
  };
}

/** Sorts interfaces as they are printed on the device. Those without a print follow, by slot and connector. */
export function sortInterfacesForDisplay<Item extends InterfaceRecord>(
  interfaces: readonly Item[],
  description: Description,
): Item[] {
  const keys = readSilkscreenKeyOrder(description);
  const printOf = ({ interfaceIdObj: { slotId, connectorId } }: InterfaceRecord) => {
    const place = keys.findIndex(({ slot, connector }) => slot === slotId && connector === connectorId);
    return place < 0 ? keys.length : place;
  };
  return interfaces.toSorted((a, b) => printOf(a) - printOf(b) || compareByPlace(a, b));
}
