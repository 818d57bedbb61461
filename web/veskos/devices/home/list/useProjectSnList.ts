import { useShallow } from 'zustand/react/shallow';
import { useDeviceListStore } from '../../../api/stores/deviceListStore';

/** Lists the devices whose name or address holds the text. The view is drawn again only when they are other ones. */
export function useProjectSnList(searchText = ''): string[] {
  const wanted = searchText.toLowerCase();
  return useDeviceListStore(
    useShallow(({ deviceList }) =>
      deviceList
        .filter(({ deviceName, ip }) => deviceName.toLowerCase().includes(wanted) || ip.includes(wanted))
        .map(({ sn }) => sn),
    ),
  );
}
