import type { CutoutType } from '../enums/layer';
import type { OnOff } from '../enums/screen';

export interface KeyColour {
  R: number;
  G: number;
  B: number;
}

/** The colour that was picked from the source's picture, with its position in pixels. */
export interface PickedPoint {
  pos: { x: number; y: number };
  color: KeyColour;
}

/** The keying of an input or a layer. `type` says which of the three groups is in force. */
export interface CutoutSettings {
  enable: OnOff;
  type: CutoutType;
  /** The last picked point. `enable` is on while the operator picks. */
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

/** The levels of the colour channels. `coefficient` acts on all three. */
type ChannelLevels = KeyColour & { coefficient: number };

export interface InputImageQuality {
  /** The gamma value, multiplied by `gammaScale`. */
  gamma: number;
  gammaScale: number;
  saturation: number;
  hue: number;
  contrast: ChannelLevels;
  brightness: ChannelLevels;
  shadow: ChannelLevels;
  highLight: ChannelLevels;
}
