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

export const isLogoSource = (payload: { type?: number } | undefined) => payload?.type === LayerSourceType.Logo;

/** Whether a new layer is named as a picture. A background picture is so only on an ordinary layer. */
export const usesPicturePrefix = (sourceType: LayerSourceType | undefined, layerType: LayerTypeBit | undefined) =>
  sourceType === LayerSourceType.BKG
    ? layerType === LayerTypeBit.normal || layerType === LayerTypeBit.aux
    : isPictureSourceType(sourceType);

interface SourceForScreen {
  screenType: ScreenType | undefined;
  sourceType: LayerSourceType;
  /** The open tab of the source library. The same picture makes a background only when it is taken from that tab. */
  sourceTab?: LayerSourceTabLabel;
}

export function getLayerTypeForSource({ screenType, sourceType, sourceTab }: SourceForScreen): LayerTypeBit {
  if (sourceType === LayerSourceType.Logo) return LayerTypeBit.logo;
  if (sourceType === LayerSourceType.liveBKG) return LayerTypeBit.bkg;
  if (sourceType === LayerSourceType.BKG && sourceTab === LayerSourceTabLabel.Bkg) return LayerTypeBit.bkg;
  return screenType === ScreenType.AUX ? LayerTypeBit.aux : LayerTypeBit.normal;
}

/** Its id is that of an interface. A merged source is one too, although it has no connector. */
export const isWholeInput = (type: LayerSourceType) =>
  type === LayerSourceType.input || type === LayerSourceType.splice;

/** Its id is that of a screen on the layer's device. */
export const isScreenSource = (type: LayerSourceType) => type === LayerSourceType.PGM || type === LayerSourceType.PVW;
