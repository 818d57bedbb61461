// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render } from '@testing-library/react';
import type { ReactElement } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { toast } from '../toast/toast';
import { KitInputNumber } from './numberInput';

afterEach(() => {
  cleanup();
  vi.restoreAllMocks();
});

function type(field: ReactElement, value: string) {
  const warn = vi.spyOn(toast, 'warning').mockReturnValue();
  const drawn = render(field);
  const input = drawn.container.querySelector('input') ?? expect.unreachable();
  act(() => input.focus());
  fireEvent.change(input, { target: { value } });
  return { ...drawn, input, told: () => warn.mock.calls.flat() };
}

test.each([
  ['goes away', <p key="" />],
  ['is disabled', <KitInputNumber key="" value={5} disabled />],
])('a number that was typed before its field %s is told once', (_, next) => {
  const { rerender, unmount, told } = type(<KitInputNumber key="" value={5} />, '560');
  rerender(next);
  unmount();
  expect(told()).toEqual(['Not applied: 560']);
});

test('nothing is told of a number that was taken, given up, or heard digit by digit', () => {
  const taken = type(<KitInputNumber value={5} />, '560');
  act(() => taken.input.blur());
  taken.unmount();
  const givenUp = type(<KitInputNumber value={5} />, '560');
  fireEvent.keyDown(givenUp.input, { key: 'Escape' });
  givenUp.unmount();
  const heard = type(<KitInputNumber value={5} onChange={() => {}} />, '560');
  heard.unmount();
  expect(heard.told()).toEqual([]);
});
