// The function keys that send a request. Each decides from the data at the time when the key arrives.
import { isDeviceBlocked } from '../../device/capabilities/deviceState';
import { OnOff } from '../../foundation/enums/screen';
import type { DeskScreen } from '../modelTypes';
import type { FuncKey, FuncKeyTools } from './functions';
import {
  getHoldTargets,
  getProgrammeEditScreens,
  getSelectedScreens,
  hasViewAndSelection,
  isOnSwitcher,
  isSplicing,
} from './keyTargets';

const FALLBACK_FTB_TIME_MS = 700;

/** Gives the new state for a group of screens. It is switched on unless all of it is on already. */
const toggled = (isAllOn: boolean) => (isAllOn ? OnOff.off : OnOff.on);

const namesOf = (screens: readonly DeskScreen[]) => screens.map(({ general }) => general.name).join(', ');

function listHoldTargets({ model }: FuncKeyTools, switcherSn: string | undefined): DeskScreen[] {
  const { frzDisabledValue, bottomToolbarDisabled } = model.getLayerData();
  if (frzDisabledValue || bottomToolbarDisabled) return [];
  return getHoldTargets(model.getEditorModel()).filter((screen) => isOnSwitcher(screen, switcherSn));
}

/** Whether a device of these screens takes no commands. The page's keys then only release a freeze. */
const isAnyBlocked = ({ model }: FuncKeyTools, screens: readonly DeskScreen[]) =>
  screens.some(({ deviceList }) => deviceList.some(({ sn }) => isDeviceBlocked(model.getBlockState(sn))));

export const screenFreeze: FuncKey = async (tools, key, deviceStatus) => {
  const targets = listHoldTargets(tools, deviceStatus?.switcherSn);
  const isFrozen = ({ freeze }: DeskScreen) => freeze === OnOff.on;
  const isBlocked = isAnyBlocked(tools, targets);
  // An empty list is not sent, because the service could take it for all screens.
  if (targets.length === 0 || (isBlocked && !targets.some(isFrozen))) return;
  const isReleased = isBlocked || targets.every(isFrozen);
  const body = { freeze: toggled(isReleased), screenGuidList: targets.map(({ guid }) => guid) };
  const actionId = isReleased ? 'switching-action-unfreeze' : 'switching-action-freeze';
  const answer = tools.sendFetch('POST vexhub/screen/freeze', body, { actionId, name: namesOf(targets) });
  tools.appLogger('info', `[perf][screen-freeze]: freeze start ${JSON.stringify(body)}`);
  const resp = await answer;
  if (resp) tools.postResult(key.command, { resp, extra: { ...key, options: isReleased, ...body } });
};

export const screenFTB: FuncKey = async (tools, key, deviceStatus) => {
  const targets = listHoldTargets(tools, deviceStatus?.switcherSn);
  if (targets.length === 0 || isAnyBlocked(tools, targets)) return;
  const isAllOn = targets.every(({ ftb }) => ftb.enable === OnOff.on);
  const body = {
    screenGuidList: targets.map(({ guid }) => guid),
    ftb: { enable: toggled(isAllOn), time: targets[0]?.ftb.time ?? FALLBACK_FTB_TIME_MS },
  };
  const actionId = isAllOn ? 'switching-action-unblack' : 'switching-action-black';
  const answer = tools.sendFetch('POST vexhub/screen/ftb', body, { actionId, name: namesOf(targets) });
  tools.appLogger('info', `[perf][screen-ftb]: ftb start ${JSON.stringify(body)}`);
  const resp = await answer;
  if (resp) tools.postResult(key.command, { resp, extra: { ...key, options: isAllOn, ...body } });
};

/** Lets the page match the programme to the preview, in turn with cuts and takes. */
export const matchPGM: FuncKey = ({ model, postResult }, key, deviceStatus) => {
  const switcherSn = deviceStatus?.switcherSn;
  const editor = model.getEditorModel();
  const { matchPGMDisabled, bottomToolbarDisabled } = model.getLayerData();
  if (!hasViewAndSelection(editor) || editor.isTBarStart || isSplicing(editor)) return;
  if (!getSelectedScreens(editor).some((screen) => isOnSwitcher(screen, switcherSn))) return;
  if (!matchPGMDisabled && !bottomToolbarDisabled) postResult(key.command, { extra: { ...key, switcherSn } });
};

export const PGMEdit: FuncKey = async ({ model, sendFetch, appLogger, postResult }, key, deviceStatus) => {
  const editor = model.getEditorModel();
  const screens = getProgrammeEditScreens(editor);
  if (screens.length === 0 || !hasViewAndSelection(editor) || editor.isTBarStart) return;
  if (isSplicing(editor)) return appLogger('info', '拼接器模式下不支持pgmEdit');
  // A small console sends the change to its switcher itself.
  if (deviceStatus?.isOrlanMini) return;
  const pgmEdit = toggled(screens.every((screen) => screen.pgmEdit === OnOff.on));
  const screenGuidList = screens.map(({ guid }) => guid);
  const resp = await sendFetch(
    'POST vexhub/screen/pgm-edit',
    screenGuidList.map((screenGuid) => ({ screenGuid, pgmEdit })),
    { actionId: 'switching-action-pgm-edit', name: namesOf(screens) },
  );
  if (resp) postResult(key.command, { resp, extra: { ...key, pgmEdit, screenGuidList } });
};

/** Lets the page cut or take, because only it knows of edits and loads under way. A small console does so itself. */
export const switchOnPage: FuncKey = ({ postResult }, key, deviceStatus) => {
  if (!deviceStatus?.isOrlanMini) postResult(key.command, { extra: key });
};
