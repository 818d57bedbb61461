import { actionNotesAtom } from '../../../../web/veskos/scenes/switching/actionNotes';
import type { MakeCheck, Wish } from '../Stage';

const SWITCHES: readonly Wish[] = ['cut', 'take', 'match', 'freeze', 'black', 'pgmEdit', 'load'];
/** After this time an operator presses again, unless something says that the first press still counts. */
const PATIENCE_MS = 3500;

/** A press that takes long says what it waits for. */
export const waitsAloud: MakeCheck = ({ report, toasts }) => ({
  onWish(wish, result) {
    if (!SWITCHES.includes(wish) || !(result instanceof Promise)) return;
    const wordsBefore = toasts.length;
    let isOver = false;
    const end = () => {
      isOver = true;
    };
    result.then(end, end);
    setTimeout(() => {
      const isSilent = toasts.length === wordsBefore && actionNotesAtom.get().length === 0;
      if (!isOver && isSilent) report(`${wish} waits without a word`);
    }, PATIENCE_MS);
  },
});
