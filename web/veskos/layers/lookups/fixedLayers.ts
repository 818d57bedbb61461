// The rules for fixed layers, with what they ask about the layer's screen and device.
import { getFixedPlace, getFixedSize } from '../../device/layerRules/fixedLayers';
import { LayerTypeBit } from '../../foundation/enums/deviceData';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { EditorLayer } from '../editorTypes';
import { findEditorScreen } from './findEditorScreen';

export { getFixedMode as findFixedMode } from '../../device/layerRules/fixedLayers';

export const findFixedPlace = (layer: EditorLayer) =>
  getFixedPlace(layer, findEditorScreen(layer.layerIdObj.screenGuid), readDeviceXml(layer.sn));

export const findFixedSize = (layer: EditorLayer) =>
  getFixedSize(layer, findEditorScreen(layer.layerIdObj.screenGuid), readDeviceXml(layer.sn));

/** Finds the fixed place of a layer in its stack. A picture over a programme stands in no stack. */
export const findFixedRank = ({ layerIdObj }: EditorLayer) =>
  layerIdObj.type === LayerTypeBit.osd ? 'layer-tool-fixed-kind' : undefined;
