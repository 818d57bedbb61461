// What a screen or a super screen can be made of, and why the rest cannot be chosen.

import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { getDeviceModelDisplayName } from '../../api/stores/deviceModelName';
import { spansDevices } from '../../device/screenRules/screenList';
import { findScreenByGuid } from '../../device/screenRules/screenLookup';
import { hasOutputDeviceModeMismatch } from '../../device/screenRules/screenRecords';
import { describeDeviceObstacle, findDeviceObstacle } from '../../device/settings/deviceRules';
import { ScreenType } from '../../foundation/enums/screen';
import { bottomInterfaceKey } from '../../foundation/ids/interfaceKey';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import { readDeviceCanvasList } from '../../foundation/stores/readDeviceSections';
import type { DeviceRecord } from '../../foundation/types/device';
import { isScreenOnAir } from '../air/isScreenOnAir';
import { mapUsedInterfaces, readConnectors } from '../allocation/connectors';
import { findWallGuid } from '../led/wallObstacle';
import { describeScreen } from '../list/describeScreen';
import { readOrderedScreens } from '../list/screenOrder';
import { readScreen, type ScreenEditInfo, useScreenStore } from '../stores/screenStore';
import { isPlaceholderScreen } from './isPlaceholderScreen';

export interface MemberChoice {
  /** A serial number, or a guid. */
  key: string;
  name: string;
  facts: string;
  /** Why this cannot join. Members have no obstacle. */
  obstacle?: string;
  /** What is lost if this member leaves. */
  warning?: string;
}

export function listDeviceChoices({ id, screenType, selectedInfo }: ScreenEditInfo): MemberChoice[] {
  const { deviceList } = useDeviceListStore.getState();
  const baseInfos = deviceList.map((data) => ({ sn: data.sn, data }));
  const screen = readScreen(id);
  const outputList = selectedInfo.map((sn) => ({ sn }));

  function findObstacle(device: DeviceRecord): MessageId | undefined {
    const { sn } = device;
    if (screen?.snList.includes(sn)) return undefined;
    const stateObstacle = findDeviceObstacle('layout', sn);
    if (stateObstacle) return stateObstacle;
    if (screenType === ScreenType.LED) {
      return hasAvailableLedCanvas(sn, [screenType]) ? undefined : 'screen-dialog-no-free-canvas';
    }
    if (!hasFreeOutputInterface(sn, screenType)) return 'screen-dialog-no-free-output';
    return hasOutputDeviceModeMismatch({ sn, outputList }, baseInfos) ? 'screen-dialog-mismatch' : undefined;
  }

  return deviceList.map((device) => {
    const obstacle = findObstacle(device);
    const hasOutputs = screen?.mosaic.outputs.some(({ sn }) => sn === device.sn);
    const warning = screen && isScreenOnAir(screen) ? 'screen-dialog-leaves-on-air' : 'screen-dialog-leaves';
    return {
      key: device.sn,
      name: device.deviceName,
      facts: [getDeviceModelDisplayName(device), device.ip].filter(Boolean).join(' · '),
      obstacle: obstacle && formatMessage({ id: obstacle }),
      warning: hasOutputs ? formatMessage({ id: warning }) : undefined,
    };
  });
}

export function listScreenChoices({ id: ownGuid }: ScreenEditInfo): MemberChoice[] {
  const { allScreen, superScreenList } = useScreenStore.getState();
  return readOrderedScreens().flatMap(({ id, name }) => {
    const screen = findScreenByGuid(id, allScreen);
    if (!screen || screen.isSuperScreen || screen.type === ScreenType.MVR || isPlaceholderScreen(id)) return [];
    const holder = superScreenList.find(({ normalScreenList }) => findScreenByGuid(id, normalScreenList));
    const obstacle = holder
      ? formatMessage({ id: 'device-home-in-project' }, { name: holder.name })
      : describeDeviceObstacle('layout', ...screen.snList);
    const isMember = holder !== undefined && holder.guid === ownGuid;
    return { key: id, name, facts: describeScreen(screen), obstacle: isMember ? undefined : obstacle };
  });
}

/** A canvas is free when no LED screen has it, or one that only this device carries and that is part of no group. */
export function hasAvailableLedCanvas(sn: string, allowedTypes: readonly ScreenType[]): boolean {
  if (!allowedTypes.includes(ScreenType.LED)) return false;
  return readDeviceCanvasList(sn).some(({ canvasID }) => {
    const guid = findWallGuid(sn, canvasID);
    const screen = readScreen(guid);
    return guid === undefined || (screen && !screen.isSuperScreen && !spansDevices(screen));
  });
}

function hasFreeOutputInterface(sn: string, type: ScreenType | undefined): boolean {
  const used = mapUsedInterfaces(useScreenStore.getState().allScreen);
  return readConnectors(sn).some(
    (connector) => connector.screenType === type && !used.has(bottomInterfaceKey(connector)),
  );
}
