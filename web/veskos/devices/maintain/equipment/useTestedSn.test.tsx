import '../../../../../tests/support/drawnInProcess';
import { act, cleanup, renderHook } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { DeviceProvider, useDeviceContext } from './DeviceProvider';
import { useTestedSn } from './useTestedSn';

const [A, B] = [
  { sn: 'A', ip: '10.0.0.1' },
  { sn: 'B', ip: '10.0.0.2' },
];

afterEach(cleanup);

test('the test does not turn to another device when the chosen one goes away', () => {
  const { result, rerender } = renderHook(
    ({ devices }) => ({ sn: useTestedSn(devices, A.sn), choose: useDeviceContext().setSelectedDeviceIp }),
    { wrapper: DeviceProvider, initialProps: { devices: [A, B] } },
  );
  expect(result.current.sn).toBe(A.sn);
  act(() => result.current.choose(B.ip));
  expect(result.current.sn).toBe(B.sn);
  rerender({ devices: [A] });
  expect(result.current.sn).toBe(B.sn);
});
