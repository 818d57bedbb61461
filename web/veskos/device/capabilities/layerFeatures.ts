import { ConnectorPluginMode } from '../../foundation/enums/cards';
import type { ModelId } from '../../foundation/enums/device';
import { LayerTypeBit } from '../../foundation/enums/deviceData';
import { OnOff } from '../../foundation/enums/screen';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import { STILL_LAYER_MODELS } from '../../foundation/tables/modelLists';
import type { Description } from '../utils/xml/readers';

/**
 * The layer types that must stay inside their screen unless the description says otherwise. A background always covers
 * its screen, and the screens of the other types are single outputs without any room around them.
 */
const CONFINED_LAYER_TYPES: readonly LayerTypeBit[] = [LayerTypeBit.bkg, LayerTypeBit.aux, LayerTypeBit.mvr];

/**
 * Whether a device can show still pictures on ordinary layers. The model decides only where the description says
 * nothing.
 */
export function isLayerStillSupported(description: Description, modelId: ModelId | undefined): boolean {
  const support = description?.feature()?.number('Features.Layer.Still.Support');
  if (support !== undefined) return support === OnOff.on;
  return modelId !== undefined && STILL_LAYER_MODELS.includes(modelId);
}

export const isStillLayerSupported = (sn: string, modelId: ModelId | undefined) =>
  isLayerStillSupported(readDeviceXml(sn), modelId);

/** Whether a layer of this type may lie partly outside its screen. A type that is not described may not. */
export function isLayerRoamSupported(description: Description, type: LayerTypeBit): boolean {
  const layer = description?.layer(type);
  if (!layer) return false;
  return layer.child('Roam')?.supports() ?? !CONFINED_LAYER_TYPES.includes(type);
}

export const readKeyframeDisabled = (description: Description) =>
  description?.feature()?.number('Features.Device.VPU.Keyframe.Disable') === OnOff.on;

export const isKeyframeDisabled = (sn: string | undefined) => readKeyframeDisabled(sn ? readDeviceXml(sn) : undefined);

/**
 * Gives what the figures of a device's layer places tell apart: its main layers, which show 4K sources, and the cards
 * in its slots. A device with fixed connectors has no cards that an operator knows.
 */
export function readPlaceTraits(description: Description) {
  const feature = description?.feature();
  return {
    hasMainLayers: feature?.supports('LayerAlphaFunction') ?? false,
    hasSlots: feature?.number('ConnectorPluginMode') === ConnectorPluginMode.plugin_type,
  };
}

/** Whether the connectors of a device sit on cards that can be exchanged. */
export const isPluginConnectorMode = (sn: string): boolean => readPlaceTraits(readDeviceXml(sn)).hasSlots;

/** Whether every screen of a device has a background layer from the start. */
export const layerDefaultBkgXml = (description: Description): boolean =>
  Boolean(
    description?.supports('DefaultLayers') &&
      description.feature()?.find('DefaultLayers.Layer', LayerTypeBit.bkg, 'Type'),
  );

/** Whether the editor can show a small view of the whole screen beside an enlarged part of it. */
export const eagleEyeFeature = (description: Description): boolean =>
  description?.supports('Features.Screen.EagleEye') ?? false;
