import type { ModelId } from '../../foundation/enums/device';
import { LayerTypeBit } from '../../foundation/enums/deviceData';
import { OnOff } from '../../foundation/enums/screen';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import { STILL_LAYER_MODELS } from '../../foundation/tables/modelLists';
import type { Description } from '../utils/xml/readers';

/** A background covers its screen. The screens of the others are single outputs, with no room around them. */
const CONFINED_LAYER_TYPES: readonly LayerTypeBit[] = [LayerTypeBit.bkg, LayerTypeBit.aux, LayerTypeBit.mvr];

/** The model decides only where the description is silent. */
export function isLayerStillSupported(description: Description, modelId: ModelId | undefined): boolean {
  const support = description?.feature()?.number('Features.Layer.Still.Support');
  if (support !== undefined) return support === OnOff.on;
  return modelId !== undefined && STILL_LAYER_MODELS.includes(modelId);
}

export const isStillLayerSupported = (sn: string, modelId: ModelId | undefined) =>
  isLayerStillSupported(readDeviceXml(sn), modelId);

/** Whether such a layer may lie partly outside its screen. A layer type that is not described may not. */
export function isLayerRoamSupported(description: Description, type: LayerTypeBit): boolean {
  const layer = description?.layer(type);
  if (!layer) return false;
  return layer.child('Roam')?.supports() ?? !CONFINED_LAYER_TYPES.includes(type);
}

export const readKeyframeDisabled = (description: Description) =>
  description?.feature()?.number('Features.Device.VPU.Keyframe.Disable') === OnOff.on;

export const isKeyframeDisabled = (sn: string | undefined) => readKeyframeDisabled(sn ? readDeviceXml(sn) : undefined);
