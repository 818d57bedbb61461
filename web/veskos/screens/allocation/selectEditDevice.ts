import { isPlaceholderScreen } from '../lifecycle/isPlaceholderScreen';
import { useScreenStore } from '../stores/screenStore';

/**
 * Chooses the device whose connectors the bar shows. An empty screen has no device of its own yet, and moves to the
 * chosen one.
 */
export function selectEditDevice(sn: string): void {
  const { selectedId, emptyScreens, setEmptyScreens, setSelectedDevice } = useScreenStore.getState();
  if (isPlaceholderScreen(selectedId)) {
    setEmptyScreens(emptyScreens.map((entry) => (entry.guid === selectedId ? { ...entry, minIpSn: sn } : entry)));
  }
  setSelectedDevice([sn]);
}
