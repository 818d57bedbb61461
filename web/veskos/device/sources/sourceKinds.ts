import { LayerTypeBit } from '../../foundation/enums/deviceData';
import { ScreenType } from '../../foundation/enums/screen';
import { LayerSourceTabLabel, LayerSourceType } from '../../foundation/enums/source';

/** The sources that do not move, and so have no key frames. */
export const PICTURE_SOURCE_TYPES: readonly LayerSourceType[] = [
  LayerSourceType.BKG,
  LayerSourceType.Logo,
  LayerSourceType.internalPic,
];

export const isPictureSource = (type: LayerSourceType | undefined) =>
  type !== undefined && PICTURE_SOURCE_TYPES.includes(type);

/** The sources that are pictures of the gallery. */
export const isPictureSourceType = (type: LayerSourceType | undefined) =>
  type === LayerSourceType.BKG || type === LayerSourceType.Logo || type === LayerSourceType.pictureOSD;

/** Whether a key or list item stands for a logo. */
export const isLogoSource = (payload: { type?: number } | undefined) => payload?.type === LayerSourceType.Logo;

/** Whether the name of a new layer calls it a picture. With a background picture only normal and AUX layers do so. */
export const usesPicturePrefix = (sourceType: LayerSourceType | undefined, layerType: LayerTypeBit | undefined) =>
  sourceType === LayerSourceType.BKG
    ? layerType === LayerTypeBit.normal || layerType === LayerTypeBit.aux
    : isPictureSourceType(sourceType);

interface SourceForScreen {
  screenType: ScreenType | undefined;
  sourceType: LayerSourceType;
  /**
   * The open tab of the source library. A background picture makes a background layer only when it is taken from the
   * tab for backgrounds.
   */
  sourceTab?: LayerSourceTabLabel;
}

export function getLayerTypeForSource({ screenType, sourceType, sourceTab }: SourceForScreen): LayerTypeBit {
  if (sourceType === LayerSourceType.Logo) return LayerTypeBit.logo;
  if (sourceType === LayerSourceType.liveBKG) return LayerTypeBit.bkg;
  if (sourceType === LayerSourceType.BKG && sourceTab === LayerSourceTabLabel.Bkg) return LayerTypeBit.bkg;
  if (screenType === ScreenType.MVR) return LayerTypeBit.mvr;
  return screenType === ScreenType.AUX ? LayerTypeBit.aux : LayerTypeBit.normal;
}

/**
 * Whether the source id of this type is that of an interface. A source that is merged from several inputs is listed
 * among the interfaces too, although it has no connector.
 */
export const isWholeInput = (type: LayerSourceType) =>
  type === LayerSourceType.input || type === LayerSourceType.splice;

/** Whether the source is a screen. The id of the source is then that of the screen on the layer's device. */
export const isScreenSource = (type: LayerSourceType) => type === LayerSourceType.PGM || type === LayerSourceType.PVW;
