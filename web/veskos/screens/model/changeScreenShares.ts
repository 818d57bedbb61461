import { keepIfEqual } from '../../../common/isEqual';
import { deviceManager } from '../../device/core/DeviceManager';
import { changeEach } from '../../device/reports/listChanges';
import { type Change, ChangeJournal } from '../../foundation/stores/ChangeJournal';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { writeChangedFields } from '../../foundation/stores/storeFields';
import type { DeviceScreenInfo, SuperScreenGroup } from '../../foundation/types/screen';
import { useScreenStore } from '../stores/screenStore';

export const superScreenJournal = new ChangeJournal<readonly SuperScreenGroup[]>();

/** Changes the screens of one device. The project's lists and the editor's follow at once. */
export const changeScreenList = (sn: string, change: Change<readonly DeviceScreenInfo[]>) =>
  deviceManager.changeDeviceSection(sn, DeviceStoreKey.screenList, change);

/** Changes shares of one device. `change` is called for each, and gives back those that it does not mean. */
export const changeScreenShares = (sn: string, change: Change<DeviceScreenInfo>) =>
  changeScreenList(sn, (shares) => changeEach(shares, change));

export function changeSuperScreens(change: Change<readonly SuperScreenGroup[]>): void {
  const old = useScreenStore.getState().reportedSuperScreens;
  const reportedSuperScreens = keepIfEqual(old, change(old));
  superScreenJournal.note(change);
  writeChangedFields(useScreenStore, { reportedSuperScreens });
}
