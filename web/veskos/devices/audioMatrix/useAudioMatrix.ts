import { useEffect, useState } from 'react';
import { deviceManager } from '../../device/core/DeviceManager';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import { useDeviceValue } from '../../foundation/stores/useDeviceValue';

/** Gives the audio matrix of a device. It is read when a view first needs it, and again when interfaces come or go. */
export function useAudioMatrix(sn: string) {
  const matrix = useDeviceSection(sn, DeviceStoreKey.audioMatrixData);
  const interfaceIds = useDeviceValue(sn, DeviceStoreKey.interfaceList, (list) =>
    list?.map(({ interfaceId }) => interfaceId).join(),
  );
  const [hasFailed, setFailed] = useState(false);
  const [attempt, setAttempt] = useState(0);
  useEffect(() => {
    let isCurrent = true;
    setFailed(false);
    void deviceManager.reloadSections(sn, [DeviceStoreKey.audioMatrixData]).then(() => {
      if (isCurrent) setFailed(!deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.audioMatrixData));
    });
    return () => {
      isCurrent = false;
    };
  }, [sn, interfaceIds, attempt]);
  return { matrix, hasFailed: hasFailed && !matrix, retry: () => setAttempt(attempt + 1) };
}
