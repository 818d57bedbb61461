import type { Body } from '../../../../web/veskos/api/contract/index';
import { ActiveRegion, AdditionInfoSign } from '../../../../web/veskos/foundation/enums/businessSnapshot';
import { FuncCommandCode, LayerCommandCode, ScreenCommandCode } from '../../../../web/veskos/foundation/enums/commands';
import { ConsoleKeyCode } from '../../../../web/veskos/foundation/enums/desk';
import { DeviceReportTag } from '../../../../web/veskos/foundation/enums/reportTags';
import { OnOff } from '../../../../web/veskos/foundation/enums/screen';
import type { DeviceState } from '../../state';
import type { Step } from '../../transact';
import { getMiniBinding } from '../miniBinding';
import type { Desk } from '../sections';
import type { KeyMeaning } from './keyMeaning';
import { getPanel, isDelLit, type Panel, readPanel } from './panel';
import { workSwitcher } from './workSwitcher';

type NotedCommand = Body<'POST vexhub/video-station/key/command'>;
type Command = Pick<NotedCommand, 'command' | 'index' | 'payload'>;

/** A desk, in the step that works on it. The service's own desk has no owner. */
export interface DeskInUse {
  step: Step;
  owner: DeviceState | null;
  desk: Desk;
}

const ARMING: Readonly<Partial<Record<number, Panel['armedFor']>>> = {
  [FuncCommandCode.switchDel]: 'deletion',
  [FuncCommandCode.switchMutiDel]: 'clearing',
  [FuncCommandCode.sourceBackupSwitch]: 'backup',
};

const LOCKS: readonly number[] = [FuncCommandCode.lockPanel, FuncCommandCode.unlockPanel];

const COMPANION_SWITCH: readonly number[] = [FuncCommandCode.companionSwitchOn, FuncCommandCode.companionSwitchOff];

/**
 * Whether a press may cause this command. A locked panel hears only the key that unlocks it. What a press has begun is
 * always ended: a camera that a key has set off stops with that key, also on a panel that was locked meanwhile.
 */
export const hearsPress = (desk: Desk, command?: number): boolean =>
  desk.keyResponse !== OnOff.off && (!readPanel(desk).isLocked || LOCKS.includes(Number(command)));

/** Does what a press of a key with this meaning does. */
export function useKey(used: DeskInUse, key: KeyMeaning, index: number, isHeld: boolean): void {
  const panel = getPanel(used.desk);
  const { armedFor } = panel;
  panel.armedFor = undefined;
  // After DEL or BACKUP a key does only that, or nothing: it must not load or create what was to be removed.
  const command = {
    deletion: key.deleteCommand,
    clearing: key.clearCommand,
    backup: key.backupCommand,
    nothing: isHeld ? (key.holdCommand ?? key.command) : key.command,
  }[armedFor ?? 'nothing'];
  if (command !== undefined) sendCommand(used, { command, index, payload: key.payload });
}

/** Tells the console of a command, and does what the desk itself does upon it, such as locking. */
export function sendCommand({ step, owner, desk }: DeskInUse, { command, index, payload }: Command): void {
  const panel = getPanel(desk);
  const wanted = ARMING[command];
  // A press on the key that is lit, short or long, puts it out.
  const isPutOut = wanted === 'backup' ? panel.armedFor === wanted : isDelLit(panel);
  panel.armedFor = isPutOut ? undefined : wanted;
  if (LOCKS.includes(command)) panel.isLocked = !panel.isLocked;
  if (command === FuncCommandCode.TbarLock) panel.isTbarLocked = !panel.isTbarLocked;
  if (COMPANION_SWITCH.includes(command)) panel.isCompanionOn = !panel.isCompanionOn;
  if (owner) workSwitcher(step, owner, desk, { command, payload });
  step.report(owner, owner ? DeviceReportTag.miniDeskKeyTag : DeviceReportTag.deskKeyTag, {
    command: chooseCommand(panel, command),
    index,
    payload: owner ? { deviceSN: getMiniBinding(owner).switcherSn, ...payload } : payload,
    additionInfos: owner ? tellOwnChoice(desk, command) : desk.businessSnapshot.additionInfos,
  });
}

/** What a small console says it has switched to, since the console may not know what was shown before. */
function tellOwnChoice({ businessSnapshot: { funcs = [] } }: Desk, command: number) {
  const read = (key: ConsoleKeyCode) => funcs.find(({ funcId }) => funcId === key)?.state;
  const tell = (infoSign: AdditionInfoSign, choice: object) => [{ infoSign, content: JSON.stringify(choice) }];
  if (command === FuncCommandCode.swap) {
    return tell(AdditionInfoSign.takeCutEffect, { swapEnable: read(ConsoleKeyCode.swap) });
  }
  if (command === FuncCommandCode.loadToPgm) {
    return tell(AdditionInfoSign.sceneInfo, { loadToPgm: read(ConsoleKeyCode.loadToPgm) });
  }
  return undefined;
}

/** Notes what the page has switched, selected or activated without the desk's keys. */
export function noteCommand(desk: Desk, { command, payload = {}, additionInfos = [] }: NotedCommand): void {
  const { screens = [], layers = [] } = desk.businessSnapshot;
  if (COMPANION_SWITCH.includes(command)) {
    getPanel(desk).isCompanionOn = command === FuncCommandCode.companionSwitchOn;
  } else if (command === ScreenCommandCode.screenSelectActive) {
    const told = additionInfos.find(({ infoSign }) => infoSign === AdditionInfoSign.screenSelected);
    const selected: unknown[] = JSON.parse(told?.content ?? '[]');
    for (const screen of screens) {
      screen.selected = selected.includes(screen.uid) ? OnOff.on : OnOff.off;
      screen.activeRegion = screen.uid === payload.uid ? Number(payload.type) : ActiveRegion.INACTIVATED;
    }
  } else if (command === LayerCommandCode.layerselectAndActive) {
    for (const layer of layers) layer.selected = layer.id === payload.id ? OnOff.on : OnOff.off;
  }
}

/** The command to send, where one key switches something on and off in turn. */
function chooseCommand({ isLocked, isCompanionOn }: Panel, command: number): number {
  if (LOCKS.includes(command)) return isLocked ? FuncCommandCode.lockPanel : FuncCommandCode.unlockPanel;
  if (!COMPANION_SWITCH.includes(command)) return command;
  return isCompanionOn ? FuncCommandCode.companionSwitchOn : FuncCommandCode.companionSwitchOff;
}
