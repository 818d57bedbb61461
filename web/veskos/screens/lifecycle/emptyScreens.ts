// An empty screen is known to this page alone. Its first output decides its device and its type.

import { toast } from '../../../kit/toast/toast';
import { tellRefusal } from '../../api/changes/tellRefusal';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { lasting } from '../../api/stores/terms';
import { findScreenByGuid } from '../../device/screenRules/screenLookup';
import type { ScreenType } from '../../foundation/enums/screen';
import { formatMessage } from '../../foundation/messages/lookup';
import { getCurrentProjectId } from '../../foundation/stores/readDeviceSections';
import type { CreationKey, EmptyScreenEntry } from '../../foundation/types/screenRecord';
import { readConnectors } from '../allocation/connectors';
import { dropFromScreenOrder, replaceInScreenOrder } from '../list/screenOrder';
import { selectListedScreen } from '../list/selectListedScreen';
import { useScreenStore } from '../stores/screenStore';
import { buildEmptyScreenEntry } from './buildEmptyScreenEntry';
import { createScreen } from './createScreen';
import { isPlaceholderScreen } from './isPlaceholderScreen';
import { renameScreen } from './renameScreen';
import { sendDeleteScreenCommand } from './screenKeys';
import { defaultScreenName } from './screenNames';

/** The screens that are being created from empty ones, by the guid of the empty screen. @owner request */
const creations = new Map<string, Promise<string | undefined>>();

interface EmptyScreenWish {
  name?: string;
  creationKey?: CreationKey;
}

/** Adds an empty screen. A project has one at most, which moves to another key of the desk when that asks for one. */
export function addEmptyScreen({ name = defaultScreenName('screen'), creationKey }: EmptyScreenWish = {}): void {
  const projectId = getCurrentProjectId();
  const { deviceList } = useDeviceListStore.getState();
  // The connectors of this device are offered first, and not every device has some.
  const device = deviceList.find(({ sn }) => readConnectors(sn).length > 0) ?? deviceList[0];
  if (!projectId || !device) return;
  const { allScreen, emptyScreens, setEmptyScreens } = useScreenStore.getState();
  const existing = allScreen.find(({ guid }) => isPlaceholderScreen(guid));
  if (existing) {
    if (creationKey)
      setEmptyScreens(emptyScreens.map((old) => (old.guid === existing.guid ? onKey(old, creationKey) : old)));
    toast.info(formatMessage({ id: 'screen-empty-add-number-max' }));
    selectListedScreen(existing.guid);
    return;
  }
  // The clocks of the devices may run ahead of ours, and the new screen belongs at the end.
  const createTime = Math.max(Date.now(), ...allScreen.map((screen) => screen.createTime + 1));
  const entry = buildEmptyScreenEntry({ projectId, minIpSn: device.sn, name, createTime, creationKey });
  setEmptyScreens([...emptyScreens.filter((other) => other.projectId !== projectId), entry]);
  selectListedScreen(entry.guid);
}

const onKey = (entry: EmptyScreenEntry, creationKey: CreationKey): EmptyScreenEntry => ({
  ...entry,
  creationKey,
  screenInfo: { ...entry.screenInfo, keyPosition: [creationKey.keyPosition] },
});

/**
 * Makes a true screen of the empty one, which takes its name, its place and its selection. Gives the new guid, once
 * the stores have the screen. Gives nothing when that failed; the operator has then been told.
 */
export function createScreenFromEmpty(guid: string, sn: string, type: ScreenType): Promise<string | undefined> {
  // A second output may be dropped before the first is answered.
  const creation = creations.get(guid) ?? replaceEmptyScreen(guid, sn, type).finally(() => creations.delete(guid));
  creations.set(guid, creation);
  return creation;
}

async function replaceEmptyScreen(emptyGuid: string, sn: string, type: ScreenType): Promise<string | undefined> {
  const entry = findScreenByGuid(emptyGuid, useScreenStore.getState().emptyScreens);
  if (!entry) return undefined;
  const { screenInfo, creationKey } = entry;
  const isOpen = lasting();
  const { guid, failure } = await createScreen({
    kind: 'screen',
    name: screenInfo.name,
    members: [sn],
    type,
    creationKey,
  });
  if (failure) return void tellRefusal(sn, failure);

  const { selectedId, emptyScreens, setEmptyScreens } = useScreenStore.getState();
  // The operator may have moved a screen while both were listed.
  dropFromScreenOrder(guid ? [guid] : [emptyGuid]);
  if (guid) {
    if (selectedId === emptyGuid) useScreenStore.setState({ selectedId: guid, selectedDevice: [sn] });
    replaceInScreenOrder(emptyGuid, guid);
  } else if (isOpen()) {
    // The true screen is there all the same, so a second one must not be made of the empty one.
    toast.warning(formatMessage({ id: 'output-editor-screen-changed' }));
  }
  sendDeleteScreenCommand([emptyGuid]);
  setEmptyScreens(emptyScreens, [emptyGuid]);
  // The operator may have given it another name while it was being made.
  const { name } = findScreenByGuid(emptyGuid, emptyScreens)?.screenInfo ?? screenInfo;
  if (guid && name !== screenInfo.name) await renameScreen(guid, name);
  return guid;
}
