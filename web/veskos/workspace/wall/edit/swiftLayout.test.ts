// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { putCabinetDeviceMapping } from '../../../api/endpoints/cabinets';
import { OnOff } from '../../../foundation/enums/screen';
import { closeSwiftLayout, mappedCanvasesAtom, startSwiftLayout, switchCabinetMapping } from './swiftLayout';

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

test('a device that refuses to show its numbers takes none of those of another one away', async () => {
  const refusal = { code: 8210, message: '', data: '' };
  vi.mocked(putCabinetDeviceMapping).mockImplementation(async (_ids, _enable, device) =>
    device && 'sn' in device && device.sn === 'A' ? refusal : { code: 0, message: '', data: {} },
  );
  await Promise.all([switchCabinetMapping('A', true, [1]), switchCabinetMapping('B', true, [2])]);
  expect([...mappedCanvasesAtom.get()]).toEqual([['B', [2]]]);
});
