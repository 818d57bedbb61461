import { isEqual } from '../../../common/isEqual';
import { Retry } from '../../device/core/Retry';
import type { WorkerPresetShare } from '../../worker/modelTypes';

/** For so long a newer state waits for the answer to an older one. The lights of a running show cannot wait longer. */
export const ANSWER_PATIENCE_MS = 2000;

/** For how long a tapped key of the desk may be down. Its command comes when it is let go. */
export const TAP_MS = 200;

/** For how long a held key is down before its command comes. */
export const HOLD_MS = 700;

/** A browser has six connections to a host, and a key such as FREEZE has to find one free. */
const REQUEST_LIMIT = 2;

/** How many states a desk may have at once, where the answers are lost for long. */
const KEPT_COUNT = 20;

/** What a desk shows, as far as the meaning of its keys depends on that. */
export interface ShownState {
  /** The number of the layers, and of the region to which they belong. */
  layersNumber: number;
  /** When others had last frozen, blacked or released a screen, by the clock of the worker. */
  othersHoldAtMs: number;
  /** Whether the preset keys name a target for SAVE, and do not load. */
  isSaving: boolean;
  /**
   * What each device holds of the presets on its keys. The service names a pressed one by its serial, which another preset
   * may have got since.
   */
  presets: readonly WorkerPresetShare[];
  /** The guids of its screens. */
  screens: readonly string[];
}

interface Host {
  /** Forgets what the desk was sent, because nobody knows what it shows. */
  forget(): void;
  /** Sends the newest state if the desk does not have it. */
  sendNewest(): void;
}

/**
 * The requests that tell one desk what it shows. A newer state waits for the answer to an older one, but not for ever.
 * No request is given up, since the service may carry it out all the same: if the older one ends after the newer, the
 * desk gets the newest state once more. A state that has failed goes again too: the show may not change for hours.
 */
export class StateRequests {
  /** The requests without an answer, the oldest first. */
  private underWay: readonly { state: ShownState; patienceEndsMs: number }[] = [];
  private newest: (typeof this.underWay)[number] | undefined;
  private answeredAtMs = Number.NEGATIVE_INFINITY;
  private newestState: ShownState = { layersNumber: 0, othersHoldAtMs: 0, isSaving: false, presets: [], screens: [] };
  /** What the desk has or may have shown, the newest last, with the time when another state certainly took its place. */
  private shown: readonly { state: ShownState; endedAtMs: number }[] = [];
  private isOverdue = false;
  private readonly retry = new Retry();

  constructor(private readonly host: Host) {}

  /** Whether a new state has to wait. The host is asked for it in time. */
  mustWait(): boolean {
    const last = this.underWay.at(-1);
    this.isOverdue =
      last !== undefined && (performance.now() < last.patienceEndsMs || this.underWay.length === REQUEST_LIMIT);
    return this.isOverdue;
  }

  /** Whether nothing was on its way to the desk for so long. */
  hasRested(ms: number): boolean {
    return this.underWay.length === 0 && performance.now() - this.answeredAtMs >= ms;
  }

  /** Notes what the keys mean now, where they look the same as in the state that was sent last. */
  noteSame(news: Partial<ShownState>): void {
    this.newestState = { ...this.newestState, ...news };
    if (this.underWay.length === 0) this.noteShown(this.newestState);
  }

  /**
   * Lists all that the desk may have shown when a key went down whose command comes now. What the key means is certain
   * only if it meant the same in all of them.
   */
  listShown(isHeld = false): readonly ShownState[] {
    const sinceMs = performance.now() - (isHeld ? HOLD_MS : TAP_MS);
    const shown = this.shown.filter(({ endedAtMs }) => endedAtMs > sinceMs);
    return [...[...shown, ...this.underWay].map(({ state }) => state), this.newestState];
  }

  /** Notes what the desk shows. Where the answer was lost, it may as well show what it had before. */
  private noteShown(state: ShownState, isCertain = true): void {
    const nowMs = performance.now();
    const before = this.shown
      .filter((one) => !isEqual(one.state, state))
      .map((one) => (isCertain ? { ...one, endedAtMs: Math.min(one.endedAtMs, nowMs) } : one))
      .filter(({ endedAtMs }) => endedAtMs > nowMs - HOLD_MS);
    // What the desk certainly had is the first one without an end.
    const certain = before.findIndex(({ endedAtMs }) => endedAtMs === Number.POSITIVE_INFINITY);
    const kept = before.toSpliced(certain + 1, before.length - KEPT_COUNT);
    this.shown = [...kept, { state, endedAtMs: Number.POSITIVE_INFINITY }];
  }

  /** Sends a state by a request that says whether it was accepted. */
  async send(state: ShownState, request: () => Promise<boolean>): Promise<void> {
    this.newestState = state;
    const own = { state, patienceEndsMs: performance.now() + ANSWER_PATIENCE_MS };
    this.underWay = [...this.underWay, own];
    this.newest = own;
    const timer = setTimeout(() => this.sendOverdue(), ANSWER_PATIENCE_MS);
    const isDelivered = await request().catch(() => false);
    clearTimeout(timer);
    this.answeredAtMs = performance.now();
    this.underWay = this.underWay.filter((other) => other !== own);
    const isNewest = own === this.newest;
    this.noteShown(isNewest ? this.newestState : state, isDelivered);
    if (isNewest && isDelivered) this.retry.succeed();
    const hasUndoneNewer = !isNewest && this.newest !== undefined && !this.underWay.includes(this.newest);
    if (hasUndoneNewer || (isNewest && !isDelivered)) this.host.forget();
    if (isNewest && !isDelivered) this.retry.later(() => this.host.sendNewest());
    this.isOverdue ||= hasUndoneNewer;
    this.sendOverdue();
  }

  private sendOverdue(): void {
    if (!this.isOverdue) return;
    this.isOverdue = false;
    this.host.sendNewest();
  }
}
