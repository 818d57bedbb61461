import type { ServiceState } from '../../../../simulator/model/state';
import { isEqual } from '../../../../web/common/isEqual';
import { serviceConnectionAtom } from '../../../../web/veskos/api/stores/serviceConnection';
import { RegionFlag } from '../../../../web/veskos/foundation/enums/deviceData';
import { OnOff } from '../../../../web/veskos/foundation/enums/screen';
import { useEditorStore } from '../../../../web/veskos/layers/layerEditorStore';
import { presetsAtom } from '../../../../web/veskos/scenes/list/presets';
import { A, MAIN } from '../../showBench';
import { findCause } from '../causes';
import type { MakeCheck, Step, Wish } from '../Stage';
import { isLayerEdit } from './layerLives';
import { isOverlay, listSwitchedScreens, putOver, readPageLook, readStateLook } from './readLook';
import { BACKUP_CHOICE, findWish, REQUESTS } from './requests';

const { PGM, PVW } = RegionFlag;
const SWITCHES: readonly Wish[] = ['cut', 'take', 'match'];
const PRESSES: readonly Wish[] = [...SWITCHES, 'save', 'load', 'tbar'];
/** After this time nobody expects a key to do anything more. */
const PATIENCE_MS = 6000;
/** Nobody can know what another console has changed in the last moment. */
const _UNSEEN_MS = 150;
/** So long after others have chosen screens, a press is still meant for those before. */
const REACTION_MS = 400;
/** So long a key of the desk is on its way. */
const KEY_WAY_MS = 50;
/** So long an edit may need to end after its answer. */
const ENDING_MS = 50;
/** So long a switch waits for an edit. That of a key gives no result, and may be under way all the time. */
const LONGEST_EDIT_MS = 2000;
/** Without an answer a key's edit is under way for longer, since it is sent once more after three seconds. */
const LOST_EDIT_MS = 4000;
/** So long the reports may need that follow an answer. */
const REPORT_WAY_MS = 1000;
/** So long a busy page may need to take up a key that chooses something. */
const CHOOSING_MS = 1000;
/** No operator means two presses in this time to be one after the other. */
const AT_ONCE_MS = 20;

interface Look {
  preview?: string[];
  programme?: string[];
}
interface Press extends Look {
  /** What the page showed then, whatever earlier presses lead to. */
  shown: Look;
  step: Step | undefined;
  /** Whether it gives no result. */
  isKey: boolean;
  /** The presets in the list. What is saved over another one has a new id. */
  presetIds: readonly string[];
  /** The screens that were chosen. A key may be pressed before the page knows of the choice. */
  screens?: readonly string[];
  /** The screens that others had just replaced by these, which the press may still mean. */
  replacedScreens: readonly string[];
  /** Where presets were loaded then. A key may be pressed before a busy page has taken up the one that chooses it. */
  loadToState: RegionFlag | undefined;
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
  /** A busy page has taken up a later click first, so this key of the desk must switch nothing. */
  isOvertaken: boolean;
}

const listChosen = ({ devices }: ServiceState) =>
  Object.values(devices).flatMap(({ screenList }) =>
    screenList.filter(({ select }) => select === OnOff.on).map(({ guid }) => guid),
  );

/** What the operator counts on while this press is under way. Texts and pictures over the programme stay there. */
function foresee({ wish, preview, programme, isEdited, isSwap, screens }: Press): Look {
  if (isEdited) return {};
  // Both looks are those of this screen.
  if (screens && !screens.includes(MAIN)) return { preview, programme };
  if (wish === 'save') return { preview, programme };
  const leaving = programme?.filter((layer) => !isOverlay(layer));
  if (wish === 'match') return { preview: leaving, programme };
  if (wish !== 'cut' && wish !== 'take') return {};
  const onAir = preview && programme && putOver(preview, programme.filter(isOverlay));
  return { preview: isSwap ? leaving : preview, programme: onAir };
}

/** A switch or a save is about the look that the page showed when it was asked for, or that earlier presses lead to. */
export const switchesWhatWasSeen: MakeCheck = (stage) => {
  const { report, device, listWords } = stage;
  const presses: Press[] = [];
  let editsUnderWay = 0;
  let isAnyLost = false;
  /** The edits that have not ended, and when each was asked for. */
  const openEdits = new Set<{ atMs: number }>();
  let _foreignAtMs = -Infinity;
  /** When the desk has last chosen where presets are loaded. */
  let regionChosenAtMs = -Infinity;
  /** When another console last changed what a region shows, as long as that is still to be seen. */
  const changedAtMs = { [PVW]: -Infinity, [PGM]: -Infinity };
  /** Which screens others have replaced by their own choice, and when. */
  const replacedChoices: { screens: readonly string[]; atMs: number }[] = [];
  /** What the operator's own change has brought along: backgrounds on other outputs, or the other source of a pair. */
  const moves: { from: string; to: string | undefined; atMs: number }[] = [];

  /** Gives a look that was seen at this time as it is since then. */
  const _withMoves = (look: readonly string[], seenAtMs: number) =>
    moves
      .filter(({ atMs }) => atMs > seenAtMs - REPORT_WAY_MS)
      .reduce((now, { from, to = from }) => now.map((layer) => (layer === from ? to : layer)), look);

  /** Ends a press. What was asked for after one that has failed was asked for on a wrong belief. */
  function end(press: Press, isDone: boolean): void {
    if (press.isOver) return;
    press.isOver = true;
    if (!isDone) for (const later of presses.slice(presses.indexOf(press) + 1)) later.isVoid = true;
  }

  function noteEdit(result: unknown): void {
    const edit = { atMs: performance.now() };
    openEdits.add(edit);
    editsUnderWay++;
    const settle = () => {
      openEdits.delete(edit);
      setTimeout(() => editsUnderWay--, result !== undefined ? 500 : isAnyLost ? LOST_EDIT_MS : LONGEST_EDIT_MS);
    };
    Promise.resolve(result).then(settle, settle);
    for (const press of presses) if (!press.isOver) press.isEdited = true;
  }

  /** Whether a key was refused in words, and so is no longer under way. */
  const isRefused = ({ isKey, isSent, step }: Press) => isKey && !isSent && listWords(step).length > 0;

  function notePress(wish: Wish, result: unknown): void {
    // A press that has been carried out ends those before it, also a key whose reports may still come.
    const doneCount = presses.findLastIndex(({ isOver, isSent }) => isOver && isSent) + 1;
    const before = presses.slice(doneCount).findLast((press) => !press.isOver && !isRefused(press));
    const { enableSwap, loadToState, screenEditSelectEdit, screenListModel } = useEditorStore.getState();
    // A project that is still being read has no look yet.
    const isRead = screenListModel.length > 0;
    const shown = isRead ? { preview: readPageLook(PVW), programme: readPageLook(PGM) } : {};
    // An edit that is still on its way belongs to what the operator means, and may not be drawn yet.
    // With PGM EDIT that may be an edit of the programme.
    const isOpen = device(A).screenList.some(({ guid, pgmEdit }) => guid === MAIN && pgmEdit === OnOff.on);
    const unedited = isOpen ? {} : { programme: shown.programme };
    const meant = before ? foresee(before) : editsUnderWay ? unedited : shown;
    const atMs = performance.now();
    const isKey = findCause()?.by === 'desk';
    // A switch behind a load works on the screens of that preset.
    const isChoiceOpen = result === undefined || presses.some((one) => one.wish === 'load' && !one.isOver);
    const press: Press = {
      wish,
      step: findCause(),
      isKey,
      screens: isChoiceOpen ? undefined : screenEditSelectEdit.selectScreenslist,
      replacedScreens: replacedChoices.find((one) => one.atMs > atMs - REACTION_MS)?.screens ?? [],
      loadToState: isKey && atMs - regionChosenAtMs < CHOOSING_MS ? undefined : loadToState,
      presetIds: presetsAtom.get().flatMap(({ sceneInfoList }) => sceneInfoList.map(({ guid }) => guid)),
      atMs,
      isSwap: enableSwap === OnOff.on,
      isEdited: false,
      isSent: false,
      isOver: false,
      isVoid: !!before?.isVoid,
      isOvertaken: false,
      shown,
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
    // Without a connection no key reaches the console, unless it is back before the key has come.
    const isLost = () => serviceConnectionAtom.get().state === 'lost';
    if (isLost()) setTimeout(() => (press.isOver ||= isLost()), KEY_WAY_MS);
    // A key gives no answer, and may wait. It is under way until it was sent or refused in words.
    setTimeout(() => end(press, press.isSent), PATIENCE_MS);
  }

  /** The press for which something is sent now. */
  const findPress = (wish: Wish) => presses.find((press) => press.wish === wish && press.step === findCause());

  function noteLoad(body: string): void {
    const press = findPress('load');
    if (!press) return;
    const ids = [...body.matchAll(/"presetId":"([^"]+)"/g)].map(([, id]) => id ?? '');
    if (!ids.every((id) => press.presetIds.includes(id))) report('a preset is loaded that was not in the list');
    const region = Number(/"targetRegion":(\d+)/.exec(body)?.[1]);
    if (press.loadToState !== undefined && region !== press.loadToState)
      report('a preset is loaded into another region than was chosen at the press', { press, region });
  }

  function noteRequest(wish: Wish, screens: readonly string[] = [], _isOfProgramme = wish === 'match'): void {
    const press = findPress(wish);
    if (!press || press.isSent) return;
    press.isSent = true;
    if (press.isOvertaken) report(`${wish} is carried out after a later click`);
    const isStrange = (guid: string) =>
      press.screens?.includes(guid) === false && !press.replacedScreens.includes(guid);
    const strange = screens.filter(isStrange);
    if (strange.length > 0) report(`${wish} meets a screen that was not chosen at the press`, { strange });

    // All edits of a show are on the same screen.
    const isEditedScreen = screens.length === 0 || screens.includes(MAIN);
    const waiting = [...openEdits].filter(({ atMs }) => isEditedScreen && atMs < press.atMs);
    // An edit that has just been answered ends a little later.
    setTimeout(() => waiting.some((edit) => openEdits.has(edit)) && report(`${wish} overtakes an edit`), ENDING_MS);

    const earlier = presses.slice(0, presses.indexOf(press));
    const overtaken = earlier.find((one) => {
      const isWaiting = SWITCHES.includes(one.wish) && !one.isSent && !one.isOver && !isRefused(one);
      return isWaiting && press.atMs - one.atMs >= AT_ONCE_MS;
    });
    if (overtaken && wish !== 'save') {
      // A busy page may take up a click before an earlier key, which then must do nothing.
      if (press.isKey || !overtaken.isKey) report(`${wish} overtakes ${overtaken.wish}`);
      overtaken.isOvertaken = true;
      end(overtaken, false);
      return;
    }
  }

  return {
    onStep({ name }) {
      isAnyLost ||= name === 'lostSilently';
      if (name === 'loadToPgm') regionChosenAtMs = performance.now();
      // A busy page takes up what the hand does on before an earlier key.
      if (stage.panels.goesOn(name)) for (const press of presses) if (!press.isOver) press.isEdited = true;
      // What still waits when the project closes ends with it, and nobody counts on it in the next one.
      if (name === 'reopenProject') for (const press of presses) press.isOver ||= !press.isSent;
    },
    onWish(wish, result) {
      // No switch waits for the settings of inputs and screens, which are the same in all looks.
      if (wish === 'edit' && !/(Input|Screen)$/.test(findCause()?.name ?? '')) noteEdit(result);
      if (PRESSES.includes(wish)) notePress(wish, result);
    },
    onReply(name, isAccepted) {
      // A key gives no result, so its end is that of its request.
      const press = presses.find((one) => one.isKey && one.step === findCause() && REQUESTS[one.wish] === name);
      if (press) setTimeout(() => end(press, isAccepted), REPORT_WAY_MS);
    },
    onOther() {
      _foreignAtMs = performance.now();
    },
    onChange(change) {
      // What a small desk does, no request tells of.
      const isByOthers = change.isFromOther || findCause()?.by === 'other';
      const [chosen, nowChosen] = [listChosen(change.before), listChosen(change.after)];
      if (isByOthers && !isEqual(chosen, nowChosen)) replacedChoices.push({ screens: chosen, atMs: performance.now() });
      // The page's own edits leave the rest of a look as it is. Switches and loads bring another one.
      if (!isByOthers && isLayerEdit(change)) return;
      for (const region of [PVW, PGM] as const) {
        const [before, after] = [readStateLook(change.before, region), readStateLook(change.after, region)];
        const isChanged = !isEqual(before, after);
        if (isChanged && !isByOthers && [REQUESTS.mosaic, BACKUP_CHOICE].includes(change.request))
          moves.push(...before.map((from, at) => ({ from, to: after[at], atMs: performance.now() })));
        if (isChanged) changedAtMs[region] = isByOthers ? performance.now() : -Infinity;
        // A take brings its look only at its end.
        if (isChanged && findCause()?.by === 'other') _foreignAtMs = performance.now();
      }
    },
    onSend(name, body) {
      const wish = findWish(name, body);
      if (wish === 'save') noteRequest(wish, [], body.includes(`"sourceRegion":${PGM}`));
      if (wish === 'load') noteLoad(body);
      if (wish && SWITCHES.includes(wish)) noteRequest(wish, listSwitchedScreens(body));
      if (wish !== 'tbar') return;
      // In the middle of its way, both looks are on air.
      const screens = listSwitchedScreens(body);
      const isMoving = device(A).screenList.some(({ guid, tbar }) => screens.includes(guid) && tbar.percent > 0);
      if (!isMoving) noteRequest(wish, screens);
    },
  };
};
