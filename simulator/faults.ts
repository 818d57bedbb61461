import * as v from 'valibot';
import { integer } from '../web/veskos/api/contract/fields';
import { createRandom } from './createRandom';

const fault = <const Kind extends string, const Entries extends v.ObjectEntries>(kind: Kind, entries: Entries) =>
  v.object({
    kind: v.literal(kind),
    /** The request, such as "GET node/summary", or the path of a stream, such as "/echo/0". */
    endpoint: v.optional(v.string()),
    sn: v.optional(v.string()),
    times: v.optional(integer),
    ...entries,
  });

const REQUEST_FAULT = v.variant('kind', [
  fault('delay', { delayMs: integer }),
  fault('refusal', { code: integer, message: v.optional(v.string()) }),
  // An assessment gives this result, an `AssessCheckResult`, and nothing is carried out.
  fault('verdict', { state: integer }),
  fault('httpStatus', { status: integer }),
  // The answer is no JSON.
  fault('garbage', {}),
  // The request is taken and never answered.
  fault('drop', {}),
  // The connection breaks before any answer.
  fault('disconnect', {}),
  // The request is carried out. After half the answer the connection breaks, or stays open and silent.
  fault('cutOff', {}),
  fault('stall', {}),
  // The request is carried out and answered, and its reports get lost: all, or those with one tag.
  fault('dropReports', { tag: v.optional(integer) }),
]);

const STREAM_FAULT = v.variant('kind', [
  // The next two meet a stream that opens: its connection breaks, or its option text is no JSON.
  fault('streamRefusal', {}),
  fault('streamGarbage', {}),
  // These meet a running stream before its next key frame. A gap leaves one picture number out.
  fault('streamGap', {}),
  fault('streamStall', { durationMs: integer }),
  // The picture gets a black strip at its foot, or loses it again.
  fault('streamResize', {}),
]);

/** Delays, doubles and drops reports of all devices, whatever has caused them, until the faults are cleared. */
const DISORDER = v.object({
  kind: v.literal('disorder'),
  seed: integer,
  /** The longest delay. Each report is late by a time of its own. */
  maxDelayMs: integer,
  twicePercent: integer,
  lostPercent: integer,
});

/** Makes every reply and report say as little as a service may say, until the faults are cleared. */
const SPARSE = v.object({ kind: v.literal('sparse') });

export const FAULT = v.variant('kind', [REQUEST_FAULT, STREAM_FAULT, DISORDER, SPARSE]);

type StreamFaultKind = v.InferOutput<typeof STREAM_FAULT>['kind'];

/** Gives a fault of one of these kinds that meets one stream. */
export type TakeFault = (kinds: StreamFaultKind[]) => Fault | undefined;

/** A fault that meets requests or streams: without `endpoint` and `sn` all of them, and without `times` for ever. */
export type Fault = v.InferOutput<typeof REQUEST_FAULT | typeof STREAM_FAULT>;

type Disorder = v.InferOutput<typeof DISORDER>;
type Sparse = v.InferOutput<typeof SPARSE>;

export class FaultList {
  private faults: Fault[] = [];
  isSparse = false;
  private disorder: (Disorder & { random(): number }) | undefined;

  add(fault: Fault | Disorder | Sparse): void {
    if (fault.kind === 'sparse') this.isSparse = true;
    else if (fault.kind === 'disorder') this.disorder = { ...fault, random: createRandom(fault.seed) };
    else this.faults.push({ ...fault });
  }

  clear(): void {
    this.faults = [];
    this.disorder = undefined;
    this.isSparse = false;
  }

  /** The delays of all copies of the next report. A lost report has none. */
  takeReportDelaysMs(): number[] {
    if (!this.disorder) return [0];
    const { random, maxDelayMs, twicePercent, lostPercent } = this.disorder;
    const lot = random() * 100;
    const length = lot < lostPercent ? 0 : lot < lostPercent + twicePercent ? 2 : 1;
    return Array.from({ length }, () => Math.round(random() * maxDelayMs));
  }

  take(endpoint: string, sn: string | undefined): Fault | undefined {
    return this.takeOldest((candidate) => !v.is(STREAM_FAULT, candidate), endpoint, sn);
  }

  takeForStream(kinds: StreamFaultKind[], path: string, sn: string | undefined): Fault | undefined {
    return this.takeOldest((candidate) => kinds.some((kind) => kind === candidate.kind), path, sn);
  }

  /** Takes the oldest fault that fits, which then has one time less to go. */
  private takeOldest(isOfKind: (fault: Fault) => boolean, endpoint: string, sn: string | undefined): Fault | undefined {
    const fault = this.faults
      .filter(isOfKind)
      .find(
        (candidate) =>
          (candidate.times ?? 1) > 0 && (candidate.endpoint ?? endpoint) === endpoint && (candidate.sn ?? sn) === sn,
      );
    if (fault?.times) fault.times--;
    return fault;
  }
}
