import { isBackgroundLayer } from '../../device/layerRules/layerLookup';
import type { LayerTypeBit } from '../../foundation/enums/deviceData';
import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { LayerRecord } from '../../foundation/types/layer';

interface PictureOnLayer {
  layer: Pick<LayerRecord, 'layerIdObj' | 'source' | 'transparencySwitch'>;
  pictureUrl: string | undefined;
  sn: string;
  layerType?: LayerTypeBit;
  /** The description of layers of this type. Without it, it is looked up. */
  layerXml?: { supports(path: string): boolean } | null;
}

/**
 * Says whether the transparent places of a layer's picture let through what lies behind. Only a still picture on an
 * ordinary layer can be switched between the two, and only on some devices.
 */
export function getTransparencySwitchState({ layer, pictureUrl, sn, layerType, layerXml }: PictureOnLayer) {
  const isStill = layer.source?.general?.sourceType === LayerSourceType.BKG && !isBackgroundLayer(layer);
  const description = layerXml ?? readDeviceXml(sn)?.layer(layerType ?? layer.layerIdObj.type);
  const isSupported = isStill && Boolean(pictureUrl) && Boolean(description?.supports('Transparency'));
  return {
    transparencySwitch: isSupported ? (layer.transparencySwitch ?? OnOff.off) : OnOff.on,
    isSupportTransparencySwitch: isSupported,
  };
}
