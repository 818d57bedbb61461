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

test('a card says when the rate is not known, and names the slot of an output also where that is its name', async () => {
  const { service } = await startLiveConsole();
  await showPageLanguage(LocaleId.enUS);
  const read = (tab: InterfaceCardTab, id: number) => {
    const { container } = render(<InterfaceCards sn={A} tab={tab} />, { wrapper: PageLanguageProvider });
    const lines = container.querySelector(`[data-interface="${id}"]`)?.children ?? [];
    return [...lines].slice(2).map(({ textContent }) => textContent);
  };
  service.cause(A, 'signal', { interfaceId: 1, signal: 'none' });
  await expect.poll(() => read(InterfaceCardTab.Input, 1)[0]).toBe('--');
  const output = readDeviceInterfaceList(A).find(({ general }) => /^OUT \d+-\d+$/.test(general.name));
  expect(read(InterfaceCardTab.Output, output?.interfaceId ?? 0)[1]).toBe(output?.general.name);
});
