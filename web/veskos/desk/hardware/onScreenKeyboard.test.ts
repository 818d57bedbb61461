/*
 * Checks where the on-screen keyboard is put and how often its settings are sent, with service
 * calls mocked and the clock faked. One helper sets the runtime and starts the keyboard; the tests
 * then read the recorded calls.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import * as service from '../../api/endpoints/keyboardService';
import { ConfigManage, cfg } from '../../foundation/config/runtimeConfig';
import { splitLayoutStore } from '../../foundation/stores/splitLayout';
import { startVirtualKeyboard } from './onScreenKeyboard';

// Spying keeps the other exports real, such as the enum that the keyboard's settings read on
// import.
vi.mock('../../api/endpoints/keyboardService', { spy: true });

const position = vi.mocked(service.setKeyboardPosition);
const config = vi.mocked(service.setKeyboardConfig);

beforeEach(() => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  position.mockReset().mockResolvedValue({ ErrorCode: 0 });
  config.mockReset().mockResolvedValue({ ErrorCode: 1 });
});

function startOn(runtime: string): void {
  ConfigManage.getInstance().setConfig({ ...cfg, runtime });
  onTestFinished(() => ConfigManage.getInstance().setConfig(cfg));
  onTestFinished(startVirtualKeyboard());
}

test('on a console the keyboard stands in the middle of what the console has of the screen', () => {
  startOn('orlanpro');
  splitLayoutStore.getState().setSplitLayoutSource({ mvr: true, companionSetting: false });
  // Still half of the screen, so this change sends no position.
  splitLayoutStore.getState().setSplitLayoutSource({ mvr: true, companionSetting: true });
  splitLayoutStore.getState().setSplitLayoutSource({ mvr: false, companionSetting: false });
  // In the half, X is (960 - 1200) / 2 = -120, so the keyboard overlaps both its edges.
  expect(position.mock.calls.flat()).toEqual([
    { X: 360, Y: 315 },
    { X: -120, Y: 315 },
    { X: 360, Y: 315 },
  ]);
});

test('a keyboard that does not take its settings gets them once more', async () => {
  startOn('skelda');
  await vi.advanceTimersByTimeAsync(4999);
  expect(config).toHaveBeenCalledTimes(1);
  // The second try is refused too, yet no third follows.
  await vi.advanceTimersByTimeAsync(20_000);
  expect(config).toHaveBeenCalledTimes(2);
});

test('a computer has no such keyboard', () => {
  startOn('pc');
  expect([position.mock.calls, config.mock.calls]).toEqual([[], []]);
});
