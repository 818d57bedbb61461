import { toast } from '../../../kit/toast/toast';
import { describeRefusal } from '../../api/changes/tellRefusal';
import type { Failure } from '../../api/client/serviceReply';
import { lasting } from '../../api/stores/terms';
import { ScreenLoadingType } from '../../foundation/enums/screen';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import type { ScreenHold } from '../../layers/editorTypes';
import { areNotesShownAtom, beginAction, forgetOutcomes, type openNote, type SwitchingAction } from './actionNotes';
import { devicesOf, findScreens } from './switchTargets';
import type { Turn } from './Turn';

/** Puts a reason into words that also say what it is about. */
export type Explain = (reason: string) => string;

export const asItIs: Explain = (reason) => reason;

/** Tells the operator of an obstacle. True when there is one. */
export function tellObstacle(obstacle: string | undefined, explain = asItIs): boolean {
  if (obstacle) toast.warning(explain(obstacle));
  return Boolean(obstacle);
}

export const namesOf = (snList: readonly string[]) =>
  snList.map((sn) => readDeviceBaseInfo(sn)?.deviceName ?? sn).join(', ');

export const describeWait = (snList: readonly string[]) =>
  formatMessage({ id: 'switching-answer-due' }, { name: namesOf(snList) });

/** What a press before is doing, as it is told to whoever waits for it. */
const TURN_TEXTS = {
  [ScreenLoadingType.tbar]: 'common-tbar-start',
  [ScreenLoadingType.cut]: 'screen-take-tips',
  [ScreenLoadingType.take]: 'screen-take-tips',
  [ScreenLoadingType.load]: 'presets-apply-loading',
  [ScreenLoadingType.save]: 'preset-saving',
} as const satisfies Record<ScreenHold, MessageId>;

/** Says what a press still waits for: one before it, or the answers to edits of its screens. */
export function describeAhead({ ahead, guids }: Turn): string {
  const first = ahead.find(({ isOver }) => !isOver);
  return first ? formatMessage({ id: TURN_TEXTS[first.kind] }) : describeWait(devicesOf(findScreens(guids)));
}

/**
 * Tells which devices may not have done as asked, all in one message, since a second alarm would push the first off the
 * page.
 */
export function tellDoubt(snList: readonly string[], wereRead: boolean, explain = asItIs): void {
  toast.alarm(explain(describeDoubt(snList, wereRead)));
}

function describeDoubt(snList: readonly string[], wereRead: boolean): string {
  return formatMessage({ id: wereRead ? 'switching-not-confirmed' : 'switching-unknown' }, { name: namesOf(snList) });
}

/** So long after the press the operator is told what it waits for, whatever it has waited for before. */
const WAIT_NOTICE_MS = 2000;
/** What is over within this time needs no word, however long ago the press was. */
const BRIEF_MS = 300;

/**
 * Shows what an action waits for if that takes longer than usual, and there is something by then. Gives the function that
 * ends the wait.
 */
export function noteWait(
  { note, end, openedAtMs }: ReturnType<typeof openNote>,
  describe: () => string | false,
  delayMs = Math.max(BRIEF_MS, openedAtMs + WAIT_NOTICE_MS - performance.now()),
) {
  const timer = setTimeout(() => {
    const reason = describe();
    if (reason) note('waiting', { reason });
  }, delayMs);
  return () => {
    clearTimeout(timer);
    end();
  };
}

/** So long a refusal stays. What bars the keys is also said beside them, for as long as it lasts. */
const READABLE_MS = 3000;
/** So long a failure or a doubt stays that was not to be foreseen. */
const FAILURE_MS = 8000;

export type SwitchingReport = ReturnType<typeof reportAction>;

/** Tells how one action of the switching block fares: in a message of the page, and in the block itself. */
export function reportAction(action: SwitchingAction, screens: readonly ScreenRecord[]) {
  const notes = beginAction(action, screens.map(({ name }) => name).join(', '));
  const { note, end, withdraw } = notes;
  const isOpen = lasting();

  /** Says beside the keys what went wrong, for a while, since that covers layers. */
  function noteFor(shownMs: number, kind: 'failed' | 'unconfirmed', reason: string): void {
    const shown = note(kind, { reason });
    setTimeout(() => forgetOutcomes(shown), shownMs);
  }

  /** Tells once why the action has failed: beside the keys, or in a message where these are out of view. */
  function fail(reason: string, shownMs: number, tell: (text: string) => void = tellObstacle): void {
    if (screens.length === 0 || !areNotesShownAtom.get()) tell(reason);
    // Without a screen, nothing could have failed.
    if (screens.length === 0) return;
    noteFor(shownMs, 'failed', reason);
  }

  return {
    note,
    end,
    withdraw,
    waitFor: (describe: () => string | false, delayMs?: number) => noteWait(notes, describe, delayMs),
    /**
     * Stops the action at the press if `find` gives something that bars it, of which the operator is told. True when there
     * is such a thing.
     */
    isBarred(find: () => string | undefined): boolean {
      const reason = find();
      if (reason) fail(reason, READABLE_MS);
      return reason !== undefined;
    },
    /** Stops the action if there is an obstacle, of which the operator is told. True when there is one. */
    isStopped(obstacle: string | undefined): boolean {
      if (obstacle) fail(obstacle, FAILURE_MS);
      return obstacle !== undefined;
    },
    /**
     * Tells why the service has refused. It answers for all devices at once, and names none. The page may know the one
     * at fault. What got no answer was not refused, and may have been done all the same. In the next project, nobody is
     * told.
     */
    refuse(reply: Failure, knownReason?: string): void {
      if (!isOpen()) return;
      const { isUnanswered } = reply;
      const reason = (isUnanswered ? undefined : knownReason) ?? describeRefusal(reply);
      if (isUnanswered) {
        toast.error(reason);
        noteFor(FAILURE_MS, 'unconfirmed', reason);
      } else fail(reason, FAILURE_MS, toast.error);
    },
    doubt(snList: readonly string[], wereRead: boolean, knownReason?: string): void {
      const reason = knownReason ?? describeDoubt(snList, wereRead);
      noteFor(FAILURE_MS, 'unconfirmed', reason);
      // This stays until it was read.
      toast.alarm(reason);
    },
  };
}
