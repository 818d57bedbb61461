import '../../../../tests/support/drawnInProcess';
import { cleanup, fireEvent, render } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { A } from '../../../../tests/support/showBench';
import { findInterface } from '../../device/timing/connectorLabel';
import { OnOff } from '../../foundation/enums/screen';
import { LocaleId } from '../../foundation/messages/localeId';
import { PageLanguageProvider, setPageLanguage } from '../../foundation/ui/PageLanguage';
import { AdvancedTab } from './AdvancedTab';

vi.mock('../../foundation/logging/logger');

const INPUT = 3;

afterEach(cleanup);

test('an address for remote control is applied only together with a port', async () => {
  const { device } = await startLiveConsole();
  setPageLanguage(LocaleId.enUS);
  const input = findInterface(A, INPUT) ?? expect.unreachable();
  const record = { ...input, sn: A, reverseControl: { ip: '', port: 0, enable: OnOff.off } };
  const screen = render(<AdvancedTab record={record} />, { wrapper: PageLanguageProvider });
  const apply = () => screen.getByRole('button', { name: 'Apply' });
  const octets = () => screen.getAllByRole('textbox');
  for (const [at, value] of ['10', '0', '0', '5'].entries()) {
    fireEvent.change(octets()[at] ?? expect.unreachable(), { target: { value } });
  }
  await expect.poll(() => octets()[3]).toHaveProperty('value', '5');
  expect(apply()).toHaveProperty('disabled', true);
  const port = screen.getByLabelText('Port');
  fireEvent.change(port, { target: { value: '5900' } });
  fireEvent.blur(port);
  await expect.poll(apply).toHaveProperty('disabled', false);
  fireEvent.click(apply());
  await expect
    .poll(() => device(A).interfaceList.find(({ interfaceId }) => interfaceId === INPUT)?.reverseControl)
    .toEqual({ ip: '10.0.0.5', port: 5900, enable: OnOff.on });
});
