import { ImageSource } from 'pixi.js';
import type { Picture } from '../paint/quads';

interface Entry {
  source: ImageSource;
  stopWatching?: () => void;
}

/** A texture for each picture that is on the canvas. A video is watched for new frames only while it is. */
export class PictureTextures {
  private readonly entries = new Map<Picture, Entry>();

  constructor(private readonly onVideoFrame: () => void) {}

  get = (picture: Picture): ImageSource => {
    const entry = this.entries.get(picture) ?? this.create(picture);
    this.entries.set(picture, entry);
    return entry.source;
  };

  keepOnly(used: ReadonlySet<Picture | undefined>): void {
    for (const [picture, { source, stopWatching }] of this.entries) {
      if (used.has(picture)) continue;
      stopWatching?.();
      source.destroy();
      this.entries.delete(picture);
    }
  }

  // The kit's own video source would play, stop and empty an element that belongs to the stream's player.
  private create(picture: Picture): Entry {
    const source = new ImageSource({ resource: picture, autoGarbageCollect: false });
    if (!(picture instanceof HTMLVideoElement)) return { source };
    const onFrame = () => {
      request = picture.requestVideoFrameCallback(onFrame);
      source.update();
      this.onVideoFrame();
    };
    let request = picture.requestVideoFrameCallback(onFrame);
    return { source, stopWatching: () => picture.cancelVideoFrameCallback(request) };
  }
}
