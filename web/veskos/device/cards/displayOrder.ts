import {
  readDeviceBaseInfo,
  readDeviceInterfaceList,
  readDeviceSubcardList,
} from '../../foundation/stores/readDeviceSections';
import { compareByPlace } from '../connectors/compareByPlace';

/** By slot and connector, as they stand on the frame. */
export function getSortedSubcardsAndInterfaces(sn: string) {
  if (!readDeviceBaseInfo(sn)) return { subcards: [], interfaces: [] };
  return {
    subcards: readDeviceSubcardList(sn).toSorted((a, b) => a.slotId - b.slotId),
    interfaces: readDeviceInterfaceList(sn).toSorted(compareByPlace),
  };
}
