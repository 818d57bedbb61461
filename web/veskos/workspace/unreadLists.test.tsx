import '../../../tests/support/drawnInProcess';
import { act, cleanup, render } from '@testing-library/react';
import { createMemoryRouter, RouterProvider } from 'react-router';
import { afterEach, expect, test, vi } from 'vitest';
import { startLiveConsole } from '../../../tests/support/liveConsole';
import { A, MAIN } from '../../../tests/support/showBench';
import { failedReply } from '../api/client/serviceReply';
import { useDeviceListStore } from '../api/stores/deviceListStore';
import { type DeviceReadiness, setDeviceReadiness } from '../api/stores/projectDevices';
import { deviceManager } from '../device/core/DeviceManager';
import { InterfaceCardTab } from '../devices/interfaceCards/InterfaceCard';
import { InterfaceCards } from '../devices/interfaceCards/InterfaceCards';
import { LinkGroupEditor } from '../devices/link/LinkGroupEditor';
import { LinkSourcePanel } from '../devices/link/LinkSourcePanel';
import { CabinetMaintenance } from '../devices/maintain/CabinetMaintenance';
import { MonitorPage } from '../devices/monitor/MonitorPage';
import { RearPanel } from '../devices/rearPanel/RearPanel';
import { PlanEditor } from '../devices/schedule/editor/PlanEditor';
import { newDraft } from '../devices/schedule/editor/planDraft';
import { PlanPage } from '../devices/schedule/PlanPage';
import { UniformControlPage } from '../devices/uniformControl/UniformControlPage';
import { RegionFlag } from '../foundation/enums/deviceData';
import { PlanStrategyKind } from '../foundation/enums/schedule';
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

/** A device that the editor of Link groups cannot offer. */
const unfit = { sn: A, name: '', ip: '', version: '', isOnline: true, disabled: true, modelId: 0, linkCardBoardId: 0 };
const unused = { onClose() {}, onExpand() {}, onBatch() {}, onSelect() {}, onAct() {} };
const relayPlan = { ...newDraft('2030-01-01'), type: PlanStrategyKind.replay };

const {
  osdTemplateList,
  pictureList,
  liveBkgSourceList,
  interfaceList,
  subcardList,
  screenList,
  cabinetList,
  xml,
  multiCardList,
} = DeviceStoreKey;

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
  [
    'This device cannot be linked',
    xml,
    <LinkGroupEditor
      key=""
      {...unused}
      candidates={[unfit]}
      chosen={[]}
      groupName=""
      selection={undefined}
      isNameTaken={() => false}
      onConfirm={async () => undefined}
    />,
  ],
  [
    'No sources',
    interfaceList,
    <LinkSourcePanel
      key=""
      {...unused}
      kind="local"
      entries={[{ sn: A, inputs: [] }]}
      expandedSn={A}
      isBatch={false}
      selected={{}}
    />,
  ],
  [
    'Support after configuring the multifunction card',
    multiCardList,
    <PlanEditor
      key=""
      {...unused}
      initial={relayPlan}
      isNew={false}
      canRepeat={false}
      isHdr={false}
      whole={{ key: '', label: '', sn: A, screenId: 1 }}
      subScreens={[]}
      channels={[]}
      sensors={[]}
      save={async () => undefined}
    />,
  ],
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
  render(<RouterProvider router={router} />, { wrapper: PageLanguageProvider });
  await expect.poll(() => document.body.innerHTML).toContain('Loading...');
  expect(document.body.innerHTML).not.toContain(text);
  const setAll = (readiness: DeviceReadiness) =>
    act(() => {
      for (const sn of snList) setDeviceReadiness(sn, readiness);
    });
  setAll({ stage: 'failed', failure: failedReply('no answer') });
  expect(document.body.innerHTML).toContain('Loading failed');
  expect(document.body.innerHTML).not.toContain(text);
  setAll({ stage: 'ready' });
  expect(document.body.innerHTML).toContain(text);
});
