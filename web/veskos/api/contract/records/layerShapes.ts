import type {
  LayerBorder,
  LayerCutFill,
  LayerImageQuality,
  LayerMask,
  LayerRecord,
  LayerShadow,
  ScreenResources,
} from '../../../foundation/types/layer';
import type { LayerPresetRecord } from '../../../foundation/types/layerPreset';
import { CHANNEL_LEVELS, CUTOUT, RECTANGLE, RGB } from './commonShapes';
import { OSD } from './osdShapes';
import { ANYTHING, absentAs, divisible, ID, optional, partOf, shapeOf } from './shape';

const MASK = shapeOf<LayerMask>({
  enable: 0,
  top: 0,
  buttom: 0,
  left: 0,
  right: 0,
  topRatio: 0,
  buttomRatio: 0,
  leftRatio: 0,
  rightRatio: 0,
});

const CUT_FILL = shapeOf<LayerCutFill>({
  enable: 0,
  relative: RECTANGLE,
  curve: { start: { x: 0, y: 0 }, end: { x: 0, y: 0 } },
});

const BORDER = shapeOf<LayerBorder>({ enable: 0, type: 0, color: RGB, size: shapeOf({ hWidth: 0, vWidth: 0 }) });

const NEUTRAL_LEVELS = { R: 50, G: 50, B: 50, coefficient: 50 };

/** The colour adjustments. A kind of layer that has none comes without them, and zeros would draw it black. */
const IMAGE_QUALITY = absentAs<LayerImageQuality>(
  { contrast: NEUTRAL_LEVELS, brightness: NEUTRAL_LEVELS, saturation: 50, hue: 0 },
  { contrast: CHANNEL_LEVELS, brightness: CHANNEL_LEVELS, saturation: 0, hue: 0 },
);

export const LAYER = shapeOf<LayerRecord>({
  layerId: ID,
  layerIdObj: {
    id: 0,
    type: 0,
    sceneType: 0,
    screenGuid: '',
    // Without this id a layer lies on no screen of its device, which is not the same as screen 0.
    attachScreenId: optional<number>(0),
    attachScreenType: 0,
  },
  serial: 0,
  zorder: 0,
  enable: 0,
  isLock: 0,
  window: RECTANGLE,
  aspectRatio: shapeOf<LayerRecord['aspectRatio']>({ aspectRatio: 0, locked: 0 }),
  scale: { mode: 0 },
  // A report often names the new source alone. The name and the original are then looked up.
  source: divisible<LayerRecord['source']>({
    general: divisible<LayerRecord['source']['general']>({
      sourceId: 0,
      sourceType: 0,
      sourceName: '',
      connectorType: optional<number>(0),
      relationId: optional<number>(0),
    }),
    primary: { sourceId: 0, sourceType: 0 },
    colorInfo: optional(RGB),
  }),
  general: divisible<LayerRecord['general']>({
    name: '',
    flipType: 0,
    isFreeze: 0,
    isInverse: 0,
    isMonochrome: 0,
    resource: 0,
    capacity: 0,
    interfaces: [{ interfaceId: ID }],
  }),
  crop: shapeOf<LayerRecord['crop']>({ enable: 0, xRatio: 0, yRatio: 0, widthRatio: 0, heightRatio: 0 }),
  mask: MASK,
  border: BORDER,
  shadow: {
    general: shapeOf<LayerShadow['general']>({ enable: 0, feather: 0 }),
    window: RECTANGLE,
    color: shapeOf<LayerShadow['color']>({ R: 0, G: 0, B: 0, opacity: 0 }),
  },
  imageQuality: IMAGE_QUALITY,
  // A device that cannot make layers transparent does not send this. Its layers must not vanish from the page.
  opacity: 100,
  threeD: shapeOf<LayerRecord['threeD']>({ enable: 0 }),
  keyFrame: shapeOf<LayerRecord['keyFrame']>({ enable: 0, speedType: 0, startTime: 0, animationTime: 0 }),
  cutout: CUTOUT,
  cutId: 0,
  fillId: 0,
  cutFill: CUT_FILL,
  keyPosition: ANYTHING,
  transparencySwitch: optional<number>(0),
  osd: optional(OSD),
  umd: optional<{ enable: number; text: string; color?: string }>({ enable: 0, text: '' }),
});

const PRESET_SOURCE = { general: { sourceId: 0, sourceType: 0, sourceName: '' }, colorInfo: optional(RGB) };

/** A layer preset. An item that a device leaves out is switched off. The others go back to the device as they came. */
export const LAYER_PRESET = shapeOf<LayerPresetRecord>({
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

const REGION_RESOURCES = shapeOf<ScreenResources['resources'][number]>({
  sceneType: 0,
  subcards: [{ slotId: 0, totalCount: 0, usedCount: 0, mainUsedCount: 0 }],
});

const SCREEN = { screenGuid: '', screenId: ID };

export const SCREEN_RESOURCES = shapeOf<ScreenResources>({ ...SCREEN, resources: [REGION_RESOURCES] });

/** The resources of a screen in a report. A region that comes without its cards has the same ones as before. */
export const REPORTED_SCREEN_RESOURCES = shapeOf<object>({ ...SCREEN, resources: [partOf(REGION_RESOURCES)] });
