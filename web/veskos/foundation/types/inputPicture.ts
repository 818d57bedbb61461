import type { CutoutType } from '../enums/layer';
import type { OnOff } from '../enums/screen';

export interface KeyColour {
  R: number;
  G: number;
  B: number;
}

/** A point of the source's picture, in its pixels, and the colour that was picked there. */
export interface PickedPoint {
  pos: { x: number; y: number };
  color: KeyColour;
}

/** Keying, of inputs and layers alike. `type` says which of the three groups is in force. */
export interface CutoutSettings {
  enable: OnOff;
  type: CutoutType;
  /** Enabled while the operator picks. */
  cursor: PickedPoint & { enable: OnOff };
  intelligence: PickedPoint & { enable: OnOff; mattingStrength: number; gainAdjust: number };
  brightness: { threshold: number; gain: number; foregroundColor: KeyColour & { enable: OnOff } };
  hue: PickedPoint & {
    hueRamp: number;
    hueClip: number;
    saturationClip: number;
    saturationGain: number;
    spill: number;
    shadow: number;
    highLigh: number;
  };
}

/** `coefficient` acts on all three channels. */
type ChannelLevels = KeyColour & { coefficient: number };

export interface InputImageQuality {
  /** Times `gammaScale`. */
  gamma: number;
  gammaScale: number;
  saturation: number;
  hue: number;
  contrast: ChannelLevels;
  brightness: ChannelLevels;
  shadow: ChannelLevels;
  highLight: ChannelLevels;
}
