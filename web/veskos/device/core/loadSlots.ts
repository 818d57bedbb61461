/**
 * How many connections loading may use at once. A browser opens at most six to one host, and the others stay free for
 * commands: freezing a screen must never wait for a silent device.
 */
const LOADING_CONNECTIONS = 3;

/** Lets a limited number of tasks run at once. The others wait for their turn, the urgent ones in front. */
export class Slots {
  private readonly urgent: (() => void)[] = [];
  private readonly others: (() => void)[] = [];

  constructor(private free: number) {}

  /** Runs the work when a slot is free. */
  async use<Result>(work: () => Promise<Result>, isUrgent = false): Promise<Result> {
    if (this.free > 0) this.free--;
    else await new Promise<void>((start) => (isUrgent ? this.urgent : this.others).push(start));
    try {
      return await work();
    } finally {
      const next = this.urgent.shift() ?? this.others.shift();
      if (next) next();
      else this.free++;
    }
  }
}

/**
 * The slots that all loading shares. Every request for data that no operator has just asked for must run in one of
 * them.
 */
export const loadSlots = new Slots(LOADING_CONNECTIONS);
