/*
 * Runs applyOptPortNetwork for interface 6 of a simulated box and judges each attempt by its
 * returned boolean, the last toast, the reset callback and the netInfo that the box then holds.
 * The attempts of the first test share one device, one queued fault and one reset mock, so their
 * order matters. The second test lets another console change the gateway while the on-air question
 * is open, and checks whose gateway survives.
 */
import { expect, test, vi } from 'vitest';
import { startLiveReports } from '../../../../tests/support/liveReports';
import { DYNAMIC_NETWORK_DEFAULT, OPT_NETWORK_DEFAULTS, toPortNetwork } from '../../device/network/portNetwork';
import { findInterface } from '../../device/timing/connectorLabel';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { mayReplacePicture } from '../sources/inputsOnAir';
import { applyOptPortNetwork } from './optPortNetwork';

vi.mock('../../foundation/logging/logger');
vi.mock('../sources/inputsOnAir', () => ({ mayReplacePicture: vi.fn(async () => true) }));

const [BOX, OTHER_BOX] = ['SIM25116A', 'SIM25116B'];
const CONFLICT = 'IP addresses conflict and setting failed.';

test('an address that is taken is refused, by the form for the other port and by the device for all others', async () => {
  const { device, toasts, service } = await startLiveReports();
  const read = (interfaceId: number) => ({ ...(findInterface(BOX, interfaceId) ?? expect.unreachable()), sn: BOX });
  const held = () => device(BOX).interfaceList.find(({ interfaceId }) => interfaceId === 6)?.netInfo;
  const reset = vi.fn();
  // Both ports are read again on each call, so an attempt starts from what the page knows by then.
  // No opened addresses are passed, so every field is sent as it stands.
  const apply = (part: Partial<typeof DYNAMIC_NETWORK_DEFAULT>) =>
    applyOptPortNetwork({ port: read(6), other: read(5) }, { ...OPT_NETWORK_DEFAULTS[1], ...part }, reset);
  const before = held();

  // With the address of the port behind it, the device would take this port for one of another card.
  service.faults.add({ kind: 'refusal', code: ReplyCode.busy, endpoint: 'PUT interface/ip', times: 1 });
  // The spaces are trimmed before the comparison, so the padded address still equals that of
  // interface 5.
  expect(await apply({ ip: ` ${read(5).netInfo?.ip} ` })).toBe(false);
  expect(toasts.at(-1)).toBe(CONFLICT);
  expect(reset).not.toHaveBeenCalled();
  // The page refused that address by itself. The fault is left for the next request, whose refusal leaves the form as
  // it was typed.
  expect(await apply({ ip: '192.168.50.200' })).toBe(false);
  expect(toasts.at(-1)).not.toBe(CONFLICT);
  expect(reset).not.toHaveBeenCalled();

  const taken = device(OTHER_BOX).interfaceList.find(({ interfaceId }) => interfaceId === 5)?.netInfo?.ip;
  expect(await apply({ ip: taken })).toBe(false);
  expect(toasts.at(-1)).toBe(CONFLICT);
  // The mock is never cleared, so one call in total means that of the three refusals only the
  // address found occupied by the device has reset the form.
  expect(reset).toHaveBeenCalledOnce();
  expect(held()).toEqual(before);

  // The audience sees the input, and the operator says no.
  vi.mocked(mayReplacePicture).mockResolvedValueOnce(false);
  // The refusal holds for one call. The next attempt gets the mock's usual true, and the same
  // address goes through.
  expect(await apply({ ip: '192.168.50.200' })).toBe(false);
  expect(held()).toEqual(before);

  expect(await apply({ ip: '192.168.50.200' })).toBe(true);
  expect(held()).toMatchObject({ dhcp: 0, ip: '192.168.50.200' });
  expect(await apply(DYNAMIC_NETWORK_DEFAULT)).toBe(true);
  expect(held()?.dhcp).toBe(1);
});

test.each([
  ['what was typed leaves the gateway', true],
  ['a reset replaces the gateway', false],
])('%s that another console sets during the question', async (_, isTyped) => {
  const { other } = await startLiveReports();
  const read = () => ({ ...(findInterface(BOX, 6) ?? expect.unreachable()), sn: BOX });
  const port = read();
  const opened = toPortNetwork(port) ?? expect.unreachable();
  const theirs = { ...opened, gateway: opened.ip.replace(/\d+$/, '254') };
  // The answer is held back until the store shows the other console's gateway, because
  // applyOptPortNetwork reads the newest addresses right after it.
  vi.mocked(mayReplacePicture).mockImplementationOnce(async () => {
    other('PUT interface/ip', { sn: BOX, body: { interfaceId: 6, ...theirs } });
    await expect.poll(() => read().netInfo).toMatchObject(theirs);
    return true;
  });
  const wanted = { ...opened, ip: opened.ip.replace(/\d+$/, '200') };
  await applyOptPortNetwork({ port, other: undefined }, wanted, vi.fn(), isTyped ? opened : undefined);
  // With opened given, the gateway equals what the form started from, counts as untouched and is
  // taken from the newest record. Without it, wanted is sent whole and the old gateway returns.
  expect(read().netInfo).toMatchObject({ ...wanted, gateway: (isTyped ? theirs : opened).gateway });
});
