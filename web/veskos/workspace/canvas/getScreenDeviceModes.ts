import { isCachedFlexScreenModel } from '../../device/featureFiles/deviceFeatures';
import type { DeviceWorkMode } from '../../foundation/enums/device';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { useScreenStore } from '../../screens/stores/screenStore';

export interface ScreenDeviceMode {
  /** The mode in which the device works. It is absent while the device is unknown. */
  workMode: DeviceWorkMode | undefined;
  isSupportFlexScreen: boolean;
}

/** How the devices behind these screens work, by serial number. */
export function getScreenDeviceModes(guids: readonly string[]): Map<string, ScreenDeviceMode> {
  const screens = useScreenStore.getState().normalScreenList.filter(({ guid }) => guids.includes(guid));
  return new Map(
    screens
      .flatMap(({ deviceList }) => deviceList)
      .map(({ sn }) => {
        const device = readDeviceBaseInfo(sn);
        const isSupportFlexScreen = isCachedFlexScreenModel(device?.modelId);
        return [sn, { workMode: device?.mode?.workMode, isSupportFlexScreen }];
      }),
  );
}
