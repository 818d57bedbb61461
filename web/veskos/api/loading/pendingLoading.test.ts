// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import {
  addPendingLoading,
  createGlobalLoading,
  GLOBAL_LOADING_HIDE_DEBOUNCE_MS as HIDE_MS,
  hideGlobalLoadingNow,
  LOADING_OVERLAY_IDS,
  removePendingLoading,
  GLOBAL_LOADING_SHOW_DELAY_MS as SHOW_MS,
} from './pendingLoading';

const POLL_MS = 20;
/**
 * The module keeps one element, so it is made once for all tests here. Until it exists, nothing
 * can be shown.
 */
const overlay = createGlobalLoading();
const isShown = () => overlay.isConnected;
/**
 * The fake timers replace `Date` too, so a start taken here ages as the timers advance.
 */
const begin = (key: string) => addPendingLoading(key, Date.now());

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  for (const key of ['a', 'b']) removePendingLoading(key);
  // Lets the hide timer run and clear the interval while the fake timers are still in place.
  // Otherwise the module would hold on to a dead interval and never start another.
  vi.advanceTimersByTime(HIDE_MS);
  vi.useRealTimers();
});

test('only a slow request shows the overlay, until a moment after the last answer', () => {
  begin('a');
  // At exactly 500 ms the request is not slow yet, since its age must exceed the delay. The poll
  // at 520 ms is the first to show the overlay.
  vi.advanceTimersByTime(SHOW_MS);
  removePendingLoading('a');
  vi.advanceTimersByTime(SHOW_MS);
  expect(isShown()).toBe(false);

  begin('a');
  vi.advanceTimersByTime(SHOW_MS + POLL_MS);
  expect(isShown()).toBe(true);
  begin('b');
  removePendingLoading('a');
  vi.advanceTimersByTime(HIDE_MS);
  expect(isShown()).toBe(true);
  removePendingLoading('b');
  vi.advanceTimersByTime(HIDE_MS - 1);
  // Even an unknown key starts the 400 ms again. The overlay therefore outlasts 399 + 399 ms and
  // goes at 799 ms.
  removePendingLoading('unknown');
  vi.advanceTimersByTime(HIDE_MS - 1);
  expect(isShown()).toBe(true);
  vi.advanceTimersByTime(1);
  expect(isShown()).toBe(false);
});

test('another overlay keeps it away, and a hidden one comes back with the next request', () => {
  const other = Object.assign(document.createElement('div'), { id: LOADING_OVERLAY_IDS.fallback });
  document.body.append(other);
  begin('a');
  vi.advanceTimersByTime(2 * SHOW_MS);
  expect(isShown()).toBe(false);
  other.remove();
  vi.advanceTimersByTime(POLL_MS);
  expect(isShown()).toBe(true);

  hideGlobalLoadingNow();
  vi.advanceTimersByTime(SHOW_MS);
  expect(isShown()).toBe(false);
  // Hiding has stopped the poll but kept `a`. The new request starts the poll again, and the age
  // of `a`, not of `b`, brings the overlay back.
  begin('b');
  vi.advanceTimersByTime(POLL_MS);
  expect(isShown()).toBe(true);
});
