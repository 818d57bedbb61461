import { useCallback, useSyncExternalStore } from 'react';
import { deviceManager } from '../../device/core/DeviceManager';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { stopAll } from '../../foundation/utils/stopAll';

/** Reads something that follows from what a screen has on air. Only the devices of this screen are followed. */
export function useAir<Value>(screen: Pick<ScreenRecord, 'snList'> | undefined, read: () => Value): Value {
  const watch = useCallback(
    (onChange: () => void) => stopAll(...(screen?.snList ?? []).map((sn) => deviceManager.watchDevice(sn, onChange))),
    [screen],
  );
  return useSyncExternalStore(watch, read);
}
