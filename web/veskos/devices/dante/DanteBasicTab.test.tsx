/*
 * Draws the basic Dante tab against a simulated device and follows what is typed through the
 * restart dialog to the requests sent. Most cases turn on timing: a refused restart, typing during
 * a request, or a change by another console while the question is open. The ports reach the tab as
 * props, so a test that changes them at the device has to draw the tab again.
 */
import '../../../../tests/support/drawnInProcess';
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { A } from '../../../../tests/support/showBench';
import { postNodeDanteMode } from '../../api/endpoints/nodeCards';
import { findDantePorts } from '../../device/connectors/dantePorts';
import { deviceManager } from '../../device/core/DeviceManager';
import { DanteMode } from '../../foundation/enums/audio';
import { DhcpMode } from '../../foundation/enums/ports';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { LocaleId } from '../../foundation/messages/localeId';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { PageLanguageProvider, setPageLanguage } from '../../foundation/ui/PageLanguage';
import { DanteBasicTab } from './DanteBasicTab';

// Unmounts what a test has drawn, so that searches through the whole document find only the next
// test's dialog.
afterEach(cleanup);

// The first attempt writes the addresses and fails at the restart. The second must send the
// restart alone.
test('a restart that was refused after a reset can be tried again', async () => {
  setPageLanguage(LocaleId.enUS);
  const { service, readSent } = await startLiveConsole();
  // In redundancy mode both ports are in use, which is why the reset sends two address requests.
  await postNodeDanteMode({ interfaceId: 301, danteMode: DanteMode.redundancy }, { sn: A });
  // The mode was set past the tab, so the page has to read both sections again before the tab is
  // drawn.
  await deviceManager.reloadSections(A, [DeviceStoreKey.interfaceList, DeviceStoreKey.danteInfo]);
  service.faults.add({ kind: 'refusal', endpoint: 'PUT node/power', code: ReplyCode.badParameter, times: 1 });
  const { container } = render(<DanteBasicTab sn={A} {...(findDantePorts(A) ?? expect.unreachable())} />, {
    wrapper: PageLanguageProvider,
  });
  fireEvent.click(container.querySelector('[data-command=reset]') ?? expect.unreachable());
  const restart = () => fireEvent.click(screen.getByText('Restart Now'));
  restart();
  // The refusal appears inside the dialog, which stays open for another attempt.
  await expect.poll(() => document.querySelector('[role=dialog] [role=alert]')).not.toBeNull();
  expect(readSent('PUT node/power')).toHaveLength(1);
  restart();
  await expect.poll(() => screen.queryByText('Restart Now')).toBeNull();
  expect(readSent('PUT node/power')).toHaveLength(2);
  // Still the two requests of the first attempt, one for each port.
  expect(readSent('PUT interface/ip')).toHaveLength(2);
});

// The delay keeps the address request open long enough to type 78 after 77 was sent. Clearing the
// typed values on success would lose the 78.
test('what is typed while the device takes other addresses stays', async () => {
  setPageLanguage(LocaleId.enUS);
  const { service, readSent } = await startLiveConsole();
  service.faults.add({ kind: 'delay', endpoint: 'PUT interface/ip', delayMs: 300, times: 1 });
  const { container } = render(<DanteBasicTab sn={A} {...(findDantePorts(A) ?? expect.unreachable())} />, {
    wrapper: PageLanguageProvider,
  });
  // The last number of the address.
  const field =
    container.querySelectorAll<HTMLInputElement>('[data-role] input:not([role=combobox])')[3] ?? expect.unreachable();
  const type = (value: string) => fireEvent.change(field, { target: { value } });
  type('77');
  fireEvent.click(container.querySelector('[data-command=apply]') ?? expect.unreachable());
  fireEvent.click(screen.getByText('Restart Now'));
  // Waiting for the request makes sure that 77 has been sent before the field changes again.
  await expect.poll(() => readSent('PUT interface/ip')).toHaveLength(1);
  type('78');
  await expect.poll(() => readSent('PUT node/power')).toHaveLength(1);
  expect(field.value).toBe('78');
});

// Unmounting drops the component's state, so the 77 in the second drawing can come only from the
// kept draft.
test('a typed address is still there after a look at another tab', async () => {
  setPageLanguage(LocaleId.enUS);
  await startLiveConsole();
  const draw = () =>
    render(<DanteBasicTab sn={A} {...(findDantePorts(A) ?? expect.unreachable())} />, {
      wrapper: PageLanguageProvider,
    });
  const findField = ({ container }: ReturnType<typeof draw>) =>
    container.querySelectorAll<HTMLInputElement>('[data-role] input:not([role=combobox])')[3] ?? expect.unreachable();
  const first = draw();
  fireEvent.change(findField(first), { target: { value: '77' } });
  first.unmount();
  expect(findField(draw()).value).toBe('77');
});

// Only the last number of the address was typed. The gateway has to be taken from the device when
// the restart is agreed to, not when Apply was pressed.
test('a new address leaves the gateway that another console has set before the restart is agreed to', async () => {
  setPageLanguage(LocaleId.enUS);
  const { other, readSent } = await startLiveConsole();
  const draw = () => <DanteBasicTab sn={A} {...(findDantePorts(A) ?? expect.unreachable())} />;
  const { container, rerender } = render(draw(), { wrapper: PageLanguageProvider });
  const field =
    container.querySelectorAll<HTMLInputElement>('[data-role] input:not([role=combobox])')[3] ?? expect.unreachable();
  fireEvent.change(field, { target: { value: '77' } });
  fireEvent.click(container.querySelector('[data-command=apply]') ?? expect.unreachable());
  const readNetwork = () => findDantePorts(A)?.main.netInfo ?? expect.unreachable();
  const { ip, netmask } = readNetwork();
  const gateway = ip.replace(/\d+$/, '254');
  other('PUT interface/ip', { sn: A, body: { interfaceId: 301, dhcp: DhcpMode.static, ip, netmask, gateway } });
  await expect.poll(() => readNetwork().gateway).toBe(gateway);
  // Hands the new gateway to the tab while the question is still open.
  rerender(draw());
  fireEvent.click(screen.getByText('Restart Now'));
  // The list also checks that exactly one request was sent: the typed 77 together with the other
  // console's gateway.
  await expect.poll(() => readSent('PUT interface/ip')).toMatchObject([{ ip: ip.replace(/\d+$/, '77'), gateway }]);
});

// The address is taken from another device, so the refusal comes from the device and not from the
// check of the fields.
test('once a reset has replaced an address that was refused, no address is marked as taken', async () => {
  setPageLanguage(LocaleId.enUS);
  const { service } = await startLiveConsole();
  const { container } = render(<DanteBasicTab sn={A} {...(findDantePorts(A) ?? expect.unreachable())} />, {
    wrapper: PageLanguageProvider,
  });
  const press = (command: string) => {
    fireEvent.click(container.querySelector(`[data-command=${command}]`) ?? expect.unreachable());
    fireEvent.click(screen.getByText('Restart Now'));
  };
  const ports = service.state.devices.SIM30006B?.interfaceList;
  const taken = ports?.find(({ interfaceId }) => interfaceId === 301)?.netInfo?.ip.split('.') ?? [];
  const fields = container.querySelectorAll('[data-role] input:not([role=combobox])');
  // Types the taken address part by part, since each of its four numbers has its own field.
  for (const [part, value] of taken.entries())
    fireEvent.change(fields[part] ?? expect.unreachable(), { target: { value } });
  press('apply');
  await expect.poll(() => container.querySelector('[role=alert]')?.textContent).toContain('must be unique');
  // The dialog closes although the request failed, because the mark at the field tells the reason.
  await expect.poll(() => screen.queryByText('Restart Now')).toBeNull();
  press('reset');
  await expect.poll(() => container.querySelector('[role=alert]')).toBeNull();
});
