import '../../../../../tests/support/drawnInProcess';
import { cleanup, render, screen } from '@testing-library/react';
import { MemoryRouter } from 'react-router';
import { afterEach, expect, onTestFinished, test } from 'vitest';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { useDeviceMaintainStore } from '../../../api/stores/deviceMaintain';
import { PageLanguageProvider } from '../../../foundation/ui/PageLanguage';
import { DeviceMaintenance } from './DeviceMaintenance';

afterEach(cleanup);

test('a filter for a model whose last device has gone hides no other device', async () => {
  await startLiveConsole();
  useDeviceMaintainStore.setState({ filteredValue: ['Gone'] });
  onTestFinished(() => useDeviceMaintainStore.setState({ filteredValue: [] }));
  render(
    <MemoryRouter>
      <PageLanguageProvider>
        <DeviceMaintenance />
      </PageLanguageProvider>
    </MemoryRouter>,
  );
  // All rows can be ticked at once as soon as there are any.
  await expect.poll(() => screen.queryAllByRole('checkbox')[0]?.hasAttribute('disabled')).toBe(false);
});
