import { useShallow } from 'zustand/react/shallow';
import { useDeviceListStore } from './deviceListStore';
import { isDeviceOnline } from './devicePageState';
import { useProjectDeviceStore } from './projectDevices';

/** Whether all devices that are there have given their data. Until then an empty list does not say that there is nothing. */
export function useIsProjectRead(): boolean {
  const online = useDeviceListStore(
    useShallow(({ deviceList }) => deviceList.filter(isDeviceOnline).map(({ sn }) => sn)),
  );
  return useProjectDeviceStore(({ readiness }) => online.every((sn) => readiness[sn]?.stage === 'ready'));
}
