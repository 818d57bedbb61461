import { Retry } from '../../device/core/Retry';

/** For so long a newer state waits for the answer to an older one. The lights of a running show cannot wait longer. */
export const ANSWER_PATIENCE_MS = 2000;

/**
 * How long a key of the desk may be down before its command comes. A held key sends it after 600 ms, and a tapped one
 * when it is let go.
 */
export const KEY_DOWN_MS = 700;

/** A browser has six connections to a host, and a key such as FREEZE has to find one free. */
const REQUEST_LIMIT = 2;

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
  private underWay: readonly { patienceEndsMs: number }[] = [];
  private newest: { patienceEndsMs: number } | undefined;
  private answeredAtMs = Number.NEGATIVE_INFINITY;
  /** The number of the layers in the newest state. */
  private newestLayers = 0;
  /** The numbers of the layers that the desk has shown, the newest last, with the time when others took their place. */
  private shownLayers: readonly { number: number; endedAtMs: number }[] = [];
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

  /** Notes that the state which was sent last is also that of newer layers, which look the same. */
  noteLayers(layersNumber: number): void {
    this.newestLayers = layersNumber;
    if (this.underWay.length === 0) this.showLayers();
  }

  /** Lists the numbers of all layers that the desk may have shown when a key was pressed whose command comes now. */
  listLayersNumbers(): number[] {
    const sinceMs = performance.now() - KEY_DOWN_MS;
    const shown = this.shownLayers.flatMap(({ number, endedAtMs }) => (endedAtMs > sinceMs ? number : []));
    return [...new Set([...shown, this.newestLayers])];
  }

  private showLayers(): void {
    const nowMs = performance.now();
    const last = this.shownLayers.at(-1);
    if (last?.number === this.newestLayers) return;
    const before = this.shownLayers
      .map((one) => (one === last ? { ...one, endedAtMs: nowMs } : one))
      .filter(({ endedAtMs }) => endedAtMs > nowMs - KEY_DOWN_MS);
    this.shownLayers = [...before, { number: this.newestLayers, endedAtMs: Number.POSITIVE_INFINITY }];
  }

  /** Sends a state by a request that says whether it was accepted. Says whether the desk shows the state now. */
  async send(layersNumber: number, request: () => Promise<boolean>): Promise<boolean> {
    this.newestLayers = layersNumber;
    const own = { patienceEndsMs: performance.now() + ANSWER_PATIENCE_MS };
    this.underWay = [...this.underWay, own];
    this.newest = own;
    const timer = setTimeout(() => this.sendOverdue(), ANSWER_PATIENCE_MS);
    const isDelivered = await request().catch(() => false);
    clearTimeout(timer);
    this.answeredAtMs = performance.now();
    this.underWay = this.underWay.filter((other) => other !== own);
    const isNewest = own === this.newest;
    if (isNewest && isDelivered) {
      this.showLayers();
      this.retry.succeed();
    }
    const hasUndoneNewer = !isNewest && this.newest !== undefined && !this.underWay.includes(this.newest);
    if (hasUndoneNewer || (isNewest && !isDelivered)) this.host.forget();
    if (isNewest && !isDelivered) this.retry.later(() => this.host.sendNewest());
    this.isOverdue ||= hasUndoneNewer;
    this.sendOverdue();
    return isNewest && isDelivered;
  }

  private sendOverdue(): void {
    if (!this.isOverdue) return;
    this.isOverdue = false;
    this.host.sendNewest();
  }
}
