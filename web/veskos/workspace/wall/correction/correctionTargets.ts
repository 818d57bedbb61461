// The places that an operator picks on the wall to correct it: cabinets, their modules, or the edges at which seams
// show.
import type { Point, Rectangle } from '../../../../common/geometry/shapes';
import { isInside, type WallCabinet } from '../diagram/wallScene';

export type TargetKind = 'edge' | 'cabinet' | 'module';

/** The numbers of the sides, as the devices know them. */
export enum TopologyDirection {
  top = 0,
  bottom = 1,
  left = 2,
  right = 3,
}

/** A place that can be picked. Its rectangle is measured in the pixels of the screen. */
export interface CorrectionTarget extends Rectangle {
  /** A key that is unique among the targets of all kinds. */
  key: string;
  cabinet: WallCabinet & { cabinetID: number };
  moduleID?: number;
  /** The side of an edge. Other targets have none. */
  side?: TopologyDirection;
}

/** The share of a cabinet that belongs to each of its edges. */
const EDGE_SHARE = 0.2;

const { top, bottom, left, right } = TopologyDirection;
export const ALL_SIDES = [top, bottom, left, right];

export function listTargets(kind: TargetKind, cabinets: readonly WallCabinet[]): CorrectionTarget[] {
  return cabinets.filter(isKnown).flatMap((cabinet) => {
    const { x, y, width, height, key } = cabinet;
    if (kind === 'cabinet') return [{ x, y, width, height, key, cabinet }];
    return kind === 'module' ? listModules(cabinet) : listEdges(cabinet);
  });
}

/** Whether a target was an edge. Its cabinet may have gone since. */
export const isEdgeKey = (key: string) => /\|\d+$/.test(key);

/** Finds the target at a place. Of the edges it is the nearest one. */
export function findTarget(kind: TargetKind, cabinet: WallCabinet | undefined, point: Point) {
  if (!cabinet) return undefined;
  const targets = listTargets(kind, [cabinet]);
  if (kind !== 'edge') return targets.find((target) => isInside(point, target)) ?? targets[0];
  const distance = { [top]: point.y - cabinet.y, [left]: point.x - cabinet.x, [bottom]: 0, [right]: 0 };
  distance[bottom] = cabinet.height - distance[top];
  distance[right] = cabinet.width - distance[left];
  return targets.sort((a, b) => distance[a.side ?? top] - distance[b.side ?? top])[0];
}

const isKnown = (cabinet: WallCabinet): cabinet is CorrectionTarget['cabinet'] => cabinet.cabinetID !== undefined;

function listEdges(cabinet: CorrectionTarget['cabinet']): CorrectionTarget[] {
  const { x, y, width, height, key } = cabinet;
  const depth = Math.min(width, height) * EDGE_SHARE;
  const rects: Record<TopologyDirection, Rectangle> = {
    [top]: { x, y, width, height: depth },
    [bottom]: { x, y: y + height - depth, width, height: depth },
    [left]: { x, y, width: depth, height },
    [right]: { x: x + width - depth, y, width: depth, height },
  };
  return ALL_SIDES.map((side) => ({ ...rects[side], key: `${key}|${side}`, cabinet, side }));
}

/**
 * Lists the modules of a cabinet. Devices do not tell how these lie, so they are taken to fill the cabinet row by row,
 * as square as may be.
 */
function listModules(cabinet: CorrectionTarget['cabinet']): CorrectionTarget[] {
  const modules = cabinet.record?.cabinetModules ?? [];
  const columns = Math.ceil(Math.sqrt(modules.length));
  const [width, height] = [cabinet.width / columns, cabinet.height / Math.ceil(modules.length / columns)];
  return modules.map(({ moduleID }, index) => ({
    key: `${cabinet.key}|m${moduleID}`,
    cabinet,
    moduleID,
    width,
    height,
    x: cabinet.x + (index % columns) * width,
    y: cabinet.y + Math.floor(index / columns) * height,
  }));
}
