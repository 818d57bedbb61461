import type { Rectangle } from '../../web/common/geometry/shapes';

/** Red, green and blue, each from 0 to 1. */
export type Colour = readonly [number, number, number];

export const BLOCK_SIDE = 16;
const CHROMA_SIDE = BLOCK_SIDE / 2;
const LUMA_BYTES = BLOCK_SIDE ** 2;
const CHROMA_BYTES = CHROMA_SIDE ** 2;
const BLOCK_BYTES = LUMA_BYTES + 2 * CHROMA_BYTES;

const BLACK_BLOCK = Buffer.alloc(BLOCK_BYTES, 128).fill(16, 0, LUMA_BYTES);

/** A 4:2:0 picture, black at first. It is kept macroblock by macroblock, each just as H.264 sends its raw samples. */
export class Picture {
  readonly columns: number;
  readonly rows: number;
  private readonly samples: Buffer;

  constructor(width: number, height: number) {
    this.columns = Math.ceil(width / BLOCK_SIDE);
    this.rows = Math.ceil(height / BLOCK_SIDE);
    this.samples = Buffer.alloc(this.columns * this.rows * BLOCK_BYTES, BLACK_BLOCK);
  }

  getBlock(index: number): Buffer {
    return this.samples.subarray(index * BLOCK_BYTES, (index + 1) * BLOCK_BYTES);
  }

  /** Fills an area. It must lie inside the picture, and its four numbers must be even. */
  fill(area: Rectangle, [red, green, blue]: Colour): void {
    // These are the factors of BT.709 in the limited range.
    const luma = 0.2126 * red + 0.7152 * green + 0.0722 * blue;
    const half = { x: area.x / 2, y: area.y / 2, width: area.width / 2, height: area.height / 2 };
    this.fillPlane(0, BLOCK_SIDE, area, 16 + 219 * luma);
    this.fillPlane(LUMA_BYTES, CHROMA_SIDE, half, 128 + (224 * (blue - luma)) / 1.8556);
    this.fillPlane(LUMA_BYTES + CHROMA_BYTES, CHROMA_SIDE, half, 128 + (224 * (red - luma)) / 1.5748);
  }

  private fillPlane(offset: number, side: number, area: Rectangle, value: number): void {
    const { samples, columns } = this;
    const sample = Math.round(value);
    for (let y = area.y; y < area.y + area.height; y++) {
      const line = offset + Math.floor(y / side) * columns * BLOCK_BYTES + (y % side) * side;
      for (let x = area.x; x < area.x + area.width; x++) {
        samples[line + Math.floor(x / side) * BLOCK_BYTES + (x % side)] = sample;
      }
    }
  }
}
