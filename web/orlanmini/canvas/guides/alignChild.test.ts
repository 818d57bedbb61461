// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { rect } from '../../../../tests/support/rect';
import type { Rectangle } from '../../../common/geometry/shapes';
import {
  ALIGNMENT_MODES,
  type AlignmentRules,
  calcAndDrawLines,
  checkDragOut,
  getCompactDistance,
  type MeasuredChild,
} from './alignChild';

/**
 * Checks on plain rectangles how a dragged child snaps, which guides and distances are drawn, and
 * how it is kept inside its container. Rectangles become measured children whose `i` is their
 * place in the list, the index by which guides refer back to them. Most tests pass them through
 * `calcAndDrawLines` and compare its output, the compact one feeds its guides on to
 * `getCompactDistance`, and the last calls `checkDragOut` alone.
 */
const toChildren = (rects: readonly Rectangle[], className = ''): MeasuredChild[] =>
  rects.map((place, i) => ({ ...place, i, element: Object.assign(document.createElement('div'), { className }) }));
const ALL: AlignmentRules = { directions: ALIGNMENT_MODES, threshold: 5 };

test.each<[what: string, x: number, others: Rectangle[], rules: Partial<AlignmentRules>, x: number, guides: number[]]>([
  ['an edge within reach', 104.6, [rect(0, 900, 100, 50)], {}, 100, [100]],
  ['none just beyond it', 105.4, [rect(0, 900, 100, 50)], {}, 105, []],
  ['that one in the compact form', 105.4, [rect(0, 900, 100, 50)], { isCompact: true }, 100, [100]],
  ['only by the modes that are on', 104.6, [rect(0, 900, 100, 50)], { directions: ['ll'] }, 105, []],
  ['without modes to nothing', 104.6, [rect(0, 900, 100, 50)], { directions: undefined }, 105, []],
  ['back rather than on', 103, [rect(0, 900, 100, 50), rect(0, 900, 106, 50)], {}, 100, [100]],
  ['what was found first, without fractions', 98, [rect(0, 900, 100, 50), rect(0, 900, 95.5, 50)], {}, 100, [100]],
  ['two children at once', 3, [rect(0, 900, 90, 50), rect(0, 700, 190, 50)], {}, 0, [0, 0]],
  ['nothing outside a container', 2, [rect(-2, 900, 90, 50)], { limit: { width: 999, height: 999 } }, 2, []],
])('a child snaps to %s', (_, from, others, rules, to, guides) => {
  const { x, vLines = [] } = calcAndDrawLines(rect(from, 100, 300, 77), toChildren(others), { ...ALL, ...rules });
  expect([x, vLines.map(({ value }) => value)]).toEqual([to, guides]);
});

test('guides run over both children, from where the dragged one ends up if it has met lines on both axes', () => {
  const other = rect(0, 0, 100, 100);
  const draw = (x: number, y: number) => {
    const { vLines, hLines } = calcAndDrawLines(rect(x, y, 40, 40), toChildren([other]), ALL);
    return [vLines, hLines].map((lines) => lines?.map(({ start, maxDistance }) => [start, maxDistance]));
  };
  // Only x snaps here, so the guide ends at the unsnapped bottom, 240.5, cut to 240.
  expect(draw(103, 200.5)).toEqual([[[0, 240]], []]);
  // With both axes met, y snaps from 102 to 100, so the guide ends at 140 instead of 142.
  expect(draw(103, 102)).toEqual([[[0, 140]], [[0, 140]]]);
});

test('distances lead to the nearest neighbour in each direction, but not to outputs', () => {
  const around = [rect(90, -500, 50, 50), rect(90, 20, 50, 50), rect(300.2, 110, 50, 50), rect(0, 130, 95, 5)];
  const measure = (className?: string) => {
    const rules = { ...ALL, threshold: 0, isShowDistance: true };
    const { vCenterLine, hCenterLine } = calcAndDrawLines(rect(101, 101, 60, 60), toChildren(around, className), rules);
    return [vCenterLine, hCenterLine].map((lines) =>
      lines?.map(({ dire, startDistance, minDistance }) => [dire, startDistance, minDistance]),
    );
  };
  // Gaps are rounded up: 300.2 - 161 = 139.2 gives 140. The box at -500 also lies above, but its
  // gap of 551 loses to 31.
  expect(measure()).toEqual([
    [['tt', 70, 31]],
    [
      ['ll', 95, 6],
      ['rr', 161, 140],
    ],
  ]);
  expect(measure('output')).toEqual([undefined, undefined]);
});

test('the compact form shows the gap between two children in one line', () => {
  const children = toChildren([rect(0, 0, 100, 100), rect(0, 0, 100, 100)]);
  const { vLines = [] } = calcAndDrawLines(rect(2, 250, 100, 100), children.slice(1), { ...ALL, isCompact: true });
  // The guides lie at 0, 100 and 50, and only the middle one is strictly inside the other child.
  // It runs over 350, less twice 100 leaves 150.
  expect(getCompactDistance(vLines, children, 'x')).toEqual({ value: 50, startDistance: 100, minDistance: 150 });
});

test('a child that is too large for its container ends at its left or bottom edge', () => {
  const room = { width: 100, height: 100 };
  // The room left is 100 - 150 = -50 on both axes. A negative x is set to 0 first, while y = -10
  // exceeds -50 and becomes -50.
  expect(checkDragOut(rect(-10, -10, 150, 150), room)).toEqual({ limitX: 0, limitY: -50 });
  expect(checkDragOut(rect(90, -10, 50, 50), room)).toEqual({ limitX: 50, limitY: 0 });
});
