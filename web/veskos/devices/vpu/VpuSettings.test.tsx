/*
 * Checks that a refused read of the loans shows an alert without the form, and that a retry brings
 * the form back.
 */
import '../../../../tests/support/drawnInProcess';
import { cleanup, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { deviceManager } from '../../device/core/DeviceManager';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { VpuSettings } from './VpuSettings';

const A = 'SIM30006A';

afterEach(cleanup);

test('loans that could not be read are not taken for none, and none can be made meanwhile', async () => {
  const { service } = await startLiveConsole();
  // Emptying the section makes the loans unknown, which is not the same as an empty list, and so
  // the component has to fetch them itself.
  deviceManager.updateDeviceStoreByKey(A, DeviceStoreKey.vpu, undefined);
  // The fault is used up by the first read, so the retry below gets a real answer.
  service.faults.add({ kind: 'refusal', endpoint: 'GET node/vpu/resource', code: 77, message: 'no', times: 1 });
  const { container } = render(<VpuSettings sn={A} />);
  const find = (selector: string) => container.querySelector<HTMLElement>(selector);
  await expect.poll(() => find('[role=alert]')?.textContent).toContain('Request refused: no');
  expect(find('form')).toBeNull();
  find('[role=alert] button')?.click();
  await expect.poll(() => find('form')).not.toBeNull();
  expect(find('[role=alert]')).toBeNull();
});
