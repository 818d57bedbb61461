import { readInputTime } from '../foundation/utils/readInputTime';
import { type EditorModel, useEditorStore } from '../layers/layerEditorStore';

/** Gives the moment of the click that the page is just following, by the clock of the system, which all threads share. */
export function readClickTime(): number | undefined {
  const clickedAtMs = readInputTime();
  return clickedAtMs && Date.now() - performance.now() + clickedAtMs;
}

/**
 * Notes when a click last changed a part of the editor. A busy page may take up a click before a key of the desk that
 * was pressed earlier, and that key was not meant for what the click has chosen.
 */
export function noteClicks(read: (editor: EditorModel) => unknown) {
  let clickedAtMs = 0;
  const stop = useEditorStore.subscribe((now, old) => {
    if (read(now) !== read(old)) clickedAtMs = readClickTime() ?? clickedAtMs;
  });
  return { haveComeSince: (pressedAtMs: number) => pressedAtMs < clickedAtMs, stop };
}
