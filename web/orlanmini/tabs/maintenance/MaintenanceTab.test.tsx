// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { configureKit } from '../../../kit/config/kitSettings';
import { PAGE_MESSAGES_EN_US } from '../../messages/dictionaries';
import type { SmallDesk } from '../../stores/miniPageStore';
import { MaintenanceTab } from './MaintenanceTab';

const choosePackage = async () => ({ path: '/package', version: 'V1.1.0', isOlder: false });
// The inner arrow looks up choosePackage only when it is called. Vitest lifts this mock above the
// constant, so handing the constant over directly would read it before it is set.
vi.mock('../../maintenance/choosePackage', () => ({ choosePackage: () => choosePackage() }));
afterEach(cleanup);

const DESK = { sn: 'DESK', deviceName: 'Desk' } as SmallDesk;

test.each([
  [PAGE_MESSAGES_EN_US['device-upgrade-selectFile'], 'OK'],
  [PAGE_MESSAGES_EN_US['device-info-reset-title'], PAGE_MESSAGES_EN_US['device-info-reset-title']],
])('the question after "%s" cannot be agreed to while another computer keeps the desk busy', async (name, answer) => {
  configureKit({ messages: PAGE_MESSAGES_EN_US });
  const { rerender } = render(<MaintenanceTab desk={DESK} obstacle={undefined} />);
  await act(async () => void fireEvent.click(screen.getByRole('button', { name })));
  // In the reset case the button that opens the question and the one that agrees to it bear the
  // same text. The last match is taken, so that the test holds the button of the question.
  const agree = screen.getAllByRole('button', { name: answer }).at(-1);
  expect(agree).toHaveProperty('disabled', false);
  // Only the obstacle changes, so the question stays open. The same element is checked again,
  // which also requires that it is updated in place.
  rerender(<MaintenanceTab desk={DESK} obstacle="device-is-busy" />);
  expect(agree).toHaveProperty('disabled', true);
});
