import { REPORT_DELAY_MS } from '../../../../simulator/SimulatedService';
import type { RegionFlag } from '../../../../web/veskos/foundation/enums/deviceData';
import { useEditorStore } from '../../../../web/veskos/layers/layerEditorStore';
import { presetsAtom } from '../../../../web/veskos/scenes/list/presets';
import { A, MAIN } from '../../showBench';
import { findCause } from '../causes';
import type { MakeCheck, Step, Wish } from '../Stage';
import { listSwitchedScreens } from './readLook';
import { findWish } from './requests';

const SWITCHES: readonly Wish[] = ['cut', 'take', 'match'];
const PRESSES: readonly Wish[] = [...SWITCHES, 'save', 'load', 'tbar'];
/** After this time nobody expects a key to do anything more. */
const PATIENCE_MS = 6000;
/** So long a press waits for the answers to earlier edits. */
const LONGEST_EDIT_MS = 1000;
/** So long an edit may need to end after its answer. */
const ENDING_MS = 50;
/** So long a busy page may need to take up a key that chooses something. */
const CHOOSING_MS = 1000;
/** So long another console keeps the devices out of the project. */
const LONGEST_ABSENCE_MS = 3000;
/** So long the devices of a project that comes back may need to list their presets. */
const LISTING_MS = 10_000;
/** No operator means two presses in this time to be one after the other. */
const AT_ONCE_MS = 20;
/** The keys that choose screens, or where presets are loaded. */
const CHOOSING_KEYS = ['screen', 'smallScreen', 'smallLoad', 'preset', 'loadToPgm'];

interface Press {
  step: Step | undefined;
  wish: Wish;
  /** Whether it gives no result. */
  isKey: boolean;
  atMs: number;
  /** The presets in the list. What is saved over another one has a new id. */
  presetIds: readonly string[];
  /** What was chosen. A key may be pressed before the page has taken up another one that chooses. */
  choice?: { screens: readonly string[]; region: RegionFlag };
  isSent: boolean;
  isOver: boolean;
  /** The one that was still waiting when this one repeated it. The page takes them for one press, and sends either. */
  repeated?: Press;
}

/**
 * A switch, save or load meets the screens, the preset and the region that this operator had chosen at the press, and
 * comes behind what he has asked for before.
 */
export const meansWhatWasChosen: MakeCheck = ({ report, device, listWords, isConnected }) => {
  const presses: Press[] = [];
  /** When each edit was asked for that has not ended. */
  const openEdits = new Set<{ atMs: number }>();
  let chosenByKeyAtMs = -Infinity;
  let returnedAtMs = -Infinity;

  function noteEdit(result: unknown): void {
    const edit = { atMs: performance.now() };
    openEdits.add(edit);
    const end = () => void openEdits.delete(edit);
    Promise.resolve(result).then(end, end);
  }

  function notePress(wish: Wish, result: unknown): void {
    const { loadToState: region, screenEditSelectEdit } = useEditorStore.getState();
    const atMs = performance.now();
    const isKey = findCause()?.by === 'desk';
    const isChoiceOpen = isKey && atMs - chosenByKeyAtMs < CHOOSING_MS;
    // While a press waits, the same key again is the same press, unless another one lies between them.
    const last = presses.findLast((one) => !one.isSent && !one.isOver && !isRefused(one));
    const repeated = last?.wish === wish ? last : undefined;
    const press: Press = {
      wish,
      step: findCause(),
      isKey,
      atMs,
      isSent: false,
      isOver: repeated !== undefined,
      repeated,
      presetIds: presetsAtom.get().flatMap(({ sceneInfoList }) => sceneInfoList.map(({ guid }) => guid)),
      choice: isChoiceOpen ? undefined : { screens: screenEditSelectEdit.selectScreenslist, region },
    };
    presses.push(press);
    const end = () => {
      press.isOver = true;
    };
    if (result instanceof Promise) return void result.then(end, end);
    setTimeout(end, PATIENCE_MS);
    // Without a connection no key reaches the console, unless it is back before the key has come.
    setTimeout(() => isConnected() || end(), REPORT_DELAY_MS);
  }

  /** The press for which something is sent now. */
  const findPress = (wish: Wish) => presses.find((press) => press.wish === wish && press.step === findCause());

  function judgeLoad(body: string): void {
    const press = findPress('load');
    if (!press) return;
    const ids = [...body.matchAll(/"presetId":"([^"]+)"/g)].map(([, id]) => id ?? '');
    // Behind a save, the press means what that brings.
    const isBehindSave = presses.slice(0, presses.indexOf(press)).some((one) => one.wish === 'save');
    const isListed = press.atMs > returnedAtMs + LISTING_MS;
    if (isListed && !isBehindSave && !ids.every((id) => press.presetIds.includes(id)))
      report('a preset is loaded that was not in the list');
    const region = Number(/"targetRegion":(\d+)/.exec(body)?.[1]);
    if (press.choice && region !== press.choice.region)
      report('a preset is loaded into another region than was chosen at the press', { press, region });
  }

  /** A key that was refused in words is no longer under way. */
  const isRefused = ({ isKey, step }: Press) => isKey && listWords(step).length > 0;

  function judgeSwitch(wish: Wish, screens: readonly string[] = []): void {
    const press = findPress(wish);
    if (!press || press.isSent) return;
    press.isSent = true;
    // A busy page may take up a click on a preset, which chooses its screens, before an earlier key.
    const isAfterLoad =
      press.isKey && presses.slice(presses.indexOf(press)).some((one) => one.wish === 'load' && !one.isKey);
    const strange = isAfterLoad ? [] : screens.filter((guid) => press.choice?.screens.includes(guid) === false);
    if (strange.length > 0) report(`${wish} meets a screen that was not chosen at the press`, { strange });

    // All edits of a show are on the same screen.
    const isEditedScreen = screens.length === 0 || screens.includes(MAIN);
    const isPatient = performance.now() < press.atMs + LONGEST_EDIT_MS;
    const waiting = [...openEdits].filter(({ atMs }) => isPatient && isEditedScreen && atMs < press.atMs);
    // An edit that has just been answered ends a little later.
    setTimeout(() => waiting.some((edit) => openEdits.has(edit)) && report(`${wish} overtakes an edit`), ENDING_MS);

    const overtaken = presses.slice(0, presses.indexOf(press)).find((one) => {
      const isWaiting = SWITCHES.includes(one.wish) && !one.isSent && !one.isOver && !isRefused(one);
      return isWaiting && press.atMs - one.atMs >= AT_ONCE_MS;
    });
    // A busy page may take up a click before an earlier key.
    if (overtaken && wish !== 'save' && (press.isKey || !overtaken.isKey))
      report(`${wish} overtakes ${overtaken.wish}`);
    // A busy page takes up the key behind the click that repeats it. While that click waits, the key adds nothing to it.
    if (press.repeated && performance.now() > press.atMs) press.repeated.isOver = true;
  }

  return {
    onStep({ by, name }) {
      // The last choice comes back with the screens of the project.
      const isReturn = name === 'reopenProject' || name === 'devicesLeave';
      if (isReturn) returnedAtMs = performance.now();
      if (isReturn || (by !== 'own' && CHOOSING_KEYS.includes(name)))
        chosenByKeyAtMs = performance.now() + (name === 'devicesLeave' ? LONGEST_ABSENCE_MS : 0);
      // What still waits when the project closes ends with it.
      if (name !== 'reopenProject') return;
      for (const press of presses) press.isOver ||= !press.isSent;
      openEdits.clear();
    },
    onWish(wish, result) {
      // No switch waits for the settings of inputs and screens, which are the same in all looks.
      if (wish === 'edit' && !/(Input|Screen)$/.test(findCause()?.name ?? '')) noteEdit(result);
      if (PRESSES.includes(wish)) notePress(wish, result);
    },
    onReply(name, isAccepted, _isByFault, body) {
      const wish = findWish(name, body);
      // What a busy device has refused waits, and is sent again.
      const press = wish && !isAccepted && SWITCHES.includes(wish) && findPress(wish);
      if (press) press.isSent = false;
    },
    onSend(name, body) {
      const wish = findWish(name, body);
      // A press may send before the checks are told of it.
      const judge = (act: () => void) => queueMicrotask(act);
      if (wish === 'load') judge(() => judgeLoad(body));
      if (wish === 'save') judge(() => judgeSwitch(wish));
      if (!wish || !(wish === 'tbar' || SWITCHES.includes(wish))) return;
      const screens = listSwitchedScreens(body);
      // Only the first step of the T-bar follows anything.
      const isMoving = device(A).screenList.some(({ guid, tbar }) => screens.includes(guid) && tbar.percent > 0);
      if (wish !== 'tbar' || !isMoving) judge(() => judgeSwitch(wish, screens));
    },
  };
};
