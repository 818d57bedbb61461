import type { Point, Rectangle } from '../../../common/geometry/shapes';
import type { ConnectorCapacity, LayerResourceDisplayState, LayerTypeBit, RegionFlag } from '../enums/deviceData';
import type { InterfaceType } from '../enums/interface';
import type {
  AspectLock,
  AttachScreenType,
  LayerAspectRatio,
  LayerBorderType,
  LayerCopyType,
  LayerScaleMode,
} from '../enums/layer';
import type { OnOff } from '../enums/screen';
import type { LayerSourceType } from '../enums/source';
import type { CutoutSettings, KeyColour as Rgb } from './inputPicture';
import type { LayerOsd } from './osd';
import type { CropRatios } from './source';

/** Identifies a source. The type says which list the id refers to. */
export interface SourceReference {
  sourceId: number;
  sourceType: LayerSourceType;
}

export interface LayerSource {
  /** The source that the layer shows now. */
  general: SourceReference & {
    sourceName: string;
    connectorType?: InterfaceType;
    connectCapacityNum?: ConnectorCapacity;
    supportRemoteCtl?: boolean;
    /** The decoder of an IP camera. */
    relationId?: number;
  };
  /** The chosen source. It differs from `general` while a backup source is on air. */
  primary: SourceReference;
  /** The colour of a solid-colour background. */
  colorInfo?: Rgb;
}

export interface LayerGeneral {
  name: string;
  flipType: LayerCopyType;
  isFreeze: OnOff;
  isInverse: OnOff;
  isMonochrome: OnOff;
  resource: LayerResourceDisplayState;
  capacity: ConnectorCapacity;
  /** The outputs on which the layer lies. */
  interfaces: { interfaceId: number }[];
}

export type LayerCrop = CropRatios & { enable: OnOff };

/** The edges of a mask. Devices spell the lower edge "buttom". */
export type MaskEdge = 'top' | 'buttom' | 'left' | 'right';

/** The mask of a layer. Every edge is given in pixels and in 1/100000 of the window. */
export type LayerMask = { enable: OnOff } & Record<MaskEdge | `${MaskEdge}Ratio`, number>;

export interface LayerBorder {
  enable: OnOff;
  type: LayerBorderType;
  color: Rgb;
  /** The width of the border. `hWidth` is that of the left and right edge. */
  size: { hWidth: number; vWidth: number };
}

export interface LayerShadow {
  general: { enable: OnOff; feather: number };
  /** The shadow's window in per cent of the layer's window. */
  window: Rectangle;
  color: Rgb & { opacity: number };
}

export interface LayerImageQuality {
  contrast: Rgb & { coefficient: number };
  brightness: Rgb & { coefficient: number };
  saturation: number;
  hue: number;
}

/** A key frame of a layer. Times are shares of the effect time, scaled by a coefficient in the description. */
export interface LayerKeyFrame {
  enable: OnOff;
  speedType: number;
  startTime: number;
  animationTime: number;
}

export interface LayerCutFill {
  enable: OnOff;
  /** The place of the cut layer, in per cent of the fill layer's window. */
  relative: Rectangle;
  curve: { start: Point; end: Point };
}

/** The caption of a multiviewer window. */
export interface LayerUmd {
  enable: OnOff;
  text: string;
  /** The colour of both titles and their marks. White when missing. */
  color?: string;
}

/** A layer as its device reports it. */
export interface LayerRecord {
  /** The layer's id, unique only within its device. Bits 16 to 31 are the screen's id, and bit 15 is set in PVW. */
  layerId: number;
  layerIdObj: {
    /** The layer's number within the screen and region, from 0. It makes up the rest of `layerId`. */
    id: number;
    type: LayerTypeBit;
    sceneType: RegionFlag;
    screenGuid: string;
    attachScreenId: number;
    attachScreenType: AttachScreenType;
  };
  /** The number that the operator sees, from 1. A background has 0, and a cut layer that of its fill layer. */
  serial: number;
  /** The layer's place in the stack. A higher one lies in front. */
  zorder: number;
  enable: OnOff;
  isLock: OnOff;
  /** The layer's window in device pixels, including the offset of the screen's mosaic. */
  window: Rectangle;
  aspectRatio: { aspectRatio: LayerAspectRatio; locked: AspectLock };
  scale: { mode: LayerScaleMode };
  source: LayerSource;
  general: LayerGeneral;
  crop: LayerCrop;
  mask: LayerMask;
  border: LayerBorder;
  shadow: LayerShadow;
  imageQuality: LayerImageQuality;
  /** The opacity in per cent. */
  opacity: number;
  threeD: { enable: OnOff };
  keyFrame: LayerKeyFrame;
  cutout: CutoutSettings;
  /** The id of the cut layer that belongs to this fill layer, or 0. The cut layer names its fill layer in `fillId`. */
  cutId: number;
  fillId: number;
  cutFill: LayerCutFill;
  /** The desk keys for which the layer was created. */
  keyPosition: number[] | null;
  transparencySwitch?: OnOff;
  osd?: LayerOsd;
  umd?: LayerUmd;
}

/** The number of layers on the output cards of a screen, and their greatest number. */
export interface ScreenResources {
  screenGuid: string;
  screenId: number;
  resources: {
    sceneType: RegionFlag;
    subcards: { slotId: number; totalCount: number; usedCount: number; mainUsedCount: number }[];
  }[];
}
