// @vitest-environment happy-dom
import { expect, onTestFinished, test } from 'vitest';
import type { Point } from '../../common/geometry/shapes';
import { pressTile } from './pressTile';
import { hostListDrags, type ListDragRule, trackListDrag } from './trackListDrag';

/** Puts a finger on a tile of a list, at the point 200, 200. With a rule the tile follows that. */
function pressWithFinger(isScrolledAfterRest = false, rule?: ListDragRule) {
  const list = document.body.appendChild(document.createElement('div'));
  const tile = list.appendChild(document.createElement('div'));
  const stop = hostListDrags(list);
  // Ending the list also cancels a press still under way. That press is kept in the module, so it
  // would otherwise reach into the next test.
  onTestFinished(() => {
    stop();
    list.remove();
  });
  const heard: string[] = [];
  const note =
    (what: string) =>
    ({ x }: Point) =>
      heard.push(`${what} ${x}`);
  const [move, drop, end] = [note('move'), note('drop'), () => heard.push('end')];
  // `trackListDrag` hands on pointer events where `pressTile` hands on points. This lets both feed
  // the same recorders, which read x alone.
  const onPoint = (tell: (point: Point) => unknown) => (event: PointerEvent) => void tell({ x: event.clientX, y: 0 });
  tile.addEventListener('pointerdown', (press) => {
    if (rule) trackListDrag(press, { onMove: onPoint(move), onDrop: onPoint(drop), onCancel: end }, rule);
    else pressTile(press, { move, drop, end, isScrolledAfterRest });
  });
  function send(type: string, clientX: number, clientY: number, atMs: number): void {
    const init = { clientX, clientY, pointerId: 1, pointerType: 'touch', isPrimary: true, bubbles: true };
    const event = new PointerEvent(type, init);
    // An event takes its time stamp from the moment it is made. An own property covers that, so a
    // rest of 300 ms needs no waiting.
    Object.defineProperty(event, 'timeStamp', { value: atMs });
    // Events on a removed tile no longer bubble to the window, where the drag listens, so they are
    // sent there directly.
    (tile.isConnected ? tile : window).dispatchEvent(event);
  }
  send('pointerdown', 200, 200, 0);
  return {
    tile,
    heard,
    stop,
    send,
    /** Whether the browser is kept from scrolling. */
    isHeldStill: () => !tile.dispatchEvent(new Event('touchmove', { cancelable: true, bubbles: true })),
  };
}

// The limit is 75 degrees off the horizontal. A way of 87 and 50 makes about 30 degrees and drags,
// one of 17 and 98 makes about 80 and scrolls. After a rest the angle no longer counts, so even
// straight up drags.
test.each<[what: string, x: number, y: number, atMs: number, isDrag: boolean, isScrolledAfterRest?: boolean]>([
  ['30 degrees down', 87, 50, 100, true],
  ['to the left', -50, 5, 299, true],
  ['10 degrees off the vertical', 17, 98, 100, false],
  ['straight up after a rest', 0, -50, 300, true],
  ['to the left after a rest, where that scrolls,', -50, 0, 300, false, true],
])('a finger that moves %s drags the tile or scrolls the list', (_, x, y, atMs, isDrag, isScrolledAfterRest) => {
  const { heard, send, isHeldStill } = pressWithFinger(isScrolledAfterRest);
  expect(isHeldStill()).toBe(false);
  send('pointermove', 200 + x, 200 + y, atMs);
  // A scroll is heard as "end" without any move: `trackListDrag` cancels within `onStart`, when
  // the pointer already counts as dragging, and the listeners are gone before `onMove` would run.
  expect([heard[0], isHeldStill()]).toEqual([isDrag ? `move ${200 + x}` : 'end', isDrag]);
  // What has been decided holds until the finger is lifted.
  send('pointermove', 200, 300, atMs + 1);
  send('pointerup', 200, 300, atMs + 2);
  expect([heard.at(-1), isHeldStill()]).toEqual([isDrag ? 'drop 200' : 'end', false]);
});

// For a horizontal list the axes change places: 60 sideways and 5 down run along it and scroll, 5
// and -60 run across it and drag. With "both" the direction is not looked at, only the rest.
test.each<[ListDragRule['scrolls'], what: string, x: number, y: number, atMs: number, isDrag: boolean]>([
  ['horizontal', 'sideways at once', 60, 5, 100, false],
  ['horizontal', 'sideways after a rest', 60, 5, 300, true],
  ['horizontal', 'upwards at once', 5, -60, 100, true],
  ['both', 'sideways at once', 60, 5, 100, false],
  ['both', 'downwards after a rest', 5, 60, 300, true],
])(
  'in a list that scrolls in the way "%s", a finger that leaves %s drags or scrolls',
  (scrolls, _, x, y, atMs, isDrag) => {
    const { heard, send } = pressWithFinger(false, { scrolls });
    send('pointermove', 200 + x, 200 + y, atMs);
    expect(heard).toEqual([isDrag ? `move ${200 + x}` : 'end']);
  },
);

test('a drag goes on when its tile leaves the list, and ends with the list', () => {
  const { tile, heard, send, stop, isHeldStill } = pressWithFinger();
  send('pointermove', 260, 200, 10);
  tile.remove();
  // The touch no longer passes through the list. It is held by the second listener, which the
  // start of the drag put on the tile itself.
  expect(isHeldStill()).toBe(true);
  send('pointermove', 270, 200, 20);
  // Ending the list cancels the drag, so the release after it finds no listener and drops nothing.
  stop();
  send('pointerup', 270, 200, 30);
  expect([heard, isHeldStill()]).toEqual([['move 260', 'move 270', 'end'], false]);
});

test('every mouse button drags a tile but the one for menus, and only the main one clicks it', () => {
  const tile = document.body.appendChild(document.createElement('div'));
  onTestFinished(() => tile.remove());
  const heard: string[] = [];
  const drag = { move: () => heard.push('move'), drop: () => heard.push('drop'), end() {} };
  let button = 0;
  tile.addEventListener('pointerdown', (press) => pressTile(press, drag, () => heard.push('click')));
  // With no pointer type given, the press does not count as touch: it drags from 5 pixels on and
  // is never taken for scrolling.
  const send = (type: string, clientX: number) =>
    tile.dispatchEvent(new PointerEvent(type, { clientX, button, pointerId: 1, isPrimary: true, bubbles: true }));
  const after = (pressed: number, ...xs: number[]) => {
    // The handlers hold on to this very array, so it is emptied in place.
    heard.length = 0;
    button = pressed;
    send('pointerdown', 0);
    for (const x of xs) send('pointermove', x);
    send('pointerup', xs.at(-1) ?? 0);
    return heard.join(' ');
  };
  expect([0, 1, 2, 3].map((pressed) => after(pressed, 20))).toEqual(['move drop', 'move drop', '', 'move drop']);
  // Without a move the middle button is followed too, but `pressTile` gives it no click handler.
  // The menu button is turned away before anything listens.
  expect([0, 1, 2].map((pressed) => after(pressed))).toEqual(['click', '', '']);
});
