// A setting is something that a device has for each of its things, such as the border of its layers. The operator
// changes it by gestures: a drag of a slider, a click, a turn of a knob. Whatever moves, the rules are the same, and
// `createSetting` keeps them.

/** Gives a thing's new value from the one that is shown now, so that fields which it leaves alone keep their own. */
export type Change<Thing, Value> = (current: Value, thing: Thing) => Value;

export interface Edit<Thing, Value> {
  thing: Thing;
  value: Value;
}

export interface Setting<Thing, Value> {
  read(thing: Thing): Value;
  /** Names the thing among all of its kind, over all devices. */
  nameOf(thing: Thing): string;
  /** Gives the id of the message that says why the operator cannot change this thing now. */
  findObstacle(thing: Thing): string | undefined;
  /** Begins a gesture, which lasts as long as the operator's hand is on the control. */
  begin(things: readonly Thing[]): Gesture<Thing, Value>;
  /** Makes a change in one go, as a click does. If the setting has a check, nothing is drawn before that has passed. */
  set(things: readonly Thing[], change: Change<Thing, Value>): Promise<boolean>;
  /**
   * Calls back when something changes that obstacles or descriptions of these things depend on, but that is not in their
   * records. Gives the function that ends this.
   */
  watch?(things: readonly Thing[], onChange: () => void): () => void;
  /** A field holds an entry that cannot be taken, or no longer. An Apply button must not pass over it. */
  flag?(path: string, isFlawed: boolean): void;
  /** Whether a field is offered when every thing supports it, which is the rule without this, or when one does. */
  offeredBy?: 'every' | 'some';
}

export interface Gesture<Thing, Value> {
  /**
   * Draws the change at once, and has it sent at the setting's pace. False when nothing can be moved any more: the
   * control then has to return to the value that is shown.
   */
  move(change: Change<Thing, Value>): boolean;
  /** Sends the last value, and gives true when every receiver has taken it. Calling it again gives the same answer. */
  end(): Promise<boolean>;
  /** Returns everything to what it was before the gesture. */
  cancel(): void;
}

/**
 * When a gesture sends: at intervals, each time that the hand has rested for a while, or only at its end. The last value
 * is always sent.
 */
export type Pace = { everyMs: number } | { afterRestMs: number } | 'end';

/** Follows one thing for as long as it exists, also while its record is replaced. */
export interface Tracked<Thing> {
  /** Equal for equal things. */
  key: unknown;
  /** Gives the record as it is now. Gives nothing when the thing is gone. */
  find(): Thing | undefined;
}

/** What a gesture has done to one thing. `after` follows the gesture while it lasts. */
export interface MadeChange<Thing, Value> extends Tracked<Thing> {
  readonly before: Value;
  readonly after: Value;
}

/** A gesture as others see it, who wait for it or keep it for an undo. */
export interface GestureRecord<Thing, Value> {
  readonly changes: readonly MadeChange<Thing, Value>[];
  /** True once every receiver has taken the last value, false when one has refused. */
  readonly settled: Promise<boolean>;
  end(): Promise<boolean>;
  /** The gesture is part of a larger action, such as an undo, and no action of its own. */
  readonly isPart: boolean;
}

/** How a setting is read, drawn and sent. A receiver is whoever gets one request: a device, a screen, or the service. */
export interface SettingRules<Thing, Value, Refusal>
  extends Pick<Setting<Thing, Value>, 'read' | 'nameOf' | 'watch' | 'offeredBy'> {
  track(thing: Thing): Tracked<Thing>;
  receiverOf(thing: Thing): string;
  /** Things with the same record get the same value, which starts from the first of them. */
  recordOf?(thing: Thing): unknown;
  findObstacle?(thing: Thing): string | undefined;
  draw(edits: readonly Edit<Thing, Value>[]): void;
  /**
   * Runs before each request, for example to ask whether there are resources. It tells the operator itself why it gives
   * false. If it asks the operator something, the pace has to be "end".
   */
  check?(receiver: string, edits: readonly Edit<Thing, Value>[]): Promise<boolean>;
  /** Gives nothing when the receiver has taken the values, else its refusal. */
  send(receiver: string, edits: readonly Edit<Thing, Value>[]): Promise<Refusal | undefined>;
  /** Called once for a gesture and receiver, after the old values are back. */
  tellRefusal(receiver: string, refusal: Refusal): void;
  /** Called at the begin of each gesture. What it gives is called at the gesture's end, unless that is cancelled. */
  follow?(gesture: GestureRecord<Thing, Value>): (() => void) | undefined;
  /** An interval of 100 ms unless told otherwise. */
  pace?: Pace;
}
