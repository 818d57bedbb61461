import '../../../../tests/support/drawnInProcess';
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { createMemoryRouter, RouterProvider } from 'react-router';
import { afterEach, expect, test, vi } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { useDeviceDataStore } from '../../api/stores/deviceData';
import { DeviceBusinessState } from '../../foundation/enums/device';
import { PageLanguageProvider } from '../../foundation/ui/PageLanguage';
import { AudioMatrixPage } from './AudioMatrixPage';

const A = 'SIM30006A';

// The grid is drawn on a canvas, which is missing here.
vi.mock('./AudioMatrixGrid', () => ({ AudioMatrixGrid: () => null }));

afterEach(cleanup);

test('the question before all channels are separated ends with the project of their device', async () => {
  const { service } = await startLiveConsole();
  useDeviceDataStore.setState({ selectDeviceKey: A });
  const router = createMemoryRouter([{ path: '*', element: <AudioMatrixPage /> }]);
  render(<RouterProvider router={router} />, { wrapper: PageLanguageProvider });
  const clear = () => document.querySelector<HTMLButtonElement>('[data-command=clear-all]');
  await expect.poll(() => clear()?.disabled).toBe(false);
  fireEvent.click(clear() ?? expect.unreachable());
  expect(screen.getByRole('dialog')).toBeTruthy();
  service.cause(A, 'condition', { status: DeviceBusinessState.isApplyRestore });
  await expect.poll(() => screen.queryByRole('dialog')).toBeNull();
});
