import type {
  DeviceScreenInfo,
  Feather,
  NormalScreenGroup,
  SuperScreenGroup,
  SwitchedSize,
} from '../../../foundation/types/screen';
import { CHANNEL_LEVELS, HDR, PRESET_AND_ACTUAL, RECTANGLE, RGB, THUMB_TIMING, TIMING } from './commonShapes';
import { divisible, ID, KEY_TEXT, optional, partOf, repeating, shapeOf } from './shape';
import { CANVAS } from './wallShapes';

const FEATHER = shapeOf<Feather>({ type: 0, enable: 0, gamma: 0, width: 0, areaIndex: optional<number>(0) });
const BLENDING = {
  feather: [FEATHER],
  area: [{ index: 0, x: 0, y: 0, width: 0, height: 0, enable: 0, feather: optional<Feather[]>([FEATHER]) }],
} as const;
/** An output with the part of its blending that has changed. */
export const BLENDED_OUTPUT = partOf<object>({ interfaceId: ID, ...BLENDING });
const WHOLE_SIZE = shapeOf<SwitchedSize>({ enable: 0, width: 0, height: 0 });

const WHOLE_SCREEN_SHARE = shapeOf<DeviceScreenInfo>({
  screenId: ID,
  screenIdObj: { id: 0, type: 0 },
  guid: KEY_TEXT,
  name: '',
  general: divisible<DeviceScreenInfo['general']>({ name: '', area: optional(RECTANGLE) }),
  type: 0,
  snList: [''],
  isSuperScreen: false,
  combinationType: 0,
  keyPosition: [0],
  createTime: 0,
  enable: 0,
  mosaic: divisible<DeviceScreenInfo['mosaic']>({
    interfaceId: 0,
    type: 0,
    window: RECTANGLE,
    splice: { row: 0, column: 0 },
    isShowRect: 0,
    outputs: [
      {
        interfaceId: ID,
        interfaceOnline: 0,
        name: '',
        pos: RECTANGLE,
        crop: RECTANGLE,
        rotate: optional<{ enable: number; angle: number }>({ enable: 0, angle: 0 }),
        ...BLENDING,
      },
    ],
  }),
  template: { id: 0, type: 0, moduleType: 0 },
  edge: WHOLE_SIZE,
  edgeFusion: { enable: 0, mode: 0 },
  edgeFusionFlag: { enable: 0, color: RGB },
  physicalSize: WHOLE_SIZE,
  freeze: 0,
  ftb: { enable: 0 },
  pgmEdit: 0,
  select: 0,
  preview: 0,
  tbar: { percent: 0 },
  audio: shapeOf<DeviceScreenInfo['audio']>({ volume: 0, isMute: 0, source: [{ id: 0, type: 0, sceneType: 0 }] }),
  audioEnable: 0,
  screenWorkMode: 0,
  layerLayout: 0,
  lowDelayEnable: 0,
  lowDelayInfo: optional({ processorLatency: 0 }),
  adjustment: { brightness: { ratio: 0, ratioScale: 0, nit: 0 } },
  netportBackup: { enableType: 0, verify: 0 },
  canvasInfoList: optional([CANVAS]),
  lock: optional<number>(0),
  ledScreenBaseInfo: optional<{ mode: number }>({ mode: 0 }),
  thumbTiming: THUMB_TIMING,
  timing: TIMING,
  timingSelect: { select: 0 },
  testPattern: shapeOf<DeviceScreenInfo['testPattern']>({
    enable: 0,
    type: 0,
    bright: 0,
    speed: 0,
    gridType: 0,
    grid: 0,
    verticalGrid: 0,
    gridLineWidth: 0,
    position: 0,
    screenBorder: 0,
    interfaceBorder: 0,
  }),
  imageQuality: {
    contrast: CHANNEL_LEVELS,
    brightness: CHANNEL_LEVELS,
    saturation: 0,
    hue: 0,
    gamma: 0,
    gammaScale: 100,
    colorTemperature: { quickAdjust: { value: 0 } },
    eyeCare: optional<number>(0),
  },
  colorSpace: PRESET_AND_ACTUAL,
  colorDepth: PRESET_AND_ACTUAL,
  colorGamut: PRESET_AND_ACTUAL,
  dynamicRange: PRESET_AND_ACTUAL,
  hdr: HDR,
  hdcp: { preset: 0, actual: 0, enable: 0 },
  threeD: {
    threeDEnable: 0,
    emitterDelay: 0,
    eyePriority: 0,
    rightEyeOffset: 0,
    sourceFormat: 0,
    thirdEmitterEnable: 0,
  },
  backgroundColor: RGB,
  interfaceLocation: { enable: 0 },
});

/**
 * One device's share of a screen. Some devices name the curtain layout of an LED screen as they do elsewhere. Without it
 * the next change of the screen's mode would set the layout back.
 */
export const SCREEN_SHARE = repeating(WHOLE_SCREEN_SHARE, { layerLayout: ['layout'] });

export const NORMAL_SCREEN = shapeOf<NormalScreenGroup>({
  guid: KEY_TEXT,
  name: '',
  deviceList: [{ sn: KEY_TEXT, screenInfo: SCREEN_SHARE }],
  superScreenGuid: '',
});

export const SUPER_SCREEN = shapeOf<SuperScreenGroup>({
  guid: KEY_TEXT,
  name: '',
  normalScreenList: [{ guid: KEY_TEXT }],
});
