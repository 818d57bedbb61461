import { HOLDS } from '../../../../web/veskos/device/screenRules/commonState';
import { A, B } from '../../showBench';
import { findCause } from '../causes';
import type { MakeCheck, Step } from '../Stage';
import { isRoutine } from '../virtualService';
import { followLayerLives, listChangedLayers } from './layerLives';
import { listSwitchedScreens } from './readLook';
import { EXCHANGES, findWish, REQUESTS } from './requests';

const TBAR = 'POST vexhub/screen/tbar';
/** A busy device gets a step of the T-bar again after this time. */
const TBAR_REPETITION_MS = 110;
const CREATION = 'PUT layers/create';
const listLayerIds = (body: string): readonly string[] => body.match(/(?<="layerId":)\d+/g) ?? [];
/** What is asked for in a dialog, which shows a refusal by itself. */
const IN_DIALOG = /normal-(create|delete)|preset.create|source-backup/;
/** Says that the outcome is not known, or that a device is away. Neither is a wrong word about what the others have done. */
const DOUBT = /did not confirm|No answer from|is offline|has not answered|may have been done|Check what is on air/;
/** Says that edits which waited for a device were given up. */
const DROPPED = /What was not sent yet was dropped/;
/** Says that others have ended a move, of whose last step nothing more is to be told. */
const ENDED = /has ended/;
/**
 * The operator asks for these again by himself when he sees that nothing has come of them. The page takes a cursor off by
 * itself until that is done.
 */
const HARMLESS = /select|preview|switch-effect|swap|cutout.color|font/;
/** A drop hides the picture over the programme on the way to the next one, and tells by itself when that does not come. */
const HIDING = /"changedValue":\{"enable":0\}/;
/** Nobody can know what another console has changed in the last moment. */
const UNSEEN_MS = 150;
/** For so long another console takes the devices out of the project. */
const LONGEST_ABSENCE_MS = 3000;
/** So long a key of a desk is on its way. */
const KEY_WAY_MS = 50;

/** What the devices have said to a request. */
interface Reply {
  step: Step | undefined;
  name: string;
  body: string;
  atMs: number;
  isAccepted: boolean;
  /**
   * Whether another console has acted at the same time, or the layer was gone before the answer. An edit that this replaces
   * has nothing left to tell of.
   */
  isReplaced?: boolean;
  /** How much had been said because of the step before. */
  wordCount: number;
}

/** Whatever was refused is said to the operator, and nothing is called done that no device has done. */
export const saysWhatFailed: MakeCheck = ({ report, listWords, device, toasts, panels }) => {
  const replies: Reply[] = [];
  const findDone = (wanted: string, isMeant: (reply: Reply) => boolean) =>
    replies.find((reply) => reply.isAccepted && reply.name === wanted && isMeant(reply));
  /** Tells for each press of FREEZE, BLACK or PGM EDIT whether the devices are as it wants them. */
  const holds = new Map<Step | undefined, () => boolean>();
  /** The newest press of each kind. One that takes FREEZE back replaces the one before it, and BLACK does so too. */
  const latest = new Map<string, Step | undefined>();
  let otherAtMs = -Infinity;
  /** When a load or fade has last come to its end and brought other layers. */
  let broughtAtMs = -Infinity;
  /** When the operator last closed the project, or its devices left it or came back. That ends all that was asked before. */
  let closedAtMs = -Infinity;
  /** When a device was last lost. A switch is done when those that are there have done it. */
  let awayAtMs = -Infinity;
  /** When each step was made. */
  const madeAtMs = new Map<Step | undefined, number>();
  /**
   * When the values of later requests of a press were asked for. While a device answers the first one, the page keeps the
   * newest value, which may come from the next press on the same control.
   */
  const renewedAtMs = new Map<string, number>();
  /** The steps of a hand that goes on with what it holds. They are one edit, of which the last value counts. */
  const edits = new Map<Step | undefined, Step[]>();
  let newest: Step[] = [];
  let lastOfTbar: Step | undefined;
  const listEdit = (step: Step | undefined) => edits.get(step) ?? [step];
  const listEditWords = (step: Step | undefined) => listEdit(step).flatMap((one) => listWords(one));

  const lives = followLayerLives();
  const isRecent = (atMs: number) => performance.now() < atMs + UNSEEN_MS;
  /** When the switch or preset was pressed that the page has sent last. */
  let switchedAtMs = -Infinity;

  /**
   * Whether a layer of this request was deleted or has gone on air since the press, or just before it. A switch that the
   * operator has pressed after the edit says that it did not wait for it.
   */
  function isForGone(step: Step | undefined, body: string): boolean {
    const pressedAtMs = renewedAtMs.get(body) ?? madeAtMs.get(step) ?? 0;
    const isGone = (name: string) => !lives.hasNamed(name, pressedAtMs - UNSEEN_MS);
    const isAnyGone = listLayerIds(body).some((id) => [A, B].some((sn) => isGone(`${sn} ${id}`)));
    return isAnyGone && (switchedAtMs < pressedAtMs || toasts.some((text) => DROPPED.test(text)));
  }

  /** Whether what was to be deleted is not there any more, which is as it was meant. */
  const areDeleted = (body: string) =>
    [A, B].every((sn) => {
      const isNamed = ({ layerId }: { layerId: number }) => listLayerIds(body).includes(String(layerId));
      return !body.includes(`"sn":"${sn}"`) || !device(sn).layerList.some(isNamed);
    });

  return {
    onOther() {
      otherAtMs = performance.now();
      for (const reply of replies) reply.isReplaced ||= isRecent(reply.atMs);
    },
    onStep(step) {
      const { name } = step;
      madeAtMs.set(step, performance.now());
      if (step.by === 'own') {
        if (!panels.goesOn(name)) newest = [];
        newest.push(step);
        edits.set(step, newest);
      }
      if (name === 'tbar' && step.by !== 'other') lastOfTbar = step;
      if (name === 'deviceAway') awayAtMs = performance.now();
      if (name === 'reopenProject') closedAtMs = performance.now();
      if (name === 'devicesLeave') closedAtMs = performance.now() + LONGEST_ABSENCE_MS + UNSEEN_MS;
    },
    onChange(change) {
      lives.note(change);
      // A refusal needs a moment to be told, and by then its layer may be gone.
      for (const reply of replies)
        reply.isReplaced ||= !reply.isAccepted && isRecent(reply.atMs) && isForGone(reply.step, reply.body);
      if (!change.request && listChangedLayers(change).length > 0) broughtAtMs = performance.now();
    },
    onWish(wish, result) {
      const [atMs, step] = [performance.now(), findCause()];
      const wanted = wish === 'create' ? CREATION : REQUESTS[wish];
      const kind = wish === 'black' ? 'freeze' : wish;
      latest.set(kind, step);
      if (!wanted || !(result instanceof Promise)) return;
      const judge = (value: unknown) => {
        if (closedAtMs > atMs) return;
        const words = listWords(step, true);
        const isDone = findDone(wanted, (reply) => reply.step === step);
        // What was asked of the devices that were there is not done by one that has come back since.
        const isPartial = isDone?.body.includes('"snList"');
        // A layer that another console has taken to air before the answer is there, but no more to be selected. Its load may
        // have begun before the press.
        const isTaken = wish === 'create' && Math.max(otherAtMs, broughtAtMs) >= atMs - UNSEEN_MS;
        // Without an answer only the devices tell, and another console may have taken back what they had done.
        const isGone = otherAtMs >= atMs && holds.get(step)?.() === false;
        const isLeft = isDone && !isPartial && !isTaken && !isGone;
        // A switch that did not wait for an edit is told of as such, and names the device.
        if (value === false && isLeft && ![...words, ...toasts].some((text) => DOUBT.test(text)))
          report(`${wish} is called failed, but was done`);
        // What the operator has taken back or replaced needs no word, and a dialog shows why it could not save. One word tells
        // of all edits that a switch has not waited for.
        const isTold = words.length > 0 || toasts.some((text) => DROPPED.test(text));
        if (value === false && !isDone && wish !== 'save' && wish !== 'load' && !isTold)
          report(`${wish} is refused without a word`);
        // A key of a desk may have asked for the same a moment before. Another console may have brought it about without the
        // page's request, as BLACK ends a freeze.
        if (
          value === true &&
          wish !== 'create' &&
          awayAtMs < atMs &&
          (latest.get(kind) === step || !holds.has(step)) &&
          !holds.get(step)?.() &&
          !findDone(wanted, (reply) => reply.atMs >= atMs - KEY_WAY_MS)
        )
          report(`${wish} is called done, but was not`);
      };
      result.then(judge, () => {});
    },
    onSend(name, body) {
      const step = findCause();
      if (EXCHANGES.includes(name)) switchedAtMs = madeAtMs.get(step) ?? performance.now();
      if (step && replies.some((one) => one.step === step && one.name === name && one.body !== body)) {
        const isAlike = ([one]: [Step | undefined, number]) => one?.by === step.by && one.name === step.name;
        renewedAtMs.set(body, [...madeAtMs].findLast(isAlike)?.[1] ?? 0);
      }
      const wish = findWish(name, body);
      if (wish !== 'freeze' && wish !== 'black' && wish !== 'pgmEdit') return;
      const [guids, isWanted] = [listSwitchedScreens(body), /"(freeze|enable|pgmEdit)":1/.test(body)];
      const listShares = () => [A, B].flatMap((sn) => device(sn).screenList.filter(({ guid }) => guids.includes(guid)));
      const areAsWanted = () => listShares().every((share) => HOLDS[wish](share) === isWanted);
      // A press for what an earlier one has done already is done, though its own request is on its way for long.
      const wereAsWanted = areAsWanted();
      holds.set(step, () => wereAsWanted || areAsWanted());
    },
    onReply(name, isAccepted, isByFault, body) {
      const step = findCause();
      // What one of two devices has not done is not done. One that is away does nothing of its share.
      const isAnyAway = [A, B].some((sn) => body.includes(`"sn":"${sn}"`) && !device(sn).baseInfo.online);
      const done = isAccepted && (isByFault || isAnyAway) ? `half of ${name}` : name;
      const wordCount = listEditWords(step).length;
      const atMs = performance.now();
      const hasNothingLeft = isForGone(step, body) || (name === 'DELETE layers' && areDeleted(body));
      const isReplaced = atMs < otherAtMs + UNSEEN_MS || (!isAccepted && !isByFault && hasNothingLeft);
      replies.push({ step, name: done, body, atMs, isAccepted, isReplaced, wordCount });
    },
    atRest() {
      // The hand has brought the T-bar back to where the devices have it, and nothing was left for them to refuse.
      const lastTry = replies.findLast(({ name }) => name === TBAR);
      const backMs = (madeAtMs.get(lastOfTbar) ?? Infinity) - (lastTry?.atMs ?? 0);
      const isTbarBack = lastTry?.step !== lastOfTbar && backMs < TBAR_REPETITION_MS;
      for (const { name, body, atMs, step, wordCount, isAccepted, isReplaced } of replies) {
        if (
          (madeAtMs.get(step) ?? 0) < closedAtMs ||
          isAccepted ||
          isReplaced ||
          isRoutine(name) ||
          (isTbarBack && name === TBAR && step === lastTry?.step) ||
          HARMLESS.test(name) ||
          (HIDING.test(body) && step?.name.startsWith('drop')) ||
          IN_DIALOG.test(name)
        )
          continue;
        // What the page has sent again by itself needs no word, nor does the refusal of what was done without an answer.
        const again = findDone(name, (one) =>
          one.atMs >= atMs
            ? listEdit(step).includes(one.step) || one.body === body
            : one.step === step && one.body === body,
        );
        // The device is asked, and has the value from an earlier request.
        const hadIt = replies.findLast((one) => one.isAccepted && one.name === name && one.atMs < atMs)?.body === body;
        const words = listEditWords(step);
        // Another console may have pressed the same a moment before.
        const isDone = holds.get(step)?.();
        if (!isDone && !again && !hadIt && words.length === wordCount && !words.some((text) => ENDED.test(text)))
          report(`a refusal of the devices is not told: ${name}`);
      }
    },
  };
};
