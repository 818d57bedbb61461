// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { configureKit } from '../../../../kit/config/kitSettings';
import type { InterfaceRecord } from '../../../../veskos/foundation/types/interface';
import { PAGE_MESSAGES_EN_US } from '../../../messages/dictionaries';
import { clearSwitcher, useSwitcherStore } from '../switcher/switcherStore';
import { StreamPortDialog } from './StreamPortDialog';

const { request } = vi.hoisted(() => ({ request: vi.fn() }));
vi.mock('../../../client/request', () => ({ request }));

const PORT = {
  interfaceId: 5,
  general: { name: 'Stream' },
  auxiliaryInfo: { connectorInfo: {} },
  netInfo: { mac: '02:00:00:00:00:11', dhcp: 0, ip: '10.1.2.3', netmask: '255.255.255.0', gateway: '10.1.2.1' },
} as InterfaceRecord;

beforeEach(() => {
  configureKit({ messages: PAGE_MESSAGES_EN_US });
  clearSwitcher();
  useSwitcherStore.setState({ interfaces: [PORT] });
});
afterEach(cleanup);

function showDialog() {
  const onClose = vi.fn();
  render(<StreamPortDialog interfaceId={PORT.interfaceId} obstacle={undefined} onClose={onClose} />);
  return onClose;
}

const getLastOctet = () =>
  screen.getByRole('group', { name: 'IP Address' }).querySelectorAll('input')[3] ?? expect.unreachable();
const type = (value: string) => fireEvent.change(getLastOctet(), { target: { value } });
const apply = () => act(async () => void fireEvent.click(screen.getByRole('button', { name: 'Apply' })));
const report = (ip: string) =>
  act(() =>
    useSwitcherStore.setState(({ interfaces }) => ({
      interfaces: interfaces.map((port) => ({ ...port, netInfo: port.netInfo && { ...port.netInfo, ip } })),
    })),
  );

test('the form goes on from what the switcher has accepted, however late that is reported', async () => {
  const sent: string[] = [];
  request.mockImplementation(async (_name, { body }) => {
    sent.push(body.ip);
    return { code: 0, message: '', data: '' };
  });
  showDialog();
  type('9');
  await apply();
  type('3');
  report('10.1.2.9');
  expect(getLastOctet().value).toBe('3');
  await apply();
  expect(sent).toEqual(['10.1.2.9', '10.1.2.3']);
});

test('an answer that comes late takes nothing back that was reported since', async () => {
  const answers: ((reply: object) => void)[] = [];
  request.mockImplementation(() => new Promise((resolve) => answers.push(resolve)));
  showDialog();
  type('9');
  await apply();
  report('10.1.2.9');
  report('10.1.2.7');
  await act(async () => answers[0]?.({ code: 0, message: '', data: '' }));
  expect(getLastOctet().value).toBe('7');
});

test('the dialog closes when its input has left with its card', () => {
  const onClose = showDialog();
  expect(onClose).not.toHaveBeenCalled();
  act(() => useSwitcherStore.setState({ interfaces: [] }));
  expect(onClose).toHaveBeenCalledOnce();
});
