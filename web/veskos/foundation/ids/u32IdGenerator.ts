import { fnv1a32 } from './fnv1a32';
import { checksFailingWith, type GeneratorOptions, storedState } from './generatorState';
import { randomInt, randomUuid } from './random';

export interface U32IdState {
  uuid: string;
  rand2: number;
  /** The number that distinguishes this console's ids from those of others. It is derived from `uuid` and `rand2`. */
  workerKey: number;
  cycleId: number;
  /** The position of the next id in the cycle. */
  counter: number;
  usedWorkerKeys?: number[];
}

export interface U32IdOptions extends GeneratorOptions {
  randomInt?: (limit: number) => number;
  initialCycleId?: number;
}

export const U32_ID_STORAGE_KEY = 'vesko:u32-id-state';

export const U32_ID_LIMITS = {
  CYCLE_SPAN: 600_000_000,
  /** The number of ids at the start of every cycle that are never given. */
  SOURCE_OFFSET: 200_000_000,
  WORKER_KEY_COUNT: 1_000_000,
  IDS_PER_WORKER_KEY: 400,
  U32_MAX: 4_294_967_295,
  MAX_CYCLE_ID: 6,
  BASE_KEY_COUNT: 10_000,
  RAND2_COUNT: 100,
} as const;

export class VeskoU32IdError extends Error {
  override readonly name = 'VeskoU32IdError';
}

const { CYCLE_SPAN, SOURCE_OFFSET, WORKER_KEY_COUNT, IDS_PER_WORKER_KEY, MAX_CYCLE_ID, BASE_KEY_COUNT, RAND2_COUNT } =
  U32_ID_LIMITS;
const MAX_KEY_DRAWS = 100;
const { requireUuid, requireInteger } = checksFailingWith(VeskoU32IdError);

/** Gives unsigned 32-bit ids that stay unique over page loads. A damaged state fails every call until `reset`. */
export class U32IdGenerator {
  private readonly stored;

  constructor(private readonly options: U32IdOptions = {}) {
    this.stored = storedState<U32IdState>(U32_ID_STORAGE_KEY, options);
  }

  generate(): number {
    const state = this.withRoomForAnId(this.load());
    this.stored.save({ ...state, counter: state.counter + 1 });
    return 1 + state.cycleId * CYCLE_SPAN + SOURCE_OFFSET + state.workerKey * IDS_PER_WORKER_KEY + state.counter;
  }

  getState(): U32IdState {
    const state = this.load();
    this.stored.save(state);
    return state;
  }

  reset(): void {
    this.stored.remove();
  }

  private load(): U32IdState {
    const stored = this.stored.load();
    return stored ? checkState(stored) : this.drawState(this.options.initialCycleId ?? 0);
  }

  private withRoomForAnId(state: U32IdState): U32IdState {
    if (state.counter < IDS_PER_WORKER_KEY) return state;
    if (state.cycleId < MAX_CYCLE_ID) return { ...state, cycleId: state.cycleId + 1, counter: 0 };

    const used = new Set([...(Array.isArray(state.usedWorkerKeys) ? state.usedWorkerKeys : []), state.workerKey]);
    let fresh = this.drawState(0);
    for (let draws = 1; draws <= MAX_KEY_DRAWS && used.has(fresh.workerKey); draws++) fresh = this.drawState(0);
    return { ...fresh, usedWorkerKeys: [...used.add(fresh.workerKey)] };
  }

  private drawState(cycleId: number): U32IdState {
    const uuid = (this.options.uuidFactory ?? randomUuid)();
    const rand2 = (this.options.randomInt ?? randomInt)(RAND2_COUNT);
    return checkState({ uuid, rand2, workerKey: 0, cycleId, counter: 0 });
  }
}

/** Checks a stored state. The worker key is always derived anew. */
function checkState(state: Partial<U32IdState>): U32IdState {
  const uuid = requireUuid(state.uuid);
  const rand2 = requireInteger('rand2', state.rand2, 0, RAND2_COUNT - 1);
  const cycleId = requireInteger('cycleId', state.cycleId, 0, MAX_CYCLE_ID);
  requireInteger('workerKey', state.workerKey, 0, WORKER_KEY_COUNT - 1);
  const counter = requireInteger('counter', state.counter, 0, IDS_PER_WORKER_KEY);
  const workerKey = (fnv1a32(uuid) % BASE_KEY_COUNT) * RAND2_COUNT + rand2;
  return { ...state, uuid, rand2, workerKey, cycleId, counter };
}
