import type { Point, Rectangle, Size } from '../../../common/geometry/shapes';
import {
  type Axis,
  getSnapLines,
  listSnapMatches,
  type SnapMatch,
  type SnapPair,
} from '../../../common/geometry/snapping';

/** A child of the container as it lay when the drag began, in the pixels of the content. */
export interface MeasuredChild extends Rectangle {
  /** The place of the child in the list of children. */
  i: number;
  element: Element;
}

/** A line along an edge or the middle of another child, over both children. */
export interface GuideLine {
  /** The place of the other child in the list. */
  i: number;
  value: number;
  start: number;
  maxDistance: number;
}

/** A line from the dragged child to its nearest neighbour above, below, on the left or on the right. */
export interface DistanceLine {
  dire: 'tt' | 'bb' | 'll' | 'rr';
  value: number;
  startDistance: number;
  minDistance: number;
}

/** Vertical and horizontal lines of both kinds. */
export interface AlignmentLines {
  vLines: readonly GuideLine[];
  hLines: readonly GuideLine[];
  vCenterLine: readonly DistanceLine[];
  hCenterLine: readonly DistanceLine[];
}

const [START, END, MIDDLE] = [0, 1, 2];

/**
 * The ways in which two children can meet. The first letter names the edge of the dragged child, the second that of the
 * other. The last way of each axis joins their middles.
 */
const MODES = {
  x: { lr: [START, END], rl: [END, START], ll: [START, START], rr: [END, END], vm: [MIDDLE, MIDDLE] },
  y: { tt: [START, START], tb: [START, END], bt: [END, START], bb: [END, END], hm: [MIDDLE, MIDDLE] },
} satisfies Record<Axis, Record<string, SnapPair>>;

export type AlignmentMode = keyof typeof MODES.x | keyof typeof MODES.y;

export const ALIGNMENT_MODES = [...Object.keys(MODES.x), ...Object.keys(MODES.y)] as readonly AlignmentMode[];

export interface AlignmentRules {
  /** The ways in which the child snaps. */
  directions?: readonly AlignmentMode[];
  /** How near an edge must come, in the pixels of the content. */
  threshold: number;
  /** The size within which the dragged child stays. */
  limit?: Size;
  isShowDistance?: boolean;
  /** Whether to snap to whole pixels, and show a distance only between children in one line, as in narrow places. */
  isCompact?: boolean;
}

export const isDisabled = ({ element }: MeasuredChild) => element.classList.contains('drag-line-disabled');
/** Whether a child is an output. Outputs attract other children, but are no neighbours. */
const isOutput = ({ element }: MeasuredChild) => element.classList.contains('output');

/** Keeps a child inside the container. One that is too high for it ends at the bottom, whichever way it was pulled. */
export function checkDragOut({ x, y, width, height }: Rectangle, room: Size): { limitX: number; limitY: number } {
  const [right, bottom] = [room.width - width, room.height - height];
  const limitX = x < 0 ? 0 : Math.min(x, right);
  return { limitX, limitY: y > bottom ? bottom : Math.max(y, 0) };
}

/** Gives the place that the dragged child takes beside the others, and the lines that explain it. */
export function calcAndDrawLines(
  moved: Rectangle,
  others: readonly MeasuredChild[],
  rules: AlignmentRules,
): Point & Partial<AlignmentLines> {
  const [across, down] = [calcPosValues(moved, others, 'x', rules), calcPosValues(moved, others, 'y', rules)];
  const snapped = { ...moved, x: across.v, y: down.v };
  const isAtBoth = across.matches.length > 0 && down.matches.length > 0;
  const toGuides = (matches: readonly SnapMatch[], axis: Axis) =>
    matches.flatMap(({ target, line }): GuideLine[] => {
      const other = others[target];
      return other ? [{ i: other.i, value: line, ...calcLineValues(isAtBoth ? snapped : moved, other, axis) }] : [];
    });
  const neighbours = others.filter((other) => !isOutput(other));
  const toWhole = rules.isCompact ? Math.trunc : Math.round;
  return {
    x: toWhole(snapped.x),
    y: toWhole(snapped.y),
    vLines: toGuides(across.matches, 'x'),
    hLines: toGuides(down.matches, 'y'),
    ...(neighbours.length > 0 && !rules.isCompact && getVHLine(snapped, neighbours, rules.isShowDistance)),
  };
}

/** Snaps on one axis. All lines that are met by the same shift count. */
export function calcPosValues(
  moved: Rectangle,
  others: readonly MeasuredChild[],
  axis: Axis,
  { directions = [], threshold, limit, isCompact }: AlignmentRules,
): { v: number; matches: readonly SnapMatch[] } {
  const at = moved[axis];
  const toSnapped = ({ shift }: SnapMatch) => (isCompact ? Math.round(at) - Math.round(-shift) : at + shift);
  const pairs = Object.entries(MODES[axis]).flatMap(([mode, pair]) =>
    directions.some((direction) => direction === mode) ? [pair] : [],
  );
  const reach = isCompact ? threshold + 1 : threshold;
  const matches = listSnapMatches(getSnapLines(moved, axis), others, axis, reach, pairs).filter(
    (match) => (!isCompact || Math.abs(match.shift) < reach) && isWithin(toSnapped(match), moved, axis, limit),
  );
  const [first, ...rest] = matches;
  if (!first) return { v: at, matches };
  const nearest = rest.reduce((best, match) => (isNearer(match.shift, best.shift) ? match : best), first);
  return { v: toSnapped(nearest), matches: matches.filter(({ shift }) => shift === nearest.shift) };
}

/** Whether the child stays inside. A neighbour that reaches out of the container must not pull it out as well. */
function isWithin(snapped: number, moved: Rectangle, axis: Axis, limit: Size | undefined): boolean {
  if (!limit) return true;
  const most = axis === 'x' ? limit.width - moved.width : limit.height - moved.height;
  return most < 0 || (snapped >= 0 && snapped <= most);
}

/**
 * Whether a shift is nearer than another. Fractions do not count. Of two that are equally far, a shift back by whole
 * pixels wins, and then the first.
 */
function isNearer(shift: number, than: number): boolean {
  const toLength = (one: number) => Math.abs(Math.trunc(one));
  if (toLength(shift) !== toLength(than)) return toLength(shift) < toLength(than);
  const isWholeBack = (one: number) => Number.isInteger(one) && one <= 0;
  return isWholeBack(shift) && !isWholeBack(than);
}

/** Gives the extent of a guide: from the nearer end of the two children to the farther one. */
export function calcLineValues(
  moved: Rectangle,
  other: Rectangle,
  axis: Axis,
): Pick<GuideLine, 'start' | 'maxDistance'> {
  const along = axis === 'x' ? 'y' : 'x';
  const ends = [other, moved].flatMap((rect) => getSnapLines(rect, along).slice(START, MIDDLE));
  const first = Math.min(...ends);
  return { start: Math.floor(first), maxDistance: Math.floor(Math.max(...ends) - first) };
}

/** Measures how far the nearest neighbours are that lie in one line with the middle of the child. */
export function getVHLine(
  moved: Rectangle,
  others: readonly MeasuredChild[],
  isShowDistance = false,
): Pick<AlignmentLines, 'vCenterLine' | 'hCenterLine'> {
  if (!isShowDistance) return { vCenterLine: [], hCenterLine: [] };
  const [down, across] = [measureGaps(moved, others, 'y'), measureGaps(moved, others, 'x')];
  return {
    vCenterLine: [...toDistance('bb', down.after), ...toDistance('tt', down.before)],
    hCenterLine: [...toDistance('ll', across.before), ...toDistance('rr', across.after)],
  };
}

type Gap = Omit<DistanceLine, 'dire'>;

const toDistance = (dire: DistanceLine['dire'], gaps: readonly Gap[]): DistanceLine[] => {
  const [first, ...rest] = gaps;
  if (!first) return [];
  return [{ dire, ...rest.reduce((best, gap) => (gap.minDistance < best.minDistance ? gap : best), first) }];
};

function measureGaps(moved: Rectangle, others: readonly Rectangle[], along: Axis): { before: Gap[]; after: Gap[] } {
  const across = along === 'x' ? 'y' : 'x';
  const toEdges = (rect: Rectangle, axis: Axis) => getSnapLines(rect, axis) as [number, number, number];
  const [start, end] = toEdges(moved, along);
  const value = toEdges(moved, across)[MIDDLE] ?? 0;
  const gaps: { before: Gap[]; after: Gap[] } = { before: [], after: [] };
  for (const other of others) {
    const [from, to] = toEdges(other, across);
    if (value <= from || value >= to) continue;
    const [near, far] = toEdges(other, along);
    if (near > end) gaps.after.push({ value, startDistance: end, minDistance: Math.ceil(near - end) });
    else if (far < start) gaps.before.push({ value, startDistance: far, minDistance: Math.ceil(start - far) });
  }
  return gaps;
}

/**
 * Gives the one distance that the compact form shows for an axis: the gap to a child whose middle the dragged one has
 * met. `length` is the guide less both children.
 */
export function getCompactDistance(
  guides: readonly GuideLine[],
  children: readonly MeasuredChild[],
  axis: Axis,
): Gap | undefined {
  const along = axis === 'x' ? 'height' : 'width';
  const [nearest, ...rest] = guides.flatMap(({ i, value, start, maxDistance }): Gap[] => {
    const other = children[i];
    if (!other) return [];
    const [from = 0, to = 0] = getSnapLines(other, axis);
    if (value <= from || value >= to) return [];
    const own = other[along];
    const minDistance = Math.floor(Math.abs(maxDistance - 2 * own));
    const startDistance = Math.abs(maxDistance < 2 * own ? start + own - minDistance : start + own);
    return [{ value, startDistance, minDistance }];
  });
  return nearest && rest.reduce((best, gap) => (gap.minDistance < best.minDistance ? gap : best), nearest);
}
