import { applyLayerPresetToLayers } from './applyLayerPreset';
import { deleteLayerPresets, modifyLayerPresetGeneral } from './changeLayerPresets';
import { saveLayerPresetFromSelection } from './saveLayerPreset';

/** The actions on layer presets by their names, for callers outside the panel. */
export const layerPresetController = {
  saveLayerPreset: saveLayerPresetFromSelection,
  applyLayerPreset: applyLayerPresetToLayers,
  deleteLayerPreset: deleteLayerPresets,
  modifyLayerPreset: modifyLayerPresetGeneral,
};
