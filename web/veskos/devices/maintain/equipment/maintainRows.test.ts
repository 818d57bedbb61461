import { expect, test } from 'vitest';
import type { MaintainDeviceRow } from '../../../api/stores/deviceMaintain';
import { getCellText } from './maintainRows';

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
