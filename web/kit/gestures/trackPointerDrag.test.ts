// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from 'vitest';
import { beginDrag } from '../controls/smallControls';
import { trackPointerDrag } from './trackPointerDrag';

/**
 * Pointer 1 is also the one that presses in `playFrom`, so events with another id are those of a
 * second finger.
 */
const point = (type: string, clientX: number, pointerId = 1) =>
  new PointerEvent(type, { clientX, clientY: 0, pointerId });

/**
 * Passing undefined lets the default threshold of `trackPointerDrag` apply, which is 5 pixels
 * here, as the press has no touch type.
 */
const play = (...events: Event[]) => playFrom(undefined, ...events);

function playFrom(thresholdPx: number | undefined, ...events: Event[]): string[] {
  const heard: string[] = [];
  const hear = (name: string) => () => void heard.push(name);
  const handlers = {
    onMove: hear('move'),
    onDrop: hear('drop'),
    onCancel: hear('cancel'),
    onClick: hear('click'),
  };
  // The cancel function is not kept, so the events played must themselves end the press by a
  // release or a cancel. Otherwise its listeners would stay on the window for later tests.
  trackPointerDrag(point('pointerdown', 0), handlers, thresholdPx);
  for (const event of events) window.dispatchEvent(event);
  return heard;
}

test('a press becomes a drag after five pixels, and stays one when it comes back', () => {
  expect(play(point('pointermove', 4), point('pointerup', 4))).toEqual(['click']);
  expect(play(point('pointermove', 5), point('pointermove', 0), point('pointerup', 0))).toEqual([
    'move',
    'move',
    'drop',
  ]);
});

test('a finger that rolls by less than 14 pixels taps', () => {
  const playByFinger = (toPx: number) => {
    const heard: string[] = [];
    const press = new PointerEvent('pointerdown', { pointerId: 1, pointerType: 'touch' });
    trackPointerDrag(press, { onDrop: () => heard.push('drop'), onClick: () => heard.push('click') });
    // These events carry no pointer type. The threshold is still that of a finger, because it is
    // worked out once, from the press.
    for (const type of ['pointermove', 'pointerup']) window.dispatchEvent(point(type, toPx));
    return heard;
  };
  expect([playByFinger(13), playByFinger(14)]).toEqual([['click'], ['drop']]);
});

test('what another finger or the palm does ends no drag', () => {
  // The menu event needs the id of the other finger. One without any id would count as the
  // pointer's own and cancel the drag.
  const menu = new PointerEvent('contextmenu', { pointerId: 2 });
  expect(
    play(
      point('pointermove', 20),
      point('pointerdown', 90, 2),
      menu,
      point('pointerup', 90, 2),
      point('pointerup', 30),
    ),
  ).toEqual(['move', 'drop']);
});

test('the browser drags no marked text away from under a press', () => {
  const start = () => new Event('dragstart', { cancelable: true });
  // Two events are needed, since one that has been prevented stays so. The first comes before any
  // move, as the guard holds from the press on and not just during a drag.
  const [during, afterwards] = [start(), start()];
  play(during, point('pointerup', 0), afterwards);
  expect([during.defaultPrevented, afterwards.defaultPrevented]).toEqual([true, false]);
});

test('without a threshold a press is a drag that can be dropped and cancelled', () => {
  // No move is needed: at a threshold of 0 the pointer counts as dragging from the start, so the
  // release is a drop and not a click.
  expect(playFrom(0, point('pointerup', 0))).toEqual(['drop']);
  expect(playFrom(0, new KeyboardEvent('keydown', { key: 'Escape' }))).toEqual(['cancel']);
});

test.each([
  ['Escape', new KeyboardEvent('keydown', { key: 'Escape' })],
  ['scrolling', point('pointercancel', 20)],
  ['the loss of focus', new Event('blur')],
])('after %s nothing is dropped', (_, event) => {
  // The later move and release leave no trace, because cancelling removes all the listeners at
  // once.
  expect(play(point('pointermove', 20), event, point('pointermove', 30), point('pointerup', 30))).toEqual([
    'move',
    'cancel',
  ]);
});

test.each([
  ['a gesture', (press: PointerEvent) => void trackPointerDrag(press, {})],
  ['an item', (press: PointerEvent) => beginDrag(press, { type: 'item', source: 1 })],
])('Escape calls off the drag of %s, and closes the dialog around it only with the next press', (_, begin) => {
  const closeDialog = vi.fn();
  // The listener on the document stands for the dialog. The drag hears the key earlier, capturing
  // on the window, and stops it there. Cancelling removes that listener, so the second press gets
  // through.
  document.addEventListener('keydown', closeDialog);
  onTestFinished(() => document.removeEventListener('keydown', closeDialog));
  const pressEscape = () => document.body.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }));
  begin(new PointerEvent('pointerdown', { clientX: 0, clientY: 0, pointerId: 1, isPrimary: true }));
  // The move must pass the threshold. Before a drag has begun, Escape ends the press but still
  // travels on, and the dialog would close at once.
  window.dispatchEvent(point('pointermove', 20));
  pressEscape();
  expect(closeDialog).not.toHaveBeenCalled();
  pressEscape();
  expect(closeDialog).toHaveBeenCalledOnce();
});
