import { expect, test } from 'vitest';
import { filterPresetsByReportedDevices, listUniquePresetsBySerial } from './presetList';

test('a preset is named as on the device with the lowest address, and one without a known address names none', () => {
  const groups = [
    { sn: 'A', data: [{ serial: 1, name: 'at 10' }] },
    {
      sn: 'B',
      data: [
        { serial: 1, name: 'at 9' },
        { serial: 2, name: 'only here' },
      ],
    },
    {
      sn: 'C',
      data: [
        { serial: 1, name: 'nowhere' },
        { serial: 3, name: 'lost' },
      ],
    },
  ];
  const devices = [{ sn: 'A', ip: '192.168.1.10' }, { sn: 'B', ip: '192.168.1.9' }, { sn: 'C' }];
  expect(listUniquePresetsBySerial(groups, devices)).toEqual([
    { serial: 1, name: 'at 9' },
    { serial: 2, name: 'only here' },
  ]);
});

test.each([
  [[], [['A', 'B'], ['B']]],
  [[{ code: 0, sn: 'A' }], [['A']]],
  [
    [
      { code: 0, sn: 'B' },
      { code: 8257, sn: 'A' },
    ],
    [['B'], ['B']],
  ],
  [[{ code: 8257, sn: 'A' }], []],
])('after the reports %j the presets are on %j', (reports, left) => {
  const presets = [{ deviceList: [{ sn: 'A' }, { sn: 'B' }] }, { deviceList: [{ sn: 'B' }] }];
  const filtered = filterPresetsByReportedDevices(presets, reports);
  expect(filtered.map(({ deviceList }) => deviceList.map(({ sn }) => sn))).toEqual(left);
});
