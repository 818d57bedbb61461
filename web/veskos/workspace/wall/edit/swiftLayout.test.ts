// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { putCabinetDeviceMapping } from '../../../api/endpoints/cabinets';
import { OnOff } from '../../../foundation/enums/screen';
import { closeSwiftLayout, startSwiftLayout } from './swiftLayout';

vi.mock('../../../api/endpoints/cabinets', async (original) => ({
  ...(await original<object>()),
  putCabinetDeviceMapping: vi.fn(async () => ({ code: 0, message: '', data: {} })),
}));

test('the numbers of a layout do not stay on the wall when the page closes', () => {
  const readSent = () => vi.mocked(putCabinetDeviceMapping).mock.calls.map(([, enable]) => enable);
  startSwiftLayout('A', [1]);
  window.dispatchEvent(new Event('pagehide'));
  expect(readSent()).toEqual([OnOff.on, OnOff.off]);

  startSwiftLayout('A', [1]);
  closeSwiftLayout();
  window.dispatchEvent(new Event('pagehide'));
  expect(readSent().slice(2)).toEqual([OnOff.on, OnOff.off]);
});
