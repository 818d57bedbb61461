// An optimistic change is drawn ahead, which means before its device has answered. Views show it at once, and the old
// value comes back when the device refuses.
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { logger } from '../../foundation/logging/logger';
import type { DeviceKey } from '../../foundation/types/deviceKey';
import {
  type ChangeReply,
  cancelledReply,
  type Failure,
  failedReply,
  isSuccess,
  type ServiceReply,
} from '../client/serviceReply';
import { repeatChange } from './repeatChange';
import { tellRefusal } from './tellRefusal';

/** The new value for one thing, such as a layer, that a device has under this id. */
export interface Edit<Value, Id extends number | string = number> extends DeviceKey<Id> {
  value: Value;
}

/** How one property of one kind of thing is read, drawn and sent, such as the opacity of layers. */
export interface ChangeRules<Value, Id extends number | string = number> {
  /** Gives what the page shows now, as plain data. Gives nothing when the thing is gone. */
  read(key: DeviceKey<Id>): Value | undefined;
  draw(edits: Edit<Value, Id>[]): void;
  /** Sends one request with all edits of this device. */
  send(sn: string, edits: Edit<Value, Id>[]): Promise<ChangeReply>;
  /** Whether the same request acts anew, such as by playing a file from its start. It is then never sent twice. */
  actsAnew?: true;
  /** Gives a better text for a refusal than the general one. */
  explain?(reply: Failure): string | undefined;
  /**
   * Reads from the devices what they have, after a request for these edits has failed. The answer alone may have got
   * lost, or one of several devices has refused.
   */
  readBack(edits: Edit<Value, Id>[]): unknown;
}

export interface ChangeOutcome {
  /** Whether every device has taken its edits. A device whose edits were all overtaken by newer ones has not. */
  isAccepted: boolean;
  replies: Map<string, ServiceReply>;
}

/** What is known of one thing while edits of it are under way. */
interface History<Value> {
  /** The last value that the device is known to have. */
  settled: Value | undefined;
  /** The edits that the device has not answered yet, oldest first. */
  pending: object[];
  /**
   * What `read` gave after our last drawing. If it gives something else now, a report has put that there, and it is the
   * truth.
   */
  drawn: string | undefined;
}

/** How many changes a device has not answered yet, by serial number. @owner request */
const underWay = new Map<string, number>();

/**
 * Says whether a change is drawn ahead of this device. While one is, the page does not read the device again, because
 * that would take the change back.
 */
export const hasChangesUnderWay = (sn: string) => (underWay.get(sn) ?? 0) > 0;

const countUnderWay = (sn: string, step: number) => underWay.set(sn, (underWay.get(sn) ?? 0) + step);

/**
 * Makes the function that changes one property. It draws the edits at once and sends one request per device. When a
 * device refuses, it puts that device's old values back and tells the operator.
 *
 * Changes may come faster than a device answers. Each waits for the answer to the one before, since requests that are
 * under way together may arrive in any order, and the device would keep an older choice than the page shows. Of several
 * edits that wait for the same thing, only the newest is sent.
 */
export function optimisticChange<Value, Id extends number | string = number>(rules: ChangeRules<Value, Id>) {
  const histories = new Map<string, History<Value>>();
  /** The newest change of each device that has unanswered ones, by serial number. */
  const turns = new Map<string, Promise<ServiceReply>>();
  const nameOf = ({ sn, id }: DeviceKey<Id>) => `${sn} ${id}`;
  const shown = (key: DeviceKey<Id>) => JSON.stringify(rules.read(key));

  function remember(edit: Edit<Value, Id>) {
    const history = histories.get(nameOf(edit)) ?? { settled: undefined, pending: [], drawn: undefined };
    histories.set(nameOf(edit), history);
    if (history.pending.length === 0 || history.drawn !== shown(edit)) history.settled = rules.read(edit);
    // Each edit gets an entry of its own, since a caller may hand in the same edit twice.
    const entry = {};
    history.pending.push(entry);
    return { edit, entry, history };
  }

  type Remembered = ReturnType<typeof remember>;

  function draw(edits: Edit<Value, Id>[]): void {
    if (edits.length > 0) rules.draw(edits);
    for (const edit of edits) {
      const history = histories.get(nameOf(edit));
      if (history) history.drawn = shown(edit);
    }
  }

  const isNewest = ({ entry, history }: Remembered) => history.pending.at(-1) === entry;

  /** Shows edits again that a report has covered while they waited. They are newer than what it told. */
  function uncover(waited: readonly Remembered[]): void {
    const covered = waited.filter(({ edit, history }) => {
      const value = rules.read(edit);
      if (value === undefined || history.drawn === shown(edit)) return false;
      history.settled = value;
      return true;
    });
    draw(covered.map(({ edit }) => edit));
  }

  /** Notes the answer to an edit. If it was refused and the page still shows it, this gives the edit that undoes it. */
  function settle({ edit, entry, history }: Remembered, isAccepted: boolean): Edit<Value, Id>[] {
    history.pending.splice(history.pending.indexOf(entry), 1);
    if (isAccepted) history.settled = edit.value;
    // The page shows a newer edit, which is yet to be sent.
    if (history.pending.length > 0) return [];

    histories.delete(nameOf(edit));
    const value = history.settled;
    return !isAccepted && value !== undefined && history.drawn === shown(edit) ? [{ ...edit, value }] : [];
  }

  /** Sends edits, once more if no answer came and nothing newer waits. */
  async function sendSafely(sn: string, due: readonly Remembered[]): Promise<ServiceReply> {
    const edits = due.map(({ edit }) => edit);
    try {
      const isStillMeant = () => !rules.actsAnew && due.every(isNewest);
      const failure = await repeatChange(() => rules.send(sn, edits), { isStillMeant });
      return failure ?? { code: ReplyCode.success, message: '', data: undefined };
    } catch (error) {
      logger.error('[optimisticChange] the request could not be made', error);
      return failedReply();
    }
  }

  /** Sends the edits of one device, but for those that were overtaken while they waited. */
  async function carryOut(sn: string, own: readonly Remembered[]): Promise<ServiceReply> {
    const due = own.filter(isNewest);
    for (const each of own) if (!due.includes(each)) settle(each, false);
    if (due.length === 0) return cancelledReply();
    uncover(due);
    const edits = due.map(({ edit }) => edit);
    const reply = await sendSafely(sn, due);
    draw(due.flatMap((each) => settle(each, isSuccess(reply))));
    if (!isSuccess(reply) && reply.code !== ReplyCode.cancelled) tellRefusal(sn, reply, rules.explain?.(reply));
    if (!isSuccess(reply)) rules.readBack(edits);
    return reply;
  }

  /** Carries out a change after those that the device has not answered yet. Without any, it is sent at once. */
  async function takeTurn(sn: string, own: readonly Remembered[]): Promise<ServiceReply> {
    const before = turns.get(sn);
    const turn = before ? before.catch(() => undefined).then(() => carryOut(sn, own)) : carryOut(sn, own);
    turns.set(sn, turn);
    countUnderWay(sn, 1);
    try {
      return await turn;
    } finally {
      countUnderWay(sn, -1);
      if (turns.get(sn) === turn) turns.delete(sn);
    }
  }

  return async function change(edits: Edit<Value, Id>[]): Promise<ChangeOutcome> {
    const remembered = edits.map(remember);
    draw(edits);

    const replies = new Map<string, ServiceReply>();
    await Promise.all(
      [...new Set(edits.map(({ sn }) => sn))].map(async (sn) => {
        const own = remembered.filter(({ edit }) => edit.sn === sn);
        replies.set(sn, await takeTurn(sn, own));
      }),
    );
    return { isAccepted: [...replies.values()].every(isSuccess), replies };
  };
}
