import type {
  ColorDepth,
  ColorGamut,
  ColorSpace,
  DynamicRangeMode,
  EyePriority,
  HdcpMode,
  ThreeDSourceFormat,
} from '../enums/colour';
import type { OnOff, TestPatternGridKind, TestPatternType } from '../enums/screen';
import type { TimingSelect } from '../enums/timing';
import type { HdrSettings, PresetAndActual } from './signalColour';
import type { ThumbTiming, Timing } from './timing';

export interface ScreenColor {
  R: number;
  G: number;
  B: number;
}

export interface ScreenTestPattern {
  enable: OnOff;
  type: TestPatternType;
  /** The brightness in steps of 25 per cent. */
  bright: number;
  speed: number;
  gridType: TestPatternGridKind;
  /** The level of the pattern, or with `gridPx` the horizontal spacing in pixels. */
  grid: number;
  verticalGrid: number;
  gridLineWidth: number;
  position: number;
  screenBorder: OnOff;
  interfaceBorder: OnOff;
}

export interface ScreenImageQuality {
  contrast: ScreenColor & { coefficient: number };
  brightness: ScreenColor & { coefficient: number };
  saturation: number;
  hue: number;
  /** The gamma value, multiplied by `gammaScale`. */
  gamma: number;
  gammaScale: number;
  colorTemperature: { quickAdjust: { value: number } };
  /** Whether the device makes the picture warmer and darker. Its colour settings stay the same. */
  eyeCare?: OnOff;
}

export interface ScreenThreeD {
  threeDEnable: OnOff;
  emitterDelay: number;
  eyePriority: EyePriority;
  rightEyeOffset: number;
  sourceFormat: ThreeDSourceFormat;
  thirdEmitterEnable: OnOff;
}

export interface ScreenBrightness {
  /** The share of full brightness, in parts of `ratioScale`. */
  ratio: number;
  ratioScale: number;
  nit: number;
}

/** The settings that all outputs of a screen share. */
export interface ScreenOutputSettings {
  thumbTiming: ThumbTiming;
  timing: Timing;
  /** The timing that was set last, and how it was chosen. */
  timingSelect: { select: TimingSelect };
  testPattern: ScreenTestPattern;
  imageQuality: ScreenImageQuality;
  colorSpace: PresetAndActual<ColorSpace>;
  colorDepth: PresetAndActual<ColorDepth>;
  colorGamut: PresetAndActual<ColorGamut>;
  dynamicRange: PresetAndActual<DynamicRangeMode>;
  hdr: HdrSettings;
  hdcp: PresetAndActual<HdcpMode> & { enable: OnOff };
  threeD: ScreenThreeD;
  backgroundColor: ScreenColor;
  /** Whether each output shows its own name, so that it can be found on the wall. */
  interfaceLocation: { enable: OnOff };
}
