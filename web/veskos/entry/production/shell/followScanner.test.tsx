import '../../../../../tests/support/drawnInProcess';
import { cleanup, render } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { toastStore } from '../../../../kit/toast/toast';
import { useTestRun } from '../runner/testRunner';
import { ScanField } from './ScanField';

afterEach(cleanup);
afterEach(() => useTestRun.setState({ isRunning: false }));

/** Draws the scanner's field beside a button that has the focus, as after a click. */
function open(question?: React.ReactNode) {
  const press = vi.fn();
  const { container } = render(
    <>
      <ScanField name="sn" text="" isTaken onChange={() => {}} onEnter={() => {}} />
      <button type="button" onClick={press} />
      <input name="other" />
      {question}
    </>,
  );
  const find = (selector: string) => container.querySelector<HTMLElement>(selector) ?? expect.unreachable(selector);
  find('button').focus();
  /** Gives what a key does, as a browser would: an Enter presses the button that has the focus. */
  const type = (key: string) => {
    const target = document.activeElement ?? document.body;
    const event = new window.KeyboardEvent('keydown', { key, bubbles: true, cancelable: true });
    if (target.dispatchEvent(event) && key === 'Enter' && target === find('button')) press();
  };
  return { press, find, scan: () => ['S', '7', 'Enter'].forEach(type) };
}

test('a scanner types into its own field, and leaves others to whoever types there', () => {
  const { press, find, scan } = open();
  scan();
  expect([document.activeElement, press.mock.calls]).toEqual([find('[name=sn]'), []]);
  find('[name=other]').focus();
  scan();
  expect(document.activeElement).toBe(find('[name=other]'));
});

test.for([
  ['a test runs', true],
  ['a question is open', false],
] as const)('while %s, a scan presses nothing, and the operator hears of it', ([, isRunning]) => {
  useTestRun.setState({ isRunning });
  const { press, scan } = open(!isRunning && <div role="dialog" />);
  toastStore.setState({ newest: undefined });
  scan();
  expect([press.mock.calls, toastStore.getState().newest?.kind]).toEqual([[], 'warning']);
});
