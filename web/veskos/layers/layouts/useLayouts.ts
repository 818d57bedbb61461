import { useEffect } from 'react';
import { isDeviceOnline } from '../../api/stores/devicePageState';
import { serviceConnectionAtom } from '../../api/stores/serviceConnection';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import { useDeviceValue } from '../../foundation/stores/useDeviceValue';
import type { layerLayouts, mvrTemplates } from './layoutLibrary';

/**
 * Gives the layouts of a device. They are read when the view opens and again whenever the device has come back, since a
 * view that was opened without it would stay empty.
 */
export function useLayouts({ atom, load }: typeof layerLayouts | typeof mvrTemplates, sn: string) {
  const isConnected = useAtomValue(serviceConnectionAtom).state === 'connected';
  const isOnline = useDeviceValue(sn, DeviceStoreKey.baseInfo, (device) => device && isDeviceOnline(device));
  const isThere = isConnected && isOnline === true;
  const library = useAtomValue(atom);
  const isForgotten = library.sn === '';
  useEffect(() => {
    // What is known of a device that has gone stays in view.
    if (isThere || isForgotten || atom.get().sn !== sn) void load(sn);
  }, [atom, load, sn, isThere, isForgotten]);
  return library.sn === sn ? library : { templates: undefined, failure: undefined };
}
