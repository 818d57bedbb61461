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

/** The type says which list the id refers to. */
export interface SourceReference {
  sourceId: number;
  sourceType: LayerSourceType;
}

export interface LayerSource {
  /** What the layer shows now. */
  general: SourceReference & {
    sourceName: string;
    connectorType?: InterfaceType;
    connectCapacityNum?: ConnectorCapacity;
    supportRemoteCtl?: boolean;
    /** The decoder that shows an IP camera. */
    relationId?: number;
  };
  /** What was asked for. It differs from `general` while a backup source runs. */
  primary: SourceReference;
  /** Of a solid-colour background. */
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
  /** The outputs that the layer lies on. */
  interfaces: { interfaceId: number }[];
}

export type LayerCrop = CropRatios & { enable: OnOff };

/** The device spells the lower edge "buttom". */
export type MaskEdge = 'top' | 'buttom' | 'left' | 'right';

/** Every edge comes in pixels and in 1/100000 of the window. */
export type LayerMask = { enable: OnOff } & Record<MaskEdge | `${MaskEdge}Ratio`, number>;

export interface LayerBorder {
  enable: OnOff;
  type: LayerBorderType;
  color: Rgb;
  /** `hWidth` is the width of the left and right edge. */
  size: { hWidth: number; vWidth: number };
}

export interface LayerShadow {
  general: { enable: OnOff; feather: number };
  /** In per cent of the layer's window. */
  window: Rectangle;
  color: Rgb & { opacity: number };
}

export interface LayerImageQuality {
  contrast: Rgb & { coefficient: number };
  brightness: Rgb & { coefficient: number };
  saturation: number;
  hue: number;
}

/** The times are shares of the effect time, scaled by the coefficient of the feature description. */
export interface LayerKeyFrame {
  enable: OnOff;
  speedType: number;
  startTime: number;
  animationTime: number;
}

export interface LayerCutFill {
  enable: OnOff;
  /** Places the cut layer, in per cent of the fill layer's window. */
  relative: Rectangle;
  curve: { start: Point; end: Point };
}

/** The caption of a multiviewer window. */
export interface LayerUmd {
  enable: OnOff;
  text: string;
  /** Of both titles and their marks. White when absent. */
  color?: string;
}

/** A layer as its device tells it. */
export interface LayerRecord {
  /** Unique per device only. Bits 16 to 31 are the screen's id, and bit 15 is set in PVW. */
  layerId: number;
  layerIdObj: {
    /** The rest of `layerId`: counted from 0 within the screen and region. */
    id: number;
    type: LayerTypeBit;
    sceneType: RegionFlag;
    screenGuid: string;
    attachScreenId: number;
    attachScreenType: AttachScreenType;
  };
  /** The number that the operator sees, from 1. A background has 0, and a cut layer that of its fill layer. */
  serial: number;
  /** A higher one lies in front. */
  zorder: number;
  enable: OnOff;
  isLock: OnOff;
  /** In device pixels, with the offset of the screen's mosaic. */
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
  /** In per cent. */
  opacity: number;
  threeD: { enable: OnOff };
  keyFrame: LayerKeyFrame;
  cutout: CutoutSettings;
  /** A fill layer names its cut layer here, and that one names it back in `fillId`. 0 is none. */
  cutId: number;
  fillId: number;
  cutFill: LayerCutFill;
  /** The desk keys that the layer was created for. */
  keyPosition: number[] | null;
  transparencySwitch?: OnOff;
  osd?: LayerOsd;
  umd?: LayerUmd;
}

/** How many layers the output cards of a screen carry, and how many they can. */
export interface ScreenResources {
  screenGuid: string;
  screenId: number;
  resources: {
    sceneType: RegionFlag;
    subcards: { slotId: number; totalCount: number; usedCount: number; mainUsedCount: number }[];
  }[];
}
