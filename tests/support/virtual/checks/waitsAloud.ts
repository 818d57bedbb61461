import { lasting } from '../../../../web/veskos/api/stores/terms';
import { actionNotesAtom } from '../../../../web/veskos/scenes/switching/actionNotes';
import type { MakeCheck, Wish } from '../Stage';

const SWITCHES: readonly Wish[] = ['cut', 'take', 'match', 'freeze', 'black', 'pgmEdit', 'load'];
/** After this time an operator presses again, unless something says that the first press still counts. */
const PATIENCE_MS = 3500;

/** A press that takes long says what it waits for, until its project is closed. */
export const waitsAloud: MakeCheck = ({ report, toasts }) => {
  /**
   * When each switch was last pressed or done, or the notes beside the keys have last changed while it waited. Until some
   * time after that, nobody wonders about an earlier press of it.
   */
  const newsAtMs = new Map<Wish, number>();
  return {
    onWish(wish, result) {
      if (!SWITCHES.includes(wish) || !(result instanceof Promise)) return;
      const wordsBefore = toasts.length;
      const isSameProject = lasting();
      let isOver = false;
      const noteNews = () => void newsAtMs.set(wish, performance.now());
      noteNews();
      const stopNotes = actionNotesAtom.subscribe(noteNews);
      const end = () => {
        isOver = true;
        stopNotes();
        noteNews();
      };
      result.then(end, end);
      function look(): void {
        const isSilent = toasts.length === wordsBefore && actionNotesAtom.get().length === 0;
        if (isOver || !isSilent || !isSameProject()) return;
        const leftMs = (newsAtMs.get(wish) ?? 0) + PATIENCE_MS - performance.now();
        if (leftMs > 0) setTimeout(look, leftMs);
        else report(`${wish} waits without a word`);
      }
      setTimeout(look, PATIENCE_MS);
    },
  };
};
