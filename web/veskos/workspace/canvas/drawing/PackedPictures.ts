import { ImageSource } from 'pixi.js';
import type { Point, Rectangle } from '../../../../common/geometry/shapes';

const SIDE_PX = 1024;
/** The free room around each picture, so that no neighbour shows at its edge when it is drawn larger. */
const MARGIN_PX = 1;

/**
 * One texture for many small pictures. Sprites are drawn together as long as they share their textures, and without a
 * graphics card each further draw call takes long.
 */
export class PackedPictures {
  readonly source: ImageSource;
  /** A white pixel among white ones, for what has no picture. */
  readonly plain: Rectangle = { x: 1, y: 1, width: 1, height: 1 };
  private readonly context: CanvasRenderingContext2D | null;
  private readonly areas = new Map<HTMLCanvasElement, Rectangle>();
  /** The place for the next picture of each height. */
  private readonly shelves = new Map<number, Point>();
  private bottom = 3;
  private hasGrown = false;
  private isFull = false;

  constructor() {
    const canvas = Object.assign(document.createElement('canvas'), { width: SIDE_PX, height: SIDE_PX });
    // This option keeps the canvas out of the graphics card, whose loss would wipe it.
    this.context = canvas.getContext('2d', { willReadFrequently: true });
    this.source = new ImageSource({ resource: canvas });
    Object.assign(this.context ?? {}, { fillStyle: 'white' });
    this.context?.fillRect(0, 0, 3, 3);
  }

  /** Gives the place of a picture on the texture, or nothing when there is no room left. */
  find(picture: HTMLCanvasElement): Rectangle | undefined {
    const known = this.areas.get(picture);
    if (known) return known;
    const { width, height } = picture;
    const spot = this.takeSpot(width + 2 * MARGIN_PX, height + 2 * MARGIN_PX);
    if (!spot || !this.context) {
      this.isFull = true;
      return undefined;
    }
    const area = { x: spot.x + MARGIN_PX, y: spot.y + MARGIN_PX, width, height };
    this.context.drawImage(picture, spot.x, spot.y, width + 2 * MARGIN_PX, height + 2 * MARGIN_PX);
    this.context.clearRect(area.x, area.y, width, height);
    this.context.drawImage(picture, area.x, area.y);
    this.areas.set(picture, area);
    this.hasGrown = true;
    return area;
  }

  /** Hands new pictures over to the renderer, all at once. */
  renew(): void {
    if (this.hasGrown) this.source.update();
    this.hasGrown = false;
  }

  /** Whether the texture is full, and mostly of pictures that are shown no more. */
  isWorn(shown: Pick<ReadonlySet<unknown>, 'has'>): boolean {
    return this.isFull && [...this.areas.keys()].filter((picture) => shown.has(picture)).length < this.areas.size / 2;
  }

  private takeSpot(width: number, height: number): Point | undefined {
    let shelf = this.shelves.get(height);
    if (!shelf || shelf.x + width > SIDE_PX) {
      if (width > SIDE_PX || this.bottom + height > SIDE_PX) return undefined;
      shelf = { x: 0, y: this.bottom };
      this.bottom += height;
    }
    this.shelves.set(height, { x: shelf.x + width, y: shelf.y });
    return shelf;
  }
}
