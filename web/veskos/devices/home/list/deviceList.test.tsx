// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, renderHook } from '@testing-library/react';
import { Profiler } from 'react';
import { MemoryRouter, useLocation } from 'react-router';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { setDeviceReadiness } from '../../../api/stores/projectDevices';
import { serviceConnectionAtom } from '../../../api/stores/serviceConnection';
import { onLogExportProgressPush } from '../../../api/stores/taskProgress';
import { deviceManager } from '../../../device/core/DeviceManager';
import { DeviceXmlConsumeReader } from '../../../device/utils/xml/readers';
import { DeviceBusinessState, ModelId } from '../../../foundation/enums/device';
import { LogExportStatus } from '../../../foundation/enums/tasks';
import { GlobalInstances } from '../../../foundation/instances/globalInstances';
import { LocaleId } from '../../../foundation/messages/localeId';
import type { DeviceState } from '../../../foundation/stores/deviceSections';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import type { DeviceRecord } from '../../../foundation/types/device';
import { PageLanguageProvider, setPageLanguage } from '../../../foundation/ui/PageLanguage';
import { DeviceListItem } from './DeviceListItem';
import { listDeviceBadges } from './deviceBadges';
import { useDeviceCommands } from './useDeviceCommands';

afterEach(cleanup);

const offering = (feature: string) =>
  new DeviceXmlConsumeReader({ 'deviceconfig/device/feature.xml': { Device: { [feature]: { Support: 1 } } } });

const PAIR = { master: { sn: 'A' }, slave: [{ sn: 'B' }] };

test.for<[string, object, string]>([
  ['a beacon', { baseInfo: { deviceBeacon: 1 }, xml: offering('DeviceBeacon') }, 'location'],
  ['a beacon that is not offered', { baseInfo: { deviceBeacon: 1 }, xml: offering('InterfaceLocation') }, ''],
  ['no description', { baseInfo: { location: 1 } }, ''],
  ['frozen in standby', { baseInfo: { status: DeviceBusinessState.isStandby, freeze: 1 } }, 'freeze warning'],
  ['screens that say it', { screenList: [{ freeze: 1 }, { ftb: { enable: 1 } }] }, 'freeze black'],
  ['another holder', { baseInfo: { mapping: 1 }, deviceOccupyStatus: { status: 1 } }, 'mapping lock-icon'],
  ['a pulled card', { subcardList: [{ modelId: 30977, online: 0 }] }, 'triangle-warning'],
  ['an empty slot', { subcardList: [{ modelId: -1, online: 0 }] }, ''],
  ['a failed check', { selfCheckInfo: { parts: [{ section: [{ state: 1 }] }] } }, 'triangle-warning'],
  ['the main device of a pair', { baseInfo: { sn: 'A', online: 1, deviceBackup: PAIR } }, 'primary'],
  ['the device that takes over', { baseInfo: { sn: 'B', online: 1, deviceBackup: PAIR } }, 'backup'],
  ['a pair of which the device is off', { baseInfo: { sn: 'B', online: 0, deviceBackup: PAIR } }, ''],
  [
    'a device without a pair',
    { baseInfo: { sn: 'A', online: 1, deviceBackup: { master: { sn: '' }, slave: [] } } },
    '',
  ],
])('badges: %s', ([, device, icons]) => {
  const shown = listDeviceBadges(device as DeviceState).map(({ icon }) => icon.replace('deviceList-', ''));
  expect(shown.join(' ')).toBe(icons);
});

const store = (sn: string, fields: Partial<DeviceRecord>) => {
  const record = { sn, ip: '10.0.0.1', modelId: ModelId.Fyrn3, online: 1, status: 1, ...fields } as DeviceRecord;
  deviceManager.registerDevice(sn);
  deviceManager.updateDeviceStoreByKey(sn, DeviceStoreKey.baseInfo, record);
};

beforeEach(() => {
  GlobalInstances.getInstance().setDeviceManager(deviceManager);
  serviceConnectionAtom.set({ state: 'connected' });
});

test('a device that writes its logs says how far it is, and leads to the page that follows it', async () => {
  await setPageLanguage(LocaleId.enUS);
  setDeviceReadiness('A', { stage: 'ready' });
  store('A', { status: DeviceBusinessState.isInTheCompressedLog, subStatus: [] });
  onLogExportProgressPush({
    protocolHeader: { sn: 'A' },
    protocolData: { nodeId: 1, progress: 40, status: LogExportStatus.exporting },
  });
  const Path = () => useLocation().pathname;
  const { getByText, getByRole } = render(
    <MemoryRouter>
      <PageLanguageProvider>
        <DeviceListItem sn="A" />
        <Path />
      </PageLanguageProvider>
    </MemoryRouter>,
  );
  expect(getByText('40 %')).toBeDefined();
  fireEvent.click(getByRole('button', { name: 'View Details' }));
  expect(getByText('/device-upgrade')).toBeDefined();
});

test.each([
  [DeviceBusinessState.isTake, ''],
  [DeviceBusinessState.isInTheCompressedLog, ''],
  [DeviceBusinessState.underUpgrade, 'renameDevice'],
])('a device in state %i has these commands barred: %s', async (status, barred) => {
  await setPageLanguage(LocaleId.enUS);
  store('A', { status, subStatus: [] });
  const { result } = renderHook(() => useDeviceCommands('A'), { wrapper: PageLanguageProvider });
  expect(result.current.flatMap(({ key, obstacle }) => (obstacle ? key : [])).join()).toBe(barred);
});

test('a row is drawn again for what it shows of its own device, and for nothing else', () => {
  store('A', { deviceName: 'Left' });
  const onRender = vi.fn();
  const { container } = render(
    <Profiler id="row" onRender={onRender}>
      <DeviceListItem sn="A" />
    </Profiler>,
  );

  onRender.mockClear();
  act(() => {
    store('B', { deviceName: 'Right' });
    setDeviceReadiness('B', { stage: 'loading', percent: 5 });
    deviceManager.updateDeviceStoreByKey('A', DeviceStoreKey.layerList, []);
  });
  expect(onRender).not.toHaveBeenCalled();

  act(() => store('A', { deviceName: 'Centre' }));
  expect(container.textContent).toContain('Centre');
});
