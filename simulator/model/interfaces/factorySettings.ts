/*
 * Builds the settings that an interface starts with: colour, HDR, cutout, image quality, input
 * settings and test pattern. The larger builders call the smaller ones, so the colour settings
 * contain the HDR settings, and the input settings contain image quality, cutout and HDR
 * overrides. Apart from the picture size, the exported values are functions, and each call makes
 * new objects. A change to the settings of one interface therefore does not reach another.
 */
import {
  ColorDepth,
  ColorGamut,
  ColorRange,
  ColorSpace,
  DynamicRangeMode,
  ThreeDSourceFormat,
} from '../../../web/veskos/foundation/enums/colour';
import { CutoutType } from '../../../web/veskos/foundation/enums/layer';
import { OnOff, TestPatternType } from '../../../web/veskos/foundation/enums/screen';
import type { CutoutSettings, InputImageQuality } from '../../../web/veskos/foundation/types/inputPicture';
import type { InterfaceRecord, InterfaceTestPattern } from '../../../web/veskos/foundation/types/interface';
import type {
  EotfSettings,
  HdrOverrides,
  HdrSettings,
  SignalColour,
} from '../../../web/veskos/foundation/types/signalColour';

const { off } = OnOff;

export const FULL_HD = { width: 1920, height: 1080, frame: 60 };

/**
 * Both fields get the same value, so this suits plain values such as enum members. An object
 * passed here would be shared by preset and actual.
 */
const settled = <Value>(value: Value) => ({ preset: value, actual: value });

export const factoryHdr = (): HdrSettings => ({
  hdr10: { toneMapping: off, peakLuminance: 1000, envLuminance: 30, maxcll: { presetMaxcll: 1000 } },
  hlg: { peakLuminance: 1000, envLuminance: 30 },
  sdr: { gamma: 2.2 },
});

export const factoryEotf = (): EotfSettings => ({
  shadowCompensation: 0,
  ambientLightCompensation: 0,
  clipLevel: 100,
  peakLumOverrideEnable: off,
  peakLuminance: 1000,
});

export const factoryHdrOverrides = (): HdrOverrides => ({
  dynamicRange: DynamicRangeMode.fromInput,
  pqMode: off,
  maxCllOverWrite: off,
  maxCll: 1000,
});

/**
 * The colour range is written out because its two sides differ: auto is a choice and not a range,
 * so the actual side names full.
 */
export const factoryColour = (): SignalColour => ({
  colorSpace: settled(ColorSpace.RGB444),
  colorDepth: settled(ColorDepth.bit8),
  colorRange: { preset: ColorRange.auto, actual: ColorRange.full },
  colorGamut: settled(ColorGamut.Rec709),
  colorDynamicRange: settled(DynamicRangeMode.SDR),
  hdr: factoryHdr(),
});

/**
 * Three parts of the cutout spread this result and add their own fields. Each calls it anew, so
 * that moving the position of one does not move the others.
 */
const green = () => ({ pos: { x: 0, y: 0 }, color: { R: 0, G: 255, B: 0 } });

export const factoryCutout = (): CutoutSettings => ({
  enable: off,
  type: CutoutType.color,
  cursor: { ...green(), enable: off },
  intelligence: { ...green(), enable: off, mattingStrength: 50, gainAdjust: 50 },
  brightness: { threshold: 20, gain: 50, foregroundColor: { enable: off, R: 0, G: 0, B: 0 } },
  hue: {
    ...green(),
    hueRamp: 40,
    hueClip: 20,
    saturationClip: 20,
    saturationGain: 50,
    spill: 30,
    shadow: 0,
    highLigh: 0,
  },
});

const neutral = () => ({ R: 50, G: 50, B: 50, coefficient: 50 });

export const factoryImageQuality = (): InputImageQuality => ({
  gamma: 100,
  gammaScale: 100,
  saturation: 50,
  hue: 0,
  contrast: neutral(),
  brightness: neutral(),
  shadow: neutral(),
  highLight: neutral(),
});

/**
 * The id goes into the mosaic entry, which names its own interface. With satisfies, the fields are
 * checked against the record, yet callers still see them as present and not as optional.
 */
export const factoryInputSettings = (interfaceId: number) =>
  ({
    isInterlace: off,
    removeInterlace: { enable: off },
    imageQuality: factoryImageQuality(),
    cutout: factoryCutout(),
    threeD: {
      presetSource: { sourceFormat: ThreeDSourceFormat.none },
      actualSource: { sourceFormat: ThreeDSourceFormat.none },
    },
    hdrOverrides: factoryHdrOverrides(),
    metadata: [],
    compatibilityMode: off,
    interfaceMacMosaic: {
      interfaceId,
      row: 1,
      column: 2,
      index: 0,
      enable: off,
      position: { x: 0, y: 0, width: FULL_HD.width, height: FULL_HD.height },
      mosaicGroup: 0,
    },
    reverseControl: { ip: '', port: 0, enable: off },
    inputDriver: { driverMode: 1, swingLevel: 1, CDRLevel: 1, EQLevel: 1 },
  }) satisfies Partial<InterfaceRecord>;

export const factoryTestPattern = (): InterfaceTestPattern => ({
  enable: off,
  type: TestPatternType.colorBars,
  bright: 4,
  grid: 64,
  gridLineWidth: 1,
  speed: 1,
});
