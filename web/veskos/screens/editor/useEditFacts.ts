import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { useScreenStore } from '../stores/screenStore';

/** Draws the view again when something changes that `findEditObstacle` reads besides the screen. */
export function useEditFacts(): void {
  useFormatMessage();
  useScreenStore((state) => state.screenLock);
  useDeviceListStore((state) => state.deviceList);
}
