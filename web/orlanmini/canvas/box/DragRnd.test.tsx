// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ALIGNMENT_MODES } from '../guides/alignChild';
import { DragLine } from '../guides/DragLine';
import { DragRnd, type DragRndProps } from './DragRnd';

/**
 * Both boxes have this size, so the other one spans 300 to 400 on the x axis.
 */
const SIZE = { width: 100, height: 100 };

beforeEach(() => {
  // The sizes are given, because the test's document lays nothing out.
  for (const side of ['Width', 'Height'] as const) {
    vi.spyOn(HTMLElement.prototype, `client${side}`, 'get').mockImplementation(function (this: HTMLElement) {
      // An element without such a style gives NaN here, which becomes 0.
      return Number.parseFloat(this.style[side === 'Width' ? 'width' : 'height']) || 0;
    });
  }
});
afterEach(() => {
  // Unmounting also stops a drag that a test has left open, because `DragRnd` ends its gesture in
  // the cleanup of an effect.
  cleanup();
  vi.restoreAllMocks();
});

/** Shows a box at 0, 0 beside one at 300, 0, on a canvas at half its size. */
function showBox(props: Partial<DragRndProps> = {}) {
  const heard: string[] = [];
  const tell =
    (name: string): DragRndProps['onDrag'] =>
    (_, { x, y, deltaX, deltaY }) =>
      heard.push(`${name} ${[x, y, deltaX, deltaY]}`);
  function Page(others: Partial<DragRndProps>) {
    // Changes only at the end of a drag, as the box asks of its owner. Otherwise the box would go
    // back once the hand lets go.
    const [position, setPosition] = useState({ x: 0, y: 0 });
    const common = { size: SIZE, scale: 0.5 };
    return (
      <DragLine directions={ALIGNMENT_MODES} threshold={10} scale={0.5}>
        <DragRnd
          {...common}
          position={position}
          label="moved"
          onDragStart={tell('start')}
          onDrag={tell('drag')}
          onDragStop={(event, data) => {
            tell('stop')?.(event, data);
            setPosition({ x: data.x, y: data.y });
          }}
          onCancel={() => heard.push('cancel')}
          {...props}
          {...others}
        />
        <DragRnd {...common} position={{ x: 300, y: 0 }} label="other" />
      </DragLine>
    );
  }
  const { rerender, container } = render(<Page />);
  const box = screen.getByRole('button', { name: 'moved' });
  const at = (clientX: number, clientY = 0) => ({ clientX, clientY, pointerId: 1, isPrimary: true, button: 0 });
  return {
    box,
    press: () => fireEvent.pointerDown(box, at(10)),
    // The distance is in pixels of the display. At a scale of 0.5 the box goes twice as far on the
    // canvas.
    move: (x: number, y?: number) => fireEvent.pointerMove(window, at(10 + x, y)),
    // Lifts where the press was, not where the last move ended. The box still ends at its last
    // dragged place, but the deltas of the stop jump back.
    lift: () => fireEvent.pointerUp(window, at(10)),
    change: (others: Partial<DragRndProps>) => rerender(<Page {...others} />),
    // Empties the list, so that the next look finds only what came after.
    take: () => heard.splice(0),
    readPlace: () => [box.style.left, box.style.top].join(' '),
    countGuides: () => container.querySelectorAll('.v-line, .h-line').length,
  };
}

// Two pixels are less than the dead zone of 3, so the box reports its old place. Then the pointer
// goes from 24 to 214 on the canvas, a delta of 190. Less the grab at 20 that makes 194, which
// snaps to 200, where the right edge meets the other box at 300.
test('a drag leaves the dead zone, snaps to the other box and ends there', () => {
  const { press, move, lift, take, readPlace, countGuides } = showBox();
  press();
  move(2);
  expect([take(), readPlace()]).toEqual([['start 0,0,0,0', 'drag 0,0,0,0'], '0px 0px']);
  move(97, 40);
  expect([take(), readPlace(), countGuides()]).toEqual([['drag 200,80,190,80'], '200px 80px', 1]);
  lift();
  expect([take()[0]?.split(',', 2), readPlace(), countGuides()]).toEqual([['stop 200', '80'], '200px 80px', 0]);
});

test('a press that moves nothing leaves the box where it is', () => {
  const { press, lift, take, readPlace } = showBox();
  press();
  lift();
  expect([take(), readPlace()]).toEqual([['start 0,0,0,0', 'stop 0,0,0,0'], '0px 0px']);
});

// The finger goes about 9.8 pixels, which would be a drag for a mouse but is below the threshold
// for touch. The deltas of the stop are left open, because they follow the pointer even when the
// box stays.
test('a finger that rolls as it taps moves nothing', () => {
  const { box, move, lift, take, readPlace } = showBox();
  fireEvent.pointerDown(box, { clientX: 10, pointerId: 1, pointerType: 'touch', isPrimary: true, button: 0 });
  move(9, 4);
  lift();
  expect([take().at(-1), readPlace()]).toEqual([expect.stringMatching(/^stop 0,0,/), '0px 0px']);
});

// The delta is 194 here, since no smaller move came before. Guides are cleared at the drop only
// when both axes are free.
test('on one axis the other never changes, and the guides stay', () => {
  const { press, move, lift, take, countGuides } = showBox({ dragAxis: 'x' });
  press();
  move(97, 40);
  expect(take().at(-1)).toBe('drag 200,0,194,0');
  lift();
  expect(countGuides()).toBeGreaterThan(0);
});

test.each<[what: string, end: (shown: ReturnType<typeof showBox>) => void]>([
  ['Escape', () => fireEvent.keyDown(window, { key: 'Escape' })],
  ['a second finger', () => fireEvent.pointerDown(window, { pointerId: 2 })],
  ['a lock', ({ change }) => change({ isLocked: true })],
])('%s takes a drag back without a result', (_, end) => {
  const shown = showBox({ isSelected: true });
  const { press, move, lift, take, readPlace, countGuides } = shown;
  press();
  move(97, 40);
  // Drops the start and the drags, so that the lift below can show that no stop follows the
  // cancel.
  take();
  end(shown);
  lift();
  expect([take(), readPlace(), countGuides()]).toEqual([['cancel'], '0px 0px', 0]);
});

// The held place remembers the position given when it was set, and yields once that differs.
// Selection makes the held place win, unless the box is driven from outside. The second move gives
// 100 and not 107, because a drag counts from the place at the press.
test('a new position wins over the hand only while the box is not selected, or driven from outside', () => {
  const { press, move, change, readPlace } = showBox();
  press();
  move(40);
  change({ position: { x: 7, y: 7 } });
  expect(readPlace()).toBe('7px 7px');
  change({ position: { x: 7, y: 7 }, isSelected: true });
  move(50);
  change({ position: { x: 9, y: 9 }, isSelected: true });
  expect(readPlace()).toBe('100px 0px');
  change({ position: { x: 9, y: 9 }, isSelected: true, isOutControl: true });
  expect(readPlace()).toBe('9px 9px');
});

// The step only draws guides and does not move the box. At x 200 its right edge would touch the
// other box.
test('a step by the keyboard shows guides until the key comes up', () => {
  const { box, countGuides } = showBox({ isShowThreshold: true, onKeyDown: () => ({ clacX: 200, clacY: 40 }) });
  fireEvent.keyDown(box, { key: 'ArrowRight' });
  expect(countGuides()).toBe(1);
  fireEvent.keyUp(box, { key: 'ArrowRight' });
  expect(countGuides()).toBe(0);
});
