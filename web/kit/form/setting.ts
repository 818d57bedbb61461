// A setting is something that a device has for each of its things, such as the border of its layers. The operator
// changes it by gestures: a drag of a slider, a click, a turn of a knob. The same rules hold for all of these, and
// `createSetting` keeps them.

/** Makes a thing's new value from the one that is shown now, so that other fields stay as they are. */
export type Change<Thing, Value> = (current: Value, thing: Thing) => Value;

export interface Edit<Thing, Value> {
  thing: Thing;
  value: Value;
}

/** An edit that is being checked, with the value that the receiver is known to have. */
export interface CheckedEdit<Thing, Value> extends Edit<Thing, Value> {
  accepted: Value;
}

export interface Setting<Thing, Value> {
  read(thing: Thing): Value;
  /** The name of the thing among all of its kind, over all devices. */
  nameOf(thing: Thing): string;
  /** The id of the message that says why the operator cannot change this thing now. */
  findObstacle(thing: Thing): string | undefined;
  /**
   * Lists whom a change of these things is for, and whose obstacles count. What is away is left out as long as others are
   * there.
   */
  listMeant?(things: readonly Thing[]): readonly Thing[];
  /** Begins a gesture, which lasts as long as the operator's hand is on the control. */
  begin(things: readonly Thing[]): Gesture<Thing, Value>;
  /** Makes a change in one go, as a click does. If the setting has a check, nothing is drawn before that has passed. */
  set(things: readonly Thing[], change: Change<Thing, Value>): Promise<boolean>;
  /**
   * Calls back when something changes that obstacles or descriptions of these things depend on, but that is not in
   * their records. Gives the function that ends this.
   */
  watch?(things: readonly Thing[], onChange: () => void): () => void;
  /** Called when a field's entry cannot be taken, and when it can be again. An Apply button must heed it. */
  flag?(path: string, isFlawed: boolean): void;
  /** Whether a field is offered when every thing supports it, as by default, or already when one does. */
  offeredBy?: 'every' | 'some';
}

export interface Gesture<Thing, Value> {
  /**
   * Draws the change at once, and has it sent at the setting's pace. Gives false when nothing can be moved any more.
   * The control must then return to the value that is shown.
   */
  move(change: Change<Thing, Value>): boolean;
  /** Sends the last value, and gives true when every receiver has taken it. Calling it again gives the same answer. */
  end(): Promise<boolean>;
  /** Returns everything to what it was before the gesture. */
  cancel(): void;
}

/**
 * When a gesture sends: at intervals, each time that the hand has rested for a while, or only at its end. The last
 * value is always sent.
 */
export type Pace = { everyMs: number } | { afterRestMs: number } | 'end';

/** Follows one thing for as long as it exists, also while its record is replaced. */
export interface Tracked<Thing> {
  /** The key of the thing, which is equal for equal things. */
  key: unknown;
  /** Gives the record as it is now. Gives nothing when the thing is gone. */
  find(): Thing | undefined;
  /** Whether the thing is gone with all that was around it, so that nobody wants to hear of its changes. */
  isOver?(): boolean;
}

/** What a gesture has done to one thing. `after` follows the gesture while it lasts. */
export interface MadeChange<Thing, Value> extends Tracked<Thing> {
  readonly before: Value;
  readonly after: Value;
}

/** A gesture, as it is known to those who wait for it or keep it for an undo. */
export interface GestureRecord<Thing, Value> {
  readonly changes: readonly MadeChange<Thing, Value>[];
  /** Resolves to true once every receiver has taken the last value, and to false when one has refused. */
  readonly settled: Promise<boolean>;
  /** Resolves like `settled`, but once this receiver has answered, however long the others take. */
  settledBy(receiver: string): Promise<boolean>;
  end(): Promise<boolean>;
  /** Whether the gesture is part of a larger action, such as an undo. */
  readonly isPart: boolean;
}

/** When a request may be sent again that got no answer. */
export interface Repetition {
  /** Says whether the page still shows what was drawn for the request, and nothing newer waits behind it. */
  isStillMeant(): boolean;
  /** Whether an older value got no answer, so that its receiver may still be busy with that. */
  wasSilent?: boolean;
  /**
   * Sends the request again after a refusal too. So whatever was put on air for a moment, such as a cursor or a plain
   * colour, is taken off.
   */
  untilTaken?: boolean;
}

/**
 * How a setting is read, drawn and sent. A receiver is whoever gets one request: a device, a screen, or the service.
 */
export interface SettingRules<Thing, Value, Refusal>
  extends Pick<Setting<Thing, Value>, 'read' | 'nameOf' | 'watch' | 'offeredBy'> {
  track(thing: Thing): Tracked<Thing>;
  receiverOf(thing: Thing): string;
  /**
   * Whoever has the thing, where one receiver serves several, as the service does with devices. Changes go together in
   * one request, but wait only for the answers that their own hosts owe. By default that is the receiver.
   */
  hostOf?(thing: Thing): string;
  /** The record of a thing. Things with the same record get the same value, made from that of the first. */
  recordOf?(thing: Thing): unknown;
  findObstacle?(thing: Thing): string | undefined;
  /** Whether the thing is out of reach until its host comes back. */
  isAway?(thing: Thing): boolean;
  /** Writes the values into the store: new ones, and the old ones after a refusal. */
  draw(edits: readonly Edit<Thing, Value>[]): void;
  /**
   * Runs before the first request of a gesture, which carries whole records. Reads them into the store where that may have
   * missed changes. False when the receiver does not answer: the change is then given up. Gives no promise where the store
   * can be trusted.
   */
  askUnseen?(receiver: string, things: readonly Thing[]): Promise<boolean> | undefined;
  /**
   * Runs before each request, in place of `askUnseen`. Where something else is replacing these values, as a preset does
   * that is being loaded, it waits for that and reads them. Gives no promise where nothing does.
   */
  askReplaced?(things: readonly Thing[]): Promise<boolean> | undefined;
  /**
   * Runs before each request, for example to ask whether there are resources. It tells the operator itself why it gives
   * false. If it asks the operator something, the pace has to be "end". `isLast` says that a gesture ends with these values.
   */
  check?(receiver: string, edits: readonly CheckedEdit<Thing, Value>[], isLast: boolean): Promise<boolean>;
  /**
   * Whether only the last value of a gesture counts, as for a layer that is dragged to another place. A step on the way
   * that is not taken is skipped, and the hand goes on. If the last value is not taken, the thing returns to where the hand
   * has found it. Even a click is drawn before its check.
   */
  onlyEndCounts?: boolean;
  /**
   * Sends the values, and again as far as the repetition allows. Gives nothing when the receiver has taken them, else its
   * refusal.
   */
  send(receiver: string, edits: readonly Edit<Thing, Value>[], repetition: Repetition): Promise<Refusal | undefined>;
  /**
   * Whether a value takes something off that was shown for a moment, such as a test pattern. It leaves at once, and again
   * after the request that is under way, which may come later.
   */
  takesOff?(value: Value): boolean;
  /**
   * Tells the operator that a change waits for an earlier one, or that it was given up because an answer took too long.
   * Without this, a change waits as long as it takes.
   */
  tellWait?(things: readonly Thing[], isGivenUp: boolean): void;
  /** Tells the operator that a change was dropped, since its things were gone before it could be sent. */
  tellGone?(things: readonly Thing[]): void;
  /** How long a change may wait before it is given up. By default that is 5 s. */
  longestWaitMs?: number;
  /** Tells the operator of things that were left out of a gesture, since they are away. */
  tellLeftOut?(things: readonly Thing[]): void;
  /** Tells the operator of a refusal: once for a gesture and receiver, after the old values of its things are back. */
  tellRefusal(receiver: string, refusal: Refusal, things: readonly Thing[]): void;
  /**
   * Reads what the receiver has of these things, after a refusal. The answer alone may have got lost, or one of several
   * devices has refused.
   */
  readBack(receiver: string, things: readonly Thing[]): unknown;
  /** Called when a gesture begins. What it gives is called at the gesture's end, unless that is cancelled. */
  follow?(gesture: GestureRecord<Thing, Value>): (() => void) | undefined;
  /** When a gesture sends. By default it does so every 100 ms. */
  pace?: Pace;
}
