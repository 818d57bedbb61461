import type { ColorDepth, ColorGamut, ColorRange, ColorSpace, DynamicRangeMode } from '../enums/colour';
import type { OnOff } from '../enums/screen';

/** What was chosen, and what is in force. They differ where the choice is to follow the signal. */
export interface PresetAndActual<Value> {
  preset: Value;
  actual: Value;
}

export interface HdrSettings {
  hdr10: { toneMapping: OnOff; peakLuminance: number; envLuminance?: number; maxcll: { presetMaxcll: number } };
  hlg: { peakLuminance: number; envLuminance?: number };
  sdr: { gamma: number };
  /** Only where a device sends to an LED wall. */
  eotf?: EotfSettings;
}

/** How an LED wall turns the levels of a picture into light. */
export interface EotfSettings {
  shadowCompensation: number;
  ambientLightCompensation: number;
  clipLevel: number;
  /** On to use the next value in place of what the wall itself says of its brightness. */
  peakLumOverrideEnable: OnOff;
  /** In nit. */
  peakLuminance: number;
}

/** How an input reads the HDR metadata of its source. */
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
