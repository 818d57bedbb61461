/** Gives the new value, or the old one when nothing changes. It may run twice, so it has no side effects. */
export type Change<Value> = (value: Value) => Value;

/**
 * Keeps the changes that come while a value is being read, and makes them again on the value that was read. The reply
 * shows the state at the time when it was made, and a report may overtake it.
 */
export class ChangeJournal<Value> {
  private readonly reads = new Set<Change<Value>[]>();

  note(change: Change<Value>): void {
    for (const missed of this.reads) missed.push(change);
  }

  /** Starts to keep changes. Call it before the request, pass the reply through `catchUp` and store it at once. */
  open(): { catchUp: Change<Value>; close(): void } {
    const missed: Change<Value>[] = [];
    this.reads.add(missed);
    return {
      catchUp: (value) => missed.reduce((changed, change) => change(changed), value),
      close: () => void this.reads.delete(missed),
    };
  }

  /** Keeps the changes for as long as the read takes. */
  async during<Result>(read: (catchUp: Change<Value>) => Promise<Result>): Promise<Result> {
    const { catchUp, close } = this.open();
    try {
      return await read(catchUp);
    } finally {
      close();
    }
  }
}
