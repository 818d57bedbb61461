// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { createAtom } from '../../foundation/stores/atom';
import { PageLanguageProvider } from '../../foundation/ui/PageLanguage';
import { AudioMatrixGrid } from './AudioMatrixGrid';
import { GridView } from './GridView';
import { buildGridScene } from './gridScene';
import type { ChannelCard } from './matrixChannels';
import { AudioMatrixAxis } from './matrixChannels';

// The grid is drawn on a canvas, which is missing here.
vi.mock('../../workspace/wall/diagram/DiagramSurface', () => ({
  DiagramSurface: class {
    unavailableAtom = createAtom('test', false);
    size = { width: 300, height: 300 };
    requestFrame() {}
    stop() {}
  },
}));

afterEach(cleanup);

const card = (name: string) => {
  const channels = [1, 2, 3].map((number, index) => ({ key: `${name}${number}`, name: `${name}${number}`, index }));
  return { name, interfaces: [{ name, channels }] } as unknown as ChannelCard;
};

test('the Enter key stays with its channels when the grid opens, and when lines before them go', () => {
  const onToggle = vi.fn();
  function Grid({ rows }: { rows: string[] }) {
    const [isCollapsed, collapse] = useState(true);
    const matrix = { columnHeader: [], rowHeader: [], matrixData: [] };
    const cards = { rowCards: rows.map(card), columnCards: ['x', 'y'].map(card) };
    return (
      <AudioMatrixGrid
        scene={buildGridScene({ matrix, ...cards, isCollapsed })}
        onCollapse={collapse}
        onToggle={(row, column) => onToggle(row.key, column.key)}
        onSwitch={() => {}}
      />
    );
  }
  const view = render(<Grid rows={['a', 'b']} />, { wrapper: PageLanguageProvider });
  const press = (key: string) => fireEvent.keyDown(screen.getByRole('application'), { key });
  for (const key of ['ArrowDown', 'ArrowDown', 'ArrowRight', 'Enter']) press(key);
  expect(onToggle).not.toHaveBeenCalled();
  press('Enter');
  expect(onToggle).toHaveBeenLastCalledWith('b1', 'y1');
  view.rerender(<Grid rows={['b']} />);
  press('Enter');
  expect(onToggle.mock.calls).toEqual([
    ['b1', 'y1'],
    ['b1', 'y1'],
  ]);
  view.rerender(<Grid rows={['a']} />);
  press('Enter');
  expect(onToggle).toHaveBeenCalledTimes(2);
});

test('a crosspoint of interfaces that is opened stands in the middle of the view, with its channels', () => {
  const cards = Array.from({ length: 20 }, (_, at) => card(`${at} `));
  const matrix = { columnHeader: [], rowHeader: [], matrixData: [] };
  const build = (isCollapsed: boolean) => buildGridScene({ matrix, rowCards: cards, columnCards: cards, isCollapsed });
  const centre = vi.spyOn(GridView.prototype, 'centre');
  const draw = (isCollapsed: boolean) => (
    <AudioMatrixGrid scene={build(isCollapsed)} onCollapse={() => {}} onToggle={() => {}} onSwitch={() => {}} />
  );
  const { rerender } = render(draw(true), { wrapper: PageLanguageProvider });
  for (const key of ['ArrowDown', ...Array(10).fill('ArrowDown'), ...Array(10).fill('ArrowRight'), 'Enter'])
    fireEvent.keyDown(screen.getByRole('application'), { key });
  rerender(draw(false));
  const [view] = centre.mock.contexts as GridView[];
  const { headers, unitPx } = view?.measures ?? expect.unreachable();
  // The first of the three channels of the eleventh interface.
  const place = (axis: AudioMatrixAxis) => Math.round(30.5 * unitPx - (300 - headers[axis].depthPx) / 2);
  expect(view?.scroll).toEqual({ x: place(AudioMatrixAxis.row), y: place(AudioMatrixAxis.col) });
});
