import type { MakeCheck, Wish } from '../Stage';

/** What an operator is told of in a message, since nothing else on the page shows it. */
const TOLD: Partial<Record<Wish, RegExp>> = {
  cut: /^POST vexhub\/screen\/cut$/,
  match: /^POST vexhub\/screen\/cut$/,
  take: /^POST vexhub\/screen\/take$/,
  save: /^POST vexhub\/preset\/create$/,
  load: /^POST vexhub\/preset\/apply$/,
};
const CREATION = /^PUT layers\/create$/;
/** What has no dialog of its own, which would show a refusal. */
const SHOWN = /^(PUT|POST|DELETE) (layers|interface|vexhub.screen.(cut|take|ftb|freeze|pgm-edit))/;
/** Says that the outcome is not known, which is no wrong word about it. */
const DOUBT = /did not confirm|No answer from/;
/** So long a press may count for what is done. */
const PATIENCE_MS = 6000;
/** The operator asks for these again by himself when he sees that nothing has come of them. */
const ROUTINE = /select|preview|switch-effect|swap|lock|data-change|binding|habit|key|login|resource|assess/i;
/** A message may come so long after the refusal, when the page first looks what is true. */
const WORD_MS = 20_000;

/** Whatever was refused is said to the operator, and nothing is called done that no device has done. */
export const saysWhatFailed: MakeCheck = ({ report, toasts }) => {
  const accepted: { name: string; atMs: number }[] = [];
  const refused: { name: string; atMs: number; wordsBefore: number }[] = [];
  /** What the actions have given as their results, which a dialog shows. */
  let failureAtMs = -Infinity;

  const isDoneSince = (wanted: RegExp, sinceMs: number) =>
    accepted.some(({ name, atMs }) => atMs >= sinceMs && wanted.test(name));

  const presses: { request: string; atMs: number }[] = [];
  /** Whether what was done since then can be the work of no other press. */
  const isOnlyPress = ({ source }: RegExp, atMs: number) =>
    presses.filter((one) => one.request === source && one.atMs > atMs - PATIENCE_MS).length === 1;

  /** How many messages there were before the newest press. Some obstacles are told at once. */
  let wordsBeforePress = 0;
  /** When the operator last closed the project, with which all ends that he has asked for before. */
  let closedAtMs = -Infinity;

  return {
    onStep({ name }) {
      wordsBeforePress = toasts.length;
      if (name === 'reopenProject') closedAtMs = performance.now();
    },
    onWish(wish, result) {
      const [atMs, wordsBefore] = [performance.now(), wordsBeforePress];
      const wanted = TOLD[wish];
      if (wanted) presses.push({ request: wanted.source, atMs });
      if (wish === 'create') presses.push({ request: CREATION.source, atMs });
      if (!(result instanceof Promise)) return;
      result.then(
        (value) => {
          if (!value) failureAtMs = performance.now();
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
    onReply(name, isAccepted, isByFault) {
      // What one of two devices has not done is not done.
      if (isAccepted) accepted.push({ name: isByFault ? `half of ${name}` : name, atMs: performance.now() });
      else if (SHOWN.test(name) && !ROUTINE.test(name))
        refused.push({ name, atMs: performance.now(), wordsBefore: toasts.length });
    },
    atRest() {
      for (const { name, atMs, wordsBefore } of refused) {
        const isRepeated = accepted.some((one) => one.name === name && one.atMs >= atMs);
        const isInDialog = failureAtMs >= atMs && failureAtMs - atMs < WORD_MS;
        if (toasts.length === wordsBefore && !isRepeated && !isInDialog)
          report(`a refusal of the devices is not told: ${name}`);
      }
    },
  };
};
