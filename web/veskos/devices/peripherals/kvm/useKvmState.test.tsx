/*
 * Tests how the hook weighs an answer to its own request against a report that arrives while that
 * request is under way.
 */
import '../../../../../tests/support/drawnInProcess';
import { act, cleanup, renderHook } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { emitReport } from '../../../../../tests/support/liveReports';
import { KvmRoamingState } from '../../../foundation/enums/peripherals';
import { DeviceReportTag } from '../../../foundation/enums/reportTags';
import { useKvmState } from './useKvmState';

afterEach(cleanup);

test('what the service reports of roaming counts, also when an older answer comes after it', async () => {
  const { service } = await startLiveConsole();
  expect(service.state.kvm.roaming).toBe(KvmRoamingState.CLOSE);
  const { result } = renderHook(useKvmState);
  await act(async () => {
    // The reading starts first, so the hook notes the latest report before this one is emitted.
    // The answer, still CLOSE, then finds a newer report and is dropped.
    const reading = result.current.getMediaKeyState();
    emitReport('', DeviceReportTag.mediaStateTag, { mediaState: KvmRoamingState.OPEN });
    await reading;
  });
  expect(result.current.kvmOffState).toBe(KvmRoamingState.OPEN);
  // No report comes during this second reading, so its answer counts and CLOSE replaces OPEN.
  await act(async () => void (await result.current.getMediaKeyState()));
  expect(result.current.kvmOffState).toBe(KvmRoamingState.CLOSE);
});
