import { useDeviceDataStore } from '../../../api/stores/deviceData';
import { useDeviceListStore } from '../../../api/stores/deviceListStore';
import { useDeviceStoresByKey } from '../../../device/hooks/useDeviceStoresByKey';
import { DeviceWorkMode } from '../../../foundation/enums/device';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../../foundation/stores/useDeviceSection';
import { useScreenStore } from '../../../screens/stores/screenStore';
import { useProjectSnList } from '../list/useProjectSnList';
import type { EnteredDevice } from './navigation';

/** Gives the facts about the entered device that decide which pages there are. */
export function useEnteredDevice(): EnteredDevice | undefined {
  const sn = useDeviceDataStore(({ selectDeviceKey }) => selectDeviceKey);
  const seriesType = useDeviceDataStore(({ deviceDataModel }) => deviceDataModel?.seriesType);
  const isConverter = useDeviceDataStore(
    ({ deviceDataModel }) => deviceDataModel?.mode?.workMode === DeviceWorkMode.photoelectricConversion,
  );
  const description = useDeviceSection(sn, DeviceStoreKey.xml);
  const [stores] = useDeviceStoresByKey(useProjectSnList(), DeviceStoreKey.xml);
  const typeText = useScreenStore(({ allScreen }) => [...new Set(allScreen.map(({ type }) => type))].join());
  const projectSeries = useDeviceListStore(({ deviceList }) => deviceList.map(({ seriesType }) => seriesType).join());
  if (sn === undefined) return undefined;
  const screenTypes = typeText ? typeText.split(',').map(Number) : undefined;
  const ofProject = projectSeries ? projectSeries.split(',').map(Number) : undefined;
  return {
    seriesType,
    projectSeries: ofProject,
    description,
    isConverter,
    descriptions: stores.map(({ data }) => data),
    screenTypes,
  };
}
