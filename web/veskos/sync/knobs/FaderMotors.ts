import { Retry } from '../../device/core/Retry';
import { ControlKind } from '../../foundation/enums/desk';
import type { MidiBindAttribute } from '../../foundation/types/deskConfig';
import type { BarPosition } from './knobValues';

/** Changes within this time drive the faders once. */
const GATHER_MS = 200;
/** A fader that has not moved for this long is no longer in the operator's hand. */
const HAND_OFF_MS = 300;

interface FaderMotorsOptions {
  /** Where the fader of a value has to stand. Nothing when there is no such value. */
  findPosition(unique: string): BarPosition | undefined;
  /** Hears where all faders stand, as far as is known. */
  tell(positions: readonly BarPosition[]): void;
  /** Gives false when the desk has not taken the positions. */
  send(positions: readonly BarPosition[]): Promise<boolean>;
}

/** Drives every bound fader to where its value is, but never one that is in the operator's hand. */
export class FaderMotors {
  /** Where the faders stand, as far as is known. */
  private readonly standing = new Map<string, BarPosition>();
  private readonly movedAt = new Map<string, number>();
  private bound: readonly string[] = [];
  private timer: ReturnType<typeof setTimeout> | undefined;
  private sending: Promise<unknown> = Promise.resolve();
  private readonly retry = new Retry();

  constructor(private readonly options: FaderMotorsOptions) {}

  getPositions = () => [...this.standing.values()];

  /** Takes the new bindings. What the faders stood for before says nothing about them. */
  bind(controls: readonly MidiBindAttribute[]): void {
    this.bound = controls.filter(({ type }) => type === ControlKind.pushRod).map(({ unique }) => unique);
    this.standing.clear();
    this.drive();
  }

  /** The operator has moved a fader. */
  noteMove(position: BarPosition): void {
    this.standing.set(position.unique, position);
    this.movedAt.set(position.unique, performance.now());
    this.driveSoon(HAND_OFF_MS);
  }

  driveSoon(afterMs = GATHER_MS): void {
    this.timer ??= setTimeout(() => this.drive(), afterMs);
  }

  /** Sends these faders to the bottom. Resolves when that is done, since they cannot be named once they are unbound. */
  reset(uniques: readonly string[]): Promise<unknown> {
    const own = this.bound.filter((unique) => uniques.includes(unique));
    this.bound = this.bound.filter((unique) => !own.includes(unique));
    return this.send(own.map((unique) => ({ unique, value: 0 })));
  }

  stop(): void {
    this.stopWaiting();
    this.retry.reset();
  }

  private stopWaiting(): void {
    clearTimeout(this.timer);
    this.timer = undefined;
  }

  private drive(): void {
    this.stopWaiting();
    const inHand = this.bound.filter(
      (unique) => performance.now() - (this.movedAt.get(unique) ?? -Infinity) < HAND_OFF_MS,
    );
    if (inHand.length > 0) this.driveSoon(HAND_OFF_MS);
    const wrong = this.bound
      .filter((unique) => !inHand.includes(unique))
      .flatMap((unique) => this.options.findPosition(unique) ?? [])
      .filter(({ unique, value }) => this.standing.get(unique)?.value !== value);
    void this.send(wrong);
  }

  /** One request after the other, as a late one would drive a fader back. */
  private send(positions: readonly BarPosition[]): Promise<unknown> {
    if (positions.length === 0) return this.sending;
    // Where a hand has left the faders is told first. Otherwise the way back to the last position told would look like
    // no change.
    this.options.tell(this.getPositions());
    for (const position of positions) this.standing.set(position.unique, position);
    this.options.tell(this.getPositions());
    this.sending = this.sending.then(async () => {
      const startedAt = performance.now();
      const isTaken = await this.options.send(positions);
      for (const position of positions) {
        const { unique } = position;
        const wasMoved = (this.movedAt.get(unique) ?? -Infinity) >= startedAt;
        // Nobody knows where a fader stands that a hand has moved on its way, or that the desk has not driven. It is
        // driven again as soon as the hand is off it, or after a pause.
        if (wasMoved || (!isTaken && this.standing.get(unique) === position)) this.standing.delete(unique);
      }
      if (isTaken) this.retry.succeed();
      else this.retry.later(() => this.drive());
    });
    return this.sending;
  }
}
