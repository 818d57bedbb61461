/** Gives the new value, or the old one when there is nothing to do. It may run twice, so it has no other effect. */
export type Change<Value> = (value: Value) => Value;

/**
 * A reply tells the state of the moment when it was made, and a report may overtake it on the way. So the changes that
 * come while a value is being read are kept, and made again on what was read.
 */
export class ChangeJournal<Value> {
  private readonly reads = new Set<Change<Value>[]>();

  note(change: Change<Value>): void {
    for (const missed of this.reads) missed.push(change);
  }

  /** Call it before the request leaves. Pass the reply's value through `catchUp` and store it at once. */
  open(): { catchUp: Change<Value>; close(): void } {
    const missed: Change<Value>[] = [];
    this.reads.add(missed);
    return {
      catchUp: (value) => missed.reduce((changed, change) => change(changed), value),
      close: () => void this.reads.delete(missed),
    };
  }

  /** Open for as long as the read takes. */
  async during<Result>(read: (catchUp: Change<Value>) => Promise<Result>): Promise<Result> {
    const { catchUp, close } = this.open();
    try {
      return await read(catchUp);
    } finally {
      close();
    }
  }
}
