// Keeps what is late from bringing an old value back. Neither reports nor replies tell in which order they were made.
// But each request of this console has a number, which its report has too, and a later request has a higher one.
import { isEqual } from '../../../common/isEqual';
import { isRecord } from '../../../common/isRecord';
import type { DeviceReportTag } from '../../foundation/enums/reportTags';
import { tagSequence } from '../../foundation/ids/tagSequence';
import type { Change } from '../../foundation/stores/change';

/** What the header of a report says of its cause. */
export interface ReportCause {
  tag: number;
  /** The number of the request that the report answers. Without one it is 0 or less. */
  seq: number;
  /**
   * Who has sent the request. What a device does by itself has nobody. A request of this page counts like its report, and
   * so does what the page expects of a device.
   */
  by: 'this console' | 'another console' | 'nobody' | 'a request' | 'a forecast';
  /** The id of the console that has sent the request. Each numbers its own. */
  source?: string;
}

/** Where the values are kept, and how the device is asked for them. */
export interface Keeper<Value> {
  read(): Value;
  write(value: Value): void;
  /**
   * Has the values read after a pause, since only the device can say which are newer. By then `isOpen` may say that this is
   * known. What cannot be read has no such function.
   */
  ask?(isOpen?: () => boolean, pauseMs?: number): void;
  /** Gives the first request that may carry what the device has not answered yet. Gives nothing if it has answered all. */
  findUnanswered?(): number | undefined;
}

/** When a place was last changed. The numbers are 0 at first. */
interface Mark {
  /** The newest request of this console that can have changed it. */
  here: number;
  /** Until then a report of another console may be older than that change. */
  doubtedUntilMs: number;
  /** The number that the next request had when anybody changed it last, and when a report told that others did. */
  anywhere: number;
  byOthers: number;
  /** The newest request of another console that has changed it, and the id of that console. */
  theirs: number;
  source: string;
}

/** What a section was before a change. */
interface Step<Value> {
  before: Value;
  atMs: number;
  isByOthers: boolean;
}

/** So many steps are kept, and for so long. What was there before those was seen long ago. */
const KEPT_COUNT = 30;
const KEPT_MS = 5000;

/** Gives what is to stand at a place where the shown value differs from the told one. */
type Choose = (place: string, mark: Mark, shown: unknown, told: unknown) => unknown;

const UNCHANGED: Mark = { here: 0, doubtedUntilMs: 0, anywhere: 0, byOthers: 0, theirs: 0, source: '' };

/** For how long a change of this console casts doubt on the reports of others. No report is so late. */
const DOUBT_MS = 60_000;

/** How long the page waits before it reads what another console is changing. That one may be in the middle of a drag. */
const OTHERS_PAUSE_MS = 500;

const isDoubtful = ({ doubtedUntilMs }: Pick<Mark, 'doubtedUntilMs'>) => performance.now() < doubtedUntilMs;

/** Gives the mark of a place within another one, which may have been changed as a whole. */
function newestOf(one: Mark, other: Mark): Mark {
  const { byOthers, theirs, source } = one.byOthers > other.byOthers ? one : other;
  return {
    here: Math.max(one.here, other.here),
    doubtedUntilMs: Math.max(one.doubtedUntilMs, other.doubtedUntilMs),
    anywhere: Math.max(one.anywhere, other.anywhere),
    byOthers,
    theirs,
    source,
  };
}

/** The fields that tell the entries of a list apart. */
const ID_FIELDS = [
  ...['guid', 'sn', 'id', 'layerId', 'interfaceId', 'screenId', 'slotId', 'modelId', 'canvasID', 'cabinetID', 'cropId'],
  ...['groupId', 'pictureId', 'channelIndex', 'channelType', 'signalId'],
];

/**
 * Names an entry by all of its ids, a row of a brightness table by its light, and any other by its place. This runs for
 * thousands of cabinets at each step of a drag.
 */
function idOf(entry: Record<string, unknown>, at: number): string {
  let name = '';
  for (const field of ID_FIELDS) if (entry[field] !== undefined) name += `${entry[field]}/`;
  return name || String(entry.lux ?? at);
}

/** Whether a value can be compared field by field. A map or a description cannot. */
const isPlain = (value: unknown): value is Record<string, unknown> => isRecord(value) && value.constructor === Object;

const isListOfRecords = (value: unknown): value is Record<string, unknown>[] =>
  Array.isArray(value) && value.every(isPlain);

/** Knows how new the values of one section are, each for itself: the colour of a border may be newer than its width. */
export class NewestValues<Value> {
  private readonly marks = new Map<string, Mark>();
  /** The newest request of this console that has been reported, for each kind of report. */
  private readonly reported = new Map<number, number>();
  /** The newest request of each other console that has been reported, and until when an older one may follow. */
  private readonly reportedOfOthers = new Map<string, { seq: number; doubtedUntilMs: number }>();
  /** The requests from this number on were made after the last report. */
  private sinceReport = 0;
  /** The number of the newest reading that was begun. A failed request is always followed by one. */
  private newestReading = 0;
  /** The number of the newest reading that was taken in, for each part that is read by itself. */
  private readonly read = new Map<string | number, number>();
  /** The last changes, the oldest first. */
  private steps: readonly Step<Value>[] = [];
  /** When the operator has last turned over a value, by its name. */
  private readonly turned = new Map<string, number>();

  constructor(private readonly keeper: Keeper<Value>) {}

  /** Makes a change that a report tells of or, without a cause, that this page makes before any device has it. */
  change(make: Change<Value>, cause?: ReportCause): void {
    const shown = this.keeper.read();
    const changed = make(shown);
    if (!cause) this.noteChange(shown, changed);
    const isByOthers = cause?.by === 'another console' || cause?.by === 'nobody';
    this.write(cause ? this.takeReport(shown, changed, cause) : changed, isByOthers);
  }

  /**
   * Gives a value for a press that turns it over, as it was for somebody who has seen up to a moment what others had
   * changed. So where two switch off the same at once, the later press does not switch it on again. Own changes count.
   */
  readTurned<Part>(name: string, pick: (value: Value) => Part, seenUntilMs: number): Part {
    const sinceMs = Math.max(seenUntilMs, this.turned.get(name) ?? 0);
    this.turned.set(name, performance.now());
    let seen = pick(this.keeper.read());
    for (const { before, atMs, isByOthers } of this.steps.toReversed()) {
      if (isEqual(pick(before), seen)) continue;
      if (!isByOthers || atMs <= sinceMs) break;
      seen = pick(before);
    }
    return seen;
  }

  /** Makes a change that the device has just answered. That is no edit, so later reports may replace it. */
  changeAsAnswered(make: Change<Value>): void {
    this.sinceReport = tagSequence.newest() + 1;
    this.derive(make);
  }

  /** Makes a change that the page works out from what it knows already. That is no edit either. */
  derive(make: Change<Value>): void {
    const shown = this.keeper.read();
    const changed = make(shown);
    this.compare('', UNCHANGED, shown, changed, (place, mark, _shown, next) => this.mark(place, mark, next));
    this.write(changed);
  }

  /**
   * Begins a reading. Call this before the request leaves, and the function that it gives with the reply. Then what was
   * changed meanwhile stays, and so does what the device had not answered. That gives false if a newer reading of the
   * same part was faster.
   */
  beginReading(number: number, part: string | number = ''): (told: Value) => boolean {
    const before = this.keeper.findUnanswered?.();
    this.newestReading = number;
    return (told) => {
      if (number < (this.read.get(part) ?? 0)) return false;
      this.read.set(part, number);
      const unanswered = Math.min(before ?? Infinity, this.keeper.findUnanswered?.() ?? Infinity);
      let isUnclear = false;
      const value = this.compare('', UNCHANGED, this.keeper.read(), told, (_place, mark, shown, next) => {
        if (mark.anywhere > number) return shown;
        const isKept = mark.here >= unanswered;
        // What is reported during a reading may have been carried out after it, or be about what was not known here yet.
        isUnclear ||= isKept || ((isDoubtful(mark) || shown === undefined) && this.sinceReport > number);
        return isKept ? shown : next;
      });
      this.write(value as Value);
      if (isUnclear) this.keeper.ask?.();
      return true;
    };
  }

  private write(value: Value, isByOthers = false): void {
    const [before, atMs] = [this.keeper.read(), performance.now()];
    const recent = this.steps.slice(1 - KEPT_COUNT).filter((step) => atMs - step.atMs < KEPT_MS);
    this.steps = value === before ? recent : [...recent, { before, atMs, isByOthers }];
    this.keeper.write(value);
  }

  private noteChange(old: Value, changed: Value): void {
    const own = { here: tagSequence.newest() + 1, doubtedUntilMs: performance.now() + DOUBT_MS };
    this.compare('', UNCHANGED, old, changed, (place, mark, _old, next) => this.mark(place, { ...mark, ...own }, next));
  }

  private mark<Told>(place: string, mark: Mark, told: Told): Told {
    this.marks.set(place, { ...mark, anywhere: tagSequence.newest() + 1 });
    return told;
  }

  /**
   * Gives the shown value with what a report tells in its place, except for what was changed here since. Where only the
   * device can say which is newer, the shown one stays, and the device is asked.
   */
  private takeReport(shown: Value, told: Value, { tag, seq, by, source = '' }: ReportCause): Value {
    if (by === 'a request') {
      this.noteChange(told, shown);
      return shown;
    }
    this.sinceReport = tagSequence.newest() + 1;
    if (by === 'a forecast') {
      this.compare('', UNCHANGED, shown, told, (place, mark, _shown, next) =>
        this.mark(place, { ...mark, here: Math.max(mark.here, seq) }, next),
      );
      return told;
    }
    const ask = this.keeper.ask?.bind(this.keeper);
    if (by !== 'this console') {
      let isInDoubt = false;
      const newest = this.reportedOfOthers.get(source);
      const isLate = seq > 0 && newest !== undefined && seq < newest.seq && isDoubtful(newest);
      if (seq > 0 && !isLate) this.reportedOfOthers.set(source, { seq, doubtedUntilMs: performance.now() + DOUBT_MS });
      const merged = this.compare('', UNCHANGED, shown, told, (place, mark, old, next) => {
        isInDoubt ||= isLate || isDoubtful(mark);
        // Until the device has answered, a hand on a neighbour would write the older value back.
        if (isLate && source === mark.source && seq < mark.theirs) return old;
        const known = seq > 0 ? { theirs: seq, source } : {};
        return this.mark(place, { ...mark, ...known, byOthers: tagSequence.newest() + 1 }, next);
      });
      // It may be older than another one of theirs, or than a change of this console, whose own report may have got lost.
      if (isInDoubt) ask?.(undefined, OTHERS_PAUSE_MS);
      return isLate ? (merged as Value) : told;
    }
    let isUnclear = false;
    let isOvertaken = false;
    const reported = this.reported.get(tag) ?? 0;
    const known = Math.max(reported, ...this.read.values());
    const changed: [place: string, mark: Mark][] = [];
    const merged = this.compare('', UNCHANGED, shown, told, (place, mark, old, next) => {
      if (seq > 0 && seq < mark.here) {
        isOvertaken = true;
        return old;
      }
      isUnclear ||= seq > 0 ? seq < Math.max(known, mark.byOthers) : isDoubtful(mark);
      changed.push([place, mark]);
      return next;
    });
    // What cannot be checked counts as news.
    const isTaken = !isUnclear || !ask;
    const doubtedUntilMs = performance.now() + DOUBT_MS;
    for (const [place, mark] of changed) {
      // What is not drawn ahead is known by its report to be changed here.
      const own = seq > mark.here ? { ...mark, here: seq, doubtedUntilMs } : mark;
      // Until it is shown, no gesture holds it, and a reading that is under way may bring it.
      if (isTaken) this.mark(place, own, undefined);
      else this.marks.set(place, { ...own, here: mark.here });
    }
    this.reported.set(tag, Math.max(reported, seq));
    if (isUnclear) ask?.();
    // The request that carries the newer value is reported in its turn. If it has been, a slow device may have taken the
    // older one last. And what comes after a reading may have failed before: no request carries what was then drawn again.
    else if (isOvertaken)
      ask?.(
        seq < Math.max(reported, this.newestReading)
          ? undefined
          : () => !tagSequence.isStale(tag as DeviceReportTag, seq),
      );
    return (isTaken ? merged : shown) as Value;
  }

  /** Goes through the places where two values differ. What stays the same keeps its identity. */
  private compare(place: string, above: Mark, old: unknown, next: unknown, choose: Choose): unknown {
    if (Object.is(old, next)) return old;
    const own = this.marks.get(place);
    const mark = own ? newestOf(above, own) : above;
    const compareAt = (name: string, a: unknown, b: unknown) =>
      isEqual(a, b) ? a : this.compare(`${place}/${name}`, mark, a, b, choose);
    if (isPlain(old) && isPlain(next)) {
      const names = [...new Set([...Object.keys(old), ...Object.keys(next)])];
      const parts = names.map((name) => [name, compareAt(name, old[name], next[name])] as const);
      if (parts.every(([name, part]) => part === old[name])) return old;
      return parts.every(([name, part]) => part === next[name]) ? next : Object.fromEntries(parts);
    }
    if (isListOfRecords(old) && isListOfRecords(next)) return this.compareLists(old, next, compareAt);
    return Array.isArray(old) && isEqual(old, next) ? old : choose(place, mark, old, next);
  }

  private compareLists(
    old: readonly Record<string, unknown>[],
    next: readonly Record<string, unknown>[],
    compareAt: (name: string, old: unknown, next: unknown) => unknown,
  ): unknown {
    const isSameEntry = (entry: Record<string, unknown>, at: number) =>
      entry === next[at] || (next[at] !== undefined && idOf(entry, at) === idOf(next[at], at));
    const isAligned = old.length === next.length && old.every(isSameEntry);
    const known = isAligned ? undefined : new Map(old.map((entry, at) => [idOf(entry, at), entry]));
    const parts = next.map((entry, at) => {
      if (isAligned && entry === old[at]) return entry;
      const id = idOf(entry, at);
      const part = compareAt(id, known ? known.get(id) : old[at], entry);
      known?.delete(id);
      return part;
    });
    const kept = [...(known ?? [])].flatMap(([id, entry]) => compareAt(id, entry, undefined) ?? []);
    const present = [...parts, ...kept].filter((part) => part !== undefined);
    // A report that lacks an entry which is newer is also older than the order of the list.
    if (kept.length > 0) {
      const places = new Map(old.map((entry, at) => [idOf(entry, at), at]));
      const placeOf = (part: unknown, at: number) =>
        places.get(idOf(part as Record<string, unknown>, at)) ?? old.length;
      const order = new Map(present.map((part, at) => [part, placeOf(part, at)]));
      present.sort((a, b) => (order.get(a) ?? 0) - (order.get(b) ?? 0));
    }
    const isSame = (list: readonly unknown[]) =>
      present.length === list.length && present.every((part, at) => part === list[at]);
    return [old, next].find(isSame) ?? present;
  }
}
