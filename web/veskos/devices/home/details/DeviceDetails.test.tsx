import '../../../../../tests/support/drawnInProcess';
import { cleanup, fireEvent, render } from '@testing-library/react';
import { MemoryRouter } from 'react-router';
import { afterEach, expect, test } from 'vitest';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { A } from '../../../../../tests/support/showBench';
import { useDeviceDataStore } from '../../../api/stores/deviceData';
import { ROUTES } from '../../../foundation/config/routes';
import { DeviceBusinessState } from '../../../foundation/enums/device';
import { LocaleId } from '../../../foundation/messages/localeId';
import { PageLanguageProvider, setPageLanguage } from '../../../foundation/ui/PageLanguage';
import { DeviceDetails } from './DeviceDetails';

afterEach(cleanup);

test('a question about a device is withdrawn when a backup replaces all that it holds', async () => {
  const { service } = await startLiveConsole();
  await setPageLanguage(LocaleId.enUS);
  useDeviceDataStore.setState({ selectDeviceKey: A });
  const { container, findByRole, queryByRole } = render(
    <MemoryRouter initialEntries={[`${ROUTES.device}/general`]}>
      <PageLanguageProvider>
        <DeviceDetails />
      </PageLanguageProvider>
    </MemoryRouter>,
  );
  fireEvent.click(container.querySelector('[data-command=reboot]') ?? expect.unreachable());
  await findByRole('dialog');
  service.cause(A, 'condition', { status: DeviceBusinessState.isApplyRestore });
  await expect.poll(() => queryByRole('dialog')).toBeNull();
});
