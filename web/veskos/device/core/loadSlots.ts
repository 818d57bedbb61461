/** A browser has six connections to a host. A freeze must find one free, also while devices are silent. */
const LOADING_CONNECTIONS = 3;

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

/** Whatever loads data that no operator has just asked for sends its requests in one of these. */
export const loadSlots = new Slots(LOADING_CONNECTIONS);
