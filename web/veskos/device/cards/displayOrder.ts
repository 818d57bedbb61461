import {
  readDeviceBaseInfo,
  readDeviceInterfaceList,
  readDeviceSubcardList,
} from '../../foundation/stores/readDeviceSections';
import { compareByPlace } from '../connectors/compareByPlace';

/** Gives the cards and interfaces of a device in the order in which they are placed on it. */
export function getSortedSubcardsAndInterfaces(sn: string) {
  if (!readDeviceBaseInfo(sn)) return { subcards: [], interfaces: [] };
  return {
    subcards: readDeviceSubcardList(sn).toSorted((a, b) => a.slotId - b.slotId),
    interfaces: readDeviceInterfaceList(sn).toSorted(compareByPlace),
  };
}
