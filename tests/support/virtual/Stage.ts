// What the steps and the checks of a played show have in common.
import type { KeyArea, KeyFace } from '../../../simulator/desk/deskView';
import type { Lots } from '../randomShow';
import type { startVirtualPage } from './virtualPage';
import type { Change } from './virtualService';

export type Side = 'own' | 'desk' | 'other' | 'fault';

/** One event of a show, as plain data: so a show can be repeated, written down and made shorter. */
export interface Step {
  by: Side;
  name: string;
  /** Chooses all that the step leaves open. */
  lot: number;
  /** How long it takes until the next step. */
  waitMs: number;
}

/**
 * What the operator wants with a step.
 *
 * - `create`: one new thing, whatever it is.
 * - `select`: these layers, whose names come as the result, are what keys, tools and panels shall now work on.
 * - `set`: a control was moved. The result is a `MeantValue`.
 * - `hold`: something was typed or gripped. It counts when the hand leaves it.
 * - `mosaic`: the outputs of "Main" shall lie elsewhere.
 * - `uncover`: the test pattern shall go from all devices of "Main" that are there.
 * - `freeze`, `black`, `pgmEdit`: the state of "Main" shall change. A key or button that is lit switches it off.
 */
export type Wish =
  | ('cut' | 'take' | 'match' | 'save' | 'load' | 'tbar' | 'edit' | 'create')
  | ('select' | 'set' | 'hold' | 'freeze' | 'black' | 'pgmEdit' | 'uncover' | 'mosaic');

/** What a control shall do: these things, and no others, get this value. */
export interface MeantValue {
  /** The section by its title, such as "layer-attr-border". */
  section: string;
  field: string;
  /** The names of the things. That of a layer begins with its device and id, such as "SIM30006A 98304 7". */
  things: readonly string[];
  value: unknown;
}

export interface Stage extends Awaited<ReturnType<typeof startVirtualPage>> {
  lots: Lots;
  /**
   * What was said to the operator because of a step, or since then because of no press at all. What has waited behind
   * other presses can also fail with them.
   */
  listWords(step: Step | undefined, isBehindOthers?: boolean): readonly string[];
  /** Adds a line to the story by which a person understands a failure. */
  note(line: string): void;
  /** Reports that something is wrong. */
  report(fault: string, detail?: unknown): void;
  /** Tells the checks what the operator asks for just now, and gives its result on. A key gives none. */
  wish<Result>(wish: Wish, result?: Result): Result;
}

export type StepTable = Record<string, (stage: Stage) => unknown>;

/**
 * A rule that must hold through a whole show. Each part is called when such a thing happens, and can ask `findCause` which
 * step has led to that.
 */
export interface Check {
  /** The operator is about to press something, or something else is about to happen. */
  onStep?(step: Step): void;
  onWish?(wish: Wish, result: unknown): void;
  /** A key of the desk is about to be pressed. */
  onKey?(area: KeyArea, key: KeyFace): void;
  /** The other console is about to do something. */
  onOther?(): void;
  /** The page lets go of a request. What it says from now on, it answers for. */
  onSend?(name: string, body: string): void;
  /** The service is about to carry out a request of the page, which may name a device. */
  onArrival?(name: string, body: unknown, sentAtMs: number, sn?: string): void;
  /** The service has accepted or refused a request of the page. A fault may have it refused, lost or done by halves. */
  onReply?(name: string, isAccepted: boolean, isByFault: boolean, body: string): void;
  /** The devices have changed, by whomever. */
  onChange?(change: Change): void;
  /** All has been quiet for long. */
  atRest?(): void | Promise<void>;
}

export type MakeCheck = (stage: Stage) => Check;
