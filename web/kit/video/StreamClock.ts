/** By how much the time of a stream must be off, at a new connection, to count anew. */
const NEW_COUNT_MS = 1000;
/**
 * For how long the quickest picture counts at least. The clocks of device and page drift apart, so that after some hours
 * every picture would seem late.
 */
const PERIOD_MS = 600_000;

/**
 * Tells how far a picture lies behind the clock. Nobody knows from when a stream counts its time, so the picture that
 * came by the quickest way stands for one without delay.
 */
export class StreamClock {
  /** The moment from which the stream counts its time, by the page's clock, as seen in this period and the last. */
  private startMs = Number.POSITIVE_INFINITY;
  private lastStartMs = Number.POSITIVE_INFINITY;
  private periodEndsMs = Number.NEGATIVE_INFINITY;
  private isNew = true;

  beginConnection(): void {
    this.isNew = true;
  }

  noteArrival(pictureMs: number, nowMs: number): void {
    const startMs = nowMs - pictureMs;
    // Only the first picture of a connection is judged, because nothing waits before it.
    const countsAnew = this.isNew && startMs - this.getStartMs() > NEW_COUNT_MS;
    if (countsAnew || nowMs >= this.periodEndsMs) {
      this.lastStartMs = countsAnew ? startMs : this.startMs;
      this.startMs = startMs;
      this.periodEndsMs = nowMs + PERIOD_MS;
    }
    this.startMs = Math.min(startMs, this.startMs);
    this.isNew = false;
  }

  getLagMs = (pictureMs: number, nowMs: number) => Math.max(nowMs - pictureMs - this.getStartMs(), 0);

  private getStartMs = () => Math.min(this.startMs, this.lastStartMs);
}
