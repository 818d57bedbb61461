import type { Point } from '../../../common/geometry/shapes';
import { classifySwipe, SWIPE_WINDOW_MS } from '../../../kit/controls/smallControls/swipeGesture';
import { trackPointerDrag } from '../../../kit/gestures/trackPointerDrag';
import type { LibrarySource } from '../../inputs/sources/librarySource';
import { isOsdSource } from '../../layers/osd/dropOsd';
import { OsdDrag } from './osd/OsdDrag';
import { SourceDrag } from './SourceDrag';
import { useSourcePanelStore } from './sourcePanelStore';

/** A finger that sets off steeper than this scrolls the list. */
const DRAG_ANGLE_DEGREES = 75;

let cancelPress: (() => void) | undefined;

const toPoint = ({ clientX, clientY }: PointerEvent) => ({ x: clientX, y: clientY });

/** The canvas may lie above the list, so a finger that has rested first may also go straight up. */
const isScrolling = (press: PointerEvent, move: PointerEvent) =>
  press.pointerType === 'touch' &&
  move.timeStamp - press.timeStamp < SWIPE_WINDOW_MS &&
  classifySwipe(move.clientX - press.clientX, move.clientY - press.clientY, DRAG_ANGLE_DEGREES) === 'vertical';

/** What a tile does while it is dragged. All points are those of the pointer. */
interface TileDrag {
  move(pointer: Point): void;
  drop(pointer: Point): void;
  end(): void;
}

export const pressSource = (press: PointerEvent, source: LibrarySource) =>
  pressTile(press, isOsdSource(source) ? new OsdDrag(source) : new SourceDrag(source));

/** A press on a tile, which may become a drag to the canvas. */
export function pressTile(press: PointerEvent, drag: TileDrag, onClick?: () => void): void {
  if (press.button !== 0 || !press.isPrimary) return;
  cancelPress?.();
  cancelPress = trackPointerDrag(press, {
    onStart(move) {
      if (isScrolling(press, move)) cancelPress?.();
      // The next keys are meant for the new layer, not for the search field.
      else if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
    },
    onMove: (move) => drag.move(toPoint(move)),
    onDrop: (release) => drag.drop(toPoint(release)),
    onCancel: () => drag.end(),
    onClick,
  });
}

/** Keeps the browser from scrolling with a finger that drags. Gives the function that ends this, and any drag. */
export function hostSourceDrags(list: HTMLElement): () => void {
  const holdStill = (event: TouchEvent) => {
    if (event.cancelable && useSourcePanelStore.getState().dragBoxStyle) event.preventDefault();
  };
  // The browser asks only listeners that were there before the finger came down.
  list.addEventListener('touchmove', holdStill, { passive: false });
  return () => {
    list.removeEventListener('touchmove', holdStill);
    cancelPress?.();
  };
}
