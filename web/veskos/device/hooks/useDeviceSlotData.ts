import { useMemo, useState } from 'react';
import { isEqual } from '../../../common/isEqual';
import { type DeviceWithCards, getDeviceSlotData } from '../cards/slotData';

/**
 * Gives the slots and connectors of a device. While there is no device the lists stay as they were, so that a panel
 * does not flash empty between two devices.
 */
export function useDeviceSlotData(device: DeviceWithCards | undefined) {
  const [subcards, setSubcards] = useState(device?.subcards);
  if (device && !isEqual(device.subcards, subcards)) setSubcards(device.subcards);
  return useMemo(() => getDeviceSlotData(subcards && { subcards }), [subcards]);
}
