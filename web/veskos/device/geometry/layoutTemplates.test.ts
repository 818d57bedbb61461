/*
 * Checks the order and position of grid cells and the size of joined ones.
 */
import { expect, it } from 'vitest';
import { buildGridCells, layoutCellRects } from './layoutTemplates';

it('lays out a grid row by row', () => {
  const cells = layoutCellRects(buildGridCells(2, 3), { width: 100, height: 50 }, { left: 5 });
  expect(cells.map(({ x, y }) => `${x},${y}`)).toEqual(['5,0', '105,0', '205,0', '5,50', '105,50', '205,50']);
});

it('gives a joined cell the size of its spans', () => {
  // Two columns of 100 and three rows of 50 give 200 by 150.
  const [cell] = layoutCellRects([{ row: 1, column: 0, rowSpan: 3, columnSpan: 2 }], { width: 100, height: 50 });
  expect(cell).toMatchObject({ x: 0, y: 50, width: 200, height: 150 });
});
