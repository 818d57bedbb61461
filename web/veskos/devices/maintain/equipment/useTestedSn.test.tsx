import '../../../../../tests/support/drawnInProcess';
import { act, cleanup, renderHook } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { DeviceProvider, useDeviceContext } from './DeviceProvider';
import { useTestedSn } from './useTestedSn';

const [A, B, C] = [
  { sn: 'A', ip: '10.0.0.1' },
  { sn: 'B', ip: '10.0.0.2' },
  { sn: 'C', ip: '10.0.0.2' },
];

afterEach(cleanup);

test('the test turns to another device only when that is chosen, also if it takes the address of the one before', () => {
  const { result, rerender } = renderHook(
    ({ devices }) => ({ sn: useTestedSn(devices, A.sn), choose: useDeviceContext().setSelectedDeviceIp }),
    { wrapper: DeviceProvider, initialProps: { devices: [A, B] } },
  );
  expect(result.current.sn).toBe(A.sn);
  act(() => result.current.choose(B.ip));
  expect(result.current.sn).toBe(B.sn);
  rerender({ devices: [A] });
  expect(result.current.sn).toBe(B.sn);
  rerender({ devices: [A, C] });
  expect(result.current.sn).toBe(B.sn);
  act(() => result.current.choose(C.ip));
  expect(result.current.sn).toBe(C.sn);
});
