import type { Rectangle } from '../../../common/geometry/shapes';
import type { OnOff } from '../enums/screen';
import type { LayerGeneral, LayerRecord, LayerSource } from './layer';

type Item<Content> = Content & { enable: OnOff };
type PresetSource = { source: Omit<LayerSource, 'primary'> };

/** The attributes of a layer, stored for use on other layers. Only the items that are switched on count. */
export interface LayerPresetContent {
  general: { name: string; labelColor: Record<'R' | 'G' | 'B', number> };
  sourcePreset: Item<PresetSource>;
  /** The settings that are copied from the layer's cut layer. */
  cutFillPreset: Item<PresetSource & Pick<LayerGeneral, 'isInverse'> & Pick<LayerRecord, 'cutFill'>>;
  flipPreset: Item<Pick<LayerGeneral, 'flipType'>>;
  borderPreset: Item<Pick<LayerRecord, 'border'>>;
  maskPreset: Item<Pick<LayerRecord, 'mask'>>;
  sizePreset: Item<Pick<Rectangle, 'width' | 'height'>>;
  /** The position relative to the screen's mosaic window. */
  posPreset: Item<Pick<Rectangle, 'x' | 'y'>>;
  effectPreset: Item<Pick<LayerGeneral, 'isMonochrome' | 'isInverse'> & Pick<LayerRecord, 'imageQuality' | 'opacity'>>;
  cropPreset: Item<Pick<LayerRecord, 'crop'>>;
  shadowPreset: Item<Pick<LayerRecord, 'shadow'>>;
  freezePreset: Item<Pick<LayerGeneral, 'isFreeze'>>;
}

export interface LayerPresetRecord extends LayerPresetContent {
  layerPresetId: number;
  general: LayerPresetContent['general'] & { index: number };
}
