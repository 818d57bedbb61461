import { expect, test } from 'vitest';
import { UpgradeState } from '../../foundation/enums/cabinets';
import { DeviceBusinessState, DeviceOccupant } from '../../foundation/enums/device';
import {
  type CabinetMaintenanceRow,
  type FormatPainter,
  FormatReadState,
  getCabinetDeviceSns,
  getCabinetRowStatus,
  getCabinetRowStyle,
  selectAllCabinets,
} from './cabinetRows';
import { CabinetUploadFileType, checkCabinetUploadFile, findFileFlaw } from './checkCabinetUploadFile';

const { unknown, formatReadingProgressing, formatReadingFinish } = FormatReadState;
const { businessFree, cabinetUpgrading } = DeviceBusinessState;

const row = (cabinetId: string, fields: Partial<CabinetMaintenanceRow> = {}) =>
  ({
    cabinetId,
    status: UpgradeState.normal,
    receivingCardModelName: 'R8',
    deviceStatus: businessFree,
    deviceOccupyStatus: { status: DeviceOccupant.free },
    ...fields,
  }) as CabinetMaintenanceRow;
const OFF: FormatPainter = { isOn: false, reading: unknown };
const READ: FormatPainter = { isOn: true, sourceId: 'a', sourceModel: 'R8', reading: formatReadingFinish };

test.for<[string, string, UpgradeState, FormatPainter, UpgradeState]>([
  ['a cabinet without an operation', 'b', UpgradeState.normal, OFF, UpgradeState.normal],
  ['a failed update, without the painter', 'b', UpgradeState.fail, OFF, UpgradeState.fail],
  [
    'the source, while it is read',
    'a',
    -1,
    { ...READ, reading: formatReadingProgressing },
    UpgradeState.formatProgressing,
  ],
  ['the source, once it is read', 'a', UpgradeState.normal, READ, UpgradeState.formatFinish],
  ['another cabinet then', 'b', UpgradeState.normal, READ, UpgradeState.default],
  ['one that has taken the format', 'b', UpgradeState.formatUpgradeFinish, READ, UpgradeState.formatUpgradeFinish],
])('%s shows what has become of it', ([, cabinetId, status, painter, expected]) => {
  expect(getCabinetRowStatus({ cabinetId, status }, painter)).toBe(expected);
});

test('a row looks different or disabled for a reason', () => {
  const looks = [
    row('b'),
    row('b', { receivingCardModelName: 'R9' }),
    row('b', { status: UpgradeState.restart }),
    row('b', { status: UpgradeState.restart, deviceStatus: cabinetUpgrading }),
  ].map((one) => getCabinetRowStyle(one, READ));
  expect(looks).toEqual(['plain', 'different-type', 'different-type', 'disabled']);
});

test('all rows are selected but those that cannot be, and none while a device is busy', () => {
  const held = row('c', { deviceOccupyStatus: { status: DeviceOccupant.XServer } });
  const select = (rows: CabinetMaintenanceRow[], painter = OFF, checked = true) => [
    ...selectAllCabinets(checked, rows, new Set(['old']), painter),
  ];
  expect(select([row('a'), row('b'), held])).toEqual(['a', 'b']);
  expect(select([row('a'), row('b')], READ)).toEqual(['b']);
  expect(select([row('b'), row('c', { receivingCardModelName: 'R9' })], READ)).toEqual(['b']);
  expect(select([row('a'), row('b')], OFF, false)).toEqual([]);
  expect(select([row('a'), row('b', { deviceStatus: cabinetUpgrading })])).toEqual(['old']);
  expect(select([row('a')], READ)).toEqual(['old']);
});

test('the filter names devices, or those of a screen', () => {
  const devices = [{ sn: 'A' }, { sn: 'B' }, { sn: 'C' }];
  const screens = [{ id: 'wall', deviceList: [{ sn: 'C' }, { sn: 'A' }] }];
  const list = (filter: Parameters<typeof getCabinetDeviceSns>[0]) =>
    getCabinetDeviceSns(filter, devices, screens).join('');
  expect(list({ mode: 'device', snList: [] })).toBe('ABC');
  expect(list({ mode: 'device', snList: ['B'] })).toBe('B');
  expect(list({ mode: 'screen', guids: ['wall'] })).toBe('AC');
  expect(list({ mode: 'screen', guids: [] })).toBe('ABC');
});

test.for([
  ['x.bcp', CabinetUploadFileType.bcpFileType, 'upload'],
  ['x.zip', CabinetUploadFileType.bcpFileType, 'hold'],
  ['x.rar', CabinetUploadFileType.zipFileType, 'hold'],
  ['x.tar', CabinetUploadFileType.zipFileType, 'ignore'],
  ['x.vglcx', CabinetUploadFileType.brfFileType, 'upload'],
  ['x.brf.txt', CabinetUploadFileType.brfFileType, 'hold'],
] as const)('%s as %s: %s', ([name, kind, outcome]) => {
  expect(checkCabinetUploadFile({ name }, kind).outcome).toBe(outcome);
});

test('an empty file, one of another kind and one above 200 MB are never applied', () => {
  const kinds = [CabinetUploadFileType.zipFileType];
  const flaws = [
    ['a.zip', 0],
    ['a.bcp', 9],
    ['a.zip', 201 * 2 ** 20],
    ['a.zip', 200 * 2 ** 20],
  ] as const;
  expect(flaws.map(([name, size]) => findFileFlaw({ name, size }, kinds))).toEqual([
    'cabinet-upload-file-formatter-error',
    'cabinet-upload-file-formatter-error',
    'cabinet-upload-file-size-tip',
    undefined,
  ]);
});
