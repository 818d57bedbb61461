import { LayerResourceDisplayState, type LayerTypeBit } from '../../foundation/enums/deviceData';
import type { LayerCopyType } from '../../foundation/enums/layer';
import type { LayerSourceType } from '../../foundation/enums/source';
import type { Rectangle } from '../../foundation/types/geometry';
import type { LayerRecord } from '../../foundation/types/layer';
import type { LayerWindowEntry } from '../geometry/layerWindow';
import { usesPicturePrefix } from '../sources/sourceKinds';

interface Original extends LayerWindowEntry {
  layerIdObj: { type: LayerTypeBit };
  source: { general: { sourceType: LayerSourceType } };
  general?: { flipType?: LayerCopyType };
}

interface Mirroring {
  selectLayersModel: readonly Original[];
  namePrefix: string;
  picturePrefix: string;
  screenX: number;
  screenW: number;
  setFlipType: LayerCopyType;
}

/** An entry of a copy request. `layerId` names the original. */
export interface LayerCopyEntry extends LayerWindowEntry {
  flipType: number;
  namePrefix: string;
}

/** Copies that lie mirrored about the vertical centre line of the screen. */
export function buildMirroredLayers(mirroring: Mirroring): LayerCopyEntry[] {
  const { selectLayersModel, namePrefix, picturePrefix, screenX, screenW, setFlipType } = mirroring;
  return selectLayersModel.flatMap(({ sn, layerId, layerIdObj, source, general, window }) => {
    if (general?.flipType === undefined) return [];
    const prefix = usesPicturePrefix(source.general.sourceType, layerIdObj.type) ? picturePrefix : namePrefix;
    return {
      sn,
      layerId,
      flipType: general.flipType ^ setFlipType,
      window: { ...window, x: 2 * screenX + screenW - window.x - window.width },
      namePrefix: `${prefix} `,
    };
  });
}

/** The record of a copy that the device has not given resources yet. */
export const toCopiedLayerRecord = <Layer extends Pick<LayerRecord, 'layerId' | 'window' | 'general'>>(
  layer: Layer,
  override: { window?: Rectangle; flipType?: LayerCopyType },
  layerId: number,
): Layer => ({
  ...layer,
  layerId,
  window: override.window ?? layer.window,
  general: {
    ...layer.general,
    resource: LayerResourceDisplayState.null,
    flipType: override.flipType ?? layer.general.flipType,
  },
});
