// @vitest-environment happy-dom
import { act, render } from '@testing-library/react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { ToastHost } from './ToastHost';
import { toast } from './toast';

test('a message gives way to the next, which gets its whole time and leaves nothing behind', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const { container } = render(<ToastHost />);
  const pass = (ms: number) => act(() => void vi.advanceTimersByTime(ms));

  act(() => toast.info('Saved'));
  pass(2900);
  // The first message still has 100 ms to go. Its timer must be cleared here, and the error's own
  // 6000 ms start now, which is why it is still there 5900 ms later.
  act(() => toast.error('Refused'));
  pass(5900);
  expect(container.textContent).toBe('Refused');
  pass(100);
  expect(container.innerHTML).toBe('');
  // The same text makes a new object. Expiry is judged by identity, so the message that ran out
  // does not hide this one.
  act(() => toast.error('Refused'));
  expect(container.textContent).toBe('Refused');
});

test('an alarm keeps its place above lesser messages for its whole time', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const { container } = render(<ToastHost />);
  const readMessages = () => [...container.querySelectorAll('.toast')].map(({ textContent }) => textContent);

  act(() => toast.alarm('Check what is on air'));
  // An alarm is stored as the newest message as well, yet must be drawn once.
  expect(readMessages()).toEqual(['Check what is on air']);
  act(() => toast.error('Stage left: no answer'));
  act(() => toast.info('Saved'));
  act(() => void vi.advanceTimersByTime(2900));
  expect(readMessages()).toEqual(['Check what is on air', 'Saved']);
  // At 5900 ms the info has had its 3000 ms, while the alarm has 100 ms left.
  act(() => void vi.advanceTimersByTime(3000));
  expect(readMessages()).toEqual(['Check what is on air']);
  act(() => void vi.advanceTimersByTime(100));
  expect(container.innerHTML).toBe('');
});
