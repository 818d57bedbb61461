/*
 * Paints a scene at a given time into a fresh picture, tile by tile in list order, so later tiles
 * cover earlier ones.
 */
import type { Rectangle } from '../../web/common/geometry/shapes';
import { type Colour, Picture } from './Picture';
import { isMatte, listAreas, TILE_SIZE } from './sourcePicture';

interface Tile {
  number: number;
  window: Rectangle;
  hasSignal: boolean;
}

/** What a stream shows. */
export interface Scene {
  width: number;
  height: number;
  tiles: Tile[];
}

const WHITE: Colour = [1, 1, 1];
const RUNNER_SIDE = 8;
const RUNNER_STEP_MS = 40;

/** Paints the sources. Those with a signal have a picture and a dot that runs along its foot; others are dark. */
export function paintScene({ width, height, tiles }: Scene, timeMs: number): Picture {
  const picture = new Picture(width, height);
  for (const { number, window, hasSignal } of tiles) {
    // The width alone sets the scale, for heights too.
    const scale = window.width / TILE_SIZE.width;
    for (const { x, y, width, height, colour } of listAreas(number, hasSignal)) {
      const area = { x: window.x + x * scale, y: window.y + y * scale, width: width * scale, height: height * scale };
      picture.fill(area, colour);
    }
    if (hasSignal && !isMatte(number)) paintRunner(picture, window, timeMs);
  }
  return picture;
}

function paintRunner(picture: Picture, { x, y, width, height }: Rectangle, timeMs: number): void {
  // Steps of two keep the numbers even, as `fill` demands. In a window 128 wide the dot starts
  // again after 60 steps, or 2400 ms, before it would pass the right edge.
  const way = (2 * Math.floor(timeMs / RUNNER_STEP_MS)) % (width - RUNNER_SIDE);
  picture.fill({ x: x + way, y: y + height - RUNNER_SIDE, width: RUNNER_SIDE, height: RUNNER_SIDE }, WHITE);
}
