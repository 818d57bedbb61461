import { FuncCommandCode } from '../../../../web/veskos/foundation/enums/commands';
import { KeyOperationKind as Kind } from '../../../../web/veskos/foundation/enums/deskConfig';
import { OnOff } from '../../../../web/veskos/foundation/enums/screen';
import { type Step, snapshot } from '../../transact';
import { playCue } from './cueKeys';
import { getDefaultActions, HOLD_MS } from './defaultKeyFuncs';
import type { KeyMeaning } from './keyMeaning';
import { createObjectFinder, isObjectKey } from './objectsOnKeys';
import { findActiveConfig, getPanel, isCompanionKey, isPageKey, listPanelKeys, type PanelKey } from './panel';
import { type DeskInUse, hearsPress, sendCommand, useKey } from './sendCommand';
import { turnPage } from './turnPage';
import { withWholeSnapshot } from './withWholeSnapshot';

/** A key that is down. It remembers its meaning, since another object may lie there when it is let go. */
export interface Press {
  /** Tells this press from a later one of the same key. */
  number: number;
  sinceMs: number;
  /** The position among the objects of its area, or the key's number. */
  index: number;
  /** The object on the key, when it treats a short press and a long one differently. */
  waiting?: KeyMeaning;
  actions: Action[];
  /** Whether this has counted as a long or a double press, so that its end is no short one. */
  isSpent?: boolean;
}

/** What a key does upon one way of pressing it. */
interface Action {
  operation: Kind;
  pressTime: number;
  cmdList: { command: number; delayTime: number }[];
}

/** The commands that are repeated for as long as the key is held. */
const REPEATED: readonly number[] = [
  FuncCommandCode.layerEffectTimeQuickAddStart,
  FuncCommandCode.layerEffectTimeQuickMinusStart,
];
const REPEAT_MS = 200;

/** Whether other keys work while one is down, which a page can forbid. That key still ends what it has begun. */
const responds = ({ desk }: DeskInUse) => desk.keyResponse !== OnOff.off;

export function pressKey(used: DeskInUse, keyCode: number): void {
  const { desk, step } = used;
  const panel = getPanel(desk);
  delete panel.presses[keyCode];
  const key = listPanelKeys(desk).find((candidate) => candidate.keyCode === keyCode);
  if (!key || key.entry?.open === false) return;
  if (isPageKey(key)) {
    if (!panel.isLocked) turnPage(withWholeSnapshot(desk, step.state.devices), key);
    return;
  }

  // A programme hides what lies under it on the key, so that is out of reach for DEL as well.
  if (!used.owner && isObjectKey(key) && step.state.cueKeys.some((cue) => cue.key === keyCode)) {
    if (hearsPress(desk) && !panel.armedFor) playCue(step.state, keyCode);
    return;
  }

  const actions = isObjectKey(key) ? [] : listActions(used, key);
  if (!hearsPress(desk, actions[0]?.cmdList[0]?.command)) return;
  const press: Press = {
    number: ++panel.pressCount,
    sinceMs: step.machine.now(),
    index: key.position || keyCode,
    actions,
  };
  panel.presses[keyCode] = press;
  if (isObjectKey(key))
    pressObject(used, keyCode, press, createObjectFinder(withWholeSnapshot(desk, step.state.devices))(key));
  else pressFunction(used, keyCode, press);
}

export function releaseKey(used: DeskInUse, keyCode: number): void {
  const panel = getPanel(used.desk);
  if (!panel.presses[keyCode]) return;
  const press = snapshot(panel.presses[keyCode]);
  delete panel.presses[keyCode];
  if (press.waiting) {
    if (responds(used)) useKey(used, press.waiting, press.index, false);
  } else releaseFunction(used, keyCode, press);
}

function releaseFunction(used: DeskInUse, keyCode: number, press: Press): void {
  run(used, press, Kind.keyUp);
  const atMs = used.step.machine.now();
  const heldMs = atMs - press.sinceMs;
  const isShort = press.actions.some(
    ({ operation, pressTime }) => operation === Kind.shortPress && (!pressTime || heldMs < pressTime),
  );
  const doubleClick = press.actions.find(({ operation }) => operation === Kind.doubleClick);
  if (press.isSpent || !responds(used)) return;
  if (!doubleClick) {
    if (isShort) run(used, press, Kind.shortPress);
    return;
  }
  getPanel(used.desk).clickedAtMs[keyCode] = atMs;
  later(used, doubleClick.pressTime + 1, (then) => {
    const { clickedAtMs } = getPanel(then.desk);
    if (clickedAtMs[keyCode] !== atMs) return;
    delete clickedAtMs[keyCode];
    if (isShort) run(then, press, Kind.shortPress);
  });
}

function pressObject(used: DeskInUse, keyCode: number, press: Press, meaning: KeyMeaning): void {
  if (meaning.holdCommand === undefined || getPanel(used.desk).armedFor) {
    useKey(used, meaning, press.index, false);
    return;
  }
  press.waiting = meaning;
  whileDown(used, keyCode, press.number, HOLD_MS, (then, current) => {
    current.waiting = undefined;
    useKey(then, meaning, current.index, true);
  });
}

function pressFunction(used: DeskInUse, keyCode: number, press: Press): void {
  const { clickedAtMs } = getPanel(used.desk);
  const sinceClickMs = press.sinceMs - (clickedAtMs[keyCode] ?? Number.NEGATIVE_INFINITY);
  run(used, press, Kind.keyDown);
  for (const { operation, pressTime, cmdList } of press.actions) {
    if (operation === Kind.doubleClick && sinceClickMs <= pressTime) {
      delete clickedAtMs[keyCode];
      press.isSpent = true;
      run(used, press, Kind.doubleClick);
    }
    if (operation !== Kind.longPress) continue;
    const isRepeated = cmdList.some(({ command }) => REPEATED.includes(command));
    const hold = (then: DeskInUse, current: Press) => {
      current.isSpent = true;
      run(then, current, Kind.longPress);
      if (isRepeated) whileDown(then, keyCode, current.number, REPEAT_MS, hold);
    };
    whileDown(used, keyCode, press.number, pressTime, hold);
  }
}

function listActions({ desk }: DeskInUse, key: PanelKey): Action[] {
  const { entry } = key;
  const config = findActiveConfig(desk);
  if (!entry || !config || isCompanionKey(key)) return [];
  if (entry.isMulKey) return config.customFuncs.filter(({ funcId }) => funcId === entry.funcId);
  const own = config.keyFuncList.find(({ keyMode }) => keyMode === entry.keyMode)?.eventCmdList;
  return (own ?? getDefaultActions(entry.keyMode)).map(({ operation, pressTime, command }) => ({
    operation,
    pressTime,
    cmdList: [{ command, delayTime: 0 }],
  }));
}

/** Sends the commands of a key. Each waits for its own delay after the one before. */
function run(used: DeskInUse, { actions, index }: Press, kind: Kind): void {
  for (const { operation, cmdList } of actions) {
    if (operation !== kind) continue;
    let delayMs = 0;
    for (const { command, delayTime } of cmdList) {
      delayMs += delayTime;
      later(used, delayMs, (then) => sendCommand(then, { command, index }));
    }
  }
}

function whileDown(
  used: DeskInUse,
  keyCode: number,
  number: number,
  delayMs: number,
  act: (used: DeskInUse, press: Press) => void,
): void {
  later(used, delayMs, (then) => {
    const press = getPanel(then.desk).presses[keyCode];
    if (press?.number === number && responds(then)) act(then, press);
  });
}

/** Acts on the desk after a delay. The records of a step are good only during it, so the desk is looked up again. */
function later(used: DeskInUse, delayMs: number, act: (used: DeskInUse) => void): void {
  const sn = used.owner?.baseInfo.sn;
  const stage = (step: Step) => {
    const owner = sn ? step.getDevice(sn) : null;
    act({ step, owner, desk: owner?.desk ?? step.state.desk });
  };
  if (delayMs > 0) used.step.later(delayMs, stage);
  else act(used);
}
