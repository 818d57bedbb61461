// What there is to draw at the edges of a screen's outputs, in the pixels of the mosaic.

import { bottomOf, isRectIntersecting, rightOf } from '../../../common/geometry/rectangles';
import type { Rectangle } from '../../../common/geometry/shapes';
import { readFusionLimits } from '../../device/capabilities/fusionFeatures';
import { getLayersBoundingBox, getOutputVisibleRect } from '../../device/geometry/outputGeometry';
import { EdgeFusionMode, EdgeSide } from '../../foundation/enums/screen';
import { bottomInterfaceKey } from '../../foundation/ids/interfaceKey';
import type { Feather } from '../../foundation/types/screen';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { readFusionAreas } from '../blending/areaBlending';
import { type BorderSide, readOutputGrid } from '../blending/outputGrid';
import { readBlending } from '../blending/readBlending';
import type { Outputs, ScreenOutput } from '../mosaic/changeOutputs';

/** A rectangle to draw. Its key is unique among those of its kind. */
interface Drawn {
  key: string;
  rect: Rectangle;
}

/** The parts of the picture that two outputs show alike. The corner that four outputs share has no width of its own. */
export function listOverlaps(outputs: Outputs): (Drawn & { widthPx?: number })[] {
  const isGrid = readOutputGrid(outputs) !== undefined;
  return outputs.flatMap((output, at) => {
    const a = getOutputVisibleRect(output);
    // Looks only at later outputs, so that a pair is listed once and not again in reverse.
    return outputs.slice(at + 1).flatMap((other) => {
      const b = getOutputVisibleRect(other);
      if (!isRectIntersecting(a, b)) return [];
      const [x, y] = [Math.max(a.x, b.x), Math.max(a.y, b.y)];
      const rect = {
        x,
        y,
        width: Math.min(rightOf(a), rightOf(b)) - x,
        height: Math.min(bottomOf(a), bottomOf(b)) - y,
      };
      // Side by side in a grid, two outputs overlap over their full height or width; diagonal
      // neighbours overlap by less both ways. With outputs of 200 x 100 at columns 0 and 170 and
      // rows 0 and 80, the diagonal pair shares 30 x 20 and counts as a corner, while the pair in
      // one row shares 30 x 100 and gets a width of 30.
      const isCorner = isGrid && rect.width < a.width && rect.height < a.height;
      const key = `${bottomInterfaceKey(output)} ${bottomInterfaceKey(other)}`;
      return { key, rect, ...(!isCorner && { widthPx: Math.min(rect.width, rect.height) }) };
    });
  });
}

/** The gaps between the columns and rows of a grid. */
export function listGaps(outputs: Outputs): (Drawn & { widthPx: number })[] {
  const grid = readOutputGrid(outputs);
  const [first] = outputs;
  if (!grid || !first) return [];
  const box = getLayersBoundingBox(outputs);
  // Expects the starts in ascending order. Since the first one is sliced off, the index points at
  // the column or row before. Starts 0 and 210 with a length of 200 give a gap at 200 that is 10
  // wide; a neighbour that touches or overlaps gives none.
  const gapsOf = (starts: readonly number[], length: number) =>
    starts.slice(1).flatMap((start, at) => {
      const end = (starts[at] ?? start) + length;
      return start > end ? { at: end, widthPx: start - end } : [];
    });
  // The box supplies the other dimension, so a gap runs across the whole grid and not just beside
  // one output.
  return [
    ...gapsOf(grid.x, first.crop.width).map(({ at, widthPx }) => ({
      key: `x ${at}`,
      widthPx,
      rect: { ...box, x: at, width: widthPx },
    })),
    ...gapsOf(grid.y, first.crop.height).map(({ at, widthPx }) => ({
      key: `y ${at}`,
      widthPx,
      rect: { ...box, y: at, height: widthPx },
    })),
  ];
}

/**
 * Measures the depth inwards from the named side. For a rectangle at x 100 that is 200 wide, a
 * right band of 30 starts at 270. A type that is not top, bottom or right is drawn on the left.
 */
function toBand(
  { x, y, width, height }: Rectangle,
  { type, width: depth }: Pick<Feather, 'type' | 'width'>,
): Rectangle {
  switch (type) {
    case EdgeSide.top:
      return { x, y, width, height: depth };
    case EdgeSide.bottom:
      return { x, y: y + height - depth, width, height: depth };
    case EdgeSide.right:
      return { x: x + width - depth, y, width: depth, height };
    default:
      return { x, y, width: depth, height };
  }
}

/** The bands in which the outputs fade out, each with the side to which it does. */
export function listFeathers(screen: ScreenRecord, outputs: Outputs): (Drawn & { side: EdgeSide })[] {
  const { type } = screen;
  const edgeFusion = readBlending(screen);
  // With blending off nothing is drawn, even if feathers are still stored in the outputs.
  if (!edgeFusion.enable) return [];
  const isBasic = edgeFusion.mode === EdgeFusionMode.basic;
  return outputs.flatMap((output) => {
    const visible = getOutputVisibleRect(output);
    const limits = readFusionLimits(output.sn, type, edgeFusion.mode);
    // In basic mode the visible part of the output is its one area, with the output's own
    // feathers. In other modes the areas count from the corner of the visible part, so that corner
    // is added to bring them into the pixels of the mosaic.
    const areas = isBasic
      ? [{ rect: visible, feather: output.feather, index: 0 }]
      : readFusionAreas(output, limits)
          .filter(({ enable }) => enable)
          .map((area) => ({ ...area, rect: { ...area, x: visible.x + area.x, y: visible.y + area.y } }));
    // The area's index is part of the key because two areas of one output can both fade at the
    // same side.
    return areas.flatMap(({ rect, feather, index }) =>
      feather
        .filter(({ enable, width }) => enable && width > 0)
        .map((one) => ({
          key: `${bottomInterfaceKey(output)} ${index} ${one.type}`,
          side: one.type,
          rect: toBand(rect, one),
        })),
    );
  });
}

/**
 * The first output is the left or upper one, the second its neighbour to the right or below. The
 * rectangle has no width for a right seam and no height for a bottom one.
 */
export interface Seam extends Drawn {
  side: BorderSide;
  first: ScreenOutput;
  second: ScreenOutput;
}

/** The borders between neighbours of a grid, as lines in the middle of their overlap or gap. */
export function listSeams(outputs: Outputs): Seam[] {
  const grid = readOutputGrid(outputs);
  if (!grid) return [];
  // Compares corners exactly. Beyond the last column or row the coordinate is undefined and equals
  // no corner, so the outer border gets no seam; neither does a cell that holds no output.
  const find = (x: number | undefined, y: number | undefined) =>
    outputs.find((output) => {
      const rect = getOutputVisibleRect(output);
      return rect.x === x && rect.y === y;
    });
  return outputs.flatMap((first) => {
    const a = getOutputVisibleRect(first);
    const right = find(grid.x[grid.x.indexOf(a.x) + 1], a.y);
    const below = find(a.x, grid.y[grid.y.indexOf(a.y) + 1]);
    const key = bottomInterfaceKey(first);
    // Each output answers only for its right and lower borders, so no seam is listed twice. The
    // mean of the two facing edges serves overlap and gap alike: an edge at 200 and a neighbour
    // starting at 170 put the line at 185, a neighbour starting at 210 puts it at 205.
    return [
      ...(right
        ? [
            {
              key: `${key} right`,
              side: EdgeSide.right as BorderSide,
              first,
              second: right,
              rect: { ...a, x: (rightOf(a) + getOutputVisibleRect(right).x) / 2, width: 0 },
            },
          ]
        : []),
      ...(below
        ? [
            {
              key: `${key} bottom`,
              side: EdgeSide.bottom as BorderSide,
              first,
              second: below,
              rect: { ...a, y: (bottomOf(a) + getOutputVisibleRect(below).y) / 2, height: 0 },
            },
          ]
        : []),
    ];
  });
}
