import type { MakeCheck } from '../Stage';
import { isRoutine } from '../virtualService';
import { REQUESTS } from './requests';

const CREATION = 'PUT layers/create';
/** What is asked for in a dialog, which shows a refusal by itself. */
const IN_DIALOG = /normal-(create|delete)|preset.create|source-backup/;
/** Says that the outcome is not known, which is no wrong word about it. */
const DOUBT = /did not confirm|No answer from|Check what is on air/;
/** So long a press may count for what is done. */
const PATIENCE_MS = 6000;
/**
 * The operator asks for these again by himself when he sees that nothing has come of them. The page takes a cursor off by
 * itself until that is done.
 */
const HARMLESS = /select|preview|switch-effect|swap|cutout.color/;
/** An obstacle is told in this time, and a refusal later. */
const AT_ONCE_MS = 1;

/** Whatever was refused is said to the operator, and nothing is called done that no device has done. */
export const saysWhatFailed: MakeCheck = ({ report, toasts }) => {
  const accepted: { name: string; atMs: number; pressCount: number }[] = [];
  const refused: { name: string; atMs: number; pressCount: number; wordsBefore: number }[] = [];
  let pressCount = 0;
  /** For which press each request was sent that has no reply yet, the oldest first. */
  const sent: { name: string; pressCount: number }[] = [];
  /** How many messages have answered a press at once. They say nothing of what was asked for before. */
  let obstacleCount = 0;
  const countWords = () => toasts.length - obstacleCount;

  const isDoneSince = (wanted: string, sinceMs: number) =>
    accepted.some(({ name, atMs }) => atMs >= sinceMs && wanted === name);

  const presses: { request: string; atMs: number }[] = [];
  /** Whether what was done since then can be the work of no other press. */
  const isOnlyPress = (request: string, atMs: number) =>
    presses.filter((one) => one.request === request && one.atMs > atMs - PATIENCE_MS).length === 1;

  /** How many messages there were before the newest press. Some obstacles are told at once. */
  let wordsBeforePress = 0;
  /** When the operator last closed the project, with which all ends that he has asked for before. */
  let closedAtMs = -Infinity;

  return {
    onStep({ by, name }) {
      if (by === 'own' || by === 'desk') pressCount++;
      const wordCount = toasts.length;
      wordsBeforePress = wordCount;
      setTimeout(() => {
        obstacleCount += toasts.length - wordCount;
      }, AT_ONCE_MS);
      if (name === 'reopenProject') closedAtMs = performance.now();
    },
    onWish(wish, result) {
      const [atMs, wordsBefore] = [performance.now(), wordsBeforePress];
      const wanted = REQUESTS[wish];
      if (wanted) presses.push({ request: wanted, atMs });
      if (wish === 'create') presses.push({ request: CREATION, atMs });
      if (!(result instanceof Promise)) return;
      result.then(
        (value) => {
          if (closedAtMs > atMs) return;
          if (wish === 'create' && value === false && toasts.length === wordsBefore)
            report('a drop is refused without a word');
          // Who is told so asks again, and has two of it.
          if (wish === 'create' && value === false && isDoneSince(CREATION, atMs) && isOnlyPress(CREATION, atMs))
            report('a new layer is called failed, but was made');
          if (!wanted) return;
          const isDone = isDoneSince(wanted, atMs);
          if (value === true && !isDone) report(`${wish} is called done, but was not`);
          const isInDoubt = toasts.slice(wordsBefore).some((text) => DOUBT.test(text));
          if (value === false && isDone && !isInDoubt && isOnlyPress(wanted, atMs))
            report(`${wish} is called failed, but was done`);
          // What the operator has taken back or replaced needs no word, and a dialog shows why it could not save.
          if (value === false && wish !== 'save' && wish !== 'load' && toasts.length === wordsBefore)
            report(`${wish} is refused without a word`);
        },
        () => {},
      );
    },
    onSend: (name) => void sent.push({ name, pressCount }),
    onReply(name, isAccepted, isByFault) {
      const [request] = sent.splice(
        sent.findIndex((one) => one.name === name),
        1,
      );
      const reply = {
        // What one of two devices has not done is not done.
        name: isAccepted && isByFault ? `half of ${name}` : name,
        atMs: performance.now(),
        pressCount: request?.pressCount ?? pressCount,
      };
      if (isAccepted) accepted.push(reply);
      else if (!isRoutine(name) && !HARMLESS.test(name) && !IN_DIALOG.test(name))
        refused.push({ ...reply, wordsBefore: countWords() });
    },
    atRest() {
      for (const { name, atMs, pressCount, wordsBefore } of refused) {
        // What the page has sent again by itself needs no word.
        const isRepeated = accepted.some(
          (one) => one.name === name && one.atMs >= atMs && one.pressCount === pressCount,
        );
        if (countWords() === wordsBefore && !isRepeated) report(`a refusal of the devices is not told: ${name}`);
      }
    },
  };
};
