import type { ComponentType } from 'react';
import type { PlaceholderValues } from '../../../../common/fillPlaceholders';
import type { AnyReply, ChangeReply, Failure } from '../../../api/client/serviceReply';
import type { MessageId } from '../../../foundation/messages/lookup';
import type { DeviceRecord } from '../../../foundation/types/device';

/** Who says whether a test is passed. The operator is asked once the test has shown what there is to see. */
export type Judge = 'test' | 'operator';

/** Calls back with each new value and gives the function that ends it, as `followProductionReadings` does. */
export type Follow<Value> = (onValue: (value: Value) => void) => () => void;

/**
 * What a running test works with. All that waits here ends by itself when the run does, whatever ends it: a verdict,
 * the operator, a lost device or the closing window.
 */
export interface TestRun<State = unknown> {
  /** The device under test. Empty for a test of the console itself. */
  sn: string;
  /** Aborts when the run ends. A test that has waited for something without this record asks it before it goes on. */
  signal: AbortSignal;
  /** Adds a line to the operation log, and `note` one for which there is no text. */
  log(id: MessageId, values?: PlaceholderValues): void;
  note(text: string): void;
  /** Says what the test does or waits for now: in the log, and above its buttons until it says something else. */
  tell(id: MessageId): void;
  /** Hands the test's view what it shows. */
  show(state: State): void;
  wait(ms: number): Promise<void>;
  /** Waits for a value that will do. With a time limit, the test fails when none has come. */
  until<Value>(follow: Follow<Value>, isEnough: (value: Value) => boolean, limitMs?: number): Promise<Value>;
  /** Waits until the operator presses Next. */
  untilNext(): Promise<void>;
  /**
   * For a test that goes on until it is judged: by now it has shown what there is to judge. `id` is what the operator is
   * told from now on.
   */
  askForVerdict(id?: MessageId): void;
  /** The data of an answer. A refusal or a missing answer fails the test with its reason. */
  need<Data>(answer: AnyReply<Data> | Promise<AnyReply<Data>>): Promise<Data>;
  /** Changes something on the device, and gives the failure, if there is one. A stopped run goes no further. */
  change(send: () => Promise<ChangeReply>): Promise<Failure | undefined>;
  fail(reason: string): never;
  /**
   * Notes what the test has come to so far, for a run that only the operator ends. Stopping it then gives this verdict
   * instead of none. `findFault` is asked after that, where the stop may have come in the middle of a step.
   */
  settle(isPassed: boolean, reason?: string, findFault?: () => Promise<string | undefined>): void;
  /**
   * Notes how something is put back: lights, a stop notice, an open port. The newest goes first. When the window closes
   * nobody waits for an answer, so each must send its request at once.
   */
  atEnd(putBack: () => unknown): void;
}

/** One test of the factory, as a row of its page's table. */
export interface ProductionTest<State = unknown> {
  /** The name of the test in results and uploads. */
  key: string;
  /** What the test is one way of. A device for which one of these ways has run is not missing the others. */
  wayOf?: string;
  titleId: MessageId;
  /** The instructions, in the order in which they are shown. */
  stepIds: readonly MessageId[];
  /** The text of the button that begins the test, where that is not the common one. */
  buttonId?: MessageId;
  /** What that button says while the test runs, until there is something to judge. */
  busyId?: MessageId;
  /** What the log says before the test begins, where a part of a series begins with it. */
  partId?: MessageId;
  /**
   * What the log says when the test begins. `passId` and `failId` are for its end. Without them the title stands there.
   */
  startId?: MessageId;
  passId?: MessageId;
  failId?: MessageId;
  /** What is shown of a verdict, where the log says something else. */
  tips?: { passId: MessageId; failId: MessageId };
  /** The text of the button that stops the test. `stopId` is what the log says after that. */
  stopButtonId?: MessageId;
  stopId?: MessageId;
  /** What is said above the button before the first run. */
  promptId?: MessageId;
  /** What is shown while the test runs, in place of the common text. */
  runningId?: MessageId;
  judge: Judge;
  /** Whether the operator has something to do or to watch from the start, and can fail the test at any time. */
  waitsForOperator?: boolean;
  /** Runs the test. It passes by coming to its end, unless the operator judges. */
  run(run: TestRun<State>): Promise<unknown>;
  /** Draws what the test has shown, and before its first run nothing but the test's own choices. */
  Live?: ComponentType<{ state: State | undefined }>;
  /** Whether the test's view fills the screen while it runs. */
  fillsScreen?: boolean;
  /** Which devices can take the test at all. Without it every device can. */
  isOffered?(device: DeviceRecord): boolean;
  /** What the operator is asked after a failure, in place of the common question and its answer "Retest". */
  failure?: { titleId: MessageId; againId: MessageId };
  /** How many cables or drives are plugged in for it. The statistics count how often they were used. */
  cables?: number;
  /** Whether the device goes away and comes back in this test, so that losing it does not end the run. */
  restartsDevice?: boolean;
  /** The reason that is given when the device is lost, where that is not the common one. */
  lostId?: MessageId;
  /** Whether the operator has to confirm that the test is to stop, as in a run of hours. */
  confirmsStop?: boolean;
}

/** Lets a row keep the type of what it shows, while tables hold rows of all types. */
export const productionTest = <State>(test: ProductionTest<State>) => test as unknown as ProductionTest;
