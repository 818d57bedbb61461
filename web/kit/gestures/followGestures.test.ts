// @vitest-environment happy-dom
import { expect, onTestFinished, test } from 'vitest';
import type { Rectangle } from '../../common/geometry/shapes';
import { toContentPoint, type Viewport, zoomViewport } from '../../common/geometry/viewport';
import { followGestures, type GestureSurface } from './followGestures';

const SQUARE = { width: 100, height: 100 };
/**
 * `back` and `front` share the strip from x 50 to 100, edges included, so a press there tests
 * which one wins. The entries stand from back to front, the order in which `listItems` must give
 * them.
 */
const BOXES = {
  back: { x: 0, y: 0, ...SQUARE },
  front: { x: 50, y: 0, ...SQUARE },
  far: { x: 300, y: 300, ...SQUARE },
};
type Box = [name: string, rect: Rectangle];

/** Opens a surface whose content lies at twice its size, 10 pixels from the corner of the element. */
function openSurface(others: Partial<GestureSurface<Box>> = {}) {
  const element = document.createElement('div');
  const heard: string[] = [];
  // Replaced by `pan` and `zoom`, so each event is located with the view as it is by then. At the
  // start a pointer at 120,20 is at 55,5 in the content: (120 - 10) / 2 and (20 - 10) / 2.
  let viewport: Viewport = { x: 10, y: 10, scale: 2 };
  const names = (boxes: Box[]) => boxes.map(([name]) => name).join('+') || 'nothing';
  const surface: GestureSurface<Box> = {
    listItems: () => Object.entries(BOXES),
    getRect: ([, rect]) => rect,
    toContentPoint: (point) => toContentPoint(viewport, point),
    pan({ x, y }) {
      viewport = { ...viewport, x: viewport.x + x, y: viewport.y + y };
    },
    zoom(factor, about) {
      viewport = zoomViewport(viewport, factor, about);
    },
    press({ findItem, trackBand, locate }) {
      const box = findItem();
      // Noted before any handlers are given, so a press is heard even when no move or drop follows
      // it.
      heard.push(`press ${box?.[0] ?? 'ground'}`);
      if (!box) {
        return trackBand({
          onMove: ({ listCovered }) => heard.push(`band ${names(listCovered())}`),
          onDrop: ({ listCovered }) => heard.push(`take ${names(listCovered())}`),
          onCancel: () => heard.push('cancel'),
        });
      }
      // `locate` runs anew for each event and so takes in a zoom during the drag. The array of x
      // and y turns into text such as "65,15".
      const tell = (what: string) => (event: PointerEvent) => heard.push(`${what} ${Object.values(locate(event))}`);
      return { onMove: tell('move'), onDrop: tell('drop'), onCancel: () => heard.push('cancel') };
    },
    ...others,
  };
  // Events bubble up to the window only from an element in the document, and it is on the window
  // that a lifted finger is forgotten.
  document.body.append(element);
  const stop = followGestures(element, () => surface);
  // Without this, the key listeners on the window would outlive the test and hear the keys of the
  // next one.
  onTestFinished(() => {
    stop();
    element.remove();
  });
  return { element, heard, readView: () => viewport, play: (...events: Event[]) => events.map(dispatchOn(element)) };
}

/**
 * Keys go to the window, where `followGestures` listens for them. The result is false once a
 * listener has prevented the default.
 */
const dispatchOn = (element: HTMLElement) => (event: Event) =>
  (event instanceof KeyboardEvent ? window : element).dispatchEvent(event);

/**
 * Gives a maker of pointer events of one type. Without a `pointerType` they do not count as touch,
 * and `init` comes last so that a row can replace any default.
 */
const at =
  (type: string) =>
  (x: number, y: number, init: PointerEventInit & { pointerId?: number } = {}) =>
    new PointerEvent(`pointer${type}`, {
      bubbles: true,
      cancelable: true,
      isPrimary: true,
      pointerId: 1,
      buttons: 1,
      clientX: x,
      clientY: y,
      ...init,
    });
const [down, move, up] = [at('down'), at('move'), at('up')];
const key = (type: 'keydown' | 'keyup', name: string) => new KeyboardEvent(type, { key: name, cancelable: true });
/** Turns the wheel. The test's document knows no wheel event with a place, so this is another event. */
const turn = ({ shiftKey, ctrlKey, ...deltas }: WheelEventInit) =>
  Object.assign(new MouseEvent('wheel', { clientX: 110, clientY: 10, shiftKey, ctrlKey }), {
    deltaX: 0,
    deltaY: 0,
    ...deltas,
  });
/**
 * Only finger 1 is primary. A primary press clears the fingers noted so far, so finger 2 makes a
 * pinch only when it comes down after finger 1. Alone it drags as any pointer does.
 */
const finger = (pointerId: number): PointerEventInit => ({
  pointerId,
  isPrimary: pointerId === 1,
  pointerType: 'touch',
});

// The band starts at 205,195 in the content. At 250,150 it reaches back to 120,70 and meets only
// `front`, which ends at x 150; at 90,150 it reaches x 40 and meets `back` too. In the row with
// the wheel, the zoom leaves the view at -15,10 with scale 2.5, so 110,60 is 50,20.
test.each<[what: string, events: Event[], heard: string[]]>([
  ['the front rectangle', [down(120, 20), move(140, 40), up(160, 60)], ['press front', 'move 65,15', 'drop 75,25']],
  ['the only one there', [down(20, 20), up(20, 20)], ['press back']],
  [
    'a band from empty ground',
    [down(420, 400), move(250, 150), up(90, 150)],
    ['press ground', 'band front', 'take back+front'],
  ],
  [
    'a band that is given up',
    [down(420, 400), move(400, 390), key('keydown', 'Escape'), up(90, 90)],
    ['press ground', 'band nothing', 'cancel'],
  ],
  [
    'a drag while the wheel zooms',
    [down(110, 10), turn({ deltaY: -100 }), move(110, 60)],
    ['press front', 'move 50,20'],
  ],
  ['the right button', [down(20, 20, { button: 2 }), move(90, 90)], []],
  [
    'the front rectangle, also while a palm rests beside the surface',
    [down(120, 20, finger(2)), move(140, 40, finger(2)), up(160, 60, finger(2))],
    ['press front', 'move 65,15', 'drop 75,25'],
  ],
  [
    'no drag any more once a second finger comes',
    [down(20, 20, finger(1)), move(60, 20, finger(1)), down(300, 20, finger(2)), up(70, 20, finger(1))],
    ['press back', 'move 25,5', 'cancel'],
  ],
])('a press means %s', (_, events, expected) => {
  const { heard, play } = openSurface();
  play(...events);
  expect(heard).toEqual(expected);
});

const SPACE = key('keydown', ' ');
/**
 * The start view of 10,10 moved by 30,-5, which is the way from 0,50 to 30,45.
 */
const PAN_TO = { x: 40, y: 5, scale: 2 };

// One notch about 110,10 makes the scale 2.5 and moves x to 110 - 100 * 1.25 = -15. For the two
// fingers, the move by 100 first pans by half of it, to x 60. The spread then doubles from 100 to
// 200 about the middle at 210, which gives 210 - 150 * 2 = -90. In the row with the space bar, the
// first press moves by one pixel only and must leave no trace, or x would end at 41.
test.each<[what: string, events: Event[], view: Viewport, others?: Partial<GestureSurface<Box>>]>([
  ['zooms by the wheel about the pointer', [turn({ deltaY: -100 })], { x: -15, y: 10, scale: 2.5 }],
  [
    'zooms one notch at most where that is asked for',
    [turn({ deltaY: -900 })],
    { x: -15, y: 10, scale: 2.5 },
    { maxNotches: 1 },
  ],
  ['pans by Shift and the wheel', [turn({ deltaY: 30, shiftKey: true })], { x: -20, y: 10, scale: 2 }],
  ['pans by a wheel that turns sideways', [turn({ deltaX: -30, deltaY: 10 })], { x: 40, y: 10, scale: 2 }],
  ['scrolls by the wheel when told to', [turn({ deltaY: 30 })], { x: 10, y: -20, scale: 2 }, { scrollsByWheel: true }],
  [
    'then zooms with Ctrl',
    [turn({ deltaY: -100, ctrlKey: true })],
    { x: -15, y: 10, scale: 2.5 },
    { scrollsByWheel: true },
  ],
  ['pans by the middle button', [down(0, 50, { button: 1 }), move(20, 50), up(30, 45)], PAN_TO],
  ['pans with the space bar', [SPACE, down(0, 50), up(1, 50), down(0, 50), move(30, 45)], PAN_TO],
  ['pans by any drag when told to', [down(0, 50), move(30, 45)], PAN_TO, { isPanning: () => true }],
  [
    'is put back by Escape',
    [down(0, 50, { button: 1 }), move(30, 45), key('keydown', 'Escape')],
    { x: 10, y: 10, scale: 2 },
  ],
  [
    'pans and zooms by two fingers',
    [down(110, 10, finger(1)), down(210, 10, finger(2)), move(310, 10, finger(2))],
    { x: -90, y: 10, scale: 4 },
  ],
])('the view %s', (_, events, expected, others) => {
  const { heard, play, readView } = openSurface(others);
  play(...events);
  expect(readView()).toEqual(expected);
  // A press line is allowed, as the first finger of a pinch reaches the surface before the second
  // one comes.
  expect(heard.filter((line) => !line.startsWith('press'))).toEqual([]);
});

test('the release of the space bar clicks no button after a pan', () => {
  const { play } = openSurface();
  // A prevented keyup makes `dispatchEvent` give false, and the browser then clicks no focused
  // button.
  const isClick = () => play(key('keyup', ' '))[0];
  play(SPACE);
  expect(isClick()).toBe(true);
  play(SPACE, down(0, 50), move(30, 45), up(30, 45));
  expect(isClick()).toBe(false);
});

/** Gives an event the time at which it happened, in milliseconds. */
const atTime = (timeStamp: number, event: Event) => Object.defineProperty(event, 'timeStamp', { value: timeStamp });
const menu = () => new MouseEvent('contextmenu', { bubbles: true });

// The limit is 500 ms, so 400 is a click and 600 is none, even if the menu opens only after the
// finger is lifted. A menu that opens earlier cancels the drag, so the later move is not heard.
// The limit holds only for touch and only where the surface has a menu.
test.each<[what: string, events: () => Event[], hasMenu: boolean, heard: string[]]>([
  ['a short one', () => [atTime(0, down(0, 0, finger(1))), atTime(400, up(0, 0, finger(1)))], true, ['click']],
  ['before the menu', () => [atTime(0, down(0, 0, finger(1))), atTime(600, up(0, 0, finger(1))), menu()], true, []],
  ['after the menu', () => [down(0, 0, finger(1)), menu(), move(90, 0, finger(1)), up(90, 0, finger(1))], true, []],
  ['without a menu', () => [atTime(0, down(0, 0, finger(1))), atTime(600, up(0, 0, finger(1)))], false, ['click']],
  ['a slow one of the mouse', () => [atTime(0, down(0, 0)), atTime(600, up(0, 0))], true, ['click']],
])('a press that opens a menu neither clicks nor drags: %s', (_, events, hasMenu, expected) => {
  const heard: string[] = [];
  const { play } = openSurface({
    hasMenu: () => hasMenu,
    press: () => ({ onClick: () => heard.push('click'), onMove: () => heard.push('move') }),
  });
  play(...events());
  expect(heard).toEqual(expected);
});
