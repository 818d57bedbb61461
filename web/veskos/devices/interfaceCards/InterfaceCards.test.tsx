import '../../../../tests/support/drawnInProcess';
import { cleanup, render } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { A, B } from '../../../../tests/support/showBench';
import { isLinked } from '../../device/connectors/inputGroups';
import { LocaleId } from '../../foundation/messages/localeId';
import { readDeviceInterfaceList } from '../../foundation/stores/readDeviceSections';
import { PageLanguageProvider, showPageLanguage } from '../../foundation/ui/PageLanguage';
import { InterfaceCardTab } from './InterfaceCard';
import { InterfaceCards } from './InterfaceCards';

vi.mock('../../inputs/live/SourcePicture', () => ({ SourcePicture: () => 'live' }));

afterEach(cleanup);

test('the card of a shared input follows the signal and the name at the device into which it is plugged', async () => {
  const { service, send } = await startLiveConsole();
  await showPageLanguage(LocaleId.enUS);
  send(A, 'PUT node/link/group', { linkId: 'stage', name: 'Stage', list: [{ sn: A }, { sn: B }] });
  send(B, 'PUT interface/link-share', [{ interfaceId: 6, sn: A }]);
  await expect.poll(() => readDeviceInterfaceList(A).some(isLinked)).toBe(true);
  const id = readDeviceInterfaceList(A).find(isLinked)?.interfaceId;
  const { container } = render(<InterfaceCards sn={A} tab={InterfaceCardTab.Input} />, {
    wrapper: PageLanguageProvider,
  });
  const readCard = () => container.querySelector(`[data-interface="${id}"]`)?.textContent;
  expect(readCard()).toMatch(/^live.*Graphics.*Stage right$/);

  service.cause(B, 'signal', { interfaceId: 6, signal: 'unstable' });
  await expect.poll(readCard).toMatch(/^live.*Unstable/);
  service.cause(B, 'signal', { interfaceId: 6, signal: 'none' });
  send(B, 'PUT interface/general', [{ interfaceId: 6, general: { name: 'Scoreboard' } }]);
  await expect.poll(readCard).toMatch(/Scoreboard/);
  expect(readCard()).not.toMatch(/^live/);
});
