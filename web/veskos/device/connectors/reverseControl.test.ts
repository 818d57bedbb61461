/*
 * Runs setInterfaceReverseControl on the page and service that connectPage sets up, and compares
 * both its answer and the record that the service then holds.
 */
import { expect, it } from 'vitest';
import { connectPage } from '../../../../tests/support/connectedPage';
import { setInterfaceReverseControl } from './reverseControl';

const DEVICE = { sn: 'SIM30006A' };

it('switches reverse control on by an address and off without one, and tells of a refusal', async () => {
  const { service } = await connectPage();
  const stored = () =>
    service.state.devices.SIM30006A?.interfaceList.find(({ interfaceId }) => interfaceId === 3)?.reverseControl;

  expect(await setInterfaceReverseControl(3, { ip: '10.0.0.5', port: 5900 }, DEVICE)).toBe(true);
  expect(stored()).toEqual({ ip: '10.0.0.5', port: 5900, enable: 1 });
  // With no ip given, the default empty string is stored and enable becomes 0, while the port
  // stays 5900.
  await setInterfaceReverseControl(3, { port: 5900 }, DEVICE);
  expect(stored()).toEqual({ ip: '', port: 5900, enable: 0 });
  expect(await setInterfaceReverseControl(9999, { port: 5900 }, DEVICE)).toBe(false);
});
