import '../../../../../tests/support/drawnInProcess';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { useDeviceDataStore } from '../../../api/stores/deviceData';
import { DeviceOnlineState } from '../../../foundation/enums/device';
import { LocaleId } from '../../../foundation/messages/localeId';
import type { DeviceRecord } from '../../../foundation/types/device';
import { PageLanguageProvider, setPageLanguage } from '../../../foundation/ui/PageLanguage';
import { BoardTestPage } from './BoardPages';

afterEach(cleanup);

const take = (sn?: string) =>
  useDeviceDataStore.setState({
    deviceDataModel: sn ? ({ sn, online: DeviceOnlineState.online } as DeviceRecord) : undefined,
  });

test('the question whether a device is to get its own program back does not go on with the next one', async () => {
  await setPageLanguage(LocaleId.enUS);
  take('A7');
  const { container } = render(<BoardTestPage />, { wrapper: PageLanguageProvider });
  fireEvent.click(container.querySelector('[data-command=restore-device]') ?? expect.unreachable());
  expect(screen.queryByRole('dialog')).toBeTruthy();
  act(() => take());
  act(() => take('B8'));
  expect(screen.queryByRole('dialog')).toBeNull();
});
