import { useProjectDeviceStore } from '../../../../web/veskos/api/stores/projectDevices';
import { serviceConnectionAtom } from '../../../../web/veskos/api/stores/serviceConnection';
import { isBackgroundLayer } from '../../../../web/veskos/device/layerRules/layerLookup';
import { REACTION_MS } from '../../../../web/veskos/foundation/utils/readInputTime';
import { useEditorStore } from '../../../../web/veskos/layers/layerEditorStore';
import { presetDialogAtom } from '../../../../web/veskos/scenes/panel/presetDialog';
import { actionNotesAtom } from '../../../../web/veskos/scenes/switching/actionNotes';
import { useScreenStore } from '../../../../web/veskos/screens/stores/screenStore';
import type { MakeCheck, Wish } from '../Stage';
import { isRoutine } from '../virtualService';
import { nameChosenSource } from './layerLives';

/** What is no press by itself, or only a part of one, or answered by a dialog. */
const NO_PRESS: readonly Wish[] = ['select', 'hold', 'set', 'create', 'save'];
/** Who presses one of these just after another console means the same, and has nothing left to do. */
const SAME_FOR_ALL: readonly Wish[] = ['freeze', 'black', 'pgmEdit'];
/** After this time an operator takes a press for lost. */
const PATIENCE_MS = 3500;
/** COPY waits for a screen to work on, and says after this time that there is none. */
const SCREENLESS_PATIENCE_MS = 5500;

/** Every press of a button or key that can be used does something that the operator sees, or says why not. */
export const answersEveryPress: MakeCheck = ({ report, device, desk, smallDesk, toasts, panels }) => {
  let doneCount = 0;
  let step = '';
  let isOwn = false;
  /** When the operator last closed the project. That ends what was pressed before, perhaps before it could be seen. */
  let closedAtMs = -Infinity;
  /** When another console has last done each thing. */
  const othersAtMs = new Map<string, number>();
  /** The last presses of each kind. The same one again has nothing left to do, or takes the first one back. */
  const last = new Map<string, { isRepeated: boolean; newestAtMs: number }>();
  /** Look for what the last presses have changed, until each is judged. */
  const comparisons = new Set<() => void>();
  /** All that could be seen before the newest step. */
  let before: readonly unknown[] = [];

  function readView(): string {
    const { selectedLayerData, activatedScreen, screenEditSelectEdit, tbarPercent, loadToState } =
      useEditorStore.getState();
    const faces = [desk, smallDesk].map((one) => one.read().keys);
    const notes = actionNotesAtom.get();
    return JSON.stringify([
      selectedLayerData,
      activatedScreen,
      screenEditSelectEdit,
      tbarPercent,
      // A key right after a click on the same button takes that back, and the desk has lit neither.
      loadToState,
      faces,
      notes,
      presetDialogAtom.get(),
      // New outputs are drawn before the devices have them.
      useScreenStore.getState().allScreen.map(({ mosaic }) => mosaic.outputs),
      // The alert for a lost connection answers whatever was pressed in that moment.
      serviceConnectionAtom.get().state,
    ]);
  }

  const look = () => [doneCount, toasts.length, readView()];

  /** `isWaiting` says whether the press has not come to its end yet. Of a key nobody knows, so any note counts. */
  function follow(what: string, patienceMs = PATIENCE_MS, isWaiting = () => true): void {
    const [first, newestAtMs] = [last.get(what), performance.now()];
    if (first && newestAtMs - first.newestAtMs < PATIENCE_MS) {
      Object.assign(first, { isRepeated: true, newestAtMs });
      return;
    }
    const press = { isRepeated: false, newestAtMs };
    last.set(what, press);
    const then = before;
    // Without a connection no key reaches the console.
    const isLost = () => what.startsWith('key') && serviceConnectionAtom.get().state === 'lost';
    let hasChanged = isLost();
    // A field that turns grey under the hand, as when its device goes away, shows that it takes no step.
    const isBarred = () => what === 'holdStep' && panels.isSteppedFieldGrey();
    const compare = () => {
      hasChanged ||= isLost() || isBarred() || look().some((one, at) => one !== then[at]);
    };
    // A light or a word may be gone again at the end.
    for (const atMs of [35, 100, 600, 1500]) setTimeout(compare, atMs);
    comparisons.add(compare);
    setTimeout(() => {
      comparisons.delete(compare);
      compare();
      // The note for a device that owes an answer stands already when a further press begins to wait for the same.
      const isToldWhy = isWaiting() && actionNotesAtom.get().some(({ kind }) => kind === 'waiting');
      const isEnded = closedAtMs > newestAtMs;
      if (!hasChanged && !press.isRepeated && !isToldWhy && !isEnded)
        report(`a press does nothing without a word: ${what}`);
    }, patienceMs);
  }

  return {
    onStep({ by, name }) {
      if (by === 'other') othersAtMs.set(name, performance.now());
      // A busy page answers late, and this step may take away what the operator has seen by now, such as a dialog.
      for (const compare of comparisons) compare();
      isOwn = by === 'own';
      step = name;
      if (name === 'reopenProject') closedAtMs = performance.now();
      before = look();
    },
    onWish(wish, result) {
      const othersMs = performance.now() - (othersAtMs.get(step) ?? -Infinity);
      const isSameAsOthers = SAME_FOR_ALL.includes(wish) && othersMs < REACTION_MS;
      if (!isOwn || NO_PRESS.includes(wish) || isSameAsOthers) return;
      let isOver = false;
      const end = () => {
        isOver = true;
      };
      Promise.resolve(result).then(end, end);
      follow(step, PATIENCE_MS, () => !isOver);
    },
    onKey(area, { label = '', light }) {
      // The keys of a project that has just been closed are still there for a moment.
      if (!useProjectDeviceStore.getState().project) return;
      const { selectedLayerData: layers, activatedScreen } = useEditorStore.getState();
      // The dialog that the key opens may be there already, its layer be selected, lie at that place, or show that source.
      const isPlacing = /^(FULL|TOP|BOTTOM)$/.test(label) && layers.length > 0;
      const isShown = area === 'sources' && layers.some((layer) => nameChosenSource(device(layer.sn), layer) === label);
      // Backgrounds show pictures alone, and the keys of other sources do nothing for them.
      const isForNone = area === 'sources' && layers.some(isBackgroundLayer);
      const hasDialog = label === 'SAVE' && presetDialogAtom.get();
      if (hasDialog || (area === 'layers' && light === 'on') || isPlacing || isShown || isForNone) return;
      const isWaiting = label === 'COPY' && !activatedScreen;
      follow(`key ${area === 'functions' ? label : `of ${area}`}`, isWaiting ? SCREENLESS_PATIENCE_MS : PATIENCE_MS);
    },
    onReply(name, isAccepted) {
      if (isAccepted && !isRoutine(name) && !name.includes('switch-effect')) doneCount++;
    },
  };
};
