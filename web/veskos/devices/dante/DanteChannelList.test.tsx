import '../../../../tests/support/drawnInProcess';
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { A } from '../../../../tests/support/showBench';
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
