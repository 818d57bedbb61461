import { followVideoFrames } from '../../../inputs/live/followVideoFrames';
import { type Picture, type Quad, WHOLE } from '../paint/quads';
import { mapRect, toDisplayPixels } from '../view/windowPlacement';

interface FollowedVideo {
  frame?: HTMLCanvasElement;
  stop(): void;
}

/**
 * The live pictures behind the WebGL canvas, on a canvas of their own. Without a graphics card, WebGL takes several times
 * as long to draw a picture, and the browser copies its whole canvas after each frame.
 */
export class VideoCanvas {
  private readonly canvas = Object.assign(document.createElement('canvas'), { className: 'videos' });
  private readonly context = this.canvas.getContext('2d');
  private readonly followed = new Map<Picture, FollowedVideo>();
  private shown: readonly Quad[] = [];
  private hasMovedOn = false;

  constructor(
    private readonly front: HTMLCanvasElement,
    private readonly requestFrame: () => void,
  ) {}

  /** Shows live pictures. Nothing is drawn while they are where they were and none has moved on. */
  draw(quads: readonly Quad[], resolution: number): void {
    const { canvas, context, front, followed, shown } = this;
    const { width, height } = front;
    const isResized = canvas.width !== width || canvas.height !== height;
    const isSame = quads.length === shown.length && quads.every((quad, at) => quad === shown[at]);
    if (isSame && !isResized && !this.hasMovedOn) return;
    this.shown = quads;
    this.follow(new Set(quads.flatMap(({ picture }) => picture ?? [])));
    this.hasMovedOn = false;
    if (quads.length === 0) canvas.remove();
    else if (!canvas.isConnected) front.after(canvas);
    if (isResized) Object.assign(canvas, { width, height });
    context?.clearRect(0, 0, width, height);
    for (const { rect, picture, part = WHOLE } of quads) {
      const frame = picture && followed.get(picture)?.frame;
      if (!frame) continue;
      const from = mapRect({ from: WHOLE, to: { x: 0, y: 0, width: frame.width, height: frame.height } }, part);
      const to = toDisplayPixels(rect, resolution);
      context?.drawImage(frame, from.x, from.y, from.width, from.height, to.x, to.y, to.width, to.height);
    }
  }

  destroy(): void {
    this.draw([], 1);
  }

  private follow(videos: ReadonlySet<Picture>): void {
    for (const [video, { stop }] of this.followed) {
      if (videos.has(video)) continue;
      stop();
      this.followed.delete(video);
    }
    for (const video of videos) {
      if (this.followed.has(video) || !(video instanceof HTMLVideoElement)) continue;
      const entry: FollowedVideo = { stop() {} };
      this.followed.set(video, entry);
      entry.stop = followVideoFrames(video, (frame) => {
        entry.frame = frame;
        this.hasMovedOn = true;
        this.requestFrame();
      });
    }
  }
}
