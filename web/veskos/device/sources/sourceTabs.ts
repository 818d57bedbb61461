import { DeviceSort } from '../../foundation/enums/device';
import { PictureType, LayerSourceTabLabel as Tab } from '../../foundation/enums/source';
import { createAtom } from '../../foundation/stores/atom';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { DeviceRecord } from '../../foundation/types/device';
import { getDeviceSortByModel } from '../capabilities/deviceState';
import { isLayerStillSupported } from '../capabilities/layerFeatures';

/** The tab whose sources the library shows. It and the source keys of a desk follow each other. @owner page */
export const sourceTabAtom = createAtom<Tab>('source-tab', Tab.InputSource);

/** Lists the kinds of sources that a device offers, in the order of their tabs. */
export function listSourceTabs({ sn, modelId }: Pick<DeviceRecord, 'sn' | 'modelId'>): Tab[] {
  const description = readDeviceXml(sn);
  const hasGallery = holdsPictures(sn, PictureType.BKG) || holdsPictures(sn, PictureType.LOGO);
  const offered = [
    [Tab.InputSource, true],
    [Tab.Screen, getDeviceSortByModel(modelId) === DeviceSort.videoSwitch],
    [Tab.Gallery, hasGallery && isLayerStillSupported(description, modelId)],
    [Tab.Bkg, holdsPictures(sn, PictureType.BKG)],
    [Tab.LogoPicture, holdsPictures(sn, PictureType.LOGO)],
  ] as const;
  return offered.flatMap(([tab, isOffered]) => (isOffered ? tab : []));
}

/** Whether a device keeps pictures of this kind, by its description. */
export function holdsPictures(sn: string, type: PictureType): boolean {
  const pictures = readDeviceXml(sn)?.feature()?.child('Pictures');
  return Boolean(pictures?.supports() && pictures.find('Picture', type, 'type')?.supports());
}
