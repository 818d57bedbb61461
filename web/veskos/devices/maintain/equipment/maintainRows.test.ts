import { expect, test } from 'vitest';
import type { MaintainDeviceRow } from '../../../api/stores/deviceMaintain';
import { DeviceBusinessState, DeviceOnlineState } from '../../../foundation/enums/device';
import { DeviceOperateResult } from '../../../foundation/enums/tasks';
import { getCellText, isTaskShown } from './maintainRows';

const device = { key: 'A', sn: 'A', deviceTypeName: 'Fyrn 3' };

test.each<[string, keyof MaintainDeviceRow, Partial<MaintainDeviceRow>, string]>([
  ['a serial number of zeros', 'sn', { sn: '0000' }, '--'],
  ['a serial number with all bits set', 'sn', { sn: 'ffffffff' }, '--'],
  ['a version', 'version', { version: 'V1.2' }, 'V1.2'],
  ['a missing version', 'dataVersion', {}, '--'],
  ['a device that is called 0', 'deviceName', { deviceName: '0' }, '0'],
  ['a device without a name', 'deviceName', { deviceName: '' }, '--'],
  ['the address of a card', 'ip', { ip: '10.0.0.1', isSubCard: true }, '--'],
])('the cell for %s', (_, field, fields, text) => {
  expect(getCellText({ ...device, ...fields }, field)).toBe(text);
});

const { UPGRADING, SUCCESS, ERROR } = DeviceOperateResult;

test.each([
  ['a free device', {}, [UPGRADING, SUCCESS, ERROR]],
  ['a device that is away', { online: DeviceOnlineState.offline }, [UPGRADING, ERROR]],
  ['a device that is busy again', { status: DeviceBusinessState.deviceSelfChecking }, [UPGRADING, ERROR]],
])('%s hides no state behind an old success', (_, fields, shown) => {
  const row = { ...device, online: DeviceOnlineState.online, status: DeviceBusinessState.businessFree, ...fields };
  expect([UPGRADING, SUCCESS, ERROR].filter((result) => isTaskShown(row, { result }))).toEqual(shown);
});
