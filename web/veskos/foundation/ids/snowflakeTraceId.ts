import { fnv1a32 } from './fnv1a32';
import { checksFailingWith, type GeneratorOptions, storedState } from './generatorState';
import { randomUuid } from './random';

export interface SnowflakeState {
  uuid: string;
  workerId: number;
  /** The time of the last id, in milliseconds. */
  lastTimestamp: number;
  sequence: number;
}

export const TRACE_ID_STORAGE_KEY = 'vesko:snowflake-trace-id-state';

/** The start of 2024 in UTC, in milliseconds. */
export const EPOCH = 1_704_067_200_000;
const TIMESTAMP_BITS = 41;
const WORKER_ID_BITS = 10;
const SEQUENCE_BITS = 12;
const WORKER_ID_MAX = 2 ** WORKER_ID_BITS - 1;
export const SEQUENCE_MAX = 2 ** SEQUENCE_BITS - 1;

export class SnowflakeTraceIdError extends Error {
  override readonly name = 'SnowflakeTraceIdError';
}

const { requireUuid, requireInteger } = checksFailingWith(SnowflakeTraceIdError);

/** Gives 64-bit ids as decimal text. They keep rising over page loads, also when the clock is set back. */
export class SnowflakeTraceId {
  private readonly stored;

  constructor(private readonly options: GeneratorOptions = {}) {
    this.stored = storedState<SnowflakeState>(TRACE_ID_STORAGE_KEY, options);
  }

  generate(): string {
    const last = this.load();
    let timestamp = Math.max(Date.now(), EPOCH, last.lastTimestamp);
    let sequence = timestamp === last.lastTimestamp ? last.sequence + 1 : 0;
    if (sequence > SEQUENCE_MAX) {
      // The id takes the next millisecond in advance instead of waiting for it.
      timestamp++;
      sequence = 0;
    }
    const id = composeTraceId(timestamp, last.workerId, sequence);
    this.stored.save({ ...last, lastTimestamp: timestamp, sequence });
    return id;
  }

  reset(): void {
    this.stored.remove();
  }

  private load(): SnowflakeState {
    const { uuidFactory = randomUuid } = this.options;
    const state = this.stored.load() ?? { uuid: uuidFactory(), lastTimestamp: 0, sequence: 0 };
    const uuid = requireUuid(state.uuid);
    return {
      uuid,
      workerId: fnv1a32(uuid) % (WORKER_ID_MAX + 1),
      lastTimestamp: requireInteger('lastTimestamp', state.lastTimestamp, 0, Number.MAX_SAFE_INTEGER),
      sequence: requireInteger('sequence', state.sequence, 0, SEQUENCE_MAX),
    };
  }
}

export function composeTraceId(timestampMs: number, workerId: number, sequence: number): string {
  const time = BigInt(requireInteger('timestampDelta', timestampMs - EPOCH, 0, 2 ** TIMESTAMP_BITS - 1));
  const worker = BigInt(requireInteger('workerId', workerId, 0, WORKER_ID_MAX));
  const position = BigInt(requireInteger('sequence', sequence, 0, SEQUENCE_MAX));
  return String((time << BigInt(WORKER_ID_BITS + SEQUENCE_BITS)) | (worker << BigInt(SEQUENCE_BITS)) | position);
}
