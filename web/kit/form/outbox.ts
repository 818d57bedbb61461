import { isEqual } from '../../common/isEqual';
import { COMMON_THROTTLE_INTERVAL } from '../../common/rateLimit';
import type { Change, CheckedEdit, SettingRules, Tracked } from './setting';
import { withoutChange } from './withoutChange';

/** A thing whose value is drawn ahead, that is, before its receiver has taken it. */
export interface Ahead<Thing, Value> extends Tracked<Thing> {
  lane: Lane<Thing, Value>;
  host: string;
  /** The last value that the receiver is known to have. */
  accepted: Value;
  /** What the store gave after our last drawing. If it now gives something else, somebody else has changed it. */
  drawn: Value;
  /**
   * The newest change of each gesture that is not answered yet, oldest first. They are made again when somebody else has
   * changed the record meanwhile, or when one of them is refused.
   */
  changes: Map<Sender<Thing, Value>, Change<Thing, Value>>;
  /** Whether all these changes are on the page. */
  isDrawn: boolean;
  /** The clicks that wait for their check, oldest first. They are drawn once they have passed it. */
  clicks: readonly Change<Thing, Value>[];
  /** The clicks that are being checked or sent. */
  passing: readonly Change<Thing, Value>[];
  /** The gestures whose value is yet to be sent. `sending` has those whose value is under way. */
  waiting: Set<Sender<Thing, Value>>;
  sending: Set<Sender<Thing, Value>>;
  /** Whether its last request got no answer, and was not sent again because something newer waited. */
  wasSilent: boolean;
  /** Whether somebody else has changed it since its last request, so that even newer changes may be missing here. */
  isForeign: boolean;
  /** Whether it was taken off since its last request left. It must not come back by a repetition of that. */
  wasTakenOff: boolean;
  holderCount: number;
}

/** A gesture, as far as its requests are concerned. */
export interface Sender<Thing, Value> {
  /** Whether the gesture is over. Its last value then need not wait for the pace. */
  isOver: boolean;
  /** When the gesture was over. While it lasts, that lies in the future. */
  endedAtMs: number;
  /** The things whose value was not taken. The gesture does not move them any more. */
  refused: Set<Ahead<Thing, Value>>;
  /** What its receiver has answered then. There is nothing where the value was given up. */
  refusal?: unknown;
  /** The things for which a value has left for the receiver, with what that had before. */
  sent: Map<Ahead<Thing, Value>, Value>;
  /** The things whose last value has not passed the check. The operator has been told why, so it is not sent later. */
  barred: Set<Ahead<Thing, Value>>;
}

/** The way to one receiver. Only the newest values wait, until the request before them has been answered. */
interface Lane<Thing, Value> {
  receiver: string;
  aheads: Map<unknown, Ahead<Thing, Value>>;
  timer?: ReturnType<typeof setTimeout>;
  sentAtMs: number;
  changedAtMs: number;
}

/** How long a change may wait for the one before it. Later it would come as a surprise on air. */
const LONGEST_WAIT_MS = 5000;
/** After what time the operator hears that a change waits. */
const QUIET_WAIT_MS = 2000;

/**
 * Makes a change that can be made again once others have changed the record. It then starts from what it had found, with
 * theirs on top, so that no step or switch counts twice.
 */
function repeatable<Thing, Value>(change: Change<Thing, Value>): Change<Thing, Value> {
  let made: { before: Value; after: Value } | undefined;
  return (current, thing) => {
    const before = made ? withoutChange(made.before, current, made.after) : current;
    made = { before, after: change(before, thing) };
    return made.after;
  };
}

/** Draws the values of one setting ahead of their receivers, and sends them. */
export function createOutbox<Thing, Value, Refusal>(rules: SettingRules<Thing, Value, Refusal>) {
  type OwnAhead = Ahead<Thing, Value>;
  type OwnLane = Lane<Thing, Value>;
  type OwnSender = Sender<Thing, Value>;
  type OwnEdit = CheckedEdit<Thing, Value> & { ahead: OwnAhead };

  const { read, pace = { everyMs: COMMON_THROTTLE_INTERVAL }, longestWaitMs = LONGEST_WAIT_MS } = rules;
  const lanes = new Map<string, OwnLane>();
  /** The requests that are under way, by the hosts that have to answer them. */
  const turns = new Map<string, Promise<void>>();

  /** Begins to follow what the receiver has of a thing. */
  function hold(thing: Thing): OwnAhead {
    const receiver = rules.receiverOf(thing);
    const lane: OwnLane = lanes.get(receiver) ?? { receiver, aheads: new Map(), sentAtMs: -Infinity, changedAtMs: 0 };
    lanes.set(receiver, lane);
    const tracked = rules.track(thing);
    const value = read(tracked.find() ?? thing);
    const ahead: OwnAhead = lane.aheads.get(tracked.key) ?? {
      ...tracked,
      lane,
      host: rules.hostOf?.(thing) ?? receiver,
      accepted: value,
      drawn: value,
      isDrawn: true,
      changes: new Map(),
      clicks: [],
      passing: [],
      waiting: new Set(),
      sending: new Set(),
      holderCount: 0,
      wasSilent: false,
      wasTakenOff: false,
      isForeign: false,
    };
    lane.aheads.set(tracked.key, ahead);
    ahead.holderCount++;
    return ahead;
  }

  function release(aheads: readonly OwnAhead[]): void {
    for (const ahead of aheads) if (--ahead.holderCount === 0) ahead.lane.aheads.delete(ahead.key);
  }

  /** Notes the newest change of a gesture, and draws it at once. */
  function change(aheads: readonly OwnAhead[], newest: Change<Thing, Value>, sender: OwnSender): void {
    const made = new Map(aheads.map((ahead) => [ahead, repeatable(newest)]));
    for (const { changes } of aheads) changes.delete(sender);
    draw(toEdits(aheads, (ahead) => [made.get(ahead) ?? newest]));
    for (const [ahead, own] of made) ahead.changes.set(sender, own);
  }

  /** Notes a change that is drawn only after its check. Others that are made until then must not replace it. */
  function click(aheads: readonly OwnAhead[], newest: Change<Thing, Value>): void {
    for (const ahead of aheads) ahead.clicks = [...ahead.clicks, newest];
  }

  /** Sends the newest values when it is time. */
  function queue(aheads: readonly OwnAhead[], sender: OwnSender): void {
    for (const ahead of aheads) {
      ahead.waiting.add(sender);
      ahead.lane.changedAtMs = performance.now();
      sender.barred.delete(ahead);
    }
    for (const lane of new Set(aheads.map(({ lane }) => lane))) {
      takeOffAtOnce(lane, aheads);
      schedule(lane);
    }
  }

  const isTakenOff = ({ value }: Pick<OwnEdit, 'value'>) => rules.takesOff?.(value) ?? false;

  /** Sends what takes something off, past a request that is under way. It is sent once more in its turn. */
  function takeOffAtOnce(lane: OwnLane, aheads: readonly OwnAhead[]): void {
    if (!rules.takesOff) return;
    const own = aheads.filter((ahead) => ahead.lane === lane && turns.has(ahead.host) && !ahead.wasTakenOff);
    const edits = toEdits(own, ({ clicks }) => clicks).filter(isTakenOff);
    if (edits.length === 0) return;
    for (const { ahead } of edits) ahead.wasTakenOff = true;
    void rules.send(lane.receiver, edits, { isStillMeant: () => false });
  }

  /** Waits until the last value of a gesture that is over has been answered. */
  async function untilSent(ahead: OwnAhead, sender: OwnSender): Promise<void> {
    if (sender.barred.has(ahead)) refuse(ahead, [sender]);
    const isDue = () => ahead.waiting.has(sender) || ahead.sending.has(sender);
    while (isDue()) await (turns.get(ahead.host) ?? startTurn(ahead.lane));
  }

  /**
   * Tells the operator after a while who keeps a gesture waiting that is over: all that a request is for which nobody has
   * answered. Gives the function that ends this.
   */
  function tellWaiting(aheads: readonly OwnAhead[], sender: OwnSender): () => void {
    sender.endedAtMs = performance.now();
    const timer = setTimeout(() => {
      const awaited = new Set(aheads.flatMap(({ waiting, host }) => (waiting.has(sender) ? turns.get(host) : [])));
      const things = [...lanes.values()]
        .flatMap((lane) => [...lane.aheads.values()])
        .flatMap(({ sending, host, find }) => (sending.size > 0 && awaited.has(turns.get(host)) ? (find() ?? []) : []));
      if (things.length > 0) rules.tellWait?.(things, false);
    }, QUIET_WAIT_MS);
    return () => clearTimeout(timer);
  }

  /** Gives up what has waited so long that nobody expects it any more. What takes something off is always sent. */
  function giveUpLate(lane: OwnLane): void {
    if (!rules.tellWait) return;
    const isLate = ({ endedAtMs }: OwnSender) => performance.now() - endedAtMs > longestWaitMs;
    const late = listDue(lane).filter(({ waiting }) => [...waiting].every(isLate));
    const edits = toEdits(late, ({ clicks }) => clicks).filter((edit) => !isTakenOff(edit));
    for (const { ahead } of edits) {
      ahead.clicks = [];
      refuse(ahead, [...ahead.waiting]);
    }
    tellGivenUp(lane.receiver, edits);
  }

  function tellGivenUp(receiver: string, edits: readonly OwnEdit[]): void {
    const things = edits.map(({ thing }) => thing);
    if (things.length === 0) return;
    rules.tellWait?.(things, true);
    rules.readBack(receiver, things);
  }

  /**
   * Reads what the page shows. What we have not drawn has come from the receiver, and is true. It may be a single field
   * of a record, beside others that we have drawn.
   */
  function readShown(ahead: OwnAhead, thing: Thing): Value {
    const shown = read(thing);
    if (isEqual(shown, ahead.drawn)) return shown;
    const accepted = withoutChange(ahead.accepted, shown, ahead.drawn);
    Object.assign(ahead, { accepted, drawn: shown, isDrawn: false, isForeign: true });
    return shown;
  }

  /** Works out the values of things, with these clicks on top of what is drawn. */
  function toEdits(aheads: readonly OwnAhead[], clicksOf = (_: OwnAhead): OwnAhead['clicks'] => []): OwnEdit[] {
    const byRecord = new Map<unknown, Value>();
    return aheads.flatMap((ahead) => {
      const thing = ahead.find();
      if (!thing) return [];
      const shown = readShown(ahead, thing);
      const own = ahead.isDrawn ? shown : remake(ahead, shown, thing);
      const record = rules.recordOf?.(thing) ?? ahead;
      const value = byRecord.has(record)
        ? (byRecord.get(record) as Value)
        : clicksOf(ahead).reduce((before, clicked) => clicked(before, thing), own);
      byRecord.set(record, value);
      return [{ ahead, thing, value, accepted: ahead.accepted }];
    });
  }

  const remake = ({ changes }: OwnAhead, from: Value, thing: Thing) =>
    [...changes.values()].reduce((before, change) => change(before, thing), from);

  function draw(edits: readonly Pick<OwnEdit, 'ahead' | 'thing' | 'value'>[]): void {
    if (edits.length === 0) return;
    rules.draw(edits.map(({ thing, value }) => ({ thing, value })));
    for (const { ahead, value } of edits) {
      const thing = ahead.find();
      Object.assign(ahead, { drawn: thing ? read(thing) : value, isDrawn: true });
    }
  }

  /** Lists what waits for nothing but its time. */
  const listDue = ({ aheads }: OwnLane) =>
    [...aheads.values()].filter(({ waiting, host }) => waiting.size > 0 && !turns.has(host));

  function schedule(lane: OwnLane): void {
    clearTimeout(lane.timer);
    const senders = listDue(lane).flatMap(({ waiting }) => [...waiting]);
    if (senders.length === 0) return;
    const waitMs = senders.some(({ isOver }) => isOver) ? 0 : getWaitMs(lane);
    if (waitMs <= 0) void startTurn(lane);
    else if (waitMs < Infinity) lane.timer = setTimeout(() => startTurn(lane), waitMs);
  }

  function getWaitMs({ sentAtMs, changedAtMs }: OwnLane): number {
    if (pace === 'end') return Infinity;
    return ('everyMs' in pace ? sentAtMs + pace.everyMs : changedAtMs + pace.afterRestMs) - performance.now();
  }

  function startTurn(lane: OwnLane): Promise<void> {
    clearTimeout(lane.timer);
    lane.sentAtMs = performance.now();
    giveUpLate(lane);
    const batch = listDue(lane);
    const hosts = new Set(batch.map(({ host }) => host));
    const turn = sendNewest(lane, batch).finally(() => {
      for (const host of hosts) turns.delete(host);
      schedule(lane);
    });
    for (const host of hosts) turns.set(host, turn);
    return turn;
  }

  async function sendNewest({ receiver }: OwnLane, batch: readonly OwnAhead[]): Promise<void> {
    for (const ahead of batch) {
      Object.assign(ahead, { sending: ahead.waiting, waiting: new Set(), passing: ahead.clicks, clicks: [] });
    }
    try {
      const isFirst = (ahead: OwnAhead) => [...ahead.sending].some(({ sent }) => !sent.has(ahead));
      const questions = [...new Set(batch.map(({ host }) => host))].flatMap((host) => {
        const own = batch.filter((ahead) => ahead.host === host && ahead.find());
        const findThings = (aheads: readonly OwnAhead[]) => aheads.flatMap(({ find }) => find() ?? []);
        const unsure = own.filter((ahead) => isFirst(ahead) || ahead.isForeign || !isShown(ahead));
        const answer =
          (own.length > 0 && rules.askReplaced?.(findThings(own))) ||
          (unsure.length > 0 && rules.askUnseen?.(receiver, findThings(unsure)));
        return answer ? [answer.then((isKnown) => (isKnown ? [] : host))] : [];
      });
      // Without a question the request leaves at once.
      const meant = batch.map((ahead) => ({ ahead, thing: ahead.find() }));
      const silentHosts = questions.length > 0 ? (await Promise.all(questions)).flat() : [];
      tellGone(meant);
      refuseGone(batch);
      await carryOut(receiver, refuseBlind(receiver, toEdits(batch, getPassing), silentHosts));
    } catch (error) {
      console.error('The values of a setting could not be sent.', error);
      for (const ahead of batch) refuse(ahead);
    } finally {
      for (const ahead of batch) Object.assign(ahead, { sending: new Set(), passing: [] });
    }
  }

  /** Refuses a last value that no receiver can take any more, where that is what counts. */
  function refuseGone(aheads: readonly OwnAhead[]): void {
    if (rules.onlyEndCounts) for (const ahead of aheads) if (!ahead.find()) refuse(ahead);
  }

  /** Refuses what was meant for things that an answer has shown to be gone. */
  function tellGone(meant: readonly { ahead: OwnAhead; thing: Thing | undefined }[]): void {
    const gone = meant.flatMap(({ ahead, thing }) => (thing && !ahead.find() ? [{ ahead, thing }] : []));
    for (const { ahead } of gone) refuse(ahead);
    const expected = gone.flatMap(({ ahead, thing }) => (ahead.isOver?.() ? [] : thing));
    if (expected.length > 0) rules.tellGone?.(expected);
  }

  /**
   * Refuses what would take back something that nobody knows here, since its host has not told. Gives the rest, and what
   * takes something off, which is always sent.
   */
  function refuseBlind(receiver: string, edits: readonly OwnEdit[], silentHosts: readonly string[]): OwnEdit[] {
    const blind = edits.filter((edit) => silentHosts.includes(edit.ahead.host) && !isTakenOff(edit));
    for (const { ahead } of blind) refuse(ahead);
    tellGivenUp(receiver, blind);
    return edits.filter((edit) => !blind.includes(edit));
  }

  async function carryOut(receiver: string, edits: readonly OwnEdit[]): Promise<void> {
    const isPassed = edits.length === 0 || !rules.check || (await passesCheck(receiver, edits));
    if (!isPassed) {
      for (const { ahead } of edits) if (!isOvertaken(ahead)) skip(ahead);
      return;
    }
    // During the check, another thing may have come in the place of this one. A check that has failed has told why.
    tellGone(edits);
    const due = edits.filter(({ ahead }) => ahead.find() && !isOvertaken(ahead));
    // What is not on the page is drawn now: a click that waited for the check, and what a report has removed.
    const isClicked = ({ passing }: OwnAhead) => passing.length > 0;
    const isHidden = ({ ahead }: OwnEdit) => ahead.waiting.size === 0 && (!ahead.isDrawn || isClicked(ahead));
    const living = due.map(catchUp);
    draw(living.filter(isHidden));
    // Where the page already shows something newer, a click is drawn on top of that.
    const overdrawn = due.map(({ ahead }) => ahead).filter((ahead) => ahead.waiting.size > 0 && isClicked(ahead));
    draw(toEdits(overdrawn, getPassing));
    if (living.length === 0) return;
    for (const { ahead } of living) {
      for (const { sent } of ahead.sending) if (!sent.has(ahead)) sent.set(ahead, ahead.accepted);
    }
    let isReplaced = false;
    const wasSilent = living.some(({ ahead }) => ahead.wasSilent);
    const untilTaken = living.every(isTakenOff);
    for (const { ahead } of living) {
      Object.assign(ahead, { wasSilent: false, wasTakenOff: false, isForeign: false });
    }
    const refusal = await rules.send(receiver, living, {
      wasSilent,
      untilTaken,
      isStillMeant() {
        const isNewer = ({ ahead }: OwnEdit) => ahead.waiting.size > 0;
        // What the same request has for others is sent with the newer value, which need not wait for a repetition.
        isReplaced = untilTaken ? living.every(isNewer) : living.some(isNewer);
        const isUnchanged = () => living.every(({ ahead }) => !ahead.wasTakenOff && isShown(ahead));
        return !isReplaced && (untilTaken || isUnchanged());
      },
    });
    if (refusal === undefined) {
      // Others may have changed the rest of the record since the edit was made.
      for (const { ahead, value, accepted } of living) ahead.accepted = withoutChange(ahead.accepted, value, accepted);
      const own = living.map(({ ahead }) => ahead);
      // What waits is sent on top of this, which a report of others may lack that is older.
      draw(toEdits(own.filter((ahead) => ahead.waiting.size > 0 && !isShown(ahead))));
      for (const { changes, sending, waiting } of own)
        for (const sender of sending) if (!waiting.has(sender)) changes.delete(sender);
      return;
    }
    const refused: Thing[] = [];
    for (const { ahead, thing } of living) {
      if (isReplaced && (ahead.waiting.size > 0 || isShown(ahead))) {
        // Nobody knows what the receiver has, but the newest value goes out next, and its answer counts for both.
        for (const sender of ahead.sending) ahead.waiting.add(sender);
        ahead.wasSilent = true;
      } else {
        for (const sender of ahead.sending) sender.refusal ??= refusal;
        if (rules.onlyEndCounts) skip(ahead);
        else refuse(ahead);
        refused.push(thing);
      }
    }
    if (refused.length === 0) return;
    rules.tellRefusal(receiver, refusal, refused);
    rules.readBack(receiver, refused);
  }

  async function passesCheck(receiver: string, edits: readonly OwnEdit[]): Promise<boolean> {
    // A click ends its gesture in the same moment, but only after this.
    await undefined;
    // What returns to its place before the gesture has passed already.
    if (edits.every(({ ahead, value }) => [...ahead.sending].some(({ sent }) => isEqual(sent.get(ahead), value))))
      return true;
    const isLast = edits.some(({ ahead }) => [...ahead.sending].some(({ isOver }) => isOver));
    return rules.check?.(receiver, edits, isLast) ?? true;
  }

  /** Whether the page still shows what we have drawn, and nobody else has changed it. */
  function isShown({ find, isDrawn, drawn }: OwnAhead): boolean {
    const thing = find();
    return thing !== undefined && isDrawn && isEqual(read(thing), drawn);
  }

  const getPassing = ({ passing }: OwnAhead) => passing;

  /** Whether newer values count: during the check, all gestures have ended with one or were cancelled. */
  const isOvertaken = ({ sending, waiting }: OwnAhead) =>
    [...sending].every((sender) => sender.isOver && waiting.has(sender));

  /** Gives an edit that waited for the check what others have changed meanwhile, but nothing newer of our own. */
  function catchUp(edit: OwnEdit): OwnEdit {
    const { ahead } = edit;
    const thing = ahead.find();
    if (!thing) return edit;
    readShown(ahead, thing);
    const value = withoutChange(edit.value, ahead.accepted, edit.accepted);
    return { ...edit, thing, value, accepted: ahead.accepted };
  }

  /** Leaves a value out that has not passed the check, or was refused on the way. A later one may do; else the old returns. */
  function skip(ahead: OwnAhead): void {
    if ([...ahead.sending].some(({ isOver }) => isOver)) refuse(ahead);
    else for (const sender of ahead.sending) if (!ahead.waiting.has(sender)) sender.barred.add(ahead);
  }

  /** Ends the gestures on this thing. The page shows what the receiver has, with the newer changes that wait. */
  function refuse(ahead: OwnAhead, senders: Iterable<OwnSender> = ahead.sending): void {
    for (const sender of senders) {
      sender.refused.add(ahead);
      ahead.waiting.delete(sender);
      ahead.changes.delete(sender);
    }
    const thing = ahead.find();
    if (!thing) return;
    const shown = readShown(ahead, thing);
    const value = remake(ahead, ahead.accepted, thing);
    if (!isEqual(shown, value)) draw([{ ahead, thing, value }]);
  }

  return { hold, release, change, click, queue, untilSent, tellWaiting };
}
