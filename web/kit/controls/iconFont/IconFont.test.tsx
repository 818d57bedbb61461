// @vitest-environment happy-dom
import { act, cleanup, render } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { IconFont, KitIcon, loadScript } from './index';

const SPRITE = '<svg><symbol id="x-dot" viewBox="0 0 8 8"><path fill="own"/><path/><path/></symbol></svg>';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  cleanup();
  document.body.replaceChildren();
  vi.useRealTimers();
});

test.each([
  ['load', 'loaded'],
  ['error', 'Error: The script icons.js could not be loaded.'],
  ['nothing', 'Error: Time out'],
])('a script that reports %s ends as "%s"', async (report, outcome) => {
  const append = vi.spyOn(document.body, 'append').mockImplementation(() => {});
  const loading = loadScript('icons.js', 1000).then(() => 'loaded', String);
  (append.mock.calls[0]?.[0] as Element | undefined)?.dispatchEvent(new Event(report));
  vi.advanceTimersByTime(1000);
  expect(await loading).toBe(outcome);
});

test('a sprite is asked for once, and again only after a failure', async () => {
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {});
  const url = vi.fn().mockRejectedValueOnce(new Error('gone')).mockResolvedValue(undefined);
  const Icon = IconFont({ url, prefix: 'x' });
  expect(render(<Icon type="dot" />).container.innerHTML).toContain('href="#x-dot"');
  expect(url).toHaveBeenCalledTimes(1);

  await vi.runAllTimersAsync();
  expect(logged).toHaveBeenCalledOnce();
  render(<Icon type="dot" />);
  await vi.runAllTimersAsync();
  render(<Icon type="dot" />);
  expect(url).toHaveBeenCalledTimes(2);
});

test.each([
  [
    ['red', 'blue'],
    ['red', 'blue', 'blue'],
  ],
  [
    ['', 'blue'],
    ['own', 'blue', 'blue'],
  ],
  ['pure' as const, ['currentColor', 'currentColor', 'currentColor']],
])('an icon coloured %o waits for its symbol', (colorful, fills) => {
  const Icon = IconFont({ url: async () => {}, prefix: 'x' });
  const { container } = render(<Icon type="dot" colorful={colorful} />);
  render(<Icon type="never" colorful="pure" />).unmount();
  document.body.insertAdjacentHTML('beforeend', SPRITE);
  act(() => void vi.advanceTimersByTime(500));

  expect([...container.querySelectorAll('path')].map((path) => path.getAttribute('fill'))).toEqual(fills);
  expect(container.querySelector('svg')?.getAttribute('viewBox')).toBe('0 0 8 8');
  expect(vi.getTimerCount()).toBe(0);
});

test('a kit icon is hidden from screen readers unless it has a name, and loses its colours with the list', () => {
  const { container, rerender, queryByRole } = render(<KitIcon type="icon-Warning1" colorful={['red']} />);
  expect([queryByRole('img'), container.querySelectorAll('[stroke="red"]').length]).toEqual([null, 3]);
  rerender(<KitIcon type="icon-Warning1" aria-label="Overheated" />);
  expect(queryByRole('img', { name: 'Overheated' })).not.toBeNull();
  expect(container.querySelector('[stroke="red"]')).toBeNull();
});
