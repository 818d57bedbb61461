import '../../../tests/support/drawnInProcess';
import { act, cleanup, render } from '@testing-library/react';
import { createMemoryRouter, RouterProvider } from 'react-router';
import { afterEach, expect, test, vi } from 'vitest';
import { startLiveConsole } from '../../../tests/support/liveConsole';
import { A, MAIN } from '../../../tests/support/showBench';
import { useDeviceListStore } from '../api/stores/deviceListStore';
import { setDeviceReadiness } from '../api/stores/projectDevices';
import { deviceManager } from '../device/core/DeviceManager';
import { InterfaceCardTab } from '../devices/interfaceCards/InterfaceCard';
import { InterfaceCards } from '../devices/interfaceCards/InterfaceCards';
import { CabinetMaintenance } from '../devices/maintain/CabinetMaintenance';
import { MonitorPage } from '../devices/monitor/MonitorPage';
import { RearPanel } from '../devices/rearPanel/RearPanel';
import { PlanPage } from '../devices/schedule/PlanPage';
import { UniformControlPage } from '../devices/uniformControl/UniformControlPage';
import { RegionFlag } from '../foundation/enums/deviceData';
import { LayerSourceTabLabel } from '../foundation/enums/source';
import { LocaleId } from '../foundation/messages/localeId';
import { DeviceStoreKey } from '../foundation/stores/deviceStoreKey';
import { PageLanguageProvider, setPageLanguage } from '../foundation/ui/PageLanguage';
import { activateScreen } from '../layers/actions/activateScreen';
import { MultiviewerPage } from './multiviewer/MultiviewerPage';
import { DeviceGallery } from './sources/gallery/DeviceGallery';
import { InputSourceWithGroup } from './sources/InputSourceWithGroup';
import { LiveBkgListPanel } from './sources/liveBkg/LiveBkgListPanel';
import { OsdPresetPanel } from './sources/osd/OsdPresetPanel';
import { LedWallPage } from './wall/page/LedWallPage';

// What the page of plans has that asks for a whole browser: the library of its charts, and a clock in a thread of its own.
vi.mock('../devices/schedule/log/PlanHistory', () => ({ PlanHistory: () => null }));
vi.mock('../devices/schedule/startSchedule', async (original) => ({
  ...(await original<object>()),
  refreshLightSensors: () => () => {},
}));

afterEach(cleanup);

const { osdTemplateList, pictureList, liveBkgSourceList, interfaceList, subcardList, screenList, cabinetList, xml } =
  DeviceStoreKey;

test.each([
  ['No OSD presets', osdTemplateList, <OsdPresetPanel key="" snList={[A]} search="" />],
  ['No images yet', pictureList, <DeviceGallery key="" sn={A} search="" tab={LayerSourceTabLabel.Bkg} />],
  ['No valid Live BKG', liveBkgSourceList, <LiveBkgListPanel key="" search="" />],
  ['No input sources available', interfaceList, <InputSourceWithGroup key="" snList={[A]} search="" />],
  ['The multiviewer card is offline', subcardList, <MultiviewerPage key="" />],
  ['No multiviewer connectors', screenList, <MultiviewerPage key="" />],
  ['Choose an LED screen', screenList, <LedWallPage key="" />],
  ['No screens to monitor', screenList, <MonitorPage key="" />],
  ['No LED screen to schedule', screenList, <PlanPage key="" />],
  ['No cabinets found', cabinetList, <CabinetMaintenance key="" />],
  ['No device in this project supports uniform control', xml, <UniformControlPage key="" />],
  ['This device reports no cards', subcardList, <RearPanel key="" sn={A} />],
  ['This device has no connectors', interfaceList, <InterfaceCards key="" sn={A} tab={InterfaceCardTab.Input} />],
])('"%s" is said only once the devices have been read', async (text, section, view) => {
  await startLiveConsole();
  await setPageLanguage(LocaleId.enUS);
  activateScreen({ guid: MAIN, sceneType: RegionFlag.PVW });
  const snList = useDeviceListStore.getState().deviceList.map(({ sn }) => sn);
  for (const sn of snList) {
    setDeviceReadiness(sn, { stage: 'loading', percent: 20 });
    deviceManager.updateDeviceStoreByKey(sn, section, undefined);
  }
  const router = createMemoryRouter([{ path: '*', element: view }]);
  const { container } = render(<RouterProvider router={router} />, { wrapper: PageLanguageProvider });
  await expect.poll(() => container.textContent).toContain('Loading...');
  expect(container.textContent).not.toContain(text);
  act(() => {
    for (const sn of snList) setDeviceReadiness(sn, { stage: 'ready' });
  });
  expect(container.textContent).toContain(text);
});
