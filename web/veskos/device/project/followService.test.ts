import { expect, onTestFinished, test, vi } from 'vitest';
import { startVirtualPage } from '../../../../tests/support/virtual/virtualPage';
import { pass } from '../../../../tests/support/virtual/virtualTime';
import { useProjectDeviceStore } from '../../api/stores/projectDevices';
import { serviceConnectionAtom } from '../../api/stores/serviceConnection';

vi.mock('../../foundation/logging/logger');

const readOpen = () => useProjectDeviceStore.getState().project?.identify;

test.each([
  ['stays open when a service that has restarted lists it late', 4000, 'PRJ1'],
  ['is closed when the service goes on without it', 60_000, undefined],
])('the open project %s', async (_, absentMs, left) => {
  const page = await startVirtualPage();
  onTestFinished(page.stop);
  const { projects } = page.service.state;
  const list = (listed: typeof projects) =>
    page.service.happen(({ state }) => void Object.assign(state, { projects: listed }));
  list([]);
  page.disconnectAll();
  await pass(absentMs);
  list(projects);
  await pass(20_000);
  expect([readOpen(), serviceConnectionAtom.get().state]).toEqual([left, 'connected']);
});
