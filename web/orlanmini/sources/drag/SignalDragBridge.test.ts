// @vitest-environment happy-dom
import { expect, onTestFinished, test } from 'vitest';
import { SignalState } from '../../model/enums';
import type { SignalRecord } from '../model/records';
import { toSignalRecord } from '../model/signalRecords';
import { type DragPoint, isCancelledDrag, SignalDragBridge, type SignalDragOptions } from './SignalDragBridge';

const SIGNAL = toSignalRecord({ sourceId: 1, name: 'Camera', state: SignalState.haveSignal });

/**
 * Sets up a bridge for one source and logs what it reports, such as "drag 50 Camera". A cancelled
 * drag is logged as "cancel Camera" through either callback, without a place.
 */
function openBridge(options: Partial<SignalDragOptions> = {}, signal: SignalRecord = SIGNAL) {
  const heard: string[] = [];
  const tell =
    (what: string) =>
    (point: DragPoint, { general }: Partial<SignalRecord>) =>
      heard.push(`${isCancelledDrag(point) ? 'cancel' : `${what} ${point.clientX}`} ${general?.name}`);
  const bridge = new SignalDragBridge();
  bridge.options = { onSignalDrag: tell('drag'), onSignalDragStop: tell('stop'), ...options };
  // watch returns its own clean-up, which runs after the test so that the next one does not hear
  // this bridge's listeners.
  onTestFinished(bridge.watch());
  const handlers = bridge.getSignalDragHandlers(signal);

  const pointer = (type: string, clientX: number, init: PointerEventInit = {}) =>
    window.dispatchEvent(new PointerEvent(type, { clientX, pointerId: 1, pointerType: 'mouse', ...init }));
  const toTouches = (places: number[]) =>
    places.map((clientX) => ({ clientX, clientY: 0, pageX: clientX, pageY: 0 }) as Touch);
  // The row is never put on the page, so an event sent to it does not reach the document.
  const row = document.createElement('div');
  /** Sends a touch as the browser does: first the document hears of it, then the row. */
  function touch(
    type: 'touchstart' | 'touchmove' | 'touchend' | 'touchcancel',
    places: number[],
    lifted: number[] = [],
  ) {
    // As in the browser, touches holds the fingers still down and changedTouches those just
    // lifted.
    const fingers = { touches: toTouches(places), changedTouches: toTouches(lifted) };
    document.dispatchEvent(Object.assign(new Event(type, { cancelable: true }), fingers));
    const event = { ...fingers, target: row, stopPropagation: () => {} };
    // A touchcancel calls no handler of the row, so the bridge has to learn of it from the
    // document.
    if (type === 'touchstart') handlers.onTouchStart(event);
    if (type === 'touchmove') handlers.onTouchMove(event, true);
    if (type === 'touchend') handlers.onTouchEnd(event, true);
  }
  return {
    bridge,
    handlers,
    heard,
    touch,
    /** Lifts the finger after the row has left the page. Only the row hears of that. */
    liftFromLostRow: (at: number) =>
      row.dispatchEvent(Object.assign(new Event('touchend'), { touches: [], changedTouches: toTouches([at]) })),
    move: (to: number) => pointer('pointermove', to),
    lift: (at: number) => pointer('pointerup', at),
    // A press is told twice, to the window and to the row's handler. It lands at 10, from which
    // the distances in the mouse tests count.
    press(button = 0) {
      pointer('pointerdown', 10, { button });
      handlers.onMouseDown({ button, clientX: 10, clientY: 0 });
    },
  };
}

test('the mouse drags a source once it is more than five pixels away', () => {
  const { press, move, lift, heard } = openBridge();
  press();
  // From 10 to 15 is exactly five pixels, which is not enough. The press with button 2 starts
  // nothing either, however far it moves.
  move(15);
  lift(15);
  press(2);
  move(90);
  lift(90);
  expect(heard).toEqual([]);
  press();
  // 16 is six pixels away and starts the drag. The second 16 is not reported again, while 12 is,
  // since a running drag may come back near its start.
  for (const place of [16, 16, 12]) move(place);
  lift(12);
  expect(heard).toEqual(['drag 16 Camera', 'drag 12 Camera', 'stop 12 Camera']);
});

test('a drag by mouse ends without a drop when the window loses the focus', () => {
  const { press, move, lift, heard } = openBridge();
  press();
  move(50);
  window.dispatchEvent(new Event('blur'));
  // The drag has already ended with the blur, so this lift must not add a stop.
  lift(50);
  expect(heard).toEqual(['drag 50 Camera', 'cancel Camera']);
});

// Each case names one way to end a drag that has reached 60, and the last thing heard. Lifting at
// 2, within five pixels of the start at 0, gives a cancel instead of a drop.
test.each<[what: string, end: (shown: ReturnType<typeof openBridge>) => void, last: string]>([
  ['lifted', ({ touch }) => touch('touchend', [], [60]), 'stop 60 Camera'],
  ['lifted after its row has gone', ({ liftFromLostRow }) => liftFromLostRow(60), 'stop 60 Camera'],
  ['lifted where it began', ({ touch }) => [touch('touchmove', [2]), touch('touchend', [], [2])], 'cancel Camera'],
  ['joined by another', ({ touch }) => touch('touchmove', [60, 90]), 'cancel Camera'],
  ['taken by the system', ({ touch }) => touch('touchcancel', [], [60]), 'cancel Camera'],
  [
    'scrolling after all',
    ({ handlers, heard }) => {
      const event = { touches: [], changedTouches: [], stopPropagation: () => {} };
      // False as the second argument makes the move cancel the drag. The second call checks that
      // this is reported only once.
      handlers.onTouchMove(event, false);
      handlers.onTouchMove(event, false);
      expect(heard.filter((one) => one.startsWith('cancel'))).toHaveLength(1);
    },
    'cancel Camera',
  ],
])('a finger that drags and is %s ends the drag once', (_, end, last) => {
  const shown = openBridge();
  const { bridge, touch, heard } = shown;
  const list = document.createElement('div');
  list.style.overflowY = 'auto';
  bridge.bindTouchScrollLock(list);
  touch('touchstart', [0]);
  // Five pixels leave the list free to scroll; the sixth starts the drag and locks it.
  touch('touchmove', [5]);
  expect([heard, list.style.overflowY]).toEqual([[], 'auto']);
  touch('touchmove', [6]);
  touch('touchmove', [60]);
  // Hiding the overflow does not stop scrollTop from being set, so the bridge must put the list
  // back to 0 when it hears the scroll.
  list.scrollTop = 40;
  list.dispatchEvent(new Event('scroll'));
  expect([heard, list.style.overflowY, list.scrollTop]).toEqual([['drag 6 Camera', 'drag 60 Camera'], 'hidden', 0]);
  end(shown);
  expect([heard.at(-1), list.style.overflowY]).toEqual([last, 'auto']);
  // Whatever is not a drag is an ending, and there may be just one, be it a stop or a cancel.
  expect(heard.filter((one) => !one.startsWith('drag'))).toHaveLength(1);
});

test('nothing is dragged from a list or a source that is disabled', () => {
  // The first bridge is disabled as a whole, the second only through its source.
  for (const { press, move, touch, heard } of [
    openBridge({ disabled: true }),
    openBridge({}, { ...SIGNAL, sourceDisabled: true }),
  ]) {
    press();
    move(90);
    expect(heard).toEqual([]);
    touch('touchstart', [0]);
    // The mouse is ignored silently, but a touch is answered with a cancel as soon as it starts.
    expect(heard).toEqual(['cancel Camera']);
  }
});

test('a source keeps its handlers, so that its row is not drawn anew', () => {
  const { bridge, handlers } = openBridge();
  // toBe compares identity: asking again with the same record must return the very same object,
  // not an equal one.
  expect(bridge.getSignalDragHandlers(SIGNAL)).toBe(handlers);
});
