/*
 * Checks the order in which useMonitorAlarms accepts replies when two readings overlap. The
 * endpoint is mocked, so the test itself decides when each reading is answered.
 */
import '../../../../tests/support/drawnInProcess';
import { act, cleanup, renderHook } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { getMonitorAlarm } from '../../api/endpoints/monitoring';
import { useMonitorAlarms } from './useMonitorAlarms';

vi.mock('../../api/endpoints/monitoring');

afterEach(cleanup);

test('a slow answer does not bring back the settings from before a change', async () => {
  // Holds one answering function per call, in the order of the calls: 0 is the reading that the
  // hook starts when it is mounted, 1 the one that the test starts.
  const answers: ((isFanOn: boolean) => void)[] = [];
  vi.mocked(getMonitorAlarm).mockImplementation(
    () =>
      new Promise((resolve) => {
        answers.push((isFanOn) => {
          const monitorAlarmInfo = { records: [], cabinetStates: [] };
          resolve({
            code: 0,
            message: '',
            data: [{ sn: 'A', monitorAlarmInfo, settings: { isErrorBitOn: true, isFanOn } }],
          });
        });
      }),
  );
  const { result } = renderHook(() => useMonitorAlarms());
  void result.current.load();
  await act(async () => answers[1]?.(false));
  // The older reading ends last and says true. It is dropped because a newer one had begun, so
  // false stays.
  await act(async () => answers[0]?.(true));
  expect(result.current.alarms.map(({ settings }) => settings?.isFanOn)).toEqual([false]);
});
