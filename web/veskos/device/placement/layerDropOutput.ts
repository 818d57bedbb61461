import type { Point, Rectangle } from '../../../common/geometry/shapes';
import type { RegionFlag } from '../../foundation/enums/deviceData';
import { logger } from '../../foundation/logging/logger';
import { getCoveredOutputs, type ScreenOfOutputs } from '../geometry/outputGeometry';
import { getSourceLayerSize, type SizedSource } from '../geometry/sourceLayerSize';
import {
  type FreeResourceSlots,
  hasFreeSlot,
  isSameOutput,
  type SlottedOutput,
  windowNeedsBusySlots,
} from '../resources/resourceSlots';
import { getLayerCreatePoint, type LayerCreateOffset } from './layerCreateOffset';

/** An output on which a new layer may be placed. The rectangle is the visible part of the output. */
export interface DropCandidateOutput extends Rectangle, SlottedOutput {
  sn: string;
}

interface DropSearch<Source> {
  haveSubcardResource: readonly FreeResourceSlots[];
  curScreen: Pick<ScreenOfOutputs, 'mosaic'>;
  sceneType: RegionFlag;
  /** The outputs in the order in which they are tried. */
  zOutput: readonly DropCandidateOutput[];
  findSourceFn: (sn: string) => Source | null | undefined;
  createLayerOffsectByKey: LayerCreateOffset;
  /** The enabled layers of this screen and scene. */
  layerNumber: readonly unknown[];
}

export type LayerDrop<Source> =
  { curOutput: DropCandidateOutput; mouse: Point; source: Source } | { curOutput: null; mouse: Point; source: null };

/**
 * Finds the place for a layer that a key creates. This is the first place where the layer touches no output whose card
 * is full.
 */
export function findLayerDropOutput<Source extends SizedSource>(search: DropSearch<Source>): LayerDrop<Source> {
  for (const output of search.zOutput) {
    if (!hasFreeSlot(output, search.haveSubcardResource)) continue;
    const source = search.findSourceFn(output.sn);
    if (!source) {
      logger.warn('没找到对应设备的源', { sn: output.sn });
      break;
    }
    const mouse = findFreePoint(output, source, search);
    if (mouse) return { curOutput: output, mouse, source };
  }
  return { curOutput: null, mouse: { x: 0, y: 0 }, source: null };
}

/** Tries the point that is staggered from the last new layer, and then the corner of the output. */
function findFreePoint(output: DropCandidateOutput, source: SizedSource, search: DropSearch<unknown>) {
  const { curScreen, zOutput, haveSubcardResource } = search;
  const { layerW: width, layerH: height } = getSourceLayerSize(source);
  const isFree = (point: Point) =>
    !windowNeedsBusySlots({ ...point, width, height }, curScreen, zOutput, haveSubcardResource);

  const staggered = getLayerCreatePoint(search.createLayerOffsectByKey, output, search.sceneType, search.layerNumber);
  const covered = getCoveredOutputs({ ...staggered, width, height }, curScreen.mosaic?.outputs);
  if (covered.some((other) => isSameOutput(other, output)) && isFree(staggered)) return staggered;

  const corner = { x: output.x, y: output.y };
  return isFree(corner) ? corner : undefined;
}
