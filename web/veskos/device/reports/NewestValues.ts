// Keeps a late report from bringing an old value back. Reports do not tell in which order they were made. But each one
// that answers a request of this console has the request's number, and a later request has a higher one.
import { isEqual } from '../../../common/isEqual';
import { isRecord } from '../../../common/isRecord';
import type { DeviceReportTag } from '../../foundation/enums/reportTags';
import { tagSequence } from '../../foundation/ids/tagSequence';

/** What the header of a report says of its cause. */
export interface ReportCause {
  tag: number;
  /** The number of the request that the report answers. Without one it is 0 or less. */
  seq: number;
  /** Who has sent the request. What a device does by itself has nobody. A request of this page counts like its report. */
  by: 'this console' | 'another console' | 'nobody' | 'a request';
}

/** Gives what is to stand at a place where the shown value differs from the told one. */
type Choose = (place: string, changedBefore: number, shown: unknown, told: unknown) => unknown;

/** The fields that tell the entries of a list apart. */
const ID_FIELDS = [
  ...['guid', 'id', 'layerId', 'interfaceId', 'screenId', 'slotId', 'modelId', 'cabinetID', 'cropId'],
  ...['groupId', 'pictureId', 'channelIndex', 'channelType'],
];

/** Names an entry by all of its ids, or by its place. This runs for thousands of cabinets at each step of a drag. */
function idOf(entry: Record<string, unknown>, at: number): string {
  let name = '';
  for (const field of ID_FIELDS) if (entry[field] !== undefined) name += `${entry[field]}/`;
  return name || String(at);
}

const isListOfRecords = (value: unknown): value is Record<string, unknown>[] =>
  Array.isArray(value) && value.every(isRecord);

/** Knows how new the values of one section are, each for itself: the colour of a border may be newer than its width. */
export class NewestValues {
  /** The newest request when the section was first known. Older ones belong to an earlier project. */
  private readonly firstNumber = tagSequence.newest();
  /** The places that this console has changed. Requests from this number on were made after the change. */
  private readonly changes = new Map<string, number>();
  /** The newest request of this console that has been reported, or that was answered before a reading. */
  private reported = 0;
  /** The requests from this number on were made after another console's last report. */
  private sinceOthers = 0;

  /** Notes what this page changes by itself, before any device has it. */
  noteChange(old: unknown, next: unknown): void {
    const number = tagSequence.newest() + 1;
    this.compare('', 0, old, next, (place, _before, _old, changed) => {
      this.changes.set(place, number);
      return changed;
    });
  }

  /** Notes a reading that began when this was the number of the newest request. */
  noteReading(number: number): void {
    this.reported = Math.max(this.reported, number + 1);
  }

  /**
   * Gives the shown value with what a report tells in its place, except for what was changed here since. Where only the
   * device can say which is newer, the shown one stays, and `ask` is called. That may get a function which says whether
   * the question is still open. What cannot be asked for is left out.
   */
  takeIn<Value>(
    shown: Value,
    told: Value,
    { tag, seq, by }: ReportCause,
    ask?: (isOpen?: () => boolean) => void,
  ): Value {
    if (by === 'a request') {
      this.noteChange(told, shown);
      return shown;
    }
    if (by === 'another console') {
      this.sinceOthers = tagSequence.newest() + 1;
      // It may be older than a change of this console, whose own report may have got lost.
      if (ask && this.touchesOwnChange(tag as DeviceReportTag, shown, told)) ask();
    }
    if (by !== 'this console') return told;
    let isUnclear = false;
    let isOvertaken = false;
    const merged = this.compare('', 0, shown, told, (_place, changedBefore, old, next) => {
      if (seq > 0 && seq < changedBefore) {
        isOvertaken = true;
        return old;
      }
      const newest = changedBefore > 0 ? Math.max(this.reported, this.sinceOthers) : this.reported;
      isUnclear ||= seq > 0 ? seq < newest : changedBefore > 0;
      return next;
    });
    this.reported = Math.max(this.reported, seq);
    if (isUnclear) ask?.();
    // The request that carries the newer value is reported in its turn.
    else if (isOvertaken) ask?.(() => !tagSequence.isStale(tag as DeviceReportTag, seq));
    // A report without a number that cannot be checked counts as news.
    return (isUnclear && (ask || seq > 0) ? shown : merged) as Value;
  }

  /** Whether this console has changed any of the places that differ. Of what it does not draw ahead, only the tags tell. */
  private touchesOwnChange(tag: DeviceReportTag, shown: unknown, told: unknown): boolean {
    if (this.changes.size === 0) return tagSequence.hasSentAlike(tag, this.firstNumber);
    let isTouched = false;
    this.compare('', 0, shown, told, (_place, changedBefore) => {
      isTouched ||= changedBefore > 0;
      return undefined;
    });
    return isTouched;
  }

  /** Goes through the places where two values differ. What stays the same keeps its identity. */
  private compare(place: string, changedBefore: number, old: unknown, next: unknown, choose: Choose): unknown {
    if (Object.is(old, next)) return old;
    const before = Math.max(changedBefore, this.changes.get(place) ?? 0);
    const compareAt = (name: string, a: unknown, b: unknown) => this.compare(`${place}/${name}`, before, a, b, choose);
    if (isRecord(old) && isRecord(next)) {
      const names = [...new Set([...Object.keys(old), ...Object.keys(next)])];
      const parts = names.map((name) => [name, compareAt(name, old[name], next[name])] as const);
      if (parts.every(([name, part]) => part === old[name])) return old;
      return parts.every(([name, part]) => part === next[name]) ? next : Object.fromEntries(parts);
    }
    if (isListOfRecords(old) && isListOfRecords(next)) {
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
    if (isEqual(old, next)) return old;
    return choose(place, before, old, next);
  }
}
