// The function keys for screens. FREEZE, BLACK and PGM EDIT send their request here; the page does the others.
import { isProgrammeOpen } from '../../device/layerRules/programmeGuard';
import { endsWithPress, type Hold, noteRelease } from '../../device/screenRules/commonState';
import { asSeen, forgetOthersHolds } from '../../device/screenRules/othersHolds';
import { OnOff } from '../../foundation/enums/screen';
import { randomUuid } from '../../foundation/ids/random';
import type { DeskScreen } from '../modelTypes';
import { type CoverKeyPress, type EditKeyPress, type SwitchKeyPress, WorkerMessageType } from '../protocol';
import type { FuncKey, FuncKeyTools } from './functions';
import {
  getHoldTargets,
  getProgrammeEditScreens,
  hasViewAndSelection,
  isOnSwitcher,
  isSplicing,
  NO_TARGET,
} from './keyTargets';

const toggled = (isOn: boolean) => (isOn ? OnOff.off : OnOff.on);

const guidsOf = (screens: readonly DeskScreen[]) => screens.map(({ guid }) => guid);

const listHoldTargets = ({ editor }: FuncKeyTools, switcherSn: string | undefined) =>
  getHoldTargets(editor).filter((screen) => isOnSwitcher(screen, switcherSn));

/** Decides whether the key ends a hold, and notes that for the next press. The page is told of it later. */
function endsHold(tools: FuncKeyTools, targets: readonly DeskScreen[], hold: Hold, isForced = false) {
  const { model, holdsSeenUntilMs } = tools;
  const { releases = [] } = model.getLayerData();
  const isOn = asSeen(model.othersHolds, hold, holdsSeenUntilMs);
  const isReleased = isForced || endsWithPress(targets, hold, releases, isOn);
  model.othersHolds = forgetOthersHolds(model.othersHolds, hold, guidsOf(targets));
  model.setLayerData({ releases: noteRelease(releases, hold, guidsOf(targets), isReleased) });
  return isReleased;
}

/** Tells the page of a key for freeze or black at its press, and again once that is answered. */
function tellCover(
  { model }: FuncKeyTools,
  cover: Pick<CoverKeyPress, 'guids' | 'hold'>,
  answer: Promise<boolean>,
): void {
  const press = randomUuid();
  const tell = (isTaken?: boolean) =>
    model.postToPage({ type: WorkerMessageType.CoverKey, payload: { press, ...cover, isTaken } });
  tell();
  void answer.then(tell);
}

/**
 * Lets the page carry out a key, since only that knows what comes first or stands in the way. A small console means only what
 * its own switcher shows.
 */
export const leaveToPage: FuncKey = ({ postResult }, key, deviceStatus) => {
  const extra: SwitchKeyPress = { ...key, switcherSn: deviceStatus?.switcherSn };
  postResult(key.command, { extra });
};

export const screenFreeze: FuncKey = async (tools, key, deviceStatus) => {
  // Another console's may be back by now, for which only the page can ask.
  if (tools.editor.isTBarStart) return leaveToPage(tools, key, deviceStatus);
  const targets = listHoldTargets(tools, deviceStatus?.switcherSn);
  // An empty list is not sent, because the service could take it for all screens.
  if (targets.length === 0) return tools.refuse(key, NO_TARGET);
  const isReleased = endsHold(tools, targets, 'freeze');
  const body = { freeze: toggled(isReleased), screenGuidList: guidsOf(targets) };
  const actionId = isReleased ? 'switching-action-unfreeze' : 'switching-action-freeze';
  const press = { screens: targets, actionId } as const;
  const answer = tools.sendFetch('POST vexhub/screen/freeze', press, (named) => ({ ...body, ...named }));
  tellCover(tools, { guids: guidsOf(targets), hold: isReleased ? undefined : 'freeze' }, answer);
  tools.appLogger('info', `[perf][screen-freeze]: freeze start ${JSON.stringify(body)}`);
  if (await answer) tools.postResult(key.command, { extra: { ...key, options: isReleased, ...body } });
};

export const screenFTB: FuncKey = async (tools, key, deviceStatus) => {
  if (tools.editor.isTBarStart) return leaveToPage(tools, key, deviceStatus);
  const targets = listHoldTargets(tools, deviceStatus?.switcherSn);
  const [first] = targets;
  if (!first) return tools.refuse(key, NO_TARGET);
  const isReleased = endsHold(tools, targets, 'black');
  const ftb = { enable: toggled(isReleased), time: first.fadeTimeMs };
  const body = { screenGuidList: guidsOf(targets), ftb };
  const actionId = isReleased ? 'switching-action-unblack' : 'switching-action-black';
  const press = { screens: targets, actionId } as const;
  const answer = tools.sendFetch('POST vexhub/screen/ftb', press, (named) => ({ ...body, ...named }));
  tellCover(tools, { guids: guidsOf(targets), hold: isReleased ? undefined : 'black' }, answer);
  tools.appLogger('info', `[perf][screen-ftb]: ftb start ${JSON.stringify(body)}`);
  if (await answer) tools.postResult(key.command, { extra: { ...key, options: isReleased, ...body } });
};

export const PGMEdit: FuncKey = async (tools, key) => {
  const { editor, sendFetch, appLogger, postResult, refuse } = tools;
  if (isSplicing(editor)) return appLogger('info', '拼接器模式下不支持pgmEdit');
  const screens = getProgrammeEditScreens(editor);
  if (screens.length === 0 || !hasViewAndSelection(editor)) return refuse(key, NO_TARGET);
  // Only the page knows which screens the T-bar has.
  if (editor.isTBarStart) {
    const extra: EditKeyPress = { ...key, guids: guidsOf(screens) };
    return postResult(key.command, { extra });
  }
  const pgmEdit = toggled(endsHold(tools, screens, 'pgmEdit', screens.every(isProgrammeOpen)));
  const screenGuidList = guidsOf(screens);
  const press = { screens, actionId: 'switching-action-pgm-edit' } as const;
  const isTaken = await sendFetch('POST vexhub/screen/pgm-edit', press, (named) =>
    screenGuidList.map((screenGuid) => ({ screenGuid, pgmEdit, ...named })),
  );
  if (isTaken) postResult(key.command, { extra: { ...key, pgmEdit, screenGuidList } });
};
