import { isBackgroundLayer } from '../../device/layerRules/layerLookup';
import { holdsPictures } from '../../device/sources/sourceTabs';
import { LayerSourceType, PictureType } from '../../foundation/enums/source';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { EditorLayer } from '../editorTypes';

/**
 * Whether a background layer is for live backgrounds. A device that keeps no pictures for backgrounds can only have
 * live ones, whatever the layer shows now.
 */
export function isLiveBackgroundLayer(layer: Pick<EditorLayer, 'sn' | 'layerIdObj' | 'source'> | undefined): boolean {
  if (!layer || !isBackgroundLayer(layer)) return false;
  if (layer.source.general.sourceType === LayerSourceType.liveBKG) return true;
  return Boolean(layer.sn && readDeviceXml(layer.sn)) && !holdsPictures(layer.sn, PictureType.BKG);
}
