import { ConsoleFunctionType, KnobPushRodIndex, UiContextArea } from '../../foundation/enums/desk';
import {
  ChromaKeyAttrKey,
  InputEffectAttrKey,
  LayerBorderAttrKey,
  LayerCropAttrKey,
  LayerEffectAttrKey,
  LayerMaskAttrKey,
  LayerWindowAttrKey,
  LumaKeyAttrKey,
  OutputEffectAttrKey,
  ScreenBaseAttrKey,
  ScreenEffectAttrKey,
  ScreenOutputPosAttrKey,
} from './attributeKeys';

/** A value that can be put on a knob or fader. */
export interface MidiFunctionDef {
  /** A message id. */
  title: string;
  functionType: ConsoleFunctionType;
  /** The key of the attribute that it moves. */
  unique: string;
  /** Where the operator must be for it to be offered. */
  midiPreCondition: UiContextArea;
  /** The control that has the function in the default configuration of the desk. */
  defaultBindMidiIndex: KnobPushRodIndex;
  /** The place of the function among those of its type. The functions of the multiviewer have none. */
  order?: number;
}

type Row = [title: string, unique: string, defaultBindMidiIndex: KnobPushRodIndex, order?: number];

const { knob1, knob2, knob3, knob4, pushRod1, pushRod2, pushRod3, pushRod4, pushRod5, pushRod6, pushRod7 } =
  KnobPushRodIndex;

const offer = (functionType: ConsoleFunctionType, midiPreCondition: UiContextArea, rows: Record<number, Row>) =>
  Object.fromEntries(
    Object.entries(rows).map(([code, [title, unique, defaultBindMidiIndex, order]]) => [
      code,
      { title, functionType, unique, midiPreCondition, defaultBindMidiIndex, order },
    ]),
  );

/** The values that can be put on a knob or fader, by the code that a desk's configuration binds. */
export const MIDI_FUNCTION_TABLE: Readonly<Record<number, MidiFunctionDef>> = {
  ...offer(ConsoleFunctionType.inputParamAdjustment, UiContextArea.inputAttrEffect, {
    102: ['effect-adjust-contrast-ratio', InputEffectAttrKey.contrast, knob1, 0],
    103: ['effect-adjust-brightness', InputEffectAttrKey.brightness, knob2, 1],
    104: ['effect-adjust-saturation', InputEffectAttrKey.saturation, knob4, 3],
    105: ['effect-adjust-tone', InputEffectAttrKey.hue, knob3, 2],
  }),
  ...offer(ConsoleFunctionType.inputParamAdjustment, UiContextArea.inputAttrCutout, {
    120: ['bright-attribute-brightnessThreshold', LumaKeyAttrKey.threshold, knob1, 4],
    121: ['bright-attribute-soften', LumaKeyAttrKey.gain, knob2, 5],
    140: ['color-attribute-toneThreshold', ChromaKeyAttrKey.hueRamp, knob1, 6],
    141: ['color-attribute-hueTolerance', ChromaKeyAttrKey.hueClip, knob2, 7],
    142: ['color-attribute-saturationThreshold', ChromaKeyAttrKey.saturationClip, knob3, 8],
    143: ['color-attribute-spillSuppressor', ChromaKeyAttrKey.spill, pushRod1, 10],
    144: ['color-attribute-shadowSuppression', ChromaKeyAttrKey.shadow, pushRod2, 11],
    145: ['color-attribute-saturationGain', ChromaKeyAttrKey.saturationGain, knob4, 9],
    146: ['color-attribute-highlightSuppression', ChromaKeyAttrKey.highLigh, pushRod3, 12],
  }),
  ...offer(ConsoleFunctionType.outputParamAdjustment, UiContextArea.outputAttrEffect, {
    203: ['effect-adjust-contrast-ratio', OutputEffectAttrKey.contrast, knob1, 0],
    204: ['effect-adjust-saturation', OutputEffectAttrKey.saturation, knob4, 3],
    205: ['effect-adjust-tone', OutputEffectAttrKey.hue, knob3, 2],
    206: ['effect-adjust-brightness', OutputEffectAttrKey.brightness, knob2, 1],
  }),
  ...offer(ConsoleFunctionType.screenParamAdjustment, UiContextArea.screenAttrBase, {
    301: ['screen-attribute-brightness', ScreenBaseAttrKey.bright, knob3, 2],
    302: ['screen-attribute-gridPx', ScreenBaseAttrKey.grid, knob4, 3],
    303: ['screen-attribute-gridWidth', ScreenBaseAttrKey.gridLineWidth, pushRod1, 4],
    304: ['screen-attribute-speed', ScreenBaseAttrKey.speed, pushRod2, 5],
    340: ['screen-interface-pos-horizontal', ScreenOutputPosAttrKey.horizontal, knob1, 0],
    341: ['screen-interface-pos-vertical', ScreenOutputPosAttrKey.vertical, knob2, 1],
  }),
  ...offer(ConsoleFunctionType.screenParamAdjustment, UiContextArea.screenAttrEffect, {
    320: ['screen-effect-adjust-contrast-ratio', ScreenEffectAttrKey.contrast, knob1, 6],
    321: ['screen-effect-adjust-brightness', ScreenEffectAttrKey.brightness, knob2, 7],
    322: ['screen-effect-adjust-saturation', ScreenEffectAttrKey.saturation, knob4, 9],
    323: ['screen-effect-adjust-tone', ScreenEffectAttrKey.hue, knob3, 8],
  }),
  ...offer(ConsoleFunctionType.layerParamAdjustment, UiContextArea.edit, {
    400: ['func-name-layer-x', LayerWindowAttrKey.x, knob1, 0],
    401: ['func-name-layer-y', LayerWindowAttrKey.y, knob2, 1],
    402: ['func-name-layer-w', LayerWindowAttrKey.width, knob3, 2],
    403: ['func-name-layer-h', LayerWindowAttrKey.height, knob4, 3],
  }),
  ...offer(ConsoleFunctionType.layerParamAdjustment, UiContextArea.layerAttrBase, {
    410: ['func-name-layer-border-w', LayerBorderAttrKey.borerWidth, pushRod1, 4],
    411: ['func-name-layer-border-h', LayerBorderAttrKey.borerHeight, pushRod2, 5],
    420: ['func-name-layer-mask-top', LayerMaskAttrKey.maskTop, pushRod3, 6],
    421: ['func-name-layer-mask-bottom', LayerMaskAttrKey.maskBottom, pushRod4, 7],
    422: ['func-name-layer-mask-left', LayerMaskAttrKey.maskLeft, pushRod5, 8],
    423: ['func-name-layer-mask-right', LayerMaskAttrKey.maskRight, pushRod6, 9],
  }),
  ...offer(ConsoleFunctionType.layerParamAdjustment, UiContextArea.layerAttrCutout, {
    430: ['color-attribute-toneThreshold', ChromaKeyAttrKey.hueRamp, pushRod1, 16],
    431: ['color-attribute-hueTolerance', ChromaKeyAttrKey.hueClip, pushRod2, 17],
    432: ['color-attribute-saturationThreshold', ChromaKeyAttrKey.saturationClip, pushRod3, 18],
    434: ['color-attribute-saturationGain', ChromaKeyAttrKey.saturationGain, pushRod4, 19],
    435: ['color-attribute-spillSuppressor', ChromaKeyAttrKey.spill, pushRod5, 20],
    436: ['color-attribute-shadowSuppression', ChromaKeyAttrKey.shadow, pushRod6, 21],
    437: ['color-attribute-highlightSuppression', ChromaKeyAttrKey.highLigh, pushRod7, 22],
    440: ['bright-attribute-brightnessThreshold', LumaKeyAttrKey.threshold, pushRod1, 14],
    441: ['bright-attribute-soften', LumaKeyAttrKey.gain, pushRod2, 15],
  }),
  ...offer(ConsoleFunctionType.layerParamAdjustment, UiContextArea.layerAttrAdvanced, {
    450: ['edit-layer-source-crop-x', LayerCropAttrKey.positionX, pushRod1, 10],
    451: ['edit-layer-source-crop-y', LayerCropAttrKey.positionY, pushRod2, 11],
    452: ['edit-layer-source-crop-w', LayerCropAttrKey.positionWidth, pushRod3, 12],
    453: ['edit-layer-source-crop-h', LayerCropAttrKey.positionHeight, pushRod4, 13],
  }),
  ...offer(ConsoleFunctionType.layerParamAdjustment, UiContextArea.layerAttrEffect, {
    460: ['effect-adjust-contrast-ratio', LayerEffectAttrKey.contrast, pushRod1, 23],
    461: ['effect-adjust-brightness', LayerEffectAttrKey.brightness, pushRod2, 24],
    462: ['effect-adjust-tone', LayerEffectAttrKey.hue, pushRod3, 25],
    463: ['effect-adjust-saturation', LayerEffectAttrKey.saturation, pushRod4, 26],
    464: ['layer-attr-opacity', LayerEffectAttrKey.opacity, pushRod5, 27],
  }),
  ...offer(ConsoleFunctionType.mvrParamAdjustment, UiContextArea.mvr, {
    700: ['func-name-layer-x', LayerWindowAttrKey.x, knob1],
    701: ['func-name-layer-y', LayerWindowAttrKey.y, knob2],
    702: ['func-name-layer-w', LayerWindowAttrKey.width, knob3],
    703: ['func-name-layer-h', LayerWindowAttrKey.height, knob4],
  }),
};
