import { expect, test } from 'vitest';
import type { DeviceScreenInfo, NormalScreenGroup } from '../../foundation/types/screen';
import { type FieldsConfig, joinDevices } from './fieldsConfig';
import { collectMemberScreenInfos } from './memberShares';
import { buildMixedMap, hasMixedValue } from './mixedScreens';

const share = (name: string, outputCount = 1) =>
  ({ name, hdr: { maxCll: 1 }, mosaic: { outputs: new Array(outputCount).fill({}) } }) as unknown as DeviceScreenInfo;

const group = (guid: string, ...deviceList: NormalScreenGroup['deviceList']): NormalScreenGroup => ({
  ...{ guid, name: guid, superScreenGuid: '', deviceList },
});

test('the records of a screen are those of its devices with outputs, and a super screen has those of its members', () => {
  const normalScreenList = [
    group('left', { sn: 'A', screenInfo: share('left A') }, { sn: 'B', screenInfo: share('left B', 0) }),
    group('right', { sn: 'B', screenInfo: share('right B') }, { sn: 'C', screenInfo: share('not ours') }),
    group('spare', { sn: 'A', screenInfo: share('spare', 0) }),
  ];
  const superScreenList = [
    { guid: 'both', name: '', normalScreenList: ['right', 'spare', 'left'].map((guid) => ({ guid })) },
  ];
  const namesOf = (guid: string, isSuperScreen = false) =>
    collectMemberScreenInfos({ normalScreenList, superScreenList }, { guid, isSuperScreen, snList: ['A', 'B'] }, [
      'name',
      'hdr.maxCll',
    ]);
  const record = (name: string) => ({ name, hdr: { maxCll: 1 } });
  expect(namesOf('right')).toEqual([record('right B')]);
  expect(namesOf('both', true)).toEqual([record('right B'), record('not ours'), record('left A')]);
  expect(namesOf('gone')).toEqual([]);
});

test.each([
  ['nothing to compare', [], undefined, false],
  [
    'only the second differs',
    [
      { a: 1, b: [1] },
      { a: 2, b: [1] },
      { a: 1, b: [1] },
    ],
    { a: true, b: false },
    true,
  ],
  ['a record that another device lacks', [{ a: { x: 1 } }, {}], { a: { x: false } }, false],
  ['a record that the first device lacks', [{}, { a: { x: 1, y: 2 } }], { a: { x: true, y: true } }, true],
  ['nested records', [{ a: { x: 1, y: 2 } }, { a: { x: 1, y: 3 } }], { a: { x: false, y: true } }, true],
])('mixed values: %s', (_what, records, map, isMixed) => {
  expect(buildMixedMap(records)).toEqual(map);
  expect(hasMixedValue(buildMixedMap(records))).toBe(isMixed);
});

const choices = (...values: number[]) => values.map((value) => ({ value }));

test.each<[string, FieldsConfig[string], unknown[], object]>([
  [
    'ranges are intersected',
    { xmlField: 'Grid', min: 0, max: 150 },
    [{ Grid: { Min: 10, Max: 100, Support: 1, Value: 12 } }, { Grid: { Min: 20, Max: 200, Value: 30 } }],
    { min: 20, max: 100, isSupport: true, default: 12 },
  ],
  ['what no device supports is not offered', { xmlField: 'Grid', isSupport: true }, [{}, {}], { isSupport: false }],
  [
    'what the form does not offer stays so',
    { xmlField: 'Grid', isSupport: false },
    [{ Grid: { Support: 1 } }],
    { isSupport: false },
  ],
  ['a field without an element stays as it is', { max: 5 }, [{ Grid: { Max: 1 } }], { max: 5, isSupport: true }],
  [
    'options are those that every device lists',
    { xmlField: 'Type', options: choices(1, 2, 3, 4, 5) },
    [{ Type: { Enum: [1, 3, 5], Support: 1 } }, { Type: {} }, { Type: { Enum: 3, Coefficient: 2 } }],
    { options: choices(3), coefficient: 2 },
  ],
  [
    'a field inside another one',
    { xmlField: 'Size', width: { xmlField: 'Width', max: 50 } },
    [{ Size: { Support: 1, Width: { Max: 40 } } }],
    { width: { max: 40 } },
  ],
])('fields of a form: %s', (_what, field, nodes, expected) => {
  expect(joinDevices(nodes, { field }).field).toMatchObject(expected);
});
