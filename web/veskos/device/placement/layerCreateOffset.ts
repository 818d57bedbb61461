// Staggers the layers that a key creates on one output and scene, so that none hides the other.

import type { Point } from '../../../common/geometry/shapes';
import type { RegionFlag } from '../../foundation/enums/deviceData';

const STAGGER_PX = 10;

/** Where the last layer was created by a key, and how far from the output's corner the next one starts. */
export interface LayerCreateOffset {
  output: number;
  offset: number;
  /** The region of the layer: preview or programme, and 0 before the first layer. */
  sceneType: RegionFlag | 0;
}

type OutputCorner = Point & { interfaceId: number };

export const FIRST_LAYER_CREATE_OFFSET: LayerCreateOffset = { output: 0, offset: 0, sceneType: 0 };

export function getLayerCreatePoint(
  last: LayerCreateOffset,
  { x, y, interfaceId }: OutputCorner,
  sceneType: RegionFlag,
  enabledLayers: readonly unknown[],
): Point {
  const follows = last.output === interfaceId && last.sceneType === sceneType && enabledLayers.length > 0;
  const offset = follows ? last.offset : 0;
  return { x: x + offset, y: y + offset };
}

/** Gives what has to be remembered for the next layer, once a layer has been placed at the point. */
export function advanceLayerCreateOffset(
  last: LayerCreateOffset,
  output: OutputCorner,
  sceneType: RegionFlag,
  point: Point,
): LayerCreateOffset {
  const isAtCorner = point.x === output.x && point.y === output.y;
  return { output: output.interfaceId, offset: STAGGER_PX + (isAtCorner ? 0 : last.offset), sceneType };
}
