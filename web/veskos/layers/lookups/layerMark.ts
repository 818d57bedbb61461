import { layerDisplayNumber } from '../../device/layerRules/layerNumber';
import { LayerTypeBit } from '../../foundation/enums/deviceData';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { EditorLayer } from '../editorTypes';

const KIND_NAMES: Partial<Record<LayerTypeBit, string>> = {
  [LayerTypeBit.bkg]: 'BKG',
  [LayerTypeBit.logo]: 'LOGO',
  [LayerTypeBit.osd]: 'OSD',
};

/** Gives the number of a layer as the operator reads it, or the short name of a kind that has no numbers. */
export const getLayerMark = (layer: EditorLayer) =>
  KIND_NAMES[layer.layerIdObj.type] ?? String(layerDisplayNumber(layer, readDeviceXml(layer.sn)));
