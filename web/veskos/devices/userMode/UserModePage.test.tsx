/*
 * Runs the page against a simulated service and follows two changes that come from outside it: a
 * device becoming ready and a device leaving the project.
 */
import '../../../../tests/support/drawnInProcess';
import { cleanup, fireEvent, render } from '@testing-library/react';
import { MemoryRouter } from 'react-router';
import { afterEach, expect, test } from 'vitest';
import { startLivePage } from '../../../../tests/support/livePage';
import { setDeviceReadiness } from '../../api/stores/projectDevices';
import { removeDevicesFromProject } from '../../device/project/projectActions';
import { UserModePage } from './UserModePage';

const [A, BOX] = ['SIM30006A', 'SIM25116A'];

afterEach(cleanup);

test('a device that has refused to tell its accounts while it was loaded is asked again when it is ready', async () => {
  const { service } = await startLivePage();
  setDeviceReadiness(A, { stage: 'loading', percent: 0 });
  // Both reads are refused, so that neither of them can fill the row.
  for (const endpoint of ['GET node/account', 'GET node/security-info'] as const) {
    service.faults.add({ kind: 'refusal', endpoint, code: 77, message: 'no token' });
  }
  render(<UserModePage />, { wrapper: MemoryRouter });
  const read = () => document.querySelector(`[data-login-control=${A}]`);
  await expect.poll(() => read()?.textContent).toContain('no token');

  // The faults have to go first. The change to ready is what makes the row read again, and a read
  // that was still refused would not be repeated.
  service.faults.clear();
  setDeviceReadiness(A, { stage: 'ready' });
  await expect.poll(() => read()?.textContent).toContain('admin');
  await expect.poll(() => read()?.textContent).not.toContain('no token');
  expect(read()?.querySelector('[role=switch]')?.hasAttribute('disabled')).toBe(false);
});

test('the question for an account closes when its device leaves the project', async () => {
  await startLivePage();
  const { findByRole, queryByRole } = render(<UserModePage />, { wrapper: MemoryRouter });
  // The switch is disabled until the accounts and the login state are known, so a click before
  // that would do nothing.
  const find = () => document.querySelector(`[data-login-control=${BOX}] [role=switch]:not([disabled])`);
  await expect.poll(find).not.toBeNull();
  fireEvent.click(find() ?? expect.unreachable());
  await findByRole('dialog');
  expect(await removeDevicesFromProject([BOX])).toBeUndefined();
  await expect.poll(() => queryByRole('dialog')).toBeNull();
});
