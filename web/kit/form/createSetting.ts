import { isEqual } from '../../common/isEqual';
import { type Ahead, createOutbox, type Sender } from './outbox';
import type { Change, GestureRecord, MadeChange, Setting, SettingRules } from './setting';
import { withoutChange } from './withoutChange';

export interface UndoableSetting<Thing, Value, Refusal = unknown> extends Setting<Thing, Value> {
  /** Makes a change like `set`, for a caller who shows the refusal himself. */
  ask(things: readonly Thing[], change: Change<Thing, Value>): Promise<{ isTaken: boolean; refusal?: Refusal }>;
  /** Takes back what a gesture has changed. What others have changed since stays. */
  takeBack(changes: readonly MadeChange<Thing, Value>[]): GestureRecord<Thing, Value>;
  /** Makes a change as part of a larger action, which has already asked for obstacles. */
  changeAsPart(things: readonly Thing[], change: Change<Thing, Value>): GestureRecord<Thing, Value>;
}

function createAnswer() {
  let answer = (_isTaken: boolean) => {};
  const settled = new Promise<boolean>((resolve) => {
    answer = resolve;
  });
  return { answer, settled };
}

const groupByReceiver = <Thing, Value>(aheads: readonly Ahead<Thing, Value>[]) =>
  [...new Set(aheads.map(({ lane }) => lane))].map((lane) => aheads.filter((ahead) => ahead.lane === lane));

/** Makes a setting, over whatever store its rules name. */
export function createSetting<Thing, Value, Refusal>(
  rules: SettingRules<Thing, Value, Refusal>,
): UndoableSetting<Thing, Value, Refusal> {
  const outbox = createOutbox(rules);
  const { read, nameOf, watch, offeredBy, track, isAway } = rules;
  const drawsClicks = !rules.check || rules.onlyEndCounts === true;

  function listMeant(things: readonly Thing[]): readonly Thing[] {
    const present = isAway ? things.filter((thing) => !isAway(thing)) : things;
    return present.length > 0 ? present : things;
  }

  function open(things: readonly Thing[], isPart = false) {
    const sender: Sender<Thing, Value> = {
      isOver: false,
      endedAtMs: Infinity,
      refused: new Set(),
      sent: new Map(),
      barred: new Set(),
    };
    const aheads = things.map(outbox.hold);
    const made = new Map(
      aheads.map((ahead, at) => {
        const before = read(ahead.find() ?? (things[at] as Thing));
        return [ahead, { key: ahead.key, find: ahead.find, before, after: before }];
      }),
    );
    /** What a click has changed that was drawn only after its check, by the key of each thing. */
    const clicked = new Map<unknown, { before: Value; after: Value }>();
    const { answer, settled } = createAnswer();
    const shares = groupByReceiver(aheads).map((own) => ({ own, ...createAnswer() }));

    function isStopped({ find }: Ahead<Thing, Value>): boolean {
      const thing = find();
      return thing !== undefined && rules.findObstacle?.(thing) !== undefined;
    }

    const readAll = () => new Map([...made.keys()].map((ahead) => [ahead, ahead.find()]));

    /** Adds what was drawn to what the gesture has done. What others have changed meanwhile is not part of that. */
    function noteDrawn(earlier: ReturnType<typeof readAll>): void {
      for (const [ahead, change] of made) {
        const [old, thing] = [earlier.get(ahead), ahead.find()];
        if (old && thing) change.after = withoutChange(change.after, read(thing), read(old));
      }
    }

    function move(change: Change<Thing, Value>, isDrawn = true): boolean {
      if (sender.isOver) return false;
      const movable = aheads.filter((ahead) => !sender.refused.has(ahead) && ahead.find());
      if (movable.length === 0 || (!isPart && movable.some(isStopped))) {
        void end();
        return false;
      }
      if (isDrawn) {
        const earlier = readAll();
        outbox.change(movable, change, sender);
        noteDrawn(earlier);
      } else {
        // Whoever keeps the gesture for an undo must know at once whether it is going to change anything.
        for (const ahead of movable) {
          const [own, thing] = [made.get(ahead), ahead.find()];
          if (own && thing) own.after = change(own.before, thing);
        }
        outbox.click(movable, (before, thing) => {
          const after = change(before, thing);
          clicked.set(track(thing).key, { before, after });
          return after;
        });
      }
      outbox.queue(movable, sender);
      return true;
    }

    const untilSent = (own: typeof aheads) => Promise.all(own.map((ahead) => outbox.untilSent(ahead, sender)));

    /** Returns what was refused to where the gesture has found it, unless a newer one has it in hand. */
    async function returnToStart(own: typeof aheads): Promise<void> {
      const astray = own.filter(
        (ahead) =>
          sender.refused.has(ahead) &&
          ahead.changes.size === 0 &&
          sender.sent.has(ahead) &&
          !isEqual(sender.sent.get(ahead), ahead.accepted),
      );
      for (const ahead of astray) outbox.change([ahead], () => sender.sent.get(ahead) as Value, sender);
      // What was given up has waited long, but the way back has not.
      if (astray.length > 0) sender.endedAtMs = performance.now();
      outbox.queue(astray, sender);
      await untilSent(astray);
    }

    async function settle(): Promise<void> {
      const endWaiting = outbox.tellWaiting(aheads, sender);
      await Promise.all(
        shares.map(async (share) => {
          await untilSent(share.own);
          if (rules.onlyEndCounts) await returnToStart(share.own);
          for (const ahead of share.own) noteOutcome(ahead);
          share.answer(!share.own.some((ahead) => sender.refused.has(ahead)));
        }),
      );
      endWaiting();
      outbox.release(aheads);
      answer(sender.refused.size === 0);
    }

    function noteOutcome(ahead: Ahead<Thing, Value>): void {
      const [change, thing] = [made.get(ahead), ahead.find()];
      if (!change) return;
      if (!sender.refused.has(ahead)) Object.assign(change, clicked.get(ahead.key));
      // A refused value is gone, so what is there now counts.
      else if (!thing || clicked.has(ahead.key) || rules.onlyEndCounts) change.after = change.before;
      else change.after = read(thing);
    }

    function end(): Promise<boolean> {
      if (sender.isOver) return settled;
      sender.isOver = true;
      // Where the hand has come to rest, a step that was skipped is the last value, and is tried once more.
      if (rules.onlyEndCounts) outbox.queue([...sender.barred], sender);
      onEnd?.();
      void settle();
      return settled;
    }

    function cancel(): void {
      if (sender.isOver) return;
      sender.isOver = true;
      sender.barred.clear();
      const held = aheads.filter((ahead) => !sender.refused.has(ahead));
      outbox.change(held, undoing([...made.values()]), sender);
      for (const change of made.values()) change.after = change.before;
      for (const { waiting } of held) waiting.delete(sender);
      // The old value is sent after any that has left, or that is still being checked and would leave after this.
      outbox.queue(
        held.filter((ahead) => sender.sent.has(ahead) || ahead.sending.has(sender)),
        sender,
      );
      void settle();
    }

    const changes = [...made.values()];
    const settledBy = (receiver: string) =>
      shares.find(({ own }) => own[0]?.lane.receiver === receiver)?.settled ?? settled;
    const onEnd = rules.follow?.({ changes, settled, settledBy, end, isPart });
    return { move, end, cancel, changes, settled, settledBy, sender };
  }

  /** Opens a gesture for those of the things that can be changed now, and tells afterwards of the others. */
  function openMeant(things: readonly Thing[]) {
    const meant = listMeant(things);
    const gesture = open(meant);
    const leftOut = things.filter((thing) => !meant.includes(thing));
    void gesture.settled.then((isTaken) => isTaken && leftOut.length > 0 && rules.tellLeftOut?.(leftOut));
    return gesture;
  }

  async function ask(things: readonly Thing[], change: Change<Thing, Value>) {
    const gesture = openMeant(things);
    const isMoved = gesture.move(change, drawsClicks);
    const isTaken = (await gesture.end()) && isMoved;
    return { isTaken, refusal: gesture.sender.refusal as Refusal | undefined };
  }

  /** Makes the change that undoes each thing's own change. */
  function undoing(changes: readonly MadeChange<Thing, Value>[]): Change<Thing, Value> {
    const byKey = new Map(changes.map(({ key, before, after }) => [key, { before, after }]));
    return (current, thing) => {
      const made = byKey.get(track(thing).key);
      return made ? withoutChange(current, made.before, made.after) : current;
    };
  }

  return {
    read,
    nameOf,
    watch,
    offeredBy,
    findObstacle: (thing) => rules.findObstacle?.(thing),
    listMeant,
    begin(things) {
      const { move, end, cancel } = openMeant(things);
      return { move: (change) => move(change), end, cancel };
    },
    ask,
    set: async (things, change) => (await ask(things, change)).isTaken,
    takeBack(changes) {
      const gesture = open(
        changes.flatMap((made) => made.find() ?? []),
        true,
      );
      gesture.move(undoing(changes));
      void gesture.end();
      return { ...gesture, isPart: true };
    },
    changeAsPart(things, change) {
      const gesture = open(things, true);
      gesture.move(change, drawsClicks);
      void gesture.end();
      return { ...gesture, isPart: true };
    },
  };
}
