/** At a new connection, a stream whose time is further off than this counts anew. */
const NEW_COUNT_MS = 1000;

/**
 * Tells how far a picture lies behind the clock. Nobody knows from when a stream counts its time, so the picture that
 * came by the quickest way stands for one without delay.
 */
export class StreamClock {
  /** By the page's clock, the moment from which the stream counts. */
  private startMs = Number.POSITIVE_INFINITY;
  private isNew = true;

  beginConnection(): void {
    this.isNew = true;
  }

  noteArrival(pictureMs: number, nowMs: number): void {
    const startMs = nowMs - pictureMs;
    // The first picture of a connection has nothing waiting before it.
    const countsAnew = this.isNew && startMs - this.startMs > NEW_COUNT_MS;
    this.startMs = countsAnew ? startMs : Math.min(startMs, this.startMs);
    this.isNew = false;
  }

  getLagMs = (pictureMs: number, nowMs: number) => Math.max(nowMs - pictureMs - this.startMs, 0);
}
