import { isStillLayerSupported } from '../../device/capabilities/layerFeatures';
import { LayerSourceType } from '../../foundation/enums/source';
import { useEditorStore } from '../layerEditorStore';

/**
 * Whether the source is a background picture that cannot become a layer: its device is on the activated screen, but has
 * no still layers.
 */
export function isBkgDropUnsupported({ sourceType, sn }: { sourceType: LayerSourceType; sn: string }): boolean {
  const device = useEditorStore.getState().activeScreenDeviceInfo.find((record) => record.sn === sn);
  return device !== undefined && sourceType === LayerSourceType.BKG && !isStillLayerSupported(sn, device.modelId);
}
