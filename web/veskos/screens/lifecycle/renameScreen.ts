import { postScreenNormalUpdateName, postScreenSuperUpdateName } from '../../api/endpoints/screens';
import { changeEach } from '../../device/reports/listChanges';
import { mergeReported } from '../../device/reports/mergeReported';
import { valueSetting } from '../../device/settings/valueSetting';
import { changeScreenShares, changeSuperScreens } from '../model/changeScreenShares';
import { changeScreensAtOnce } from '../model/followScreens';
import { fetchAllScreenList } from '../model/loadScreens';
import { readScreen, type ScreenKind, useScreenStore } from '../stores/screenStore';
import { isPlaceholderScreen } from './emptyScreens';
import { kindOf } from './screenNames';

export const sendScreenName = (kind: ScreenKind, guid: string, name: string) =>
  kind === 'screen' ? postScreenNormalUpdateName({ guid, name }) : postScreenSuperUpdateName({ guid, name });

export function showScreenName(guid: string, name: string): void {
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
  read: ({ id }) => readScreen(id)?.name,
  draw(edits) {
    for (const { id, value } of edits) showScreenName(id, value);
  },
  send([{ id, value }]) {
    const screen = readScreen(id);
    return sendScreenName(screen ? kindOf(screen) : 'screen', id, value);
  },
});

export async function renameScreen(guid: string, name: string): Promise<void> {
  const screen = readScreen(guid);
  if (!screen || screen.name === name) return;
  if (isPlaceholderScreen(guid)) return showScreenName(guid, name);
  // The service takes the request for all devices, and its reply does not say which of several has refused.
  const sn = screen.snList.length === 1 ? screen.sn : '';
  await changeName([{ sn, id: guid }], () => name);
}
