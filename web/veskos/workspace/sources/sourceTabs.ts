import { offersLiveBkgs } from '../../device/capabilities/screenFeatures';
import { useDeviceStoresByKey } from '../../device/hooks/useDeviceStoresByKey';
import { holdsPictures, listSourceTabs } from '../../device/sources/sourceTabs';
import { LayerTypeBit } from '../../foundation/enums/deviceData';
import { PictureType, LayerSourceTabLabel as Tab } from '../../foundation/enums/source';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo, readDeviceXml } from '../../foundation/stores/readDeviceSections';

/** The tabs of the library, in their order. */
export const LIBRARY_TABS = [
  Tab.InputSource,
  Tab.Screen,
  Tab.Gallery,
  Tab.Bkg,
  Tab.LogoPicture,
  Tab.OSDPicture,
] as const;

/**
 * Gives the tabs for which any of these devices has something. Inputs and screens are always there: they say what is
 * missing.
 */
export function useOfferedTabs(snList: readonly string[]) {
  // The description of a device may be loaded after its screens.
  useDeviceStoresByKey(snList, DeviceStoreKey.xml);
  const offered = new Set<Tab>([Tab.InputSource, Tab.Screen]);
  for (const sn of snList) {
    const device = readDeviceBaseInfo(sn);
    for (const tab of device ? listSourceTabs(device) : []) offered.add(tab);
    // A device may have live backgrounds and keep no pictures.
    if (offersLiveBkgs(readDeviceXml(sn))) offered.add(Tab.Bkg);
    const hasTexts = readDeviceXml(sn)?.layer(LayerTypeBit.osd)?.supports('OSD.Text');
    if (hasTexts || holdsPictures(sn, PictureType.OSD)) offered.add(Tab.OSDPicture);
  }
  return LIBRARY_TABS.filter((tab) => offered.has(tab));
}
