import { confirmChange } from '../../api/changes/confirmChange';
import type { ChangeReply, Failure } from '../../api/client/serviceReply';
import { postScreenNormalDelete, postScreenSuperDelete } from '../../api/endpoints/screens';
import { dropWhere } from '../../device/reports/listChanges';
import { findScreenByGuid } from '../../device/screenRules/screenLookup';
import { findDeviceObstacle, tellLeftOut } from '../../device/settings/deviceRules';
import { type DeletableScreen, removeScreens } from '../../worker/commands/screenDelete';
import { dropFromScreenOrder } from '../list/screenOrder';
import { changeScreenList, changeSuperScreens } from '../model/changeScreenShares';
import { changeScreensAtOnce } from '../model/followScreens';
import { fetchAllScreenList } from '../model/loadScreens';
import { readScreen, useScreenStore } from '../stores/screenStore';
import { isPlaceholderScreen } from './isPlaceholderScreen';
import { sendDeleteScreenCommand } from './screenKeys';

export function readDeletableScreens(): DeletableScreen[] {
  const { screenList, allScreen } = useScreenStore.getState();
  return screenList.map(({ id, isSuperScreen, allowDelete, state }) => {
    const isPlaceholder = isPlaceholderScreen(id);
    const snList = findScreenByGuid(id, allScreen)?.snList ?? [];
    const isBusy = !isPlaceholder && findDeviceObstacle('layout', ...snList) !== undefined;
    return { id, isSuperScreen, state, isPlaceholder, isBusy, allowDelete: allowDelete || isPlaceholder };
  });
}

export const deleteScreens = (guids: readonly string[]): Promise<Failure | undefined> =>
  removeScreens(
    {
      deleteNormalScreen: (body) => confirmDeletion(body, postScreenNormalDelete(body)),
      deleteSuperScreen: (body) => confirmDeletion(body, postScreenSuperDelete(body)),
      forget: forgetScreens,
    },
    readDeletableScreens().filter(({ id }) => guids.includes(id)),
  );

const confirmDeletion = ({ guidList }: { guidList: string[] }, request: Promise<ChangeReply>) =>
  confirmChange(request, fetchAllScreenList, () => guidList.every((guid) => !readScreen(guid)));

/** Removes screens from the page that the service has deleted. Their reports say the same, but may be late or lost. */
export function forgetScreens(guids: readonly string[]): void {
  if (guids.length === 0) return;
  const isGone = ({ guid }: { guid: string }) => guids.includes(guid);
  const { allScreen, emptyScreens, setEmptyScreens } = useScreenStore.getState();
  sendDeleteScreenCommand(guids);
  tellLeftOut(allScreen.filter(isGone).flatMap(({ deviceList }) => deviceList));
  changeScreensAtOnce(() => {
    setEmptyScreens(emptyScreens, guids);
    changeSuperScreens((screens) => dropWhere(screens, isGone));
    for (const sn of allScreen.filter(isGone).flatMap(({ snList }) => snList)) {
      changeScreenList(sn, (shares) => dropWhere(shares, isGone));
    }
  });
  dropFromScreenOrder(guids);
}
