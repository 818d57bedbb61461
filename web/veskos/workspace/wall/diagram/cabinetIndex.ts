import RBush from 'rbush';
import { bottomOf, rightOf } from '../../../../common/geometry/rectangles';
import type { Point, Rectangle } from '../../../../common/geometry/shapes';
import type { WallCabinet } from './wallScene';

interface Entry {
  cabinet: WallCabinet;
  /** The place in the order of drawing. */
  at: number;
}

class CabinetTree extends RBush<Entry> {
  override toBBox = ({ cabinet }: Entry) => ({
    minX: cabinet.x,
    minY: cabinet.y,
    maxX: rightOf(cabinet),
    maxY: bottomOf(cabinet),
  });
  override compareMinX = (a: Entry, b: Entry) => a.cabinet.x - b.cabinet.x;
  override compareMinY = (a: Entry, b: Entry) => a.cabinet.y - b.cabinet.y;
}

export type CabinetIndex = ReturnType<typeof indexCabinets>;

/** Finds cabinets by their place without looking at all of them. The index is filled when it is first asked. */
export function indexCabinets(cabinets: readonly WallCabinet[]) {
  let filled: CabinetTree | undefined;
  const getTree = () =>
    (filled ??= new CabinetTree().load(cabinets.map((cabinet, at) => ({ cabinet, at }))) as CabinetTree);
  return {
    /** Finds the cabinets that touch an area, from back to front. */
    search: ({ x, y, width, height }: Rectangle): WallCabinet[] =>
      getTree()
        .search({ minX: x, minY: y, maxX: x + width, maxY: y + height })
        .sort((a, b) => a.at - b.at)
        .map(({ cabinet }) => cabinet),
    /** Finds the front cabinet at a place. */
    findAt({ x, y }: Point): WallCabinet | undefined {
      return this.search({ x, y, width: 0, height: 0 }).at(-1);
    },
  };
}
