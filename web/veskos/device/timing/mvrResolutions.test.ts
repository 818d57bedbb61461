/*
 * Builds a small device description and a multiviewer card, then checks what that card is offered.
 * Resolutions pass from the description through the disabled list and the capacity filter to
 * labelled options. Card and description have to agree on model, connector type, interface type
 * and capacity: if one of these changes on one side only, nothing is found to be disabled.
 */
import { expect, test } from 'vitest';
import { ModelId } from '../../foundation/enums/device';
import { ConnectorCapacity } from '../../foundation/enums/deviceData';
import { DeviceXmlConsumeReader } from '../utils/xml/readers';
import type { XmlValue } from '../utils/xml/xmlValue';
import {
  filterResolutionsByCapacity,
  getMvrResolutionList,
  getMvrTimingSupport,
  type MvrCard,
  toResolutionOptions,
} from './mvrResolutions';

const { SL, DL, _4k } = ConnectorCapacity;
/**
 * Rates are in hundredths of a hertz, so 2997 becomes 29.97Hz and 6000 becomes 60.00Hz.
 */
const entry = (Width: number, ...rates: number[]) => ({ Width, Height: 1080, Enum: rates.map((Value) => ({ Value })) });

/** Makes a description. Some of its lists have a single element, which the parser gives without a list. */
const describe = (disabled: XmlValue, timing?: XmlValue, action?: XmlValue) =>
  new DeviceXmlConsumeReader({
    'deviceconfig/device/feature.xml': { Device: { Features: { MVR: { MVRLayerAction: action } } } },
    'deviceconfig/connector/resolutionratio.xml': {
      ResolutionRatios: {
        CapacityMode: [
          { Value: SL, ResolutionRatio: [entry(1920, 5000, 6000), entry(1280, 2997)] },
          { Value: DL, ResolutionRatio: [entry(2560, 6000), entry(1920, 12_000)] },
          { Value: _4k, ResolutionRatio: entry(3840, 6000) },
        ],
      },
    },
    'deviceconfig/subcard/mvrcard/31559.xml': {
      Subcards: {
        Subcard: {
          Connectors: {
            Types: { Connector: { Type: 6, PresetThumbTiming: timing } },
            DeviceMode: {
              Value: 1,
              Timing: {
                Connector: {
                  Type: 6,
                  Interface: {
                    Type: 16,
                    CapacityMode: { Value: DL, ResolutionRatios: { Disables: { ResolutionRatio: disabled } } },
                  },
                },
              },
            },
          },
        },
      },
    },
  });

const card = {
  modelId: 31559,
  connectors: [{ auxiliaryInfo: { connectorInfo: { type: 6, interfaceType: 16, capacity: DL } } }],
} as unknown as MvrCard;
const inMode = (workMode: number) => ({ mode: { workMode } });
/**
 * No case disables these two sizes, so they stay throughout. 3840 is listed under _4k alone, which
 * a DL card does not carry.
 */
const OTHERS = { 1280: ['29.97Hz'], 2560: ['60.00Hz'] };

// The size 1920 has 50 and 60 Hz under SL and 120 Hz under DL, joined for this card. Disabling
// 6000 leaves 50 and 120, disabling all three removes the size, and work mode 2 matches no
// DeviceMode, so nothing is disabled.
test.for([
  ['some rates', entry(1920, 6000), 1, { ...OTHERS, 1920: ['50.00Hz', '120.00Hz'] }],
  ['all rates', entry(1920, 5000, 6000, 12_000), 1, OTHERS],
  ['none in this mode', entry(1920, 6000), 2, { ...OTHERS, 1920: ['50.00Hz', '60.00Hz', '120.00Hz'] }],
] as const)('a card of a dual link that disables %s', ([, disabled, workMode, offered]) => {
  const options = toResolutionOptions(getMvrResolutionList(describe(disabled), inMode(workMode), undefined, card));
  // Object.fromEntries below would silently merge a repeated size, so repeats have to be caught
  // here.
  expect(new Set(options.map(({ value }) => value)).size).toBe(options.length);
  expect(
    Object.fromEntries(options.map(({ label, rates }) => [label.split(' ')[0], rates.map((one) => one.label)])),
  ).toEqual(offered);
});

test('without a card, and at another capacity, other resolutions are offered', () => {
  const all = getMvrResolutionList(describe([]), inMode(1));
  expect(all).toHaveLength(5);
  // The SL given here takes precedence over the card's own DL. The result is sorted, as the
  // description puts 1920 before 1280.
  expect(filterResolutionsByCapacity(card, all, SL).map(({ width }) => width)).toEqual([1280, 1920]);
  expect(filterResolutionsByCapacity(card, all, ConnectorCapacity.invalid)).toHaveLength(5);
});

test('what can be set on the card is described, or known of the model', () => {
  const timing = { Support: 1, Interface: { Type: 16, WorkModes: { WorkMode: { Value: 3 } } } };
  const support = (description: ReturnType<typeof describe>, modelId: number) =>
    getMvrTimingSupport(description, card, modelId);
  // Tavik has fallback values, but they apply only when Support is missing, so the described work
  // mode 3 wins.
  expect(support(describe([], timing, { Support: 1, Value: 2 }), ModelId.Tavik)).toEqual({
    timingSupport: true,
    workModes: [{ Value: 3 }],
    mvrActionValue: 2,
    mvrActionSupport: true,
  });
  expect(support(describe([]), ModelId.Tavik)).toMatchObject({
    timingSupport: true,
    workModes: [{ Value: 0 }, { Value: 1 }],
  });
  expect(support(describe([]), ModelId.Selm1)).toMatchObject({ timingSupport: false });
  // A described 0 counts as an answer, so even Tavik gets no fallback.
  expect(support(describe([], { Support: 0 }), ModelId.Tavik)).toMatchObject({ timingSupport: false });
});
