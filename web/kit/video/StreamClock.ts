/** By how much the time of a stream must be off, at a new connection, to count anew. */
const NEW_COUNT_MS = 1000;

/**
 * Tells how far a picture lies behind the clock. Nobody knows from when a stream counts its time, so the picture that
 * came by the quickest way stands for one without delay.
 */
export class StreamClock {
  /** The moment from which the stream counts its time, by the page's clock. */
  private startMs = Number.POSITIVE_INFINITY;
  private isNew = true;

  beginConnection(): void {
    this.isNew = true;
  }

  noteArrival(pictureMs: number, nowMs: number): void {
    const startMs = nowMs - pictureMs;
    // Only the first picture of a connection is judged, because nothing waits before it.
    const countsAnew = this.isNew && startMs - this.startMs > NEW_COUNT_MS;
    this.startMs = countsAnew ? startMs : Math.min(startMs, this.startMs);
    this.isNew = false;
  }

  getLagMs = (pictureMs: number, nowMs: number) => Math.max(nowMs - pictureMs - this.startMs, 0);
}
