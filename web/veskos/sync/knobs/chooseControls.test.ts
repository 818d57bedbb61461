/*
 * Checks which control each offered value gets, and that the rest get none. The default
 * configuration takes its functions from the real function table, so the expected indexes change
 * with that table. Each case passes a function type, the operator's areas and the values in asking
 * order, and compares pairs of value and control index.
 */
import { expect, test } from 'vitest';
import { ConsoleFunctionType, ControlKind, KnobPushRodIndex, UiContextArea } from '../../foundation/enums/desk';
import { chooseControls, loadDefaultBindEvents } from './chooseControls';

const { knob1, pushRod1, pushRod2, pushRod3 } = KnobPushRodIndex;
const { layerParamAdjustment, screenParamAdjustment } = ConsoleFunctionType;
const { layerAttrBase, layerAttrEffect, layerAttrCutout, screenAttrEffect } = UiContextArea;

const control = (midiIndex: KnobPushRodIndex, open = true) => ({
  midiIndex,
  open,
  bindEventList: [],
  midiType: midiIndex < pushRod1 ? ControlKind.knob : ControlKind.pushRod,
});

/**
 * One knob and two faders are open. The third fader is switched off, so a function that lies on it
 * finds no control.
 */
const config = loadDefaultBindEvents({
  isDefault: true,
  customBinds: [control(knob1), control(pushRod1), control(pushRod2), control(pushRod3, false)],
});

// Results keep the asking order, whatever the index. For the screen values, `contrast` has its
// function on control 0, so `gamma` and `colorTemperature` share out the spare 4 and 5. A value
// that is a function never falls back to a spare control, even when its own is taken or belongs to
// another area.
test.for<[string, ConsoleFunctionType, UiContextArea[], string[], [string, number][]]>([
  [
    'by function',
    layerParamAdjustment,
    [layerAttrBase],
    ['borerHeight', 'borerWidth'],
    [
      ['borerHeight', 5],
      ['borerWidth', 4],
    ],
  ],
  ['one key on two panels: layers', layerParamAdjustment, [layerAttrEffect], ['contrast'], [['contrast', 4]]],
  ['one key on two panels: screens', screenParamAdjustment, [screenAttrEffect], ['contrast'], [['contrast', 0]]],
  [
    'values that are no functions',
    screenParamAdjustment,
    [screenAttrEffect],
    ['gamma', 'contrast', 'colorTemperature'],
    [
      ['gamma', 4],
      ['contrast', 0],
      ['colorTemperature', 5],
    ],
  ],
  ['the first to ask keeps it', layerParamAdjustment, [layerAttrCutout], ['threshold', 'hueRamp'], [['threshold', 4]]],
  ['a control that is switched off', layerParamAdjustment, [layerAttrBase], ['maskTop'], []],
  ['elsewhere', layerParamAdjustment, [layerAttrEffect], ['borerWidth'], []],
])('%s', ([, type, preConditions, uniques, expected]) => {
  const binds = uniques.map((unique) => ({ unique }));
  const chosen = chooseControls({ type, preConditions, binds }, config);
  expect(chosen.map(({ unique, index }) => [unique, index])).toEqual(expected);
});

// With the default configuration `gamma` gets a spare control. Without `isDefault` there are no
// spare ones.
test('a configuration of the operator binds only what it names', () => {
  const wish = { type: screenParamAdjustment, preConditions: [screenAttrEffect], binds: [{ unique: 'gamma' }] };
  expect(chooseControls(wish, { ...config, isDefault: false })).toEqual([]);
});
