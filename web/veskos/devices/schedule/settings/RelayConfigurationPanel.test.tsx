import '../../../../../tests/support/drawnInProcess';
import { cleanup, fireEvent, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { DeviceBusinessState } from '../../../foundation/enums/device';
import { LocaleId } from '../../../foundation/messages/localeId';
import { PageLanguageProvider, setPageLanguage } from '../../../foundation/ui/PageLanguage';
import type { WallSchedule } from '../useWallSchedule';
import { RelayConfigurationPanel } from './RelayConfigurationPanel';

const BOX = 'SIM25116A';

afterEach(cleanup);

test('a refusal to switch a relay off is told once', async () => {
  const { service, device, toasts } = await startLiveConsole();
  await setPageLanguage(LocaleId.enUS);
  service.faults.add({ kind: 'refusal', code: 8257, endpoint: 'PUT vexhub/relay' });
  const cards = device(BOX).multiCardList.map((card) => ({ ...card, sn: BOX, name: '' }));
  const wall = { cards, relays: [], plans: [], name: 'Foyer' } as unknown as WallSchedule;
  const page = render(<RelayConfigurationPanel wall={wall} />, { wrapper: PageLanguageProvider });
  fireEvent.click(page.getByRole('switch', { name: 'Channel 1', checked: true }));
  fireEvent.click(page.getByRole('button', { name: 'OK' }));
  await expect.poll(() => toasts).toHaveLength(1);
  await expect.poll(() => page.queryByRole('dialog')).toBeNull();
});

test('the question before a power-off ends with the project of its device', async () => {
  const { service, device } = await startLiveConsole();
  await setPageLanguage(LocaleId.enUS);
  const cards = device(BOX).multiCardList.map((card) => ({ ...card, sn: BOX, name: '' }));
  const wall = { cards, relays: [], plans: [], name: 'Foyer' } as unknown as WallSchedule;
  const page = render(<RelayConfigurationPanel wall={wall} />, { wrapper: PageLanguageProvider });
  fireEvent.click(page.getByRole('switch', { name: 'Channel 1', checked: true }));
  expect(page.getByRole('dialog')).toBeTruthy();
  service.cause(BOX, 'condition', { status: DeviceBusinessState.isApplyRestore });
  await expect.poll(() => page.queryByRole('dialog')).toBeNull();
});
