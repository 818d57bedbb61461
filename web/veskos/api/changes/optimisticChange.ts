// An optimistic change is drawn ahead, which means before its device has answered. Views show it at once, and the old
// value comes back when the device refuses.
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { logger } from '../../foundation/logging/logger';
import type { DeviceKey } from '../../foundation/types/deviceKey';
import { type Failure, failedReply, isSuccess, type ServiceReply } from '../client/serviceReply';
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
  send(sn: string, edits: Edit<Value, Id>[]): Promise<ServiceReply>;
  /** Gives a better text for a refusal than the general one. */
  explain?(reply: Failure): string | undefined;
}

export interface ChangeOutcome {
  /** Whether every device has taken its edits. */
  isAccepted: boolean;
  replies: Map<string, ServiceReply>;
}

/** What is known of one thing while edits of it are under way. */
interface History<Value> {
  /** The last value that the device is known to have. */
  settled: Value | undefined;
  /** The edits that the device has not answered yet, oldest first. */
  pending: { value: Value }[];
  /**
   * What `read` gave after our last drawing. If it gives something else now, a report has put that there, and it is the
   * truth.
   */
  drawn: string | undefined;
}

/** How many requests with changes a device has not answered yet, by serial number. */
const underWay = new Map<string, number>();

/**
 * Says whether a change is drawn ahead of this device. While one is, the page does not read the device again, because
 * that would take the change back.
 */
export const hasChangesUnderWay = (sn: string) => (underWay.get(sn) ?? 0) > 0;

const countUnderWay = (sn: string, step: number) => underWay.set(sn, (underWay.get(sn) ?? 0) + step);

/**
 * Makes the function that changes one property. It draws the edits at once and sends one request per device. When a
 * device refuses, it puts that device's old values back and tells the operator. Changes of the same thing may overlap,
 * as those of a slider do.
 */
export function optimisticChange<Value, Id extends number | string = number>(rules: ChangeRules<Value, Id>) {
  const histories = new Map<string, History<Value>>();
  const nameOf = ({ sn, id }: DeviceKey<Id>) => `${sn} ${id}`;
  const shown = (key: DeviceKey<Id>) => JSON.stringify(rules.read(key));

  function remember(edit: Edit<Value, Id>) {
    const history = histories.get(nameOf(edit)) ?? { settled: undefined, pending: [], drawn: undefined };
    histories.set(nameOf(edit), history);
    if (history.pending.length === 0 || history.drawn !== shown(edit)) history.settled = rules.read(edit);
    // Each edit gets an entry of its own, since a caller may hand in the same edit twice.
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

  /**
   * Notes the answer to an edit. If it was refused and the page still shows its value, this gives the edit that takes
   * it back.
   */
  function settle({ edit, entry, history }: ReturnType<typeof remember>, isAccepted: boolean): Edit<Value, Id>[] {
    const { pending } = history;
    const place = pending.indexOf(entry);
    // This answer no longer matters, because a newer edit was accepted meanwhile.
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
    countUnderWay(sn, 1);
    try {
      return await rules.send(sn, edits);
    } catch (error) {
      logger.error('[optimisticChange] the request could not be made', error);
      return failedReply();
    } finally {
      countUnderWay(sn, -1);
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
