// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { createRef, useState } from 'react';
import { afterEach, expect, it, vi } from 'vitest';
import { InputIp, type InputIpHandle } from '.';

afterEach(cleanup);

it('hands Tab to its owner, and reports the settled address when it is left', () => {
  const handle = createRef<InputIpHandle>();
  const callbacks = { onChange: vi.fn(), onBlur: vi.fn(), onTab: vi.fn() };
  render(<InputIp ref={handle} value="10.0.0.1" ipFirstMin={0} {...callbacks} />);
  act(() => handle.current?.tabFocus());
  const first = screen.getAllByRole('textbox')[0] ?? expect.unreachable();

  fireEvent.change(first, { target: { value: '05' } });
  expect(fireEvent.keyDown(first, { key: 'Tab' }), 'left to the browser').toBe(false);
  expect(fireEvent.keyDown(first, { key: 'Tab', shiftKey: true }), 'left to the browser').toBe(true);
  act(() => first.blur());

  expect(callbacks.onTab).toHaveBeenCalledOnce();
  expect(callbacks.onChange).toHaveBeenLastCalledWith('5.0.0.1');
  expect(callbacks.onBlur).toHaveBeenCalledExactlyOnceWith('5.0.0.1', expect.anything());
});

it('leaves the address for none as it is when it is only visited', () => {
  const callbacks = { onChange: vi.fn(), onBlur: vi.fn() };
  render(<InputIp value="0.0.0.0" ipType="gateway" {...callbacks} />);
  const [first = expect.unreachable()] = screen.getAllByRole('textbox');
  act(() => first.focus());
  act(() => first.blur());
  expect(callbacks.onChange).not.toHaveBeenCalled();
  expect(callbacks.onBlur).toHaveBeenCalledExactlyOnceWith('0.0.0.0', expect.anything());
});

it('brings the old address back at Escape, also where the owner has heard of each digit', () => {
  const onBlur = vi.fn();
  function Owner() {
    const [address, setAddress] = useState('10.0.0.1');
    return <InputIp value={address} onChange={setAddress} onBlur={onBlur} />;
  }
  render(<Owner />);
  const [, second = expect.unreachable()] = screen.getAllByRole('textbox');
  act(() => second.focus());
  fireEvent.change(second, { target: { value: '7' } });
  fireEvent.change(second, { target: { value: '77' } });
  fireEvent.keyDown(second, { key: 'Escape' });
  act(() => second.blur());
  expect(onBlur).toHaveBeenCalledExactlyOnceWith('10.0.0.1', expect.anything());
});

it.each([
  ['172.16.0.5', false],
  ['10\n', true],
])('a paste of %j into one field is taken: %s', (text, isTaken) => {
  render(<InputIp value="10.0.0.1" />);
  const [first = expect.unreachable()] = screen.getAllByRole('textbox');
  expect(fireEvent.paste(first, { clipboardData: { getData: () => text } })).toBe(isTaken);
});
