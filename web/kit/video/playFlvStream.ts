import mpegts from 'mpegts.js';
import { EchoStreamSocket, type StreamListener } from './EchoStreamSocket';
import { createPictureTimeReader } from './flvPictureTimes';

/** From which lag on the player jumps ahead, before the picture is so late that it no longer counts as live. */
const JUMP_LAG_S = 1.5;
const HURRY_LAG_S = 1;
const LIVE_EDGE_S = 0.1;
const HURRY_RATE = 1.5;
const CATCH_UP_EVERY_MS = 250;

mpegts.LoggingControl.applyConfig({ enableAll: false });

export interface PlayListener extends Pick<StreamListener, 'onBreak'> {
  onOpen(socket: EchoStreamSocket): void;
  /** Called as each picture arrives, with its time in the stream. The element counts its own time from the first. */
  onArrival(pictureMs: number): void;
}

/** Plays one connection to a stream in the element, close to its live edge. Gives the function that ends it. */
export function playFlvStream(url: string, video: HTMLVideoElement, listener: PlayListener): () => void {
  if (!mpegts.isSupported()) throw new Error('This browser plays no H.264 that a page feeds it.');
  const { onBreak } = listener;
  const player = mpegts.createPlayer(
    { type: 'flv', url, isLive: true, hasAudio: false },
    {
      customLoader: createSocketLoader(listener),
      enableStashBuffer: false,
      lazyLoad: false,
      deferLoadAfterSourceOpen: false,
      autoCleanupSourceBuffer: true,
      autoCleanupMaxBackwardDuration: 19,
      autoCleanupMinBackwardDuration: 13,
    },
  );
  player.on(mpegts.Events.ERROR, (...error: unknown[]) => onBreak(`flvplayer 内部错误 ${JSON.stringify(error)}`));
  // A video that has stopped sends no event. One stops where the picture changes its size, and goes on after a jump.
  const pace = setInterval(() => catchUp(video), CATCH_UP_EVERY_MS);
  player.attachMediaElement(video);
  player.load();
  let hasEnded = false;
  // This also rejects when the player is ended first. A picture that never comes is noticed by the owner.
  video.play().catch((error) => hasEnded || console.error('video-echo:: Video播放失败', error));
  return () => {
    hasEnded = true;
    clearInterval(pace);
    player.destroy();
  };
}

/** Makes the loader. The player's own one knows neither the option message nor the packet numbers. */
function createSocketLoader({ onOpen, onBreak, onArrival }: PlayListener) {
  return class extends mpegts.BaseLoader {
    private socket?: EchoStreamSocket;

    constructor() {
      super('websocket-loader');
    }

    override open({ url }: { url: string }): void {
      let receivedBytes = 0;
      const listPictureTimes = createPictureTimeReader();
      this._status = mpegts.LoaderStatus.kBuffering;
      this.socket = new EchoStreamSocket(url, {
        onBreak,
        onData: (chunk) => {
          listPictureTimes(chunk).forEach(onArrival);
          receivedBytes += chunk.byteLength;
          this.onDataArrival(chunk, receivedBytes - chunk.byteLength, receivedBytes);
        },
      });
      onOpen(this.socket);
    }

    override abort(): void {
      this.socket?.close();
      this._status = mpegts.LoaderStatus.kComplete;
    }

    override destroy(): void {
      this.abort();
      super.destroy();
    }
  };
}

function catchUp(video: HTMLVideoElement): void {
  const { buffered, currentTime } = video;
  if (buffered.length === 0) return;
  const end = buffered.end(buffered.length - 1);
  const lagS = end - currentTime;
  if (lagS > JUMP_LAG_S) video.currentTime = end - LIVE_EDGE_S;
  else video.playbackRate = lagS > HURRY_LAG_S ? HURRY_RATE : 1;
}
