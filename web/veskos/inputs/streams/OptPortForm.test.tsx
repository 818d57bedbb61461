import '../../../../tests/support/drawnInProcess';
import { cleanup, fireEvent, render } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { DhcpMode, PortRole } from '../../foundation/enums/ports';
import { OptPortForm } from './OptPortForm';
import { applyOptPortNetwork } from './optPortNetwork';

vi.mock('./optPortNetwork');

afterEach(cleanup);

const NETWORK = { dhcp: DhcpMode.static, ip: '10.0.0.5', netmask: '255.255.255.0', gateway: '10.0.0.1' };

test.each([
  ['a new gateway', { gateway: '10.0.0.2' }, ['10.0.0.9', '255.255.255.0', '10.0.0.2']],
  ['addresses from the network', { dhcp: DhcpMode.dynamic, ip: '10.0.7.7' }, ['10.0.7.7', '255.255.255.0', '10.0.0.1']],
])('an address that was typed meets %s from another console', (_, change, shown) => {
  const draw = (netInfo: object) => {
    const port = { sn: 'A', interfaceId: 1, netInfo } as DeviceInterface;
    return <OptPortForm port={port} role={PortRole.main} other={undefined} obstacle={undefined} />;
  };
  const { container, rerender } = render(draw(NETWORK));
  const listParts = () => [...container.querySelectorAll<HTMLInputElement>('input:not([role="combobox"])')];
  const last = listParts()[3] ?? expect.unreachable();
  fireEvent.change(last, { target: { value: '9' } });
  fireEvent.blur(last);
  rerender(draw({ ...NETWORK, ...change }));
  const texts = listParts().map(({ value }) => value);
  expect([0, 4, 8].map((at) => texts.slice(at, at + 4).join('.'))).toEqual(shown);
});

test('Enter sends the address of a port without a gateway, also once another port was shown, and fills that in', async () => {
  const port = { sn: 'A', interfaceId: 2, netInfo: { ...NETWORK, gateway: '' } } as DeviceInterface;
  function open() {
    const form = <OptPortForm port={port} role={PortRole.main} other={undefined} obstacle={undefined} />;
    return render(form).container.querySelectorAll('input:not([role="combobox"])')[3] ?? expect.unreachable();
  }
  fireEvent.change(open(), { target: { value: '9' } });
  cleanup();
  fireEvent.keyDown(open(), { key: 'Enter' });
  const readSent = () => vi.mocked(applyOptPortNetwork).mock.lastCall?.[1];
  await expect.poll(readSent).toEqual({ ...NETWORK, ip: '10.0.0.9' });
});
