import '../../../../../tests/support/drawnInProcess';
import { act, cleanup, render } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { typeIntoField } from '../../../../kit/controls/keypadEvents';
import { KitInputNumber } from '../../../../kit/controls/numberInput';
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
      <input name="choice" readOnly />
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
  // A choice from a list has a field in which nobody can type.
  find('[name=choice]').focus();
  scan();
  expect(document.activeElement).toBe(find('[name=sn]'));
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

test.for([
  ['20260117', '20260117', '5'],
  ['20A7', '20A7', '5'],
  ['12', '', '512'],
] as const)('of %s in a field for numbers, the scanner gets "%s", and the field has %s', ([typed, scanned, number]) => {
  vi.stubGlobal('Event', window.Event);
  vi.stubGlobal('KeyboardEvent', window.KeyboardEvent);
  onTestFinished(() => void vi.unstubAllGlobals());
  const submit = vi.fn();
  function Bench() {
    const [text, setText] = useState('');
    const [count, setCount] = useState<number | ''>(5);
    return (
      <>
        <ScanField name="sn" text={text} isTaken={!text} onChange={setText} onEnter={() => submit(text)} />
        <KitInputNumber aria-label="Cycles" value={count} onChange={(value) => setCount(value as number)} />
      </>
    );
  }
  const { getByLabelText } = render(<Bench />);
  const field = getByLabelText('Cycles') as HTMLInputElement;
  act(() => field.focus());
  for (const key of [...typed, 'Enter']) {
    const press = new window.KeyboardEvent('keydown', { key, bubbles: true, cancelable: true });
    const isTaken = (document.activeElement ?? expect.unreachable()).dispatchEvent(press);
    const focused = document.activeElement as HTMLInputElement;
    if (isTaken && key !== 'Enter') typeIntoField(focused, { value: focused.value + key });
  }
  expect([submit.mock.calls.flat().join(), field.value]).toEqual([scanned, number]);
});
