import { findRefuser, tellRefusal } from '../../api/changes/tellRefusal';
import type { Failure } from '../../api/client/serviceReply';
import { postScreenNormalUpdateName, postScreenSuperUpdateName } from '../../api/endpoints/screens';
import { changeEach } from '../../device/reports/listChanges';
import { mergeReported } from '../../device/reports/mergeReported';
import { valueSetting } from '../../device/settings/valueSetting';
import { changeScreenShares, changeSuperScreens } from '../model/changeScreenShares';
import { changeScreensAtOnce } from '../model/followScreens';
import { fetchAllScreenList } from '../model/loadScreens';
import { readScreen, useScreenStore } from '../stores/screenStore';
import { isPlaceholderScreen } from './isPlaceholderScreen';

function showScreenName(guid: string, name: string): void {
  const screen = readScreen(guid);
  const named = { name, general: { name } };
  if (screen?.isSuperScreen) {
    changeSuperScreens((screens) => changeEach(screens, (old) => (old.guid === guid ? { ...old, name } : old)));
  } else if (isPlaceholderScreen(guid)) {
    const { emptyScreens, setEmptyScreens } = useScreenStore.getState();
    setEmptyScreens(emptyScreens.map((old) => (old.guid === guid ? mergeReported(old, { screenInfo: named }) : old)));
  } else {
    changeScreensAtOnce(() => {
      for (const sn of screen?.snList ?? []) {
        changeScreenShares(sn, (share) => (share.guid === guid ? mergeReported(share, named) : share));
      }
    });
  }
}

const changeName = valueSetting<string, string>({
  source: fetchAllScreenList,
  isSentAlone: true,
  isToldByCaller: true,
  read: ({ id }) => readScreen(id)?.name,
  draw(edits) {
    for (const { id, value } of edits) showScreenName(id, value);
  },
  send([{ id: guid, value: name }]) {
    const send = readScreen(guid)?.isSuperScreen ? postScreenSuperUpdateName : postScreenNormalUpdateName;
    return send({ guid, name });
  },
});

/** Gives a screen another name. Gives the failure if there is one, of which the operator has yet to be told. */
export async function changeScreenName(guid: string, name: string): Promise<Failure | undefined> {
  const screen = readScreen(guid);
  if (!screen || screen.name === name) return undefined;
  if (isPlaceholderScreen(guid)) return void showScreenName(guid, name);
  return changeName([{ sn: findRefuser(screen.snList), id: guid }], () => name);
}

/** Gives a screen another name, and tells the operator of a refusal. */
export async function renameScreen(guid: string, name: string): Promise<void> {
  const failure = await changeScreenName(guid, name);
  if (failure) tellRefusal(findRefuser(readScreen(guid)?.snList ?? []), failure);
}
