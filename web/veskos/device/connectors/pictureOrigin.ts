import { InterfaceType } from '../../foundation/enums/interface';
import { LayerSourceType } from '../../foundation/enums/source';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceInterfaceList } from '../../foundation/stores/readDeviceSections';
import type { SourceReference } from '../../foundation/types/layer';
import type { CropRatios } from '../../foundation/types/source';
import { deviceManager } from '../core/DeviceManager';
import { findSourceInterface } from '../sources/findSourceInterface';
import { isWholeInput } from '../sources/sourceKinds';
import { isLinked } from './inputGroups';

export interface PictureOrigin {
  sn: string;
  source: SourceReference;
  /** The part of the source that is shown, where it is not the whole. */
  crop?: CropRatios;
}

/**
 * Says whose preview shows a source. A crop is a part of its input, and an input that another device shares is shown by
 * the device into which it is plugged.
 */
export function findPictureOrigin(sn: string, { sourceId, sourceType }: SourceReference): PictureOrigin {
  const isCrop = sourceType === LayerSourceType.crop;
  const input =
    isCrop || isWholeInput(sourceType) || sourceType === LayerSourceType.internal
      ? findSourceInterface(sourceId, sourceType, readDeviceInterfaceList(sn))
      : undefined;
  if (!input) return { sn, source: { sourceId, sourceType } };

  const crop = isCrop ? input.crops.find(({ cropId }) => cropId === sourceId)?.crop : undefined;
  const link = isLinked(input) ? input.linkInfo.sourceInfo : undefined;
  const owner = link && deviceManager.getDeviceStoreByKeyOfMAC(link.identify, DeviceStoreKey.baseInfo);
  const isInternal = input.auxiliaryInfo.connectorInfo.type === InterfaceType.InterSource;
  const source = {
    sourceId: owner ? link.sourceId : input.interfaceId,
    sourceType: isInternal ? LayerSourceType.internal : LayerSourceType.input,
  };
  return { sn: owner?.sn ?? sn, source, crop };
}
