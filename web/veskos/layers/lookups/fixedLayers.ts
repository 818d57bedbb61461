// The rules for fixed layers, with what they ask about the layer's screen and device.
import { getFixedPlace, getFixedSize } from '../../device/layerRules/fixedLayers';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { EditorLayer } from '../editorTypes';
import { findEditorScreen } from './findEditorScreen';

export { getFixedMode as findFixedMode } from '../../device/layerRules/fixedLayers';

export const findFixedPlace = (layer: EditorLayer) =>
  getFixedPlace(layer, findEditorScreen(layer.layerIdObj.screenGuid), readDeviceXml(layer.sn));

export const findFixedSize = (layer: EditorLayer) =>
  getFixedSize(layer, findEditorScreen(layer.layerIdObj.screenGuid), readDeviceXml(layer.sn));
