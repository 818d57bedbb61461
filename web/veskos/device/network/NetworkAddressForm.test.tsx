// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { KEYPAD_EDIT_EVENT } from '../../../kit/controls/keypadEvents';
import { NetworkAddressForm } from './NetworkAddressForm';

// Takes the forms off the page, so that the queries of the next test find only its own.
afterEach(cleanup);

/**
 * The second number of the IP address is empty, which the keypad step below needs.
 */
const ADDRESSES = { ip: '10..0.1', netmask: '255.255.255.0', gateway: '10.0.0.254' };

test('each address reports its own changes, and one that is taken says so', () => {
  const change = { onChangeIp: vi.fn(), onChangeMask: vi.fn(), onChangeGateway: vi.fn() };
  // There is no `onChangeDns` here, so the row `inputDns` must be absent.
  const form = (isFree: boolean) => (
    <NetworkAddressForm networkInfo={ADDRESSES} ipRepeatVerifyStatus={isFree} showRequiredIcon {...change} />
  );
  const { rerender, container } = render(form(true));
  expect(
    ['inputIp', 'inputMask', 'inputGateway', 'inputDns'].map((id) => container.querySelector(`#${id}`) !== null),
  ).toEqual([...[true, true, true, false]]);
  expect(screen.queryByRole('alert')).toBeNull();
  rerender(form(false));
  // The message has to be tied to the first row, the IP address, and not merely be somewhere on
  // the page.
  expect(screen.getByRole('alert').id).toBe(screen.getAllByRole('group')[0]?.getAttribute('aria-describedby'));

  // Each address has four text boxes, so index 8 is the first number of the gateway. The 300 typed
  // there is limited to 255, and the other three numbers stay.
  const octets = screen.getAllByRole<HTMLInputElement>('textbox');
  const [first, second] = octets;
  if (!first || !second) return expect.unreachable();
  fireEvent.change(octets[8] ?? second, { target: { value: '300' } });
  expect(change.onChangeGateway).toHaveBeenLastCalledWith('255.0.0.254');

  // At the start of a field, the delete key of the on-screen keypad deletes in the field before.
  const press = Object.assign(new Event(KEYPAD_EDIT_EVENT), { data: { value: '', selectionStart: 0 } });
  // The field is empty and the cursor is at 0, so the deletion moves to the field before: 10
  // becomes 1, and the focus goes along.
  second.dispatchEvent(press);
  expect(change.onChangeIp).toHaveBeenLastCalledWith('1..0.1');
  expect(document.activeElement).toBe(first);
});

test('with two forms on a page, a label leads to the address beside it', () => {
  const ignore = vi.fn();
  const change = { onChangeIp: ignore, onChangeMask: ignore, onChangeGateway: ignore };
  // Both forms use the same row ids. A label tied to such an id alone would lead into the first
  // form.
  const forms = [1, 2].map((port) => <NetworkAddressForm key={port} networkInfo={ADDRESSES} {...change} />);
  const { container } = render(forms);
  fireEvent.click(container.querySelector(':scope > :last-child label') ?? expect.unreachable());
  expect(container.lastElementChild?.contains(document.activeElement)).toBe(true);
});
