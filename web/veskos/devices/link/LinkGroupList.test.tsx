import '../../../../tests/support/drawnInProcess';
import { cleanup, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { deviceManager } from '../../device/core/DeviceManager';
import { newLinkGroupAtom } from '../../device/link/linkGrouping';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import { LinkGroupList } from './LinkGroupList';

const A = 'SIM30006A';

afterEach(cleanup);

test('a device can be chosen as soon as its description says that it can be linked', async () => {
  await startLiveConsole();
  const description = readDeviceXml(A);
  deviceManager.updateDeviceStoreByKey(A, DeviceStoreKey.xml, undefined);
  newLinkGroupAtom.set([]);
  render(<LinkGroupList editVisible={false} setEditVisible={() => {}} consistencyResult={undefined} />);
  const isOffered = () => !document.querySelector<HTMLInputElement>(`input[value=${A}]`)?.disabled;
  await expect.poll(() => document.querySelector(`input[value=${A}]`)).not.toBeNull();
  expect(isOffered()).toBe(false);
  deviceManager.updateDeviceStoreByKey(A, DeviceStoreKey.xml, description);
  await expect.poll(isOffered).toBe(true);
});
