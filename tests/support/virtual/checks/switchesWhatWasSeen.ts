import { isEqual } from '../../../../web/common/isEqual';
import { RegionFlag } from '../../../../web/veskos/foundation/enums/deviceData';
import { OnOff } from '../../../../web/veskos/foundation/enums/screen';
import { useEditorStore } from '../../../../web/veskos/layers/layerEditorStore';
import { presetsAtom } from '../../../../web/veskos/scenes/list/presets';
import { A, MAIN } from '../../showBench';
import type { MakeCheck, Wish } from '../Stage';
import { isLayerEdit } from './layerLives';
import { compareLooks, listSwitchedScreens, readDeviceLook, readPageLook, readStateLook } from './readLook';
import { findWish } from './requests';

const { PGM, PVW } = RegionFlag;
const SWITCHES: readonly Wish[] = ['cut', 'take', 'match'];
const PRESSES: readonly Wish[] = [...SWITCHES, 'save', 'load', 'tbar'];
/** How long a press may wait before it is sent. */
const PATIENCE_MS = 6000;
/** Nobody can know what another console has changed in the last moment. */
const UNSEEN_MS = 150;
/** So long a key may wait for a page that draws. */
const BUSY_KEY_WAY_MS = 1200;
/** So long an edit may need to end after its answer. */
const ENDING_MS = 50;
/** No operator means two presses in this time to be one after the other. */
const AT_ONCE_MS = 20;

interface Look {
  preview?: string[];
  programme?: string[];
}
interface Press extends Look {
  /** Whether it gives no result, and how many messages there were before. */
  isKey: boolean;
  wordCount: number;
  /** The presets in the list. What is saved over another one has a new id. */
  presetIds: readonly string[];
  /** The screens that were chosen. A key may be pressed before the page knows of the choice. */
  screens?: readonly string[];
  /** Where presets were loaded then. */
  loadToState: RegionFlag;
  wish: Wish;
  /** Whether the preview gets what was on air. */
  isSwap: boolean;
  atMs: number;
  /** An edit was asked for while this was under way, so nobody knows what it leads to. */
  isEdited: boolean;
  isSent: boolean;
  isOver: boolean;
  /** An earlier press has failed on which the operator counted. */
  isVoid: boolean;
}

/** What the operator counts on while this press is under way. */
function foresee({ wish, preview, programme, isEdited, isSwap }: Press): Look {
  if (isEdited) return {};
  if (wish === 'save') return { preview, programme };
  if (wish === 'match') return { preview: programme, programme };
  return wish === 'cut' || wish === 'take' ? { preview: isSwap ? programme : preview, programme: preview } : {};
}

/** A switch or a save is about the look that the page showed when it was asked for, or that earlier presses lead to. */
export const switchesWhatWasSeen: MakeCheck = (stage) => {
  const { report, device, toasts } = stage;
  const presses: Press[] = [];
  let editsUnderWay = 0;
  /** The edits that have not ended, and when each was asked for. */
  const openEdits = new Set<{ atMs: number }>();
  /** So long a key may need until it is carried out. */
  let keyWayMs = 150;
  let foreignAtMs = -Infinity;
  /** When another console last changed what a region shows, as long as that is still to be seen. */
  const changedAtMs = { [PVW]: -Infinity, [PGM]: -Infinity };

  /** Ends a press. What was asked for after one that has failed was asked for on a wrong belief. */
  function end(press: Press, isDone: boolean): void {
    press.isOver = true;
    if (!isDone) for (const later of presses.slice(presses.indexOf(press) + 1)) later.isVoid = true;
  }

  function noteEdit(result: unknown): void {
    const edit = { atMs: performance.now() };
    openEdits.add(edit);
    editsUnderWay++;
    const settle = () => {
      openEdits.delete(edit);
      setTimeout(() => editsUnderWay--, 500);
    };
    Promise.resolve(result).then(settle, settle);
    for (const press of presses) if (!press.isOver) press.isEdited = true;
  }

  /** Whether a key was refused in words, and so is no longer under way. */
  const isRefused = ({ isKey, isSent, wordCount }: Press) => isKey && !isSent && toasts.length > wordCount;

  function notePress(wish: Wish, result: unknown): void {
    const before = presses.findLast((press) => !press.isOver && !isRefused(press));
    const { enableSwap, loadToState, screenEditSelectEdit, screenListModel } = useEditorStore.getState();
    // A project that is still being read has no look yet.
    const isRead = screenListModel.length > 0;
    const shown = isRead ? { preview: readPageLook(PVW), programme: readPageLook(PGM) } : {};
    // An edit that is still on its way belongs to what the operator means, and may not be drawn yet.
    const meant = before ? foresee(before) : editsUnderWay ? { programme: shown.programme } : shown;
    const atMs = performance.now();
    const isKey = !(result instanceof Promise);
    // A switch behind a load works on the screens of that preset.
    const isChoiceOpen = result === undefined || presses.some((one) => one.wish === 'load' && !one.isOver);
    const press: Press = {
      wish,
      isKey,
      screens: isChoiceOpen ? undefined : screenEditSelectEdit.selectScreenslist,
      loadToState,
      wordCount: toasts.length,
      presetIds: presetsAtom.get().flatMap(({ sceneInfoList }) => sceneInfoList.map(({ guid }) => guid)),
      atMs,
      isSwap: enableSwap === OnOff.on,
      isEdited: false,
      isSent: false,
      isOver: false,
      isVoid: !!before?.isVoid,
      ...meant,
    };
    presses.push(press);
    if (result instanceof Promise) {
      result.then(
        (value) => end(press, wish === 'tbar' || Boolean(value)),
        () => end(press, false),
      );
      return;
    }
    // A key gives no answer, and is dropped without a word while a device is busy. It waits for what was pressed before.
    const isWaiting = () => before !== undefined && !before.isOver;
    setTimeout(() => press.isSent || isWaiting() || end(press, false), keyWayMs);
    setTimeout(() => press.isOver || end(press, press.isSent), PATIENCE_MS);
  }

  function noteLoad(body: string): void {
    const press = presses.findLast(({ wish }) => wish === 'load');
    const ids = [...body.matchAll(/"presetId":"([^"]+)"/g)].map(([, id]) => id ?? '');
    if (press && !ids.every((id) => press.presetIds.includes(id)))
      report('a preset is loaded that was not in the list');
    const regions = presses.flatMap(({ wish, isOver, loadToState }) => (wish === 'load' && !isOver ? loadToState : []));
    const region = Number(/"targetRegion":(\d+)/.exec(body)?.[1]);
    if (regions.length > 0 && !regions.includes(region))
      report('a preset is loaded into another region than was chosen at the press', { regions, region });
  }

  function noteRequest(wish: Wish, screens: readonly string[] = []): void {
    const open = presses.filter((press) => {
      return press.wish === wish && !press.isSent && performance.now() - press.atMs < PATIENCE_MS;
    });
    const press = open.find(({ isOver }) => !isOver) ?? open[0];
    if (!press) return;
    press.isSent = true;
    const strange = screens.filter((guid) => press.screens?.includes(guid) === false);
    if (strange.length > 0) report(`${wish} meets a screen that was not chosen at the press`, { strange });

    const waiting = [...openEdits].filter(({ atMs }) => atMs < press.atMs);
    // An edit that has just been answered ends a little later.
    setTimeout(() => waiting.some((edit) => openEdits.has(edit)) && report(`${wish} overtakes an edit`), ENDING_MS);

    const earlier = presses.slice(0, presses.indexOf(press));
    const overtaken = earlier.find((one) => {
      const isWaiting = SWITCHES.includes(one.wish) && !one.isSent && !one.isOver && !isRefused(one);
      return isWaiting && press.atMs - one.atMs >= AT_ONCE_MS;
    });
    if (overtaken && wish !== 'save') report(`${wish} overtakes ${overtaken.wish}`);

    // An earlier switch may still be on its way to the devices.
    if (earlier.some(({ isSent, isOver }) => isSent && !isOver)) return;
    if (press.isVoid || performance.now() - foreignAtMs < UNSEEN_MS) return;
    const region = wish === 'match' ? PGM : PVW;
    const then = wish === 'match' ? press.programme : press.preview;
    const now = readDeviceLook(stage, region);
    const isOvertaken = changedAtMs[region] > press.atMs && performance.now() - changedAtMs[region] > UNSEEN_MS;
    if (then && !isEqual(now, then))
      report(`${wish} carries out another look than was shown at the press`, compareLooks(then, now));
    else if (isOvertaken) report(`${wish} carries out what another console has changed since the press`);
  }

  return {
    onStep({ name }) {
      // The devices report the new source as late as an edit of another console.
      if (name === 'chooseBackup') foreignAtMs = performance.now();
      if (name === 'busyPage') keyWayMs = BUSY_KEY_WAY_MS;
    },
    onWish(wish, result) {
      if (wish === 'edit') noteEdit(result);
      if (PRESSES.includes(wish)) notePress(wish, result);
    },
    onOther() {
      foreignAtMs = performance.now();
    },
    onChange(change) {
      // The page's own edits leave the rest of a look as it is. Switches and loads bring another one.
      if (!change.isFromOther && isLayerEdit(change)) return;
      for (const region of [PVW, PGM] as const) {
        const isChanged = !isEqual(readStateLook(change.before, region), readStateLook(change.after, region));
        if (isChanged) changedAtMs[region] = change.isFromOther ? performance.now() : -Infinity;
      }
    },
    onSend(name, body) {
      const wish = findWish(name, body);
      if (wish === 'save') noteRequest(wish);
      if (wish === 'load') noteLoad(body);
      if (wish && SWITCHES.includes(wish)) noteRequest(wish, listSwitchedScreens(body));
      // In the middle of its way, both looks are on air.
      const isMoving = device(A).screenList.some(({ guid, tbar }) => guid === MAIN && tbar.percent > 0);
      if (wish === 'tbar' && !isMoving) noteRequest(wish, listSwitchedScreens(body));
    },
  };
};
