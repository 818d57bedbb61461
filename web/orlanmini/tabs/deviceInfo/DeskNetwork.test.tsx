// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { configureKit } from '../../../kit/config/kitSettings';
import { toastStore } from '../../../kit/toast/toast';
import { unansweredReply } from '../../../veskos/api/client/serviceReply';
import { AutoDnsMode, DhcpMode } from '../../../veskos/foundation/enums/ports';
import { PAGE_MESSAGES_EN_US } from '../../messages/dictionaries';
import type { SmallDesk } from '../../stores/miniPageStore';
import { DeskNetwork } from './DeskNetwork';

/**
 * vi.mock is moved above the imports, so the mock that its factory uses has to be made by
 * vi.hoisted, or it would not exist yet.
 */
const { request } = vi.hoisted(() => ({ request: vi.fn() }));
vi.mock('../../client/request', () => ({ request }));
afterEach(cleanup);

const DESK = { sn: 'DESK', deviceName: 'Desk', nodeId: 1, ip: '10.1.2.3', port: 80 } as unknown as SmallDesk;
const PORT = {
  mac: '02:00:00:00:00:11',
  dhcp: DhcpMode.static,
  ip: '10.1.2.3',
  netmask: '255.255.255.0',
  gateway: '10.1.2.1',
  autoDNS: AutoDnsMode.no,
  dns: ['9.9.9.9', ''],
};
const answer = (infos: readonly (typeof PORT)[]) => ({ code: 0, message: '', data: { ethernet: { infos } } });

test('after a change the form goes on from the new settings, however late they are read back', async () => {
  // The queries below look for 'IP Address' and 'Apply', so the kit needs the English messages.
  configureKit({ messages: PAGE_MESSAGES_EN_US });
  const reads: ((reply: object) => void)[] = [];
  const sent: string[] = [];
  request.mockImplementation((name: string, { body }) => {
    // Readings stay open until the test resolves them, while a change is answered at once.
    // reads[0] is thus the first reading, and reads[1] the one that follows the first change.
    if (name === 'GET node/ethernet') return new Promise((resolve) => reads.push(resolve));
    sent.push(body.ethernet.infos[0].ip);
    return Promise.resolve(answer([]));
  });
  const lastOctet = () =>
    screen.getByRole('group', { name: 'IP Address' }).querySelectorAll('input')[3] ?? expect.unreachable();
  const type = (value: string) => fireEvent.change(lastOctet(), { target: { value } });
  const apply = () => act(async () => void fireEvent.click(screen.getByRole('button', { name: 'Apply' })));

  render(<DeskNetwork desk={DESK} obstacle={undefined} />);
  await act(async () => reads[0]?.(answer([PORT])));
  type('9');
  await apply();

  // The operator goes back to the former address before the desk has told the new one.
  type('3');
  // The late answer still carries the 9 that was applied. It must not replace the 3 that has been
  // typed since.
  await act(async () => reads[1]?.(answer([{ ...PORT, ip: '10.1.2.9' }])));
  expect(lastOctet().value).toBe('3');
  await apply();
  expect(sent).toEqual(['10.1.2.9', '10.1.2.3']);
});

test('a new address counts as taken when the desk answers only there', async () => {
  configureKit({ messages: PAGE_MESSAGES_EN_US });
  let stored = PORT;
  request.mockImplementation(async (name: string, { body }) => {
    if (name === 'GET node/ethernet') return answer([stored]);
    // The desk takes the settings but its answer gets lost, so only the reading that follows can
    // tell that the change has worked.
    stored = { ...PORT, ...body.ethernet.infos[0] };
    return unansweredReply();
  });
  const told: string[] = [];
  // subscribe returns the function that ends the subscription, and onTestFinished calls it even
  // when the test fails.
  onTestFinished(toastStore.subscribe(({ newest }) => newest && told.push(newest.text)));
  await act(async () => void render(<DeskNetwork desk={DESK} obstacle={undefined} />));
  const octets = screen.getByRole('group', { name: 'IP Address' }).querySelectorAll('input');
  fireEvent.change(octets[3] ?? expect.unreachable(), { target: { value: '9' } });
  await act(async () => void fireEvent.click(screen.getByRole('button', { name: 'Apply' })));
  expect([told, screen.queryByRole('alert')]).toEqual([[PAGE_MESSAGES_EN_US['device-info-network-successMsg']], null]);
});
