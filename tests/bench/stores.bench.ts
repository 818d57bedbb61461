import { expect, test, vi } from 'vitest';
import { DeviceManagerBase, DeviceStoreKey } from '../../web/veskos/foundation/stores/deviceStores';
import { compare, timeOf } from './measure';

// The logger is silent, because each registration would print a line among the figures.
vi.mock('../../web/veskos/foundation/logging/logger', () => ({ logger: { info() {} } }));

const DEVICES = 200;
const SUBSCRIBERS = 50;

test('stores', async () => {
  const snList = Array.from({ length: DEVICES }, (_, index) => `SN${index}`);
  let calls = 0;
  const callbacks = Array.from({ length: SUBSCRIBERS }, () => (_sn: string, _value: unknown) => void calls++);

  const manager = new DeviceManagerBase();
  for (const sn of snList) manager.registerDevice(sn);
  for (const callback of callbacks)
    manager.subscribeToDeviceStores(DeviceStoreKey.layerList, snList, callback, Symbol());
  const ours = (sn: string) => manager.updateDeviceStoreByKey(sn, DeviceStoreKey.layerList, []);

  const values = new Map<string, unknown>();
  const callbacksBySn = new Map(snList.map((sn) => [sn, [...callbacks]]));
  function bare(sn: string) {
    const value: unknown[] = [];
    values.set(sn, value);
    for (const callback of callbacksBySn.get(sn) ?? []) callback(sn, value);
  }

  const writeAll = (write: (sn: string) => unknown) => async () => {
    calls = 0;
    const ms = await timeOf(async () => snList.forEach(write));
    expect(calls).toBe(DEVICES * SUBSCRIBERS);
    return ms;
  };
  await compare(
    'writing one section of 200 devices with 50 subscribers each, against a plain map with callbacks',
    201,
    writeAll(ours),
    writeAll(bare),
  );
});
