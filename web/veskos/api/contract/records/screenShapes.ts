import type { AudioMuteState, AudioSourceKind } from '../../../foundation/enums/audio';
import type {
  ColorDepth,
  ColorGamut,
  ColorSpace,
  DynamicRangeMode,
  EyePriority,
  HdcpMode,
  ThreeDSourceFormat,
} from '../../../foundation/enums/colour';
import type { ScreenControlMode } from '../../../foundation/enums/device';
import type { EditTargetKind, RegionFlag } from '../../../foundation/enums/deviceData';
import type { LayerTemplateType } from '../../../foundation/enums/layer';
import type { NetportBackupVerify } from '../../../foundation/enums/ports';
import type {
  CurtainLayout,
  EdgeFusionMode,
  EdgeSide,
  OnOff,
  ScreenCombinationType,
  ScreenType,
  TestPatternGridKind,
  TestPatternType,
} from '../../../foundation/enums/screen';
import type { TimingSelect } from '../../../foundation/enums/timing';
import type { DeviceScreenInfo } from '../../../foundation/types/screen';
import { CHANNEL_LEVELS, HDR, presetAndActual, RECTANGLE, RGB, THUMB_TIMING, TIMING } from './commonShapes';
import { anything, divisible, ID, KEY_TEXT, optional, partOf, repeating, type Shape, shapeOf } from './shape';
import { CANVAS } from './wallShapes';

/** The band along one side of an output, or of one of its areas, in which the picture fades out. */
export const FEATHER = shapeOf({
  type: 0 as EdgeSide,
  enable: 0 as OnOff,
  /** The gamma as the device counts it: a whole number, which the description scales for display. */
  gamma: 0,
  width: 0,
  /** The area to which the feather belongs. A feather of the output itself has none. */
  areaIndex: optional(0),
});
const BLENDING = {
  feather: [FEATHER],
  /** The parts that are blended separately. One without feathers of its own has those of the output that name it. */
  area: [{ index: 0, x: 0, y: 0, width: 0, height: 0, enable: 0 as OnOff, feather: optional([FEATHER]) }],
};
/** An output with the part of its blending that has changed. */
export const BLENDED_OUTPUT = partOf({ interfaceId: ID, ...BLENDING });
export const WHOLE_SIZE = shapeOf({ enable: 0 as OnOff, width: 0, height: 0 });

/** The part of a screen that one device shows. */
export const WHOLE_SCREEN_SHARE = shapeOf({
  /** The id of the screen on this device. The other devices of the screen may have different ids for it. */
  screenId: ID,
  screenIdObj: { id: 0, type: 0 as ScreenType },
  /** The id of the screen that is the same on all its devices. */
  guid: KEY_TEXT,
  name: '',
  general: divisible({ name: '', area: optional(RECTANGLE) }),
  type: 0 as ScreenType,
  snList: [''],
  isSuperScreen: false,
  combinationType: 0 as ScreenCombinationType,
  /** The desk keys to which the screen is bound. */
  keyPosition: [0],
  /** The time of the creation, in milliseconds since the epoch. */
  createTime: 0,
  enable: 0 as OnOff,
  mosaic: divisible({
    /** The id of the first output, or 0. */
    interfaceId: 0,
    type: 0,
    /** The bounding box of the visible parts of the outputs. */
    window: RECTANGLE,
    /** The grid of the quick layout. */
    splice: { row: 0, column: 0 },
    isShowRect: 0 as OnOff,
    outputs: [
      {
        interfaceId: ID,
        /** Whether the output's card is plugged in. */
        interfaceOnline: 0 as OnOff,
        name: '',
        /** The position of the output's whole frame on the screen. */
        pos: RECTANGLE,
        /** The part of the frame that carries content, relative to `pos`. */
        crop: RECTANGLE,
        /** The rotation, with its angle in degrees. Missing when the output cannot rotate. */
        rotate: optional({ enable: 0 as OnOff, angle: 0 }),
        ...BLENDING,
      },
    ],
  }),
  /** The layer template that was applied last. */
  template: { id: 0, type: 0 as LayerTemplateType, moduleType: 0 as EditTargetKind },
  /** The bezels between panels. */
  edge: WHOLE_SIZE,
  edgeFusion: { enable: 0 as OnOff, mode: 0 as EdgeFusionMode },
  /** A coloured mark of the overlap between outputs. */
  edgeFusionFlag: { enable: 0 as OnOff, color: RGB },
  physicalSize: WHOLE_SIZE,
  freeze: 0 as OnOff,
  /** Whether the screen is faded to black. Some devices also tell how long that takes, in milliseconds. */
  ftb: { enable: 0 as OnOff, time: anything<number | undefined>() },
  pgmEdit: 0 as OnOff,
  select: 0 as OnOff,
  preview: 0 as OnOff,
  tbar: { percent: 0 },
  audio: {
    volume: 0,
    isMute: 0 as AudioMuteState,
    source: [{ id: 0, type: 0 as AudioSourceKind, sceneType: 0 as RegionFlag }],
  },
  audioEnable: 0 as OnOff,
  /** The control mode of an LED screen. This field and the next ones, up to `lock`, matter on LED screens only. */
  screenWorkMode: 0 as ScreenControlMode,
  layerLayout: 0 as CurtainLayout,
  lowDelayEnable: 0 as OnOff,
  /** The delay between the source and the picture that the device sends, in frames. */
  lowDelayInfo: optional({ processorLatency: 0 }),
  adjustment: {
    brightness: {
      /** The share of full brightness, in parts of `ratioScale`. */
      ratio: 0,
      ratioScale: 0,
      nit: 0,
    },
  },
  /** Whether network ports back up others, and which side is being tested now. */
  netportBackup: { enableType: 0 as OnOff, verify: 0 as NetportBackupVerify },
  canvasInfoList: optional([CANVAS]),
  /** Whether the topology is protected against changes. */
  lock: optional(0 as OnOff),
  ledScreenBaseInfo: optional({ mode: 0 as ScreenControlMode }),
  thumbTiming: THUMB_TIMING,
  timing: TIMING,
  /** The timing that was set last, and how it was chosen. */
  timingSelect: { select: 0 as TimingSelect },
  testPattern: {
    enable: 0 as OnOff,
    type: 0 as TestPatternType,
    /** The brightness in steps of 25 per cent. */
    bright: 0,
    speed: 0,
    gridType: 0 as TestPatternGridKind,
    /** The level of the pattern, or with `gridPx` the horizontal spacing in pixels. */
    grid: 0,
    verticalGrid: 0,
    gridLineWidth: 0,
    position: 0,
    screenBorder: 0 as OnOff,
    interfaceBorder: 0 as OnOff,
  },
  imageQuality: {
    contrast: CHANNEL_LEVELS,
    brightness: CHANNEL_LEVELS,
    saturation: 0,
    hue: 0,
    /** The gamma value, multiplied by `gammaScale`. */
    gamma: 0,
    gammaScale: 100,
    colorTemperature: { quickAdjust: { value: 0 } },
    /** Whether the device makes the picture warmer and darker. Its colour settings stay the same. */
    eyeCare: optional(0 as OnOff),
  },
  colorSpace: presetAndActual<ColorSpace>(),
  colorDepth: presetAndActual<ColorDepth>(),
  colorGamut: presetAndActual<ColorGamut>(),
  dynamicRange: presetAndActual<DynamicRangeMode>(),
  hdr: HDR,
  hdcp: { preset: 0 as HdcpMode, actual: 0 as HdcpMode, enable: 0 as OnOff },
  threeD: {
    threeDEnable: 0 as OnOff,
    emitterDelay: 0,
    eyePriority: 0 as EyePriority,
    rightEyeOffset: 0,
    sourceFormat: 0 as ThreeDSourceFormat,
    thirdEmitterEnable: 0 as OnOff,
  },
  backgroundColor: RGB,
  /** Whether each output shows its own name, so that it can be found on the wall. */
  interfaceLocation: { enable: 0 as OnOff },
  /** The colour gamut of the cabinets without a correction. Missing until the first report. */
  originGamut: anything<unknown>(),
});

/**
 * One device's share of a screen. Some devices name the curtain layout of an LED screen as they do elsewhere. Without it
 * the next change of the screen's mode would set the layout back.
 */
export const SCREEN_SHARE: Shape<DeviceScreenInfo> = repeating(WHOLE_SCREEN_SHARE, { layerLayout: ['layout'] });

/** A screen with the parts of all its devices. The first part stands for the settings that they have in common. */
export const NORMAL_SCREEN = shapeOf({
  guid: KEY_TEXT,
  name: '',
  deviceList: [{ sn: KEY_TEXT, screenInfo: SCREEN_SHARE }],
  /** The guid of the super screen to which the screen belongs, or an empty text. */
  superScreenGuid: '',
});

/** A super screen: several normal screens that are operated together. */
export const SUPER_SCREEN = shapeOf({
  guid: KEY_TEXT,
  name: '',
  normalScreenList: [{ guid: KEY_TEXT }],
  /** The key of the desk on which the super screen was created. */
  keyPosition: anything<number[] | undefined>(),
});
