import { deviceManager } from '../../device/core/DeviceManager';
import { changeEach } from '../../device/reports/listChanges';
import { NewestValues } from '../../device/reports/NewestValues';
import { findReportUnderWay } from '../../device/reports/reportBus';
import type { Change } from '../../foundation/stores/change';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { writeChangedFields } from '../../foundation/stores/storeFields';
import type { DeviceScreenInfo, SuperScreenGroup } from '../../foundation/types/screen';
import { useScreenStore } from '../stores/screenStore';

export const superScreens = new NewestValues<readonly SuperScreenGroup[]>({
  read: () => useScreenStore.getState().reportedSuperScreens,
  write: (reportedSuperScreens) => writeChangedFields(useScreenStore, { reportedSuperScreens }),
});

/** Changes the screens of one device. The project's lists and the editor's follow at once. */
export const changeScreenList = (sn: string, change: Change<readonly DeviceScreenInfo[]>) =>
  deviceManager.changeDeviceSection(sn, DeviceStoreKey.screenList, change);

/** Changes shares of one device. `change` is called for each, and gives back those that it does not mean. */
export const changeScreenShares = (sn: string, change: Change<DeviceScreenInfo>) =>
  changeScreenList(sn, (shares) => changeEach(shares, change));

export const changeSuperScreens = (change: Change<readonly SuperScreenGroup[]>): void =>
  superScreens.change(change, findReportUnderWay());
