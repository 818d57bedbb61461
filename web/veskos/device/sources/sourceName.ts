import { LayerSourceType } from '../../foundation/enums/source';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { SourceReference } from '../../foundation/types/layer';
import type { OsdTemplate } from '../../foundation/types/osd';
import type { PictureRecord } from '../../foundation/types/picture';
import type { DeviceScreenInfo } from '../../foundation/types/screen';
import type { LiveBkgItem } from '../../foundation/types/source';

/** The lists of a device that contain the names of its sources. */
export interface NamedSources {
  interfaceList: readonly InterfaceRecord[];
  screenList: readonly DeviceScreenInfo[];
  pictureList?: readonly Pick<PictureRecord, 'pictureId' | 'general'>[];
  liveBkgSourceList?: readonly Pick<LiveBkgItem, 'id' | 'name'>[];
  osdTemplateList?: readonly Pick<OsdTemplate, 'id' | 'name'>[];
}

const { PGM, PVW, BKG, Logo, pictureOSD, textOSD, liveBKG } = LayerSourceType;
const { input, noSource, splice, internal, UDisk, crop } = LayerSourceType;

/**
 * Gives the name that a source has today. Gives nothing where only the layer knows the name: for the kinds that no
 * device lists, and for pictures that are not in the list now.
 */
export function findSourceName(device: NamedSources, { sourceId, sourceType }: SourceReference): string | undefined {
  switch (sourceType) {
    case PGM:
    case PVW:
      return device.screenList.find(({ screenId }) => screenId === sourceId)?.general.name ?? '';
    case BKG:
    case Logo:
    case pictureOSD:
      return device.pictureList?.find(({ pictureId }) => pictureId === sourceId)?.general.name;
    case liveBKG:
      return device.liveBkgSourceList?.find(({ id }) => id === sourceId)?.name;
    case textOSD:
      return device.osdTemplateList?.find(({ id }) => id === sourceId)?.name;
    // A layer keeps the id of its input when that gives it no picture.
    case noSource:
    case internal:
    case UDisk:
      return getSourceName(device.interfaceList, sourceId, sourceType) || undefined;
    case input:
    case splice:
    case crop:
      return getSourceName(device.interfaceList, sourceId, sourceType);
    default:
      return undefined;
  }
}

/** Gives the name of an input or a crop of one device. The name is empty when there is no such source. */
export function getSourceName(interfaces: readonly InterfaceRecord[], id: number, type: LayerSourceType): string {
  if (type === LayerSourceType.crop) {
    return interfaces.flatMap(({ crops }) => crops ?? []).findLast(({ cropId }) => cropId === id)?.name ?? '';
  }
  const input = interfaces.findLast(({ interfaceId }) => interfaceId === id);
  return input?.general?.name || input?.auxiliaryInfo?.alias || '';
}
