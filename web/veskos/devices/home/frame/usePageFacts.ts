import { useDeviceDataStore } from '../../../api/stores/deviceData';
import { useDeviceListStore } from '../../../api/stores/deviceListStore';
import { useDeviceStoresByKey } from '../../../device/hooks/useDeviceStoresByKey';
import { DeviceWorkMode } from '../../../foundation/enums/device';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import type { DeviceRecord } from '../../../foundation/types/device';
import { useScreenStore } from '../../../screens/stores/screenStore';
import type { PageDevice, PageFacts } from './navigation';

const toBrief = ({ sn, seriesType, mode }: DeviceRecord) => ({
  sn,
  seriesType,
  isConverter: mode?.workMode === DeviceWorkMode.photoelectricConversion,
});

/** Gives the facts about the project that decide which pages there are. */
export function usePageFacts(): PageFacts {
  const enteredSn = useDeviceDataStore(({ selectDeviceKey }) => selectDeviceKey);
  // As texts, since the lists themselves are other ones after each report.
  const briefText = useDeviceListStore(({ deviceList }) => JSON.stringify(deviceList.map(toBrief)));
  const typeText = useScreenStore(({ allScreen }) => JSON.stringify([...new Set(allScreen.map(({ type }) => type))]));
  const briefs: ReturnType<typeof toBrief>[] = JSON.parse(briefText);
  const screenTypes = JSON.parse(typeText);
  const snList = briefs.map(({ sn }) => sn);
  const [descriptions] = useDeviceStoresByKey(snList, DeviceStoreKey.xml);
  const [cardLists] = useDeviceStoresByKey(snList, DeviceStoreKey.subcardList);
  const devices = briefs.map((brief) => ({
    ...brief,
    description: descriptions.find(({ sn }) => sn === brief.sn)?.data,
    cards: cardLists.find(({ sn }) => sn === brief.sn)?.data,
  }));
  const entered: PageDevice | undefined = devices.find(({ sn }) => sn === enteredSn);
  return { devices, entered, screenTypes: screenTypes.length > 0 ? screenTypes : undefined };
}
