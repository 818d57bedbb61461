import { useEffect, useEffectEvent } from 'react';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { PROJECT_REPLACING_STATES } from '../../foundation/enums/device';

/**
 * Ends what is about the things of these devices, such as a question, once their ids may mean others: when a device
 * leaves the open project, or a file or a backup replaces all that it holds.
 */
export function useProjectEnd(snList: readonly string[], end: () => void): void {
  const hasEnded = useDeviceListStore(({ deviceList }) =>
    snList.some((sn) => {
      const device = deviceList.find((one) => one.sn === sn);
      return !device || PROJECT_REPLACING_STATES.includes(device.status);
    }),
  );
  const endNow = useEffectEvent(end);
  useEffect(() => {
    if (hasEnded) endNow();
  }, [hasEnded]);
}
