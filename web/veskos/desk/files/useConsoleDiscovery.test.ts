// @vitest-environment happy-dom
import { act, renderHook } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { fetchConsoleList } from '../../api/endpoints/stationRequests';
import { useConsoleDiscovery } from './useConsoleDiscovery';

vi.mock('../../foundation/logging/logger');
vi.mock('../../api/endpoints/stationRequests', async (original) => ({
  ...(await original<object>()),
  fetchConsoleList: vi.fn(),
}));

test('a search that has been left does not tell its failure to the next one', async () => {
  // Holds one resolver per request in call order, so index 0 answers the search that was left and
  // index 1 the one still mounted.
  const answers: ((code: number) => void)[] = [];
  vi.mocked(fetchConsoleList).mockImplementation(
    () => new Promise((resolve) => answers.push((code) => resolve({ code, message: '', data: '' } as never))),
  );
  renderHook(useConsoleDiscovery).unmount();
  const { result } = renderHook(useConsoleDiscovery);
  await act(async () => answers[1]?.(0));
  // The late failure arrives last on purpose: both searches write to one shared store, so without
  // the `isOver` check of the first effect it would turn 'finding' into 'fail'.
  await act(async () => answers[0]?.(1));
  expect(result.current.findState).toBe('finding');
});
