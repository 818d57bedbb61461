import '../../../../../tests/support/drawnInProcess';
import { act, cleanup, renderHook } from '@testing-library/react';
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { failedReply } from '../../../api/client/serviceReply';
import { getPlanHistory } from '../../../api/endpoints/schedule';
import { registerDeviceDirectory } from '../../../foundation/instances/currentDevice';
import type { PlanLogRecord } from '../../../foundation/types/schedule';
import { usePlanHistory } from './usePlanHistory';

vi.mock('../../../api/endpoints/schedule');

afterEach(cleanup);

test('a slow answer does not bring back the records that were deleted after it was asked for', async () => {
  const answers: ((list: PlanLogRecord[]) => void)[] = [];
  vi.mocked(getPlanHistory).mockImplementation(
    () => new Promise((resolve) => answers.push((list) => resolve({ code: 0, message: '', data: { list } }))),
  );
  const { result } = renderHook(() => usePlanHistory(['A']));
  void result.current.load();
  await act(async () => answers[1]?.([]));
  await act(async () => answers[0]?.([{} as PlanLogRecord]));
  expect(result.current.histories.get('A')).toEqual([]);
});

test('the records of a device are there before another one has answered', async () => {
  const list = [{} as PlanLogRecord];
  vi.mocked(getPlanHistory).mockImplementation(({ sn }) =>
    sn === 'A' ? new Promise(() => undefined) : Promise.resolve({ code: 0, message: '', data: { list } }),
  );
  const { result } = renderHook(() => usePlanHistory(['A', 'B']));
  await act(async () => undefined);
  expect(result.current.histories.get('B')).toBe(list);
});

test('a device that does not tell its records is named, as those of the others are there', async () => {
  onTestFinished(registerDeviceDirectory({ listDevices: () => [{ sn: 'A', deviceName: 'Wall A' }] }));
  vi.mocked(getPlanHistory).mockImplementation(async ({ sn }) =>
    sn === 'A' ? failedReply() : { code: 0, message: '', data: { list: [] } },
  );
  const { result } = renderHook(() => usePlanHistory(['A', 'B']));
  await act(async () => undefined);
  expect(result.current.failure).toMatch(/^Wall A[:：]/);
});
