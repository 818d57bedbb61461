import type {
  ConnectorCapacity,
  LayerResourceDisplayState,
  LayerTypeBit,
  RegionFlag,
} from '../../../foundation/enums/deviceData';
import type { InterfaceType } from '../../../foundation/enums/interface';
import type {
  AspectLock,
  AttachScreenType,
  LayerAspectRatio,
  LayerBorderType,
  LayerCopyType,
  LayerScaleMode,
} from '../../../foundation/enums/layer';
import type { OnOff } from '../../../foundation/enums/screen';
import type { LayerSourceType } from '../../../foundation/enums/source';
import type { LayerPresetRecord } from '../../../foundation/types/layerPreset';
import { CHANNEL_LEVELS, CUTOUT, RECTANGLE, RGB } from './commonShapes';
import { OSD } from './osdShapes';
import { ANYTHING, absentAs, anything, divisible, ID, optional, partOf, type Shape, shapeOf } from './shape';

/** The mask of a layer. Every edge is given in pixels and in 1/100000 of the window. */
export const MASK = shapeOf({
  enable: 0 as OnOff,
  top: 0,
  buttom: 0,
  left: 0,
  right: 0,
  topRatio: 0,
  buttomRatio: 0,
  leftRatio: 0,
  rightRatio: 0,
});

export const CUT_FILL = shapeOf({
  enable: 0 as OnOff,
  /** The place of the cut layer, in per cent of the fill layer's window. */
  relative: RECTANGLE,
  curve: { start: { x: 0, y: 0 }, end: { x: 0, y: 0 } },
});

export const BORDER = shapeOf({
  enable: 0 as OnOff,
  type: 0 as LayerBorderType,
  color: RGB,
  /** The width of the border. `hWidth` is that of the left and right edge. */
  size: { hWidth: 0, vWidth: 0 },
});

const NEUTRAL_LEVELS = { R: 50, G: 50, B: 50, coefficient: 50 };

/** The colour adjustments. A kind of layer that has none comes without them, and zeros would draw it black. */
export const IMAGE_QUALITY = absentAs(
  { contrast: NEUTRAL_LEVELS, brightness: NEUTRAL_LEVELS, saturation: 50, hue: 0 },
  { contrast: CHANNEL_LEVELS, brightness: CHANNEL_LEVELS, saturation: 0, hue: 0 },
);

/** A layer as its device reports it. */
export const LAYER = shapeOf({
  /** The layer's id, unique only within its device. Bits 16 to 31 are the screen's id, and bit 15 is set in PVW. */
  layerId: ID,
  layerIdObj: {
    /** The layer's number within the screen and region, from 0. It makes up the rest of `layerId`. */
    id: 0,
    type: 0 as LayerTypeBit,
    sceneType: 0 as RegionFlag,
    screenGuid: '',
    // Without this id a layer lies on no screen of its device, which is not the same as screen 0.
    attachScreenId: optional(0) as Shape<number>,
    attachScreenType: 0 as AttachScreenType,
  },
  /** The number that the operator sees, from 1. A background has 0, and a cut layer that of its fill layer. */
  serial: 0,
  /** The layer's place in the stack. A higher one lies in front. */
  zorder: 0,
  enable: 0 as OnOff,
  isLock: 0 as OnOff,
  /** The layer's window in device pixels, including the offset of the screen's mosaic. */
  window: RECTANGLE,
  aspectRatio: { aspectRatio: 0 as LayerAspectRatio, locked: 0 as AspectLock },
  scale: { mode: 0 as LayerScaleMode },
  // A report often names the new source alone. The name and the original are then looked up.
  source: divisible({
    /** The source that the layer shows now. */
    general: divisible({
      sourceId: 0,
      sourceType: 0 as LayerSourceType,
      sourceName: '',
      connectorType: optional(0 as InterfaceType),
      /** The decoder of an IP camera. */
      relationId: optional(0),
      connectCapacityNum: anything<ConnectorCapacity | undefined>(),
      supportRemoteCtl: anything<boolean | undefined>(),
    }),
    /** The chosen source. It differs from `general` while a backup source is on air. */
    primary: { sourceId: 0, sourceType: 0 as LayerSourceType },
    /** The colour of a solid-colour background. */
    colorInfo: optional(RGB),
  }),
  general: divisible({
    name: '',
    flipType: 0 as LayerCopyType,
    isFreeze: 0 as OnOff,
    isInverse: 0 as OnOff,
    isMonochrome: 0 as OnOff,
    resource: 0 as LayerResourceDisplayState,
    capacity: 0 as ConnectorCapacity,
    /** The outputs on which the layer lies. */
    interfaces: [{ interfaceId: ID }],
  }),
  crop: { enable: 0 as OnOff, xRatio: 0, yRatio: 0, widthRatio: 0, heightRatio: 0 },
  mask: MASK,
  border: BORDER,
  shadow: {
    general: { enable: 0 as OnOff, feather: 0 },
    /** The shadow's window in per cent of the layer's window. */
    window: RECTANGLE,
    color: { R: 0, G: 0, B: 0, opacity: 0 },
  },
  imageQuality: IMAGE_QUALITY,
  /** The opacity in per cent. */
  // A device that cannot make layers transparent does not send this. Its layers must not vanish from the page.
  opacity: 100,
  threeD: { enable: 0 as OnOff },
  /** A key frame of a layer. Times are shares of the effect time, scaled by a coefficient in the description. */
  keyFrame: { enable: 0 as OnOff, speedType: 0, startTime: 0, animationTime: 0 },
  cutout: CUTOUT,
  /** The id of the cut layer that belongs to this fill layer, or 0. The cut layer names its fill layer in `fillId`. */
  cutId: 0,
  fillId: 0,
  cutFill: CUT_FILL,
  /** The desk keys for which the layer was created. */
  keyPosition: anything<number[] | null>(),
  transparencySwitch: optional(0 as OnOff),
  osd: optional(OSD),
  /** The caption of a multiviewer window. */
  umd: optional({
    enable: 0 as OnOff,
    text: '',
    /** The colour of both titles and their marks. White when missing. */
    color: anything<string | undefined>(),
  }),
});

const PRESET_SOURCE = { general: { sourceId: 0, sourceType: 0, sourceName: '' }, colorInfo: optional(RGB) };

/** A layer preset. An item that a device leaves out is switched off. The others go back to the device as they came. */
export const LAYER_PRESET: Shape<LayerPresetRecord> = shapeOf({
  layerPresetId: ID,
  general: { name: '', labelColor: RGB, index: 0 },
  sourcePreset: { enable: 0, source: PRESET_SOURCE },
  cutFillPreset: { enable: 0, isInverse: 0, source: PRESET_SOURCE, cutFill: CUT_FILL },
  flipPreset: { enable: 0, flipType: 0 },
  borderPreset: { enable: 0, border: BORDER },
  maskPreset: { enable: 0, mask: MASK },
  sizePreset: { enable: 0, width: 0, height: 0 },
  posPreset: { enable: 0, x: 0, y: 0 },
  effectPreset: { enable: 0, isMonochrome: 0, isInverse: 0, imageQuality: ANYTHING, opacity: ANYTHING },
  cropPreset: { enable: 0, crop: ANYTHING },
  shadowPreset: { enable: 0, shadow: ANYTHING },
  freezePreset: { enable: 0, isFreeze: 0 },
});

const REGION_RESOURCES = shapeOf({
  sceneType: 0 as RegionFlag,
  subcards: [{ slotId: 0, totalCount: 0, usedCount: 0, mainUsedCount: 0 }],
});

const SCREEN = { screenGuid: '', screenId: ID };

/** The number of layers on the output cards of a screen, and their greatest number. */
export const SCREEN_RESOURCES = shapeOf({ ...SCREEN, resources: [REGION_RESOURCES] });

/** The resources of a screen in a report. A region that comes without its cards has the same ones as before. */
export const REPORTED_SCREEN_RESOURCES = shapeOf({ ...SCREEN, resources: [partOf(REGION_RESOURCES)] });
