// @vitest-environment happy-dom
import { renderHook } from '@testing-library/react';
import { beforeEach, expect, test, vi } from 'vitest';
import { PluginPowerOption } from '../../foundation/enums/plugins';
import { useSettledPower } from './CompanionDeviceItem';
import { startOrExitPlugin } from './pluginManager';

// Vitest moves this call above the imports, so the hook gets the mock too.
vi.mock('./pluginManager', () => ({ startOrExitPlugin: vi.fn() }));

beforeEach(() => {
  vi.useFakeTimers();
  return () => vi.useRealTimers();
});

test('of quick clicks the last one counts, also when the operator has gone on to another device', () => {
  const { result, unmount } = renderHook(() => useSettledPower('A'));
  result.current(PluginPowerOption.exit);
  result.current(PluginPowerOption.start);
  // The hook clears its timer only at the next click, not on unmounting, so the last choice is
  // still pending here. The timer of the first click was already cleared by the second.
  unmount();
  vi.runAllTimers();
  expect(startOrExitPlugin).toHaveBeenCalledExactlyOnceWith({ sn: 'A', option: PluginPowerOption.start });
});
