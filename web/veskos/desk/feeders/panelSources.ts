// What the source keys show.

import { getDeviceSortByModel } from '../../device/capabilities/deviceState';
import { isLayerStillSupported } from '../../device/capabilities/layerFeatures';
import { getDeviceInputList, getLinkedInterfaces } from '../../device/connectors/deviceInputs';
import { withOriginSignal } from '../../device/connectors/withOriginSignal';
import { DeviceSort } from '../../foundation/enums/device';
import { PictureType, LayerSourceTabLabel as Tab } from '../../foundation/enums/source';
import { readDevicePictureList, readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { PanelInputRecord } from '../../foundation/types/businessSnapshot';
import type { DeviceRecord } from '../../foundation/types/device';
import { toPanelInputRecords, toPanelPictureRecords } from '../../sync/payload/inputRecords';

export function listSourceTabs({ sn, modelId }: DeviceRecord): Tab[] {
  const description = readDeviceXml(sn);
  const pictures = description?.feature()?.child('Pictures');
  const holds = (type: PictureType) => pictures?.find('Picture', type, 'type')?.supports();
  const hasGallery = pictures?.supports() && (holds(PictureType.BKG) || holds(PictureType.LOGO));
  const offered = [
    [Tab.InputSource, true],
    [Tab.Screen, getDeviceSortByModel(modelId) === DeviceSort.videoSwitch],
    [Tab.Gallery, hasGallery && isLayerStillSupported(description, modelId)],
    [Tab.Bkg, holds(PictureType.BKG)],
    [Tab.LogoPicture, holds(PictureType.LOGO)],
  ] as const;
  return offered.flatMap(([tab, isOffered]) => (isOffered ? tab : []));
}

/** Nothing for the tab of the screens: the worker knows those itself. */
export function listTabSources(device: DeviceRecord, tab: Tab): PanelInputRecord[] {
  const { sn } = device;
  return tab === Tab.InputSource
    ? toPanelInputRecords(sn, [...getLinkedInterfaces(sn).map(withOriginSignal), ...getDeviceInputList(device).data])
    : toPanelPictureRecords(sn, readDevicePictureList(sn), tab);
}
