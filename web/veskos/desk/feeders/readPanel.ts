// Reads the page's stores in the form of the desk's records.

import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { listSourceTabs } from '../../device/sources/sourceTabs';
import { OnOff, ScreenType } from '../../foundation/enums/screen';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import {
  readDeviceBaseInfo,
  readDeviceInterfaceList,
  readDeviceLayerList,
  readDeviceXml,
} from '../../foundation/stores/readDeviceSections';
import type { PanelLayerRecord } from '../../foundation/types/businessSnapshot';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { useEditorStore } from '../../layers/layerEditorStore';
import { getFadeTimeMs } from '../../scenes/switching/holdScreens';
import { isPlaceholderScreen } from '../../screens/lifecycle/isPlaceholderScreen';
import { useScreenStore } from '../../screens/stores/screenStore';
import { getLayerKey, toPanelLayerRecords } from '../../sync/payload/layerRecords';
import type { DeskScreen } from '../../worker/modelTypes';
import { toDeskShare } from '../../worker/screenReports';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { listKeySources } from './panelSources';

/**
 * Lists the screens for the keys. While an empty screen becomes a true one, both are there for a moment, with one name
 * and one key. Then only one is listed.
 */
export function listPanelScreens(): ScreenRecord[] {
  const { allScreen } = useScreenStore.getState();
  const empty = allScreen.find(({ guid }) => isPlaceholderScreen(guid));
  const isReplaced = allScreen.some(
    (screen) => screen !== empty && !screen.isSuperScreen && screen.name === empty?.name,
  );
  return allScreen.filter((screen) => screen !== empty || !isReplaced);
}

/**
 * The reduced screens, each with the description of its device that counted for it. Records keep their identity until
 * they change, so most are neither reduced nor compared again.
 */
const deskScreens = new WeakMap<ScreenRecord, { description: unknown; reduced: DeskScreen }>();

/** Lists the screens with the data that keys need. */
export const readPanelScreens = (): DeskScreen[] => listPanelScreens().map(toDeskScreen);

function toDeskScreen(screen: ScreenRecord): DeskScreen {
  const { guid, name, type, isSuperScreen, enable, createTime, screenId, deviceList } = screen;
  const description = readDeviceXml(screen.sn);
  const known = deskScreens.get(screen);
  if (known && known.description === description) return known.reduced;
  const reduced = {
    guid,
    name,
    isSuperScreen,
    enable,
    ...(isSuperScreen
      ? { type: ScreenType.superScreen, screenId: -1, snList: [], createTime: 0 }
      : { type, screenId, snList: deviceList.map(({ sn }) => sn).sort(), createTime }),
    fadeTimeMs: getFadeTimeMs(screen),
    deviceList: deviceList.map(toDeskShare),
    memberGuids: (screen.normalScreenList ?? []).map((member) => member.guid),
    hasOutputs: screen.mosaic.outputs.length > 0,
  };
  deskScreens.set(screen, { description, reduced });
  return reduced;
}

export function readPanelLayers(): PanelLayerRecord[] {
  const selected = new Set(useEditorStore.getState().selectedLayerIdData.map(getLayerKey));
  return useDeviceListStore
    .getState()
    .deviceList.flatMap(({ sn }) =>
      toPanelLayerRecords(sn, readDeviceLayerList(sn), readDeviceInterfaceList(sn), selected),
    )
    .sort((a, b) => (a.serial ?? 0) - (b.serial ?? 0));
}

/** The sections of a device that the keys show. */
export const LISTS_ON_KEYS = [DeviceStoreKey.screenList, DeviceStoreKey.layerList, DeviceStoreKey.presetList];

/** Finds whose sources the keys show: a device of the activated screen, and a tab that this device has. */
export function findPanelSources() {
  const { activatedScreen, screenListModel } = useEditorStore.getState();
  const shares = screenListModel.find(({ guid }) => guid === activatedScreen?.guid)?.deviceList ?? [];
  const snList = [...new Set(shares.map(({ sn }) => sn))];
  const { selectPanelDeviceSn, signalType: wantedTab } = useConsoleConfigStore.getState();
  const device = readDeviceBaseInfo(snList.find((sn) => sn === selectPanelDeviceSn) ?? snList[0] ?? '');
  const tabs = device ? listSourceTabs(device) : [];
  return { snList, device, tabs, signalType: tabs.find((tab) => tab === wantedTab) ?? tabs[0] ?? wantedTab };
}

export function readPanelSources() {
  const { device, signalType } = findPanelSources();
  if (!device) return { signalType, sourceList: [] };
  const selectDevice = { sn: device.sn, name: device.deviceName, ip: device.ip, selected: OnOff.off, index: [] };
  return { selectDevice, signalType, sourceList: listKeySources(device, signalType) };
}
