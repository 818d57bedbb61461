import { useMemo } from 'react';
import { useDeviceStoresByKey } from '../../../device/hooks/useDeviceStoresByKey';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { useProjectSnList } from '../list/useProjectSnList';

/** Says which of the project's devices can switch in step with others. One without a description cannot. */
export function useUniformControlSupport() {
  const [descriptions] = useDeviceStoresByKey(useProjectSnList(), DeviceStoreKey.xml);
  return useMemo(
    () =>
      descriptions.map(({ sn, data }) => ({
        sn,
        isSupportUniformControl: data?.supports('Features.Device.OneCtrlMulti') ?? false,
      })),
    [descriptions],
  );
}
