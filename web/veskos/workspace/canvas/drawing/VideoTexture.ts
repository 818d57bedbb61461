import { ImageSource } from 'pixi.js';
import { clamp } from '../../../../common/clamp';
import { followVideoFrames } from '../../../inputs/live/followVideoFrames';

const MIN_SCALE = 1 / 8;

/**
 * A live video as a texture, no larger than it is shown. It goes through canvases: without a graphics card, the browser
 * takes ten times as long to hand the video itself over to WebGL.
 */
export class VideoTexture {
  readonly source: ImageSource;
  private readonly canvas = document.createElement('canvas');
  private readonly context = this.canvas.getContext('2d', { alpha: false });
  private readonly stopFollowing: () => void;
  private scale = 0;
  private frame: HTMLCanvasElement | undefined;
  private hasMovedOn = false;

  constructor(video: HTMLVideoElement, onFrame: () => void) {
    const { videoWidth: width, videoHeight: height } = video;
    this.source = new ImageSource({ resource: this.canvas, width, height });
    this.stopFollowing = followVideoFrames(video, (frame) => {
      this.frame = frame;
      this.hasMovedOn = true;
      onFrame();
    });
  }

  /**
   * Brings the texture up to date, and says whether it has changed. `shownScale` is the size on the display against
   * that of the video.
   */
  renew(shownScale: number): boolean {
    // The size changes in steps of two, so that zooming does not make a new texture all the time.
    const scale = clamp(2 ** Math.ceil(Math.log2(shownScale)), MIN_SCALE, 1);
    if (!this.hasMovedOn && scale === this.scale) return false;
    const { canvas, context, source, frame } = this;
    if (scale !== this.scale) {
      source.resize(source.width, source.height, scale);
      Object.assign(canvas, { width: source.pixelWidth, height: source.pixelHeight });
    }
    this.scale = scale;
    this.hasMovedOn = false;
    if (frame) context?.drawImage(frame, 0, 0, canvas.width, canvas.height);
    source.update();
    return true;
  }

  destroy(): void {
    this.stopFollowing();
    this.source.destroy();
  }
}
