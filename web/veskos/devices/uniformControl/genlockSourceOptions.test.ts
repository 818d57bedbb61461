/*
 * Runs the option builder on a made-up device with three inputs, then checks what is offered, what
 * is barred, and that each option's value can be read back into its type and input. The device
 * record is rebuilt for each call of `ask`, so the cases differ only in its arguments.
 */
import { expect, test } from 'vitest';
import { ModelId } from '../../foundation/enums/device';
import { GenlockSourceKind } from '../../foundation/enums/synchronisation';
import type { GenlockInfo } from '../../foundation/types/deviceSettings';
import type { InputSlot } from '../../inputs/sources/inputSlotList';
import { buildGenlockSourceOptions, fromSourceValue, groupSourceOptions } from './genlockSourceOptions';

const { internalFrame, genlock, interface: input } = GenlockSourceKind;
const genlockConfig = {
  optionList: [
    { name: 'frame', val: internalFrame },
    { name: 'genlock', val: genlock },
    { name: 'input', val: input },
  ],
};

/**
 * Only the first of the three inputs survives: the second falls out by its `interfaceType` 4, the
 * third by its connector `type` 34, though its category is right.
 */
const slot = (interfaceId: number, interfaceType: number, type = 6) =>
  ({
    interfaceId,
    general: { name: `Camera ${interfaceId}` },
    sourceGroupName: 'Input 1',
    slotName: `IN 1-${interfaceId}`,
    state: 1,
    actualThumbTiming: { frame: 50 },
    auxiliaryInfo: { connectorInfo: { interfaceType, workMode: 0, type } },
  }) as InputSlot;

/**
 * An undefined `frame` leaves out `genlockInfo` altogether, which the builder reads as a rate of
 * 0.
 */
const ask = (frame: number | undefined, interfaceDisabled = false, sourceDisabled = false) =>
  buildGenlockSourceOptions({
    genlockConfig,
    deviceInfo: {
      sn: 'A',
      modelId: ModelId.Yorv2,
      genlockInfo:
        frame === undefined ? undefined : ({ genlock: { frame }, extGenlock: { frame: 5000 } } as GenlockInfo),
    },
    interfaceDisabled,
    sourceList: [{ ...slot(1, 2), sourceDisabled }, slot(2, 4), slot(3, 2, 34)],
  });

test('a device offers its own rate, its genlock input, and those inputs that have a beat', () => {
  const options = ask(6000);
  expect(options).toMatchObject([
    { name: 'frame', value: '1', disabled: false },
    { name: 'genlock', value: '3', refresh: 5000 },
    { name: 'Camera 1', refresh: 50, groupName: 'Input 1', slotName: 'IN 1-1', status: 1, disabled: false },
  ]);
  expect(options).toHaveLength(3);
  expect(ask(6000, false, true).map(({ disabled }) => disabled)).toEqual([false, false, true]);
  expect(options.map(({ value }) => fromSourceValue(value))).toEqual([
    { type: internalFrame },
    { type: genlock },
    { type: input, interfaceId: 1 },
  ]);
  // The first two options carry no group name, so the grouping skips them.
  expect([...groupSourceOptions(options).keys()]).toEqual(['Input 1']);
});

test('only a rate above all sync rates bars the internal one, whatever else is barred', () => {
  const bars = (frame: number | undefined) => ask(frame, true).map(({ disabled }) => disabled);
  // The comparison with the highest sync rate, 6000, is strict: 6000 itself still passes and 6001
  // is the first to bar the internal source. The other two are barred by `interfaceDisabled` in
  // each case.
  expect([6000, 6001, undefined].map(bars)).toEqual([
    [false, true, true],
    [true, true, true],
    [false, true, true],
  ]);
});
