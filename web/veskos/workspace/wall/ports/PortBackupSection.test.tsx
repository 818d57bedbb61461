// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { putScreenNetportBackup } from '../../../api/endpoints/topology';
import { useDeviceListStore } from '../../../api/stores/deviceListStore';
import { DeviceOnlineState, DeviceType } from '../../../foundation/enums/device';
import { NetPortMode } from '../../../foundation/enums/ports';
import { OnOff } from '../../../foundation/enums/screen';
import { LocaleId } from '../../../foundation/messages/localeId';
import { PageLanguageProvider, setPageLanguage } from '../../../foundation/ui/PageLanguage';
import type { OpenWall } from '../page/useOpenWall';
import { setPortBackup } from './netportBackup';
import { PortBackupSection } from './PortBackupSection';

vi.mock('../../../api/endpoints/topology', async (original) => ({
  ...(await original<object>()),
  putScreenNetportBackup: vi.fn(async () => ({ code: 1, message: 'refused', data: {} })),
}));

// Only the first port stands by, which follows no rule.
const netPortList = [1, 2, 3, 4].map((netportID) => ({
  netportID,
  netportIndex: netportID - 1,
  netPortMode: NetPortMode.physics,
  fiberPortId: 0,
  backupState: netportID === 1 ? OnOff.on : OnOff.off,
}));
const wall = { sn: 'A', shares: [{ netPortList }] } as unknown as OpenWall;

beforeEach(() => {
  setPageLanguage(LocaleId.enUS);
  const deviceList = ['A', 'B'].map((sn) => ({
    sn,
    deviceName: `Wall ${sn}`,
    modelId: 1,
    version: '1',
    type: DeviceType.controlMerge,
    online: DeviceOnlineState.online,
  }));
  useDeviceListStore.setState({ deviceList } as never);
});

afterEach(cleanup);

test.for([
  ['Port backup', 'Second half backs up the first', { list: expect.objectContaining({ length: 2 }) }],
  ['Partner device', 'Wall B', { dualCard: { enable: OnOff.on, sn: 'B' } }],
  // The partner may have been chosen by another console, of which nothing is known here.
  ['Partner device', 'No backup', { dualCard: { enable: OnOff.off, sn: '' } }],
] as const)('in "%s", "%s" can be chosen and is not shown when it is refused', async ([name, choice, body]) => {
  render(<PortBackupSection wall={wall} />, { wrapper: PageLanguageProvider });
  const field = screen.getByRole('combobox', { name });
  const readShown = () => field.closest('.ant-select')?.textContent;
  const before = readShown();
  fireEvent.mouseDown(field);
  fireEvent.click(await screen.findByTitle(choice));
  await expect.poll(() => putScreenNetportBackup).toHaveBeenLastCalledWith({ sn: 'A', ...body });
  expect([before, readShown()]).toEqual([expect.stringMatching(/./), before]);
});

test('ports that back each other up freely are named by their numbers, and not by their ids', async () => {
  vi.mocked(putScreenNetportBackup).mockResolvedValueOnce({ code: 0, message: '', data: '' } as never);
  await setPortBackup('A', { pairs: [{ masterNetportId: 23, backupNetportId: 21 }] });
  const ports = netPortList.map((port) => ({ ...port, netportID: port.netportID + 20 }));
  const own = { ...wall, shares: [{ netPortList: ports }] } as unknown as OpenWall;
  render(<PortBackupSection wall={own} />, { wrapper: PageLanguageProvider });
  expect(screen.getByRole('combobox', { name: 'Port backup' }).closest('.ant-select')?.textContent).toContain('3-1');
});

test('a partner for dual-card backup is offered only where there can be one', () => {
  const readField = () => {
    cleanup();
    render(<PortBackupSection wall={wall} />, { wrapper: PageLanguageProvider });
    return screen.queryByRole('combobox', { name: 'Partner device' });
  };
  expect(readField()).not.toBeNull();
  useDeviceListStore.setState(({ deviceList }) => ({ deviceList: deviceList.slice(0, 1) }));
  expect(readField()).toBeNull();
});
