/*
 * Checks how presets are named, kept and removed across devices, with plain data and no stores.
 * The two tables pair an input with the serials or device lists that must be left.
 */
import { expect, test } from 'vitest';
import {
  filterPresetsByReportedDevices,
  getDeleteIdentifiers,
  isDeletedBy,
  listUniquePresetsBySerial,
} from './presetList';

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
  // The addresses end in 10 and 9, so they have to be compared as numbers: as text, 10 would sort
  // first. C has no address, so its serial 3 is dropped.
  const devices = [{ sn: 'A', ip: '192.168.1.10' }, { sn: 'B', ip: '192.168.1.9' }, { sn: 'C' }];
  expect(listUniquePresetsBySerial(groups, devices)).toEqual([
    { serial: 1, name: 'at 9' },
    { serial: 2, name: 'only here' },
  ]);
});

// No reports at all keep every preset, whereas a lone refusal empties the list.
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

test.each([
  [['A-p2'], [2]],
  ['A-p2', [2]],
  [{ list: [{ guid: 'A-p2' }, { presetId: '31' }] }, [2, 3]],
  [[{ id: 1 }], [1]],
  [[{ presetId: 3 }], [4]],
  [[{ presetId: 31, id: 1 }], [3]],
  [{ serial: 3 }, [3]],
  [{ guids: 'A-p2' }, []],
])('a device that reports %j deleted has deleted the presets %j', (body, serials) => {
  // The device numbers of these shares come out as 1, 2, 31 and 3. A reported presetId of 3
  // therefore deletes serial 4, not serial 3.
  const shares = [
    { guid: 'A-p1', serial: 1 },
    { guid: 'A-p2', serial: 2, presetId: 2 },
    { guid: 'A-p3', serial: 3, presetId: 31 },
    { guid: 'A-p4', serial: 4, id: 3 },
  ];
  const deleted = shares.filter(isDeletedBy(getDeleteIdentifiers(body)));
  expect(deleted.map(({ serial }) => serial)).toEqual(serials);
});
