// The values that knobs and faders move. The texts travel in bindings and reports, so the misspellings stay.

export enum LayerWindowAttrKey {
  /**
   * Layers and the multiviewer share these texts: codes 400 and 700 both move x, and only their
   * function type differs.
   */
  x = 'x',
  y = 'y',
  width = 'width',
  height = 'height',
}

export enum LayerBorderAttrKey {
  borerWidth = 'borerWidth',
  borerHeight = 'borerHeight',
}

export enum LayerMaskAttrKey {
  maskTop = 'maskTop',
  maskBottom = 'maskBottom',
  maskLeft = 'maskLeft',
  maskRight = 'maskRight',
}

export enum LayerCropAttrKey {
  /**
   * The prefix keeps a crop apart from the window of the same layer, since both have the same
   * function type.
   */
  positionX = 'positionX',
  positionY = 'positionY',
  positionWidth = 'positionWidth',
  positionHeight = 'positionHeight',
}

export enum ChromaKeyAttrKey {
  hueRamp = 'hueRamp',
  hueClip = 'hueClip',
  saturationClip = 'saturationClip',
  saturationGain = 'saturationGain',
  spill = 'spill',
  shadow = 'shadow',
  highLigh = 'highLigh',
}

export enum LumaKeyAttrKey {
  threshold = 'threshold',
  gain = 'gain',
}

export enum InputEffectAttrKey {
  /**
   * Inputs, outputs, screens and layers repeat this text, so it identifies a value only together
   * with the function type.
   */
  contrast = 'contrast',
  brightness = 'brightness',
  hue = 'hue',
  saturation = 'saturation',
}

export enum OutputEffectAttrKey {
  contrast = 'contrast',
  saturation = 'saturation',
  hue = 'hue',
  brightness = 'brightness',
}

export enum ScreenOutputPosAttrKey {
  horizontal = 'horizontal',
  vertical = 'vertical',
}

export enum ScreenBaseAttrKey {
  /**
   * Differs from the brightness of the screen effects, which has the same function type: code 301
   * against 321.
   */
  bright = 'bright',
  grid = 'grid',
  gridLineWidth = 'gridLineWidth',
  speed = 'speed',
}

export enum ScreenEffectAttrKey {
  contrast = 'contrast',
  brightness = 'brightness',
  hue = 'hue',
  saturation = 'saturation',
  /**
   * This and the colour temperature have no entry in MIDI_FUNCTION_TABLE.
   */
  gamma = 'gamma',
  colorTemperature = 'colorTemperature',
}

export enum LayerEffectAttrKey {
  contrast = 'contrast',
  brightness = 'brightness',
  hue = 'hue',
  saturation = 'saturation',
  opacity = 'opacity',
}
