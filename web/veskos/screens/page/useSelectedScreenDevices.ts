import { useEffect } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { useScreenStore } from '../stores/screenStore';

/** The devices of the chosen screen count as the selected devices. */
export function useSelectedScreenDevices(): void {
  const snList = useScreenStore(useShallow(({ currentScreen }) => currentScreen?.snList ?? []));
  useEffect(() => useDeviceListStore.getState().setSelectedDeviceSN(snList), [snList]);
}
