import type { Logger } from '../../common/logging/logger';

const CHECK_EVERY_MS = 1000;
/** A picture that has stood for so long no longer counts as live. */
const STANDING_MS = 2000;
const STALLED_MS = 20_000;

/** Keeps one preview stream playing, and connects anew whenever it breaks off or stalls. */
export class FlvEchoPlayer {
  /** Only while its picture moves. Each connection has an element of its own. */
  liveVideo?: HTMLVideoElement;
  private connection?: { video: HTMLVideoElement; stop?(): void };
  private movedAtMs = 0;
  private readonly monitor = setInterval(() => this.check(), CHECK_EVERY_MS);

  constructor(
    readonly url: string,
    private readonly onLiveChange: () => void,
    private readonly logger: Pick<Logger, 'warn' | 'error'>,
  ) {
    void this.connect();
  }

  destroy(): void {
    clearInterval(this.monitor);
    this.disconnect();
  }

  private async connect(): Promise<void> {
    const video = Object.assign(document.createElement('video'), { muted: true, playsInline: true });
    const connection: NonNullable<typeof this.connection> = { video };
    const isCurrent = () => this.connection === connection;
    this.connection = connection;
    this.movedAtMs = performance.now();

    const noteFrame = () => {
      if (!isCurrent()) return;
      this.movedAtMs = performance.now();
      this.setLive(video);
      video.requestVideoFrameCallback(noteFrame);
    };
    video.requestVideoFrameCallback(noteFrame);

    try {
      const { playFlvStream } = await import('./playFlvStream');
      // Not from inside the player's own call.
      const onBreak = (cause: string) => queueMicrotask(() => isCurrent() && this.breakOff(cause));
      if (isCurrent()) connection.stop = playFlvStream(this.url, video, onBreak);
    } catch (error) {
      this.logger.error('video-echo:: flvplayer 初始化失败', error);
    }
  }

  private check(): void {
    if (!this.connection) return void this.connect();
    // A hidden page gets no frames.
    if (document.hidden) this.movedAtMs = performance.now();
    const stoodMs = performance.now() - this.movedAtMs;
    if (stoodMs > STALLED_MS) this.breakOff('20秒内解码帧号一致，触发重连');
    else if (stoodMs > STANDING_MS) this.setLive(undefined);
  }

  /** The next check connects again. An address that does not answer is not logged every second. */
  private breakOff(cause: string): void {
    if (this.liveVideo || performance.now() - this.movedAtMs > STANDING_MS) {
      this.logger.warn(`video-echo:: ${cause}`, { url: this.url });
    }
    this.disconnect();
  }

  private disconnect(): void {
    const { connection } = this;
    this.connection = undefined;
    this.setLive(undefined);
    connection?.stop?.();
  }

  private setLive(video: HTMLVideoElement | undefined): void {
    if (this.liveVideo === video) return;
    this.liveVideo = video;
    this.onLiveChange();
  }
}
