import { ImageSource, type TextureSource } from 'pixi.js';
import type { Rectangle } from '../../../../common/geometry/shapes';
import type { Collage, Picture } from '../paint/quads';
import { PackedPictures } from './PackedPictures';
import { VideoTexture } from './VideoTexture';

/** A part of a texture, in its pixels. */
export interface TextureArea {
  source: TextureSource;
  area: Rectangle;
}

type PagePicture = Exclude<Picture, Collage>;

/** How large each picture is shown at most, in pixels of the display for one pixel of the picture. */
export type PictureScales = ReadonlyMap<Picture, number>;

/**
 * The textures of all pictures on the canvas that come from the page. A video is watched for new frames only while it
 * is.
 */
export class PictureTextures {
  /** The small pictures, once there is one. A diagram mostly shows none. */
  private packedPictures: PackedPictures | undefined;
  private readonly videos = new Map<Picture, VideoTexture>();
  /**
   * The textures with a single picture: those of the galleries, and others that have found no room among the packed
   * ones.
   */
  private readonly single = new Map<Picture, ImageSource>();

  constructor(private readonly onVideoFrame: () => void) {}

  private get packed(): PackedPictures {
    this.packedPictures ??= new PackedPictures();
    return this.packedPictures;
  }

  /** Finds the texture of a picture. Without a picture it is white. */
  find = (picture: PagePicture | undefined): TextureArea => {
    const { packed } = this;
    if (!picture) return { source: packed.source, area: packed.plain };
    const area = picture instanceof HTMLCanvasElement ? packed.find(picture) : undefined;
    if (area) return { source: packed.source, area };
    const source = picture instanceof HTMLVideoElement ? this.findVideo(picture).source : this.findSingle(picture);
    return { source, area: { x: 0, y: 0, width: source.width, height: source.height } };
  };

  /** Brings the textures up to date, and gives the videos that look different now. */
  renew(shown: PictureScales): Set<Picture> {
    this.packedPictures?.renew();
    const renewed = [...this.videos].filter(([picture, texture]) => texture.renew(shown.get(picture) ?? 0));
    return new Set(renewed.map(([picture]) => picture));
  }

  /** Says whether all textures should be found anew, because too much room is taken by what is gone. */
  keepOnly(shown: PictureScales): boolean {
    for (const textures of [this.videos, this.single]) {
      for (const [picture, texture] of textures) {
        if (shown.has(picture)) continue;
        texture.destroy();
        textures.delete(picture);
      }
    }
    return this.packedPictures?.isWorn(shown) ?? false;
  }

  /** Begins with no textures. Nothing may be drawn with the old ones at that time. */
  restart(): void {
    this.destroy();
  }

  destroy(): void {
    this.keepOnly(new Map());
    this.packedPictures?.source.destroy();
    this.packedPictures = undefined;
  }

  private findVideo(video: HTMLVideoElement): VideoTexture {
    const texture = this.videos.get(video) ?? new VideoTexture(video, this.onVideoFrame);
    this.videos.set(video, texture);
    return texture;
  }

  private findSingle(picture: PagePicture): ImageSource {
    // Smaller copies of a gallery picture keep it from flickering in a drag, when it is shown small.
    const autoGenerateMipmaps = picture instanceof ImageBitmap;
    const source = this.single.get(picture) ?? new ImageSource({ resource: picture, autoGenerateMipmaps });
    this.single.set(picture, source);
    return source;
  }
}
