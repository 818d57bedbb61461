/*
 * Builds the complete record of a screen that has no outputs yet. The caller supplies the
 * identity, and blankScreen adds fixed defaults, two more fields for LED screens and the output
 * settings. The settings come from functions instead of shared constants, because screens are
 * later changed in place and one screen's change must not show up in another.
 */
import { AudioMuteState } from '../../../web/veskos/foundation/enums/audio';
import { EyePriority, HdcpMode, ThreeDSourceFormat } from '../../../web/veskos/foundation/enums/colour';
import { ScreenControlMode } from '../../../web/veskos/foundation/enums/device';
import {
  CurtainLayout,
  EdgeFusionMode,
  OnOff,
  ScreenCombinationType,
  ScreenType,
  TestPatternGridKind,
  TestPatternType,
} from '../../../web/veskos/foundation/enums/screen';
import { TimingSelect } from '../../../web/veskos/foundation/enums/timing';
import type { DeviceScreenInfo } from '../../../web/veskos/foundation/types/screen';
import type { ScreenOutputSettings } from '../../../web/veskos/foundation/types/screenOutput';
import { FULL_HD, factoryColour } from '../interfaces/factorySettings';
import { toThumbTiming, toTiming } from '../interfaces/timings';

/**
 * What the caller must decide. The remaining fields of a new screen are defaults or follow from
 * these.
 */
export type ScreenIdentity = Pick<DeviceScreenInfo, 'screenId' | 'guid' | 'name' | 'type' | 'snList' | 'createTime'>;

const MOSAIC_TYPE = 2;

/** Makes a new screen, without outputs and with nothing switched on. */
export function blankScreen(identity: ScreenIdentity): DeviceScreenInfo {
  // These four are needed twice: the spread below keeps them as they are, while screenIdObj,
  // general and combinationType repeat or derive from them. Code that later changes the name, type
  // or snList has to keep both places in step. The spread does not copy snList, so the screen
  // holds the caller's own array.
  const { screenId, name, type, snList } = identity;
  return {
    ...identity,
    screenIdObj: { id: screenId, type },
    general: { name },
    isSuperScreen: false,
    combinationType: combinationTypeOf(snList),
    keyPosition: [],
    enable: OnOff.on,
    mosaic: {
      interfaceId: 0,
      type: MOSAIC_TYPE,
      window: { x: 0, y: 0, width: 0, height: 0 },
      splice: { row: 1, column: 1 },
      isShowRect: OnOff.off,
      outputs: [],
    },
    template: { id: 0, type: 0, moduleType: 0 },
    edge: { enable: OnOff.off, width: 0, height: 0 },
    edgeFusion: { enable: OnOff.off, mode: EdgeFusionMode.basic },
    edgeFusionFlag: { enable: OnOff.off, color: { R: 255, G: 0, B: 0 } },
    physicalSize: { enable: OnOff.off, width: 0, height: 0 },
    freeze: OnOff.off,
    ftb: { enable: OnOff.off },
    pgmEdit: OnOff.off,
    select: OnOff.off,
    preview: OnOff.off,
    tbar: { percent: 0 },
    audio: { volume: 50, isMute: AudioMuteState.normal, source: [] },
    audioEnable: OnOff.off,
    screenWorkMode: ScreenControlMode.VIDEO_CTRL,
    layerLayout: CurtainLayout.layout_1x1,
    lowDelayEnable: OnOff.off,
    adjustment: { brightness: { ratio: 800, ratioScale: 1000, nit: 800 } },
    netportBackup: { enableType: 0, verify: 0 },
    ...(type === ScreenType.LED && {
      ledScreenBaseInfo: { mode: ScreenControlMode.VIDEO_CTRL },
      lowDelayInfo: toLowDelayInfo(OnOff.off),
    }),
    ...defaultOutputSettings(),
  };
}

/** The delays of a screen. With low latency the picture leaves before the whole frame is there. */
export const toLowDelayInfo = (lowDelayEnable: OnOff) => ({ processorLatency: lowDelayEnable ? 1 : 2 });

/**
 * Follows from the number of serials: one device, or none, gives the default, and two or more give
 * MultipleDevices. It has to be worked out again when snList changes.
 */
export const combinationTypeOf = (snList: string[]) =>
  snList.length > 1 ? ScreenCombinationType.MultipleDevices : ScreenCombinationType.default;

/**
 * A new object for each call, so contrast and brightness do not end up sharing one.
 */
const middle = () => ({ R: 50, G: 50, B: 50, coefficient: 50 });

/**
 * Picks the colour fields that a screen has in common with the factory settings. The dynamic range
 * has another name here: colorDynamicRange becomes dynamicRange.
 */
function defaultColour() {
  const { colorSpace, colorDepth, colorGamut, colorDynamicRange, hdr } = factoryColour();
  return { colorSpace, colorDepth, colorGamut, dynamicRange: colorDynamicRange, hdr };
}

/**
 * The short and the full timing are both made from FULL_HD, so they agree at the start. The two
 * hdcp modes likewise start out the same, with hdcp off.
 */
const defaultOutputSettings = (): ScreenOutputSettings => ({
  thumbTiming: toThumbTiming(toTiming(FULL_HD)),
  timing: toTiming(FULL_HD),
  timingSelect: { select: TimingSelect.presetThumbTiming },
  testPattern: {
    enable: OnOff.off,
    type: TestPatternType.colorBars,
    bright: 4,
    speed: 1,
    gridType: TestPatternGridKind.gridGear,
    grid: 1,
    verticalGrid: 64,
    gridLineWidth: 1,
    position: 3,
    screenBorder: OnOff.off,
    interfaceBorder: OnOff.off,
  },
  imageQuality: {
    contrast: middle(),
    brightness: middle(),
    saturation: 50,
    hue: 0,
    gamma: 100,
    gammaScale: 100,
    colorTemperature: { quickAdjust: { value: 6500 } },
  },
  ...defaultColour(),
  hdcp: { enable: OnOff.off, preset: HdcpMode.off, actual: HdcpMode.off },
  threeD: {
    threeDEnable: OnOff.off,
    emitterDelay: 0,
    eyePriority: EyePriority.left,
    rightEyeOffset: 0,
    sourceFormat: ThreeDSourceFormat.none,
    thirdEmitterEnable: OnOff.off,
  },
  backgroundColor: { R: 0, G: 0, B: 0 },
  interfaceLocation: { enable: OnOff.off },
});
