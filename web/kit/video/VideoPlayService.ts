import type { Rectangle } from '../../common/geometry/shapes';
import type { Logger } from '../../common/logging/logger';
import { copyVideoFrame } from './copyVideoFrame';
import { FlvEchoPlayer } from './FlvEchoPlayer';
import { RenderManager } from './RenderManager';

const START_LIMIT_MS = 10_000;
/** How far outside the view pictures are drawn already, since they may be scrolled into it. */
const VIEW_MARGIN = '20px';

/** A preview stream of the device. */
export interface EchoPlayerLayout {
  /** The `index` that the device gives the stream. */
  id: number;
  /** The WebSocket address of the stream. */
  url: string;
  width?: number;
  height?: number;
}

/** A stream that plays. */
export interface SplicingCanvasEntry extends Omit<EchoPlayerLayout, 'url'> {
  player: FlvEchoPlayer;
}

/** What `updateSplicingCanvasList` gets: new sizes for the streams, or other streams in their place. */
export const CanvasListKind = { LAYOUT_LIST: 0, SPLICE_CANVAS_LIST: 1 } as const;

type CanvasListUpdate =
  | { type: typeof CanvasListKind.LAYOUT_LIST; payload: readonly Omit<EchoPlayerLayout, 'url'>[] }
  | { type: typeof CanvasListKind.SPLICE_CANVAS_LIST; payload: readonly SplicingCanvasEntry[] };

/** A part of the source, in the pixels of its own picture. */
export interface CropperInfo extends Rectangle {
  sourceW: number;
  sourceH: number;
}

/** One window of a stream, or a part of it. */
export interface EchoPlace extends Rectangle {
  streamId: number;
  cropperInfo?: CropperInfo;
}

/** A canvas that shows such a place. */
export interface EchoCanvas extends EchoPlace {
  canvas: HTMLCanvasElement;
  /** Called when the canvas shows a live picture, and when it is empty again because there is none. */
  callback?(isLive: boolean): void;
}

interface CanvasEntry {
  info: EchoCanvas;
  isInView: boolean;
  /** The part that is cut out of the stream's picture. */
  cut: Rectangle;
  /** Whether the canvas has a live picture. */
  ready: boolean;
}

interface Stream extends SplicingCanvasEntry {
  /** The element whose picture was shown last. Each connection has its own. */
  video?: HTMLVideoElement;
  frame: HTMLCanvasElement;
  start(): void;
  hasStarted: Promise<void>;
}

/** The start of a stream that plays already. */
const PLAYING = { start() {}, hasStarted: Promise.resolve() };

/**
 * Shows the live pictures of one device. Its streams each show many sources side by side, and every frame the service
 * copies the right part onto each canvas in view. A canvas is empty while its stream is not live.
 */
export class VideoPlayService {
  private readonly renderManager = RenderManager.getInstance();
  private readonly canvasList = new Map<Element, CanvasEntry>();
  private readonly intersectionObserver = new IntersectionObserver((entries) => this.noteView(entries), {
    rootMargin: VIEW_MARGIN,
  });
  private readonly reconnectListeners = new Set<(videoId: string) => void>();
  private streams: Stream[] = [];
  /** Whether the streams are shown. */
  private echoUpdateStatus = false;

  constructor(private readonly deviceSn: string) {}

  /** The page's logger, which may be set after this service was made. */
  private get logger(): Pick<Logger, 'info' | 'warn' | 'error'> {
    return globalThis.AppLogger ?? console;
  }

  /**
   * Plays these streams, and ends when each has a picture or has had time enough for one. It may be called again
   * whenever the device reports others: a stream whose address stays goes on playing.
   */
  async init(layouts: readonly EchoPlayerLayout[]): Promise<void> {
    const playable = layouts.filter(({ url }) => url);
    if (playable.length === 0) {
      this.logger.error('video-echo:: 回显初始化失败，回显布局信息为空', { sn: this.deviceSn });
      return;
    }
    this.logger.info(`video-echo:: 开始初始化 ${playable.length} 个播放器`);
    const old = this.streams;
    this.streams = playable.map(({ url, ...layout }, at) => {
      const kept = old.find(({ player }) => player.url === url);
      if (kept) return Object.assign(kept, layout);
      const { id } = layout;
      const place = `video-echo:: [${at + 1}/${playable.length}]`;
      this.logger.info(`${place} 初始化播放器 id=${id}, url=${url}`);
      return Object.assign(this.play(id, url, place), layout);
    });
    for (const stream of old) if (!this.streams.includes(stream)) end(stream);
    this.echoUpdateStatus = true;
    this.renderManager.addRenderTarget(this.deviceSn, this.renderCanvas);
    this.logger.info('video-echo:: RenderManager 注册完成，渲染循环已启动', { sn: this.deviceSn, layouts });
    const { streams } = this;
    await Promise.all(streams.map(({ hasStarted }) => hasStarted));
    const liveCount = streams.filter(({ player }) => player.liveVideo).length;
    this.logger.info(`video-echo:: 所有播放器已就绪，成功: ${liveCount}/${streams.length}`, { sn: this.deviceSn });
  }

  /** Takes over new sizes of the streams, or streams that play already. Those that are missing there then end. */
  updateSplicingCanvasList({ type, payload }: CanvasListUpdate): void {
    if (type === CanvasListKind.LAYOUT_LIST) {
      const sizes = new Map(payload.map((layout) => [layout.id, layout]));
      for (const stream of this.streams) Object.assign(stream, sizes.get(stream.id));
      return;
    }
    const old = this.streams;
    this.streams = payload.map((entry) => {
      const kept = old.find(({ player }) => player === entry.player);
      return Object.assign(kept ?? { ...PLAYING, frame: document.createElement('canvas') }, entry);
    });
    for (const stream of old) if (!this.streams.includes(stream)) end(stream);
  }

  /** Shows a place on a canvas until `unRegisterCanvas`, also before the streams are there and after they have gone. */
  registerCanvas(info: EchoCanvas): void {
    this.canvasList.set(info.canvas, { info, isInView: true, cut: fitCanvas(info), ready: false });
    this.intersectionObserver.observe(info.canvas);
  }

  unRegisterCanvas(canvas: HTMLCanvasElement): void {
    const entry = this.canvasList.get(canvas);
    if (!entry) return;
    clear(entry);
    this.canvasList.delete(canvas);
    this.intersectionObserver.unobserve(canvas);
  }

  /** Has the canvas show another place from now on, without a gap. */
  updatePlayerInfo(canvas: HTMLCanvasElement, place: EchoPlace): void {
    const entry = this.canvasList.get(canvas);
    if (!entry) return;
    entry.info = { canvas, callback: entry.info.callback, ...place };
    entry.cut = fitCanvas(entry.info);
    this.show(entry, new Set());
  }

  /** Sets how often the previews of all devices are drawn in a second. */
  updateVideoConfig(config: { fps?: number }): void {
    if (config.fps) this.renderManager.setTargetFPS(config.fps);
    for (const { player } of this.streams) player.upddateVideoConfig(config);
  }

  /** Shows the streams or hides them. Hidden ones go on playing. */
  updateVideoStatus(isShown: boolean): void {
    this.echoUpdateStatus = isShown;
  }

  getUpdateStatus = () => this.echoUpdateStatus;

  /** How many streams there are. */
  count = () => this.streams.length;

  /** Calls with the serial number and the stream's id when a stream plays again. Gives the function that ends it. */
  on(_event: 'reconnect', listener: (videoId: string) => void): () => void {
    this.reconnectListeners.add(listener);
    return () => void this.reconnectListeners.delete(listener);
  }

  readonly renderCanvas = (): void => {
    const copied = new Set<Stream>();
    for (const entry of this.canvasList.values()) this.show(entry, copied);
  };

  /** Ends the streams. Canvases stay registered, and show the next ones after another `init`. */
  destroy(): void {
    this.logger.info('video-echo:: VideoPlayService 实例销毁', { sn: this.deviceSn });
    this.renderManager.removeRenderTarget(this.deviceSn);
    this.streams.forEach(end);
    this.streams = [];
    this.echoUpdateStatus = false;
    this.canvasList.forEach(clear);
    this.reconnectListeners.clear();
  }

  /** Draws a canvas. `copied` are the streams whose newest picture is at hand. */
  private show(entry: CanvasEntry, copied: Set<Stream>): void {
    if (!entry.isInView) return;
    const stream = this.streams.find(({ id }) => id === entry.info.streamId);
    const video = this.echoUpdateStatus ? stream?.player.liveVideo : undefined;
    if (!stream || !video) {
      clear(entry);
      return;
    }
    if (!copied.has(stream)) copyVideoFrame(video, stream.frame);
    copied.add(stream);
    draw(stream.frame, entry);
  }

  /** Plays a stream. Its lines in the log begin with `place`, which counts it among the others. */
  private play(id: number, url: string, place: string): Stream {
    let start = () => {};
    const hasStarted = new Promise<void>((resolve) => {
      start = resolve;
    });
    const player = new FlvEchoPlayer(url, () => this.noteLiveChange(stream), this.logger, id);
    const stream: Stream = { id, player, frame: document.createElement('canvas'), start, hasStarted };
    const limit = setTimeout(() => {
      this.logger.warn(`${place} 播放器 canplay 事件超时 id=${id}`);
      start();
    }, START_LIMIT_MS);
    void hasStarted.then(() => {
      clearTimeout(limit);
      if (player.liveVideo) this.logger.info(`${place} 播放器 canplay 事件触发 id=${id}`);
    });
    return stream;
  }

  private noteLiveChange(stream: Stream): void {
    const { liveVideo } = stream.player;
    if (!liveVideo) return;
    stream.start();
    const isAgain = stream.video !== undefined && stream.video !== liveVideo;
    stream.video = liveVideo;
    if (!isAgain) return;
    const videoId = `${this.deviceSn}-${stream.id}`;
    this.logger.info(`video-echo:: 播放器重连 videoId=${videoId}`);
    for (const listener of this.reconnectListeners) listener(videoId);
  }

  private noteView(entries: IntersectionObserverEntry[]): void {
    for (const { target, isIntersecting } of entries) {
      const entry = this.canvasList.get(target);
      if (entry) entry.isInView = isIntersecting;
    }
  }
}

function end({ player, start }: Stream): void {
  player.destroy();
  start();
}

/** Gives the canvas as many pixels as it shows. The browser scales them to whatever size the view has. */
function fitCanvas(info: EchoCanvas): Rectangle {
  const cut = cropWindow(info, info.cropperInfo);
  info.canvas.width = cut.width;
  info.canvas.height = cut.height;
  return cut;
}

function cropWindow({ x, y, width, height }: Rectangle, crop?: CropperInfo): Rectangle {
  if (!crop) return { x, y, width, height };
  const [scaleX, scaleY] = [width / crop.sourceW, height / crop.sourceH];
  return {
    x: x + Math.round(crop.x * scaleX),
    y: y + Math.round(crop.y * scaleY),
    width: Math.max(Math.round(crop.width * scaleX), 1),
    height: Math.max(Math.round(crop.height * scaleY), 1),
  };
}

function draw(frame: HTMLCanvasElement, entry: CanvasEntry): void {
  const { canvas, callback } = entry.info;
  const { x, y, width, height } = entry.cut;
  canvas.getContext('2d')?.drawImage(frame, x, y, width, height, 0, 0, canvas.width, canvas.height);
  if (entry.ready) return;
  entry.ready = true;
  callback?.(true);
}

/** Empties a canvas, since a picture that stands must not pass for a live one. */
function clear(entry: CanvasEntry): void {
  if (!entry.ready) return;
  const { canvas, callback } = entry.info;
  canvas.getContext('2d')?.clearRect(0, 0, canvas.width, canvas.height);
  entry.ready = false;
  callback?.(false);
}
