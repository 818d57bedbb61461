import { ReplyCode } from '../../foundation/enums/replyCodes';
import { logger } from '../../foundation/logging/logger';
import type { DeviceKey } from '../../foundation/types/deviceKey';
import { type Failure, failedReply, isSuccess, type ServiceReply } from '../client/serviceReply';
import { tellRefusal } from './tellRefusal';

export interface Edit<Value, Id extends number | string = number> extends DeviceKey<Id> {
  value: Value;
}

/** One property of one kind of thing: how it is read, drawn and sent. */
export interface ChangeRules<Value, Id extends number | string = number> {
  /** What the page shows now, as plain data. Nothing when the thing is gone. */
  read(key: DeviceKey<Id>): Value | undefined;
  draw(edits: Edit<Value, Id>[]): void;
  /** One request with the edits of this device. */
  send(sn: string, edits: Edit<Value, Id>[]): Promise<ServiceReply>;
  /** A better text for a refusal than the general one. */
  explain?(reply: Failure): string | undefined;
}

export interface ChangeOutcome {
  /** Every device took its edits. */
  isAccepted: boolean;
  replies: Map<string, ServiceReply>;
}

/** The edits of one thing that are under way, oldest first, after the last value that its device is known to have. */
interface History<Value> {
  settled: Value | undefined;
  pending: { value: Value }[];
  /** What `read` gave after our last drawing. Anything else was put there by a report, and is the truth. */
  drawn: string | undefined;
}

let underWayCount = 0;

/** Something is drawn that its device has not answered yet. */
export const hasChangesUnderWay = () => underWayCount > 0;

/**
 * Makes the action for a change: it draws at once, sends one request per device, and on a refusal puts that device's
 * old values back and tells the operator. Changes of the same thing may overlap, as those of a slider do.
 */
export function optimisticChange<Value, Id extends number | string = number>(rules: ChangeRules<Value, Id>) {
  const histories = new Map<string, History<Value>>();
  const nameOf = ({ sn, id }: DeviceKey<Id>) => `${sn} ${id}`;
  const shown = (key: DeviceKey<Id>) => JSON.stringify(rules.read(key));

  function remember(edit: Edit<Value, Id>) {
    const history = histories.get(nameOf(edit)) ?? { settled: undefined, pending: [], drawn: undefined };
    histories.set(nameOf(edit), history);
    if (history.pending.length === 0 || history.drawn !== shown(edit)) history.settled = rules.read(edit);
    // An entry of its own, since a caller may hand in the same edit twice.
    const entry = { value: edit.value };
    history.pending.push(entry);
    return { edit, entry, history };
  }

  function draw(edits: Edit<Value, Id>[]): void {
    if (edits.length > 0) rules.draw(edits);
    for (const edit of edits) {
      const history = histories.get(nameOf(edit));
      if (history) history.drawn = shown(edit);
    }
  }

  /** Gives the edit that takes a refused one back, if it is still what the page shows. */
  function settle({ edit, entry, history }: ReturnType<typeof remember>, isAccepted: boolean): Edit<Value, Id>[] {
    const { pending } = history;
    const place = pending.indexOf(entry);
    // A newer edit was accepted meanwhile.
    if (place < 0) return [];

    const isNewest = place === pending.length - 1;
    if (isAccepted) {
      history.settled = edit.value;
      pending.splice(0, place + 1);
    } else {
      pending.splice(place, 1);
    }
    if (pending.length === 0) histories.delete(nameOf(edit));

    const value = pending.length > 0 ? pending.at(-1)?.value : history.settled;
    const isTakenBack = !isAccepted && isNewest && history.drawn === shown(edit) && value !== undefined;
    return isTakenBack ? [{ ...edit, value }] : [];
  }

  async function sendSafely(sn: string, edits: Edit<Value, Id>[]): Promise<ServiceReply> {
    underWayCount++;
    try {
      return await rules.send(sn, edits);
    } catch (error) {
      logger.error('[optimisticChange] the request could not be made', error);
      return failedReply();
    } finally {
      underWayCount--;
    }
  }

  return async function change(edits: Edit<Value, Id>[]): Promise<ChangeOutcome> {
    const remembered = edits.map(remember);
    draw(edits);

    const replies = new Map<string, ServiceReply>();
    await Promise.all(
      [...new Set(edits.map(({ sn }) => sn))].map(async (sn) => {
        const own = remembered.filter(({ edit }) => edit.sn === sn);
        const reply = await sendSafely(
          sn,
          own.map(({ edit }) => edit),
        );
        replies.set(sn, reply);
        draw(own.flatMap((each) => settle(each, isSuccess(reply))));
        if (!isSuccess(reply) && reply.code !== ReplyCode.cancelled) tellRefusal(sn, reply, rules.explain?.(reply));
      }),
    );
    return { isAccepted: [...replies.values()].every(isSuccess), replies };
  };
}
