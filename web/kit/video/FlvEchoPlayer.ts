import type { Logger } from '../../common/logging/logger';
import { countDecodedFrames, diagnoseStall } from './diagnoseStall';
import type { EchoStreamSocket } from './EchoStreamSocket';
import { DEFAULT_FPS } from './RenderManager';
import { StreamClock } from './StreamClock';

const CHECK_EVERY_MS = 1000;
/** How far a picture may lie behind the clock and still count as live. */
const LIVE_LAG_MS = 2000;
const STALLED_MS = 20_000;
const LONGEST_REST_MS = 5000;
/** How long a stream that breaks off by itself rests at most, since it may be back at any moment. */
const LONGEST_RETRY_REST_MS = 2000;

interface Connection {
  video: HTMLVideoElement;
  socket?: EchoStreamSocket;
  /** The time in the stream from which the video counts its own. */
  firstMs?: number;
  stop?(): void;
}

/** Keeps one preview stream playing, and connects anew whenever it breaks off, stalls or falls behind. */
export class FlvEchoPlayer {
  /** The element with the picture, while that is live. Each connection has an element of its own. */
  liveVideo?: HTMLVideoElement;
  /** How often in a second the pictures are drawn, as `upddateVideoConfig` was told. */
  fps = DEFAULT_FPS;
  private connection?: Connection;
  /** A connection that has lost a packet. It shows its last picture until the next connection has one. */
  private replaced?: Connection;
  /** How often the stream was connected since a picture came last. */
  private reconnectTimes = 0;
  private movedAtMs = 0;
  /** How many frames of the connection had been decoded when the picture last moved. */
  private movedAtFrame = 0;
  private expiry?: ReturnType<typeof setTimeout>;
  /** How long the stream rests before it connects anew. It grows while the page cannot keep up or nothing answers. */
  private restMs = 0;
  private restsUntilMs = 0;
  private readonly clock = new StreamClock();
  private readonly monitor = setInterval(() => this.check(), CHECK_EVERY_MS);

  constructor(
    readonly url: string,
    private readonly onLiveChange: () => void,
    private readonly logger: Pick<Logger, 'info' | 'warn' | 'error'>,
    /** The stream's number on its device, by which the log names it. */
    private readonly id?: number,
  ) {
    document.addEventListener('visibilitychange', this.forgive);
    void this.connect();
  }

  destroy(): void {
    document.removeEventListener('visibilitychange', this.forgive);
    clearInterval(this.monitor);
    this.disconnect();
  }

  upddateVideoConfig({ fps }: { fps?: number }): void {
    this.fps = fps ?? this.fps;
  }

  private async connect(): Promise<void> {
    const video = Object.assign(document.createElement('video'), { muted: true, playsInline: true });
    const connection: Connection = { video };
    const isCurrent = () => this.connection === connection;
    this.connection = connection;
    this.movedAtMs = performance.now();
    this.movedAtFrame = 0;
    this.clock.beginConnection();

    const noteFrame: VideoFrameRequestCallback = (_, { mediaTime }) => {
      if (!isCurrent()) return;
      this.showFrame(connection, mediaTime * 1000);
      video.requestVideoFrameCallback(noteFrame);
    };
    video.requestVideoFrameCallback(noteFrame);

    try {
      const { playFlvStream } = await import('./playFlvStream');
      if (!isCurrent()) return;
      connection.stop = playFlvStream(this.url, video, {
        // The call is put off, so that it does not come from inside the player's own.
        onBreak: (cause, isGap) => queueMicrotask(() => isCurrent() && this.breakOff(cause, { isGap })),
        onOpen: (socket) => {
          connection.socket = socket;
        },
        onArrival: (pictureMs) => {
          connection.firstMs ??= pictureMs;
          this.clock.noteArrival(pictureMs, performance.now());
        },
      });
    } catch (error) {
      const isFirst = this.reconnectTimes === 0;
      this.logger.error(`video-echo:: ${isFirst ? 'flvplayer 初始化失败' : 'flv-player重连失败'}`, error);
    }
  }

  /** Notes a new picture. It stays live only as long as it would if no other came. */
  private showFrame({ video, firstMs }: Connection, mediaMs: number): void {
    this.movedAtMs = performance.now();
    this.movedAtFrame = countDecodedFrames(video);
    const lagMs = firstMs === undefined ? 0 : this.clock.getLagMs(firstMs + mediaMs, this.movedAtMs);
    if (lagMs > LIVE_LAG_MS) {
      this.breakOff('画面落后时钟超过2秒，触发重连', { longestRestMs: LONGEST_REST_MS });
      return;
    }
    if (this.liveVideo !== video) {
      this.logger.info('video-echo:: Video标签已加载，开始播放回显', {
        url: this.url,
        reconnectTimes: this.reconnectTimes,
      });
      this.reconnectTimes = 0;
    }
    this.setLive(video);
    this.expiry = setTimeout(() => this.setLive(undefined), LIVE_LAG_MS - lagMs);
  }

  /** Lets the stream rest, so that a slow page can keep up with some others. They must not all come back at once. */
  private rest(longestMs: number): void {
    const nowMs = performance.now();
    // The stream has played well since the last rest.
    if (nowMs - this.restsUntilMs > LONGEST_REST_MS) this.restMs = 0;
    this.restsUntilMs = nowMs + this.restMs * (1 + Math.random());
    this.restMs = Math.min(this.restMs * 2 || CHECK_EVERY_MS, longestMs);
  }

  /** Lets the picture stand still for the whole time again. The checks of a page that was long hidden come rarely. */
  private readonly forgive = () => {
    this.movedAtMs = performance.now();
  };

  private check(): void {
    if (!this.connection) {
      if (performance.now() >= this.restsUntilMs) void this.connect();
      return;
    }
    // A hidden page gets no frames, which must not count as a stall.
    if (document.hidden) this.forgive();
    if (performance.now() - this.movedAtMs <= STALLED_MS) return;
    const { video, socket } = this.connection;
    const stall = diagnoseStall({
      flvUrl: this.url,
      video,
      socket,
      prevFlvStaticInfo: this.movedAtFrame,
      checkIntervalMs: CHECK_EVERY_MS,
    });
    this.logger.error('video-echo:: 20秒内解码帧号一致，触发重连', stall);
    this.disconnect();
    this.countReconnection();
  }

  /** Ends the connection. The next check opens another one. A silent address is not logged every second. */
  private breakOff(cause: string, { isGap = false, longestRestMs = LONGEST_RETRY_REST_MS }): void {
    const isNews = this.liveVideo !== undefined || performance.now() - this.movedAtMs > LIVE_LAG_MS;
    if (isNews) this.logger.warn(`video-echo:: ${cause}`, { url: this.url });
    this.countReconnection(isNews);
    if (isGap && this.connection && this.liveVideo === this.connection.video) {
      this.replaced = this.connection;
      void this.connect();
      return;
    }
    this.rest(longestRestMs);
    this.disconnect();
  }

  private countReconnection(isNews = true): void {
    const { id, url } = this;
    const reconnectTimes = ++this.reconnectTimes;
    if (isNews) {
      this.logger.info(`video-echo:: flv-player重连 id=${id}, url=${url}, reconnectTimes=${reconnectTimes}`);
    }
  }

  private disconnect(): void {
    const { connection } = this;
    this.connection = undefined;
    this.setLive(undefined);
    connection?.stop?.();
  }

  private setLive(video: HTMLVideoElement | undefined): void {
    clearTimeout(this.expiry);
    if (this.liveVideo === video) return;
    this.liveVideo = video;
    this.onLiveChange();
    this.replaced?.stop?.();
    this.replaced = undefined;
  }
}
