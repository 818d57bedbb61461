// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { type ModalFuncProps, Radio } from 'antd';
import { afterEach, expect, test, vi } from 'vitest';
import { InputIp } from '../ipInput';
import { KitInputNumber } from '../numberInput';
import { SelectWithSuffix } from '../smallControls';
import { KitInput } from '../textInputs';
import { useTypedText } from '../useTypedText';
import { KitActionDialog, KitModal, MessageModal, type MessageModalProps, openPromiseModal } from './index';

// The stubbed `desktopBridge` has to go after a test, or the dialogs of later tests would still
// get the macOS look.
afterEach(() => {
  cleanup();
  vi.unstubAllGlobals();
});

// A title outweighs `closable: false`, as the third row shows. Without a title, the same flag
// removes the dot and the whole close button.
test.each<[MessageModalProps, boolean]>([
  [{}, true],
  [{ closable: false }, false],
  [{ closable: false, title: 'Delete' }, true],
])('on macOS a message with %o has the close dot: %s', (props, hasDot) => {
  // The stub comes before the render, because `getMacLook` asks for the system while the dialog is
  // being drawn.
  vi.stubGlobal('desktopBridge', { isMacOS: () => true });
  render(<MessageModal isModalVisible {...props} />);
  expect(document.querySelector('.mac-modal .close-normal') !== null).toBe(hasDot);
  expect(document.querySelector('.ant-modal-close') !== null).toBe(hasDot);
});

test('the close icon of a message cancels, unless it has a handler of its own', () => {
  const [handleCancel, handleClose] = [vi.fn(), vi.fn()];
  const { rerender } = render(<MessageModal isModalVisible handleCancel={handleCancel} />);
  fireEvent.click(screen.getByRole('button', { name: 'Close' }));
  rerender(<MessageModal isModalVisible handleCancel={handleCancel} handleClose={handleClose} />);
  fireEvent.click(screen.getByRole('button', { name: 'Close' }));
  // The first click had no `handleClose` and fell back to `handleCancel`. The second went to
  // `handleClose` alone, so the count of cancels stays at 1.
  expect([handleCancel.mock.calls.length, handleClose.mock.calls.length]).toEqual([1, 1]);
});

test('OK runs once at a time, and a call from an earlier opening does not release the guard', async () => {
  // Holds the resolver of each call of `onOk`, so its length is the number of calls that got past
  // the guard, and a test can end any of them when it likes.
  const finishers: (() => void)[] = [];
  const onOk = () => new Promise<void>((resolve) => finishers.push(resolve));
  const clickOk = () => fireEvent.click(screen.getByText('OK'));
  const { rerender } = render(<KitModal open onOk={onOk} />);
  clickOk();
  clickOk();
  expect(finishers).toHaveLength(1);

  // Closing and opening again gives the dialog a fresh guard, so the next click counts although
  // the first promise is still pending.
  rerender(<KitModal open={false} onOk={onOk} />);
  rerender(<KitModal open onOk={onOk} />);
  clickOk();
  // Ending the first call clears the busy mark on the old guard. The second call still holds the
  // new one, so the click after this adds nothing and the length stays 2. The asynchronous `act`
  // lets the `finally` block run before that click.
  await act(async () => finishers[0]?.());
  clickOk();
  expect(finishers).toHaveLength(2);

  await act(async () => finishers[1]?.());
  clickOk();
  expect(finishers).toHaveLength(3);
});

// Within the 500 ms a finger is refused whatever its click count, and a mouse is refused from the
// second click on. A single mouse click is taken even at 0 ms.
test.each<[what: string, click: PointerEventInit, afterMs: number, isTaken: boolean]>([
  ['the second tap of a double tap', { pointerType: 'touch' }, 200, false],
  ['a tap', { pointerType: 'touch' }, 600, true],
  ['the second click of a double click', { pointerType: 'mouse', detail: 2 }, 200, false],
  ['a click', { pointerType: 'mouse', detail: 1 }, 0, true],
])('a dialog that has just opened is answered by %s %o after %i ms: %s', async (_, click, afterMs, isTaken) => {
  // The clock has to stand still before the render, since both dialogs note their opening time
  // there. Moved on by 200 it gives 1200 - 1000 = 200, which is below 500, and by 600 it is past
  // the limit.
  vi.spyOn(performance, 'now').mockReturnValue(1000);
  const [onOk, handleOk] = [vi.fn(), vi.fn()];
  render(
    <>
      <KitModal open onOk={onOk} />
      <MessageModal isModalVisible confirmText="Yes" handleOk={handleOk} />
    </>,
  );
  vi.spyOn(performance, 'now').mockReturnValue(1000 + afterMs);
  // A `PointerEvent` is needed here, because the guard reads `pointerType` from the native event
  // to tell a finger from a mouse.
  for (const label of ['OK', 'Yes'])
    fireEvent(screen.getByText(label), new PointerEvent('click', { bubbles: true, ...click }));
  expect([onOk.mock.calls.length, handleOk.mock.calls.length]).toEqual([Number(isTaken), Number(isTaken)]);
});

test('a dialog that its owner stops drawing gives the focus back to where it was opened', () => {
  const draw = (isOpen: boolean) => (
    <>
      <button type="button">Details</button>
      {isOpen && <KitModal open />}
    </>
  );
  const { rerender } = render(draw(false));
  const opener = screen.getByText('Details');
  // The button must have the focus before the dialog is first drawn, as `KitModal` remembers the
  // focused element on its first render.
  opener.focus();
  rerender(draw(true));
  // With the focus inside the dialog, removing the dialog drops it to the body. That is the state
  // in which `KitModal` hands it back.
  screen.getByText('OK').focus();
  rerender(draw(false));
  expect(document.activeElement).toBe(opener);
});

test.each([
  ['a number', 'spinbutton', <KitInputNumber key="number" value={20} />],
  ['a list', 'combobox', <SelectWithSuffix key="list" value={20} options={[{ value: 20 }]} />],
  ['a choice', 'radio', <Radio.Group key="choice" value="20" options={['10', '20']} />],
] as const)('a dialog opens with the focus in its first field, which is %s', (_, role, control) => {
  const { rerender } = render(<KitModal open={false}>{control}</KitModal>);
  rerender(<KitModal open>{control}</KitModal>);
  // Unchecked radio buttons are passed over, so the focus lands on the checked "20", the last of
  // its role. The other two rows are expected to have their focused field last as well.
  expect(document.activeElement).toBe(screen.getAllByRole(role).at(-1));
});

/**
 * A component of its own, since `useTypedText` is a hook and cannot be called while the table
 * below is built. It takes no change, so its value stays "Film".
 */
const NameField = () => <KitInput {...useTypedText({ value: 'Film', take: () => undefined }).field} />;

test.each([
  ['a number', 'spinbutton', '55', <KitInputNumber key="number" value={20} />],
  ['an address', 'textbox', '55', <InputIp key="address" value="10.0.0.1" />],
  ['an address in its next part', 'textbox', '192', <InputIp key="address" value="10.0.0.1" />],
  ['a name', 'textbox', '55', <NameField key="name" />],
] as const)('Escape gives up %s that is being typed, and only the next closes the dialog', (_, role, text, control) => {
  const onClose = vi.fn();
  render(
    <KitActionDialog title="Plan" okText="OK" cancelText="Cancel" closeText="Close" act={vi.fn()} onClose={onClose}>
      {control}
    </KitActionDialog>,
  );
  // An address has several text fields, and the first is the one typed into. The default makes the
  // test fail at once if there is no field at all.
  const [field = expect.unreachable()] = screen.getAllByRole<HTMLInputElement>(role);
  const before = field.value;
  act(() => field.focus());
  fireEvent.change(field, { target: { value: text } });
  // The key goes to whatever has the focus at that moment and not to `field`, because typing may
  // have moved the focus on, as the row about the next part of an address supposes.
  const pressEscape = () => fireEvent.keyDown(document.activeElement ?? document.body, { key: 'Escape' });
  pressEscape();
  expect([field.value, onClose.mock.calls.length]).toEqual([before, 0]);
  pressEscape();
  expect(onClose).toHaveBeenCalledOnce();
});

test('an action that breaks off is told like a refusal, and can be tried again', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const onClose = vi.fn();
  // The first call rejects and later ones resolve with undefined, so the same dialog meets a
  // failure and then a success.
  const action = vi.fn(async () => undefined).mockRejectedValueOnce(new Error('the disk is full'));
  render(
    <KitActionDialog title="Add" okText="OK" cancelText="Cancel" closeText="Close" act={action} onClose={onClose}>
      {null}
    </KitActionDialog>,
  );
  // The asynchronous `act` waits until the action has settled and the dialog is drawn again, so
  // the alert can be read straight after.
  const clickOk = () => act(async () => void fireEvent.click(screen.getByText('OK')));
  await clickOk();
  expect([screen.getByRole('alert').textContent, onClose.mock.calls.length]).toEqual(['the disk is full', 0]);
  await clickOk();
  expect(onClose).toHaveBeenCalledTimes(1);
});

// With errors ignored, a rejection and a closing both end as a value of undefined, so the caller
// cannot tell them apart.
test.each([
  ['resolve', false, 'value: PGM'],
  ['reject', false, 'error: PGM'],
  ['close', false, 'error: Error: modal cancel'],
  ['reject', true, 'value: undefined'],
  ['close', true, 'value: undefined'],
] as const)('a promise dialog ended by %s (errors ignored: %s) gives "%s"', async (ending, ignoreError, outcome) => {
  let config: ModalFuncProps = {};
  // Plays the part of antd, which calls `onCancel` when a dialog is destroyed with
  // `triggerCancel`. After an answer this still starts the delayed rejection, which changes
  // nothing, because a promise settles once.
  const destroy = vi.fn(() => config.onCancel?.());
  const endings: Record<string, (answer: string) => void> = { close: destroy };
  const content = (resolve: (value: string) => void, reject: (reason: string) => void) => {
    // `openPromiseModal` calls `content` before it returns, so both functions are in place when
    // the test picks its ending.
    Object.assign(endings, { resolve, reject });
    return null;
  };
  const info = (given: ModalFuncProps) => {
    config = given;
    return { destroy };
  };
  const answer = openPromiseModal({ content, ignoreError }, { info });
  endings[ending]?.('PGM');
  expect(
    await answer.then(
      (value) => `value: ${value}`,
      (error) => `error: ${error}`,
    ),
  ).toBe(outcome);
  // An answer destroys the dialog itself, and the ending "close" is the destroying. Neither may do
  // it twice.
  expect(destroy).toHaveBeenCalledOnce();
});
