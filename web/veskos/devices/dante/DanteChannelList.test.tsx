import '../../../../tests/support/drawnInProcess';
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { A } from '../../../../tests/support/showBench';
import { renameDanteChannel } from '../../api/stores/danteChannelLabel';
import { findDantePorts } from '../../device/connectors/dantePorts';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { LocaleId } from '../../foundation/messages/localeId';
import { PageLanguageProvider, setPageLanguage } from '../../foundation/ui/PageLanguage';
import { TransmittedChannels } from './DanteChannelList';

afterEach(cleanup);

test('channels whose feeds could not be read say so, and show them after another try', async () => {
  await setPageLanguage(LocaleId.enUS);
  const { service } = await startLiveConsole();
  const fault = { kind: 'refusal', endpoint: 'GET audio/matrix-detail', code: ReplyCode.badParameter } as const;
  service.faults.add({ ...fault, times: 1 });
  const { main } = findDantePorts(A) ?? expect.unreachable();
  const { container } = render(<TransmittedChannels sn={A} port={main} />, { wrapper: PageLanguageProvider });
  const alert = await screen.findByRole('alert');
  expect(container.querySelector('[data-tone]')).toBeNull();
  fireEvent.click(alert.querySelector('button') ?? expect.unreachable());
  await expect.poll(() => container.querySelector('[data-tone]')).toBeTruthy();
  expect(screen.queryByRole('alert')).toBeNull();
});

test('a channel keeps its newest label, though an earlier one has to be sent again', async () => {
  const { device, service, readSent } = await startLiveConsole();
  const { interfaceId } = findDantePorts(A)?.main ?? expect.unreachable();
  const listChannels = () =>
    device(A).interfaceList.find((port) => port.interfaceId === interfaceId)?.audio?.channelInfo ?? [];
  const [{ channelId } = expect.unreachable()] = listChannels();
  service.faults.add({ kind: 'cutOff', endpoint: 'POST node/dante_channel', times: 1 });
  const list = { get: listChannels, set: () => undefined };
  const name = (label: string) => renameDanteChannel({ sn: A, interfaceId }, list, channelId, label);
  await Promise.all(['Choir', 'Organ'].map(name));
  expect(readSent('POST node/dante_channel')).toHaveLength(3);
  expect(listChannels()[0]?.channelLabel).toBe('Organ');
});
