// Makes the rows of the screen list panel.
import { getDeviceModelDisplayName } from '../../api/stores/deviceModelName';
import { ModelId } from '../../foundation/enums/device';
import { OnOff, ScreenCombinationType, ScreenType } from '../../foundation/enums/screen';
import type { DeviceRecord } from '../../foundation/types/device';
import type {
  ListMark,
  ScreenDeviceItem,
  ScreenListItem,
  ScreenRecord,
  SuperScreenMember,
} from '../../foundation/types/screenRecord';
import type { LedScreenShare } from '../../foundation/types/topology';
import { toOnOff } from '../../foundation/utils/toOnOff';
import { findObstacle } from '../capabilities/obstacles';
import { isCustomScreenDeleteSupported } from '../capabilities/screenFeatures';
import type { Description } from '../utils/xml/readers';
import { isOnAny } from './commonState';

/** A device in a row of the list. */
export interface ListedDevice {
  sn: string;
  data: DeviceRecord;
  description: Description;
  /** Whether another controller occupies the device. */
  isHeld: boolean;
  /** The progress of an upgrade or inspection, in per cent. */
  progress: number;
}

export interface ListSelection {
  selectedId: string;
  selectedDevice: readonly string[];
}

const LOCK_MARK: ListMark = { key: 'lock-icon', icon: 'icon-suoding', type: 'icon' };

export function toScreenListItem(
  screen: ScreenRecord,
  devices: readonly ListedDevice[],
  ledScreenList: readonly LedScreenShare[],
  isChanging: boolean,
): ScreenListItem {
  return {
    id: screen.guid,
    name: screen.name,
    type: screen.type,
    state: isChanging ? 1 : 0,
    createTime: screen.createTime,
    keyPosition: screen.keyPosition ?? [],
    isSuperScreen: screen.isSuperScreen,
    ...getScreenEditRights(screen, devices, ledScreenList),
    deviceList: toScreenDeviceItems(screen, devices),
    normalScreenList: getSuperScreenNormalScreens(screen, devices),
    appender: [],
    haveAbnormalInterface: (screen.normalScreenList ?? [screen]).some((part) => lacksOutput(part, ledScreenList)),
    threeDEnable: toOnOff(isOnAny(screen, ({ threeD }) => threeD?.threeDEnable)),
    audioEnable: toOnOff(isOnAny(screen, ({ audioEnable }) => audioEnable)),
    view: true,
  };
}

/**
 * Gives the selection that is left after the list has changed. It names a screen that exists, and only devices of that
 * screen.
 */
export function settleListSelection(screens: readonly ScreenRecord[], wish: ListSelection): ListSelection {
  const { selectedId, selectedDevice } = wish;
  const kept = screens.find(({ guid }) => guid === selectedId);
  if (kept) return { selectedId, selectedDevice: selectedDevice.filter((sn) => kept.snList.includes(sn)) };
  const next = screens.find(({ sn }) => sn === selectedDevice[0]) ?? screens[0];
  return { selectedId: next?.guid ?? '', selectedDevice: next?.snList.slice(0, 1) ?? [] };
}

export function getScreenEditRights(
  screen: ScreenRecord,
  devices: readonly ListedDevice[],
  ledScreenList: readonly LedScreenShare[],
) {
  const { type, snList } = screen;
  const [sn = ''] = snList;
  const description = devices.find((device) => device.sn === sn)?.description;
  const isOwnMaking =
    type === ScreenType.AUX ? isCustomScreenDeleteSupported(sn, type, description) : spansDevices(screen);
  // A screen without outputs or cabinets counts as empty and can be deleted. Otherwise a screen that was made by
  // mistake could never be removed.
  const isOfConnectors = type === ScreenType.normal || type === ScreenType.AUX;
  const isEmpty =
    type === ScreenType.null ||
    (isOfConnectors && screen.mosaic.outputs.length === 0) ||
    (type === ScreenType.LED && isWithoutCabinets(screen, ledScreenList));
  const isDeletable = screen.isSuperScreen || isEmpty || isOwnMaking;
  return { allowEdit: false, allowDelete: isDeletable && isFree(screen) };
}

/** Gives the operator's rights on the pages of LED screens. Only a device with a sender card can edit there. */
export function getLedScreenEditRights(screen: ScreenRecord, hasSenderCard: boolean) {
  const isJoined = screen.isSuperScreen || (spansDevices(screen) && screen.type === ScreenType.LED);
  return {
    allowEdit: isJoined && hasSenderCard && isFree(screen),
    allowDelete: (isJoined || screen.type === ScreenType.null) && isFree(screen),
  };
}

const isFree = ({ deviceList }: ScreenRecord) =>
  !findObstacle(
    'layout',
    deviceList.map(({ deviceStatus: status, isOffline }) => ({ status, online: isOffline ? 0 : 1 })),
  );

/** Whether a screen is known to have no cabinets. This is false while its canvases have not been read. */
function isWithoutCabinets({ guid }: ScreenRecord, ledScreenList: readonly LedScreenShare[]): boolean {
  const shares = ledScreenList.filter((share) => share.guid === guid);
  const hasNone = ({ canvasInfoList }: LedScreenShare) =>
    canvasInfoList.every(({ topologyList }) => topologyList.length === 0);
  return shares.length > 0 && shares.every(hasNone);
}

/** Whether a screen was made to lie on several devices. */
export const spansDevices = (screen: ScreenRecord) =>
  isOnAny(screen, ({ combinationType }) => combinationType === ScreenCombinationType.MultipleDevices);

const devicesOf = ({ snList }: ScreenRecord, devices: readonly ListedDevice[]) =>
  devices.filter(({ sn }) => snList.includes(sn));

const nameDevice = ({ ip, sn, deviceName, mode }: DeviceRecord) => ({
  ip,
  sn,
  name: deviceName,
  workMode: mode?.workMode || (-1 as const),
});

const toScreenDeviceItems = (screen: ScreenRecord, devices: readonly ListedDevice[]): ScreenDeviceItem[] =>
  devicesOf(screen, devices).map(({ data, isHeld, progress }) => ({
    ...nameDevice(data),
    deviceModelName: getDeviceModelDisplayName(data),
    online: data.online,
    layerMode: data.layerMode,
    deviceType: data.type,
    deviceStatus: data.status,
    outputListLength: screen.mosaic.outputs.filter(({ sn }) => sn === data.sn).length,
    progress,
    appender: isHeld ? [LOCK_MARK] : [],
  }));

const getSuperScreenNormalScreens = (screen: ScreenRecord, devices: readonly ListedDevice[]): SuperScreenMember[] =>
  (screen.normalScreenList ?? []).map((member) => ({
    ...member,
    deviceList: devicesOf(member, devices).map(({ data }) => ({
      ...nameDevice(data),
      deviceTypeName: ModelId[data.modelId]?.replaceAll('Pro', ' Pro') ?? 'NA',
    })),
  }));

function lacksOutput({ guid, type, mosaic }: ScreenRecord, ledScreenList: readonly LedScreenShare[]): boolean {
  if (type !== ScreenType.LED) return mosaic.outputs.some(({ interfaceOnline }) => interfaceOnline === OnOff.off);
  return ledScreenList.some((share) => share.guid === guid && share.canvasInfoList.some(({ isOnline }) => !isOnline));
}
