import { isEqual } from '../../../common/isEqual';
import type { LayerMode } from '../../foundation/enums/device';
import { readDeviceBaseInfo, readDeviceXml } from '../../foundation/stores/readDeviceSections';

type Screens = readonly { deviceList: readonly { sn: string }[] }[];

/** Gives the layer modes of the devices behind these screens, as far as a device has several to choose from. */
export const getSupportedLayerModes = (screens: Screens): LayerMode[] =>
  screens
    .flatMap(({ deviceList }) => deviceList)
    .flatMap(({ sn }) => {
      const mode = readDeviceXml(sn)?.supports('Features.Device.LayerModes')
        ? readDeviceBaseInfo(sn)?.layerMode
        : undefined;
      return mode ?? [];
    });

/** Whether the choice of screens has led to other layer modes. Screens that went away change nothing. */
export function hasLayerModesChanged(before: Screens, after: Screens): boolean {
  if (before.length === 0 || after.length === 0) return before.length === 0 && after.length > 0;
  return !isEqual(getSupportedLayerModes(before), getSupportedLayerModes(after));
}
