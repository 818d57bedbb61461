import { expect, test } from 'vitest';
import type { DeviceScreenInfo, NormalScreenGroup } from '../../foundation/types/screen';
import { type FieldsConfig, mergeXmlFieldsConfig } from './fieldsConfig';
import { listMemberShares } from './memberShares';

const share = (name: string, outputCount = 1) =>
  ({ name, mosaic: { outputs: new Array(outputCount).fill({}) } }) as unknown as DeviceScreenInfo;

const group = (guid: string, ...deviceList: NormalScreenGroup['deviceList']): NormalScreenGroup => ({
  guid,
  name: guid,
  superScreenGuid: '',
  deviceList,
});

test('the shares of a screen are those of its devices with outputs, and a super screen has those of its members', () => {
  const normalScreenList = [
    group('left', { sn: 'A', screenInfo: share('left A') }, { sn: 'B', screenInfo: share('left B', 0) }),
    group('right', { sn: 'B', screenInfo: share('right B') }, { sn: 'C', screenInfo: share('not ours') }),
    group('spare', { sn: 'A', screenInfo: share('spare', 0) }),
  ];
  const superScreenList = [
    { guid: 'both', name: '', normalScreenList: ['right', 'spare', 'left'].map((guid) => ({ guid })) },
  ];
  const namesOf = (guid: string, isSuperScreen = false) =>
    listMemberShares({ normalScreenList, superScreenList }, { guid, isSuperScreen, snList: ['A', 'B'] }).map(
      ({ name }) => name,
    );
  expect(namesOf('right')).toEqual(['right B']);
  expect(namesOf('both', true)).toEqual(['right B', 'not ours', 'left A']);
  expect(namesOf('gone')).toEqual([]);
});

const choices = (...values: number[]) => values.map((value) => ({ value }));

test.each<[string, FieldsConfig[string], unknown[], object]>([
  [
    'ranges are intersected',
    { xmlField: 'Grid', min: 0, max: 150 },
    [{ Grid: { Min: 10, Max: 100, Support: 1, Value: 12 } }, { Grid: { Min: 20, Max: 200, Value: 30 } }],
    { min: 20, max: 100, isSupport: true, default: 12 },
  ],
  ['a field without an element stays as it is', { max: 5 }, [{ Grid: { Max: 1 } }], { max: 5 }],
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
  const merged = nodes.reduce<FieldsConfig>((config, node) => mergeXmlFieldsConfig(node, config), { field });
  expect(merged.field).toMatchObject(expected);
});
