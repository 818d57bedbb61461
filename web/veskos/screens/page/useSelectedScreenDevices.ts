import { useEffect } from 'react';
import { useStore } from 'zustand';
import { useShallow } from 'zustand/react/shallow';
import { useSettingPageStore } from '../../api/loading/settingPageStore';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { useScreenStore } from '../stores/screenStore';

/** The devices of the chosen screen count as the selected devices. */
export function useSelectedScreenDevices(): void {
  const snList = useScreenStore(useShallow(({ currentScreen }) => currentScreen?.snList ?? []));
  const settingPageKey = useStore(useSettingPageStore, (page) => page.settingPageKey);
  // A settings page may have selected other devices.
  useEffect(() => useDeviceListStore.getState().setSelectedDeviceSN(snList), [snList, settingPageKey]);
}
