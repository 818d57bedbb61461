/*
 * Tests that the timed rereading makes up for a first reading that failed, without mounting the
 * hook anew. The endpoint fails once and succeeds from then on.
 */
import '../../../../../tests/support/drawnInProcess';
import { act, cleanup, renderHook } from '@testing-library/react';
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { failedReply } from '../../../api/client/serviceReply';
import { getCorrectionScreenSwitch } from '../../../api/endpoints/correction';
import { REREAD_MS, useCorrectionSwitch } from './useCorrectionSwitch';

vi.mock('../../../api/endpoints/correction');

afterEach(cleanup);

test('the correction can be switched as soon as a device answers that was busy when the view opened', async () => {
  // Has to come before the hook is rendered, whose effect sets the interval.
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  vi.mocked(getCorrectionScreenSwitch)
    .mockResolvedValueOnce(failedReply())
    .mockResolvedValue({ code: 0, message: '', data: { enable: 1, switchMode: 1 } });
  const { result } = renderHook(() => useCorrectionSwitch('wall'));
  // Lets the failed reply arrive, so that the switch is absent because of it and not because the
  // reading is still under way.
  await act(async () => {});
  expect(result.current.shown).toBeUndefined();
  await act(async () => void (await vi.advanceTimersByTimeAsync(REREAD_MS)));
  expect(result.current.shown?.enable).toBe(1);
});
