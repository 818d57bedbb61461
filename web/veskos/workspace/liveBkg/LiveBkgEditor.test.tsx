import '../../../../tests/support/drawnInProcess';
import { cleanup, render } from '@testing-library/react';
import { createMemoryRouter, RouterProvider } from 'react-router';
import { afterEach, expect, test } from 'vitest';
import { startLiveLayers } from '../../../../tests/support/liveLayers';
import { A } from '../../../../tests/support/showBench';
import { DeviceBusinessState } from '../../foundation/enums/device';
import { PageLanguageProvider } from '../../foundation/ui/PageLanguage';
import { enterEditLiveBKGMode } from '../../layers/liveBkg/editLiveBkg';
import { isEditingLiveBkg } from '../../layers/liveBkg/liveBkgEditStore';
import { LiveBkgEditor } from './LiveBkgEditor';

afterEach(cleanup);

test('the editor closes when a backup replaces the live backgrounds of the device', async () => {
  const { service } = await startLiveLayers();
  enterEditLiveBKGMode();
  const router = createMemoryRouter([{ path: '*', element: <LiveBkgEditor /> }]);
  render(<RouterProvider router={router} />, { wrapper: PageLanguageProvider });
  expect(isEditingLiveBkg()).toBe(true);
  service.cause(A, 'condition', { status: DeviceBusinessState.isApplyRestore });
  await expect.poll(() => isEditingLiveBkg()).toBe(false);
});
