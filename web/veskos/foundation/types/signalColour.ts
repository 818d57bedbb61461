import type { ColorDepth, ColorGamut, ColorRange, ColorSpace, DynamicRangeMode } from '../enums/colour';
import type { OnOff } from '../enums/screen';

/** The chosen value and the one in force. They differ when the chosen one is to follow the signal. */
export interface PresetAndActual<Value> {
  preset: Value;
  actual: Value;
}

export interface HdrSettings {
  hdr10: { toneMapping: OnOff; peakLuminance: number; envLuminance?: number; maxcll: { presetMaxcll: number } };
  hlg: { peakLuminance: number; envLuminance?: number };
  sdr: { gamma: number };
  /** The transfer function. Only devices that send to an LED wall have it. */
  eotf?: EotfSettings;
}

/** The function by which an LED wall turns the levels of a picture into light. */
export interface EotfSettings {
  shadowCompensation: number;
  ambientLightCompensation: number;
  clipLevel: number;
  /** Whether the next value replaces the brightness that the wall itself reports. */
  peakLumOverrideEnable: OnOff;
  /** The greatest brightness in nits. */
  peakLuminance: number;
}

/** The settings by which an input replaces parts of its source's HDR metadata. */
export interface HdrOverrides {
  dynamicRange: DynamicRangeMode;
  pqMode: OnOff;
  maxCllOverWrite: OnOff;
  maxCll: number;
}

export interface SignalColour {
  colorSpace: PresetAndActual<ColorSpace>;
  colorDepth: PresetAndActual<ColorDepth>;
  colorRange: PresetAndActual<ColorRange>;
  colorGamut: PresetAndActual<ColorGamut>;
  colorDynamicRange: PresetAndActual<DynamicRangeMode>;
  hdr: HdrSettings;
}
