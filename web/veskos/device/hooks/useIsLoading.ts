import { useProjectDeviceStore } from '../../api/stores/projectDevices';
import { deviceManager } from '../core/DeviceManager';

/**
 * Whether the first load of one of these devices is still to end, so that an empty list may only be unread. A device
 * that is offline or has failed is not waited for.
 */
export const useIsLoading = (snList: readonly string[]): boolean =>
  useProjectDeviceStore(({ readiness }) =>
    snList.some((sn) => {
      const { stage } = readiness[sn] ?? { stage: 'waiting' };
      return (stage === 'waiting' || stage === 'loading') && deviceManager.canLoad(sn);
    }),
  );
