import { getDeviceStateTip, isDeviceLoading } from '../../device/capabilities/deviceState';
import { findScreenByGuid } from '../../device/screenRules/screenLookup';
import { DeviceBusinessState } from '../../foundation/enums/device';
import { OnOff } from '../../foundation/enums/screen';
import { colon } from '../../foundation/messages/colon';
import { formatMessage } from '../../foundation/messages/lookup';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import type { DeviceRecord } from '../../foundation/types/device';
import type { ScreenBlockage, ScreenRecord } from '../../foundation/types/screenRecord';

const { isTake, isBusy, isSceneKeyFraming } = DeviceBusinessState;

/** Tells of each of these devices that is at work what it does. */
export const getBusyDeviceTips = (snList: readonly string[]) =>
  listBusyDevices(snList).flatMap((device) => {
    const id = getDeviceStateTip(shownState(device));
    return id ? `${device.deviceName}${colon()}${formatMessage({ id })}` : [];
  });

/** Tells of each of these screens that has a busy device what it is busy with. */
export function getScreenBlockStates(guids: readonly string[], screens: readonly ScreenRecord[]): ScreenBlockage[] {
  return guids.flatMap((guid) => {
    const snList = findScreenByGuid(guid, screens)?.snList ?? [];
    const busy = listBusyDevices(snList);
    if (busy.length === 0) return [];
    // A take on one device must not hide that the other one is being upgraded.
    const isTaking = busy.every(({ status }) => status === isTake);
    return { guid, enable: OnOff.on, message: getBusyDeviceTips(snList), isTransparent: isTaking };
  });
}

const listBusyDevices = (snList: readonly string[]) =>
  snList.flatMap((sn) => readDeviceBaseInfo(sn) ?? []).filter(isDeviceLoading);

const shownState = ({ status, subStatus }: DeviceRecord) =>
  status === isBusy && subStatus?.includes(isSceneKeyFraming) ? isTake : status;
