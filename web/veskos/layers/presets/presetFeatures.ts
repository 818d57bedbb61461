// What the description of a device says about layer presets.
import type { Description } from '../../device/utils/xml/readers';
import { LayerTypeBit } from '../../foundation/enums/deviceData';
import { LayerPresetKind } from '../../foundation/enums/layer';
import { LayerSourceType } from '../../foundation/enums/source';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { EditorLayer } from '../editorTypes';
import { LAYER_PRESET_ITEM_NAMES, type LayerPresetItemName } from './layerPresetItems';
import type { LabelColor } from './layerPresetStore';

export const LAYER_PRESET_DEFAULT_COLOR: LabelColor = { R: 37, G: 124, B: 255 };

/** An item that presets of a device can have. One that is not editable cannot be kept. */
export interface PresetFunction {
  name: LayerPresetItemName;
  isEditable: boolean;
}

function listFunctions(description: Description, type: LayerTypeBit, sourceType: LayerSourceType) {
  const functions = description
    ?.layer(type)
    ?.find('LayerPreset.Source', sourceType, 'Type')
    ?.list('Functions.Function');
  return LAYER_PRESET_ITEM_NAMES.flatMap((name): PresetFunction[] => {
    const found = functions?.find((entry) => entry.number('value') === LayerPresetKind[name]);
    return found?.supports() ? [{ name, isEditable: found.number('Editable') === 1 }] : [];
  });
}

export const supportsLayerPresets = ({ sn, layerIdObj }: EditorLayer) =>
  readDeviceXml(sn)?.layer(layerIdObj.type)?.supports('LayerPreset') ?? false;

/**
 * Reads the items that can be kept of a layer, by its type and source. Gives nothing when its look cannot be kept at
 * all.
 */
export function readPresetFunctions(layer: EditorLayer): PresetFunction[] | undefined {
  if (!supportsLayerPresets(layer)) return undefined;
  const functions = listFunctions(readDeviceXml(layer.sn), layer.layerIdObj.type, layer.source.general.sourceType);
  return functions.some(({ isEditable }) => isEditable) ? functions : undefined;
}

/** Reads the items that are shown while there is no layer to keep the look of. */
export const readUsualFunctions = (description: Description) =>
  listFunctions(description, LayerTypeBit.normal, LayerSourceType.input);

/** Reads the label colours that a device offers, and how many presets it can keep. */
export function readPresetLimits(description: Description) {
  const section = description?.feature()?.child('Features.Layer.LayerPreset');
  const colors = section?.list('LabelColors.LabelColor').filter((color) => color.supports()) ?? [];
  return {
    colorOptions: colors.map(
      (color): LabelColor => ({ R: color.number('R') ?? 0, G: color.number('G') ?? 0, B: color.number('B') ?? 0 }),
    ),
    maxCount: section?.number('maxCount') ?? Number.POSITIVE_INFINITY,
  };
}
