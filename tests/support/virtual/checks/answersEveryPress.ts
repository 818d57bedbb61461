import { useEditorStore } from '../../../../web/veskos/layers/layerEditorStore';
import { presetDialogAtom } from '../../../../web/veskos/scenes/panel/presetDialog';
import { actionNotesAtom } from '../../../../web/veskos/scenes/switching/actionNotes';
import type { MakeCheck, Wish } from '../Stage';
import { isRoutine } from '../virtualService';

/** What is no press by itself, or only a part of one, or answered by a dialog. */
const NO_PRESS: readonly Wish[] = ['select', 'hold', 'set', 'create', 'save'];
/** After this time an operator takes a press for lost. */
const PATIENCE_MS = 3500;

/** Every press of a button or key that can be used does something that the operator sees, or says why not. */
export const answersEveryPress: MakeCheck = ({ report, desk, smallDesk, toasts }) => {
  let doneCount = 0;
  let step = '';
  let isOwn = false;
  /** The newest press. The same one again has nothing left to do, or takes the first one back. */
  let lastPress = { what: '', isRepeated: false };
  /** All that could be seen before the newest step. */
  let before: readonly unknown[] = [];

  function readView(): string {
    const { selectedLayerIdData, activatedScreen, screenEditSelectEdit, tbarPercent } = useEditorStore.getState();
    const faces = [desk, smallDesk].map((one) => one.read().keys);
    const notes = actionNotesAtom.get();
    return JSON.stringify([
      selectedLayerIdData,
      activatedScreen,
      screenEditSelectEdit,
      tbarPercent,
      faces,
      notes,
      presetDialogAtom.get(),
    ]);
  }

  const look = () => [doneCount, toasts.length, readView()];

  function follow(what: string): void {
    if (what === lastPress.what) {
      lastPress.isRepeated = true;
      return;
    }
    const press = { what, isRepeated: false };
    lastPress = press;
    const then = before;
    let hasChanged = false;
    const compare = () => {
      hasChanged ||= look().some((one, at) => one !== then[at]);
    };
    // A light or a word may be gone again at the end.
    for (const atMs of [35, 100, 600, 1500]) setTimeout(compare, atMs);
    setTimeout(() => {
      compare();
      if (!hasChanged && !press.isRepeated) report(`a press does nothing without a word: ${what}`);
    }, PATIENCE_MS);
  }

  return {
    onStep({ by, name }) {
      isOwn = by === 'own';
      step = name;
      before = look();
    },
    onWish(wish) {
      if (isOwn && !NO_PRESS.includes(wish)) follow(step);
    },
    onKey(area, { label = '', light }) {
      const { selectedLayerData: layers } = useEditorStore.getState();
      // The dialog that the key opens may be there already, its layer be selected, lie at that place, or show that source.
      const isPlacing = /^(FULL|TOP|BOTTOM)$/.test(label) && layers.length > 0;
      const isShown = area === 'sources' && layers.some(({ source }) => source.general.sourceName === label);
      if ((label === 'SAVE' && presetDialogAtom.get()) || (area === 'layers' && light === 'on') || isPlacing || isShown)
        return;
      follow(`key ${area === 'functions' ? label : `of ${area}`}`);
    },
    onReply(name, isAccepted) {
      if (isAccepted && !isRoutine(name) && !name.includes('switch-effect')) doneCount++;
    },
  };
};
