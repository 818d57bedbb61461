import { clamp } from '../../../../common/clamp';
import type { Point } from '../../../../common/geometry/shapes';
import { ZOOM_STEP } from '../../../../common/geometry/viewport';
import type { DragHandlers } from '../../../../kit/gestures/trackPointerDrag';
import type { CanvasView } from '../view/CanvasView';
import { toElementPoint } from './toElementPoint';

const MIDDLE_BUTTON = 1;
/** What one notch of a wheel reports. */
const NOTCH_PX = 100;

/** The wheel zooms, and pans with Shift. The space bar or the middle button make a drag pan. Two fingers do both. */
export function followPanAndZoom(element: HTMLElement, view: CanvasView, signal: AbortSignal) {
  const fingers = new Map<number, Point>();
  let isSpaceHeld = false;

  function onWheel(event: WheelEvent): void {
    event.preventDefault();
    const { deltaX, deltaY, shiftKey } = event;
    if (shiftKey || Math.abs(deltaX) > Math.abs(deltaY)) view.pan({ x: -(deltaX || deltaY), y: 0 });
    else view.zoom(ZOOM_STEP ** clamp(-deltaY / NOTCH_PX, -1, 1), toElementPoint(element, event));
  }

  function onFingerMove(event: PointerEvent): void {
    const from = fingers.get(event.pointerId);
    if (!from) return;
    const to = toElementPoint(element, event);
    fingers.set(event.pointerId, to);
    const other = fingers.size === 2 ? [...fingers.values()].find((finger) => finger !== to) : undefined;
    if (!other) return;
    const spread = (finger: Point) => Math.max(Math.hypot(finger.x - other.x, finger.y - other.y), 1);
    view.pan({ x: (to.x - from.x) / 2, y: (to.y - from.y) / 2 });
    view.zoom(spread(to) / spread(from), { x: (to.x + other.x) / 2, y: (to.y + other.y) / 2 });
  }

  function onFingerDown(event: PointerEvent): void {
    if (event.isPrimary) fingers.clear();
    if (event.pointerType === 'touch') fingers.set(event.pointerId, toElementPoint(element, event));
  }

  function onKey({ key, type }: KeyboardEvent): void {
    if (key === ' ') isSpaceHeld = type === 'keydown';
  }

  function letGo(): void {
    isSpaceHeld = false;
  }

  // The titles of the windows lie over the element, and the wheel works on them too.
  element.parentElement?.addEventListener('wheel', onWheel, { signal, passive: false });
  element.addEventListener('pointerdown', onFingerDown, { signal });
  element.addEventListener('pointermove', onFingerMove, { signal });
  window.addEventListener('pointerup', ({ pointerId }) => fingers.delete(pointerId), { signal });
  window.addEventListener('pointercancel', ({ pointerId }) => fingers.delete(pointerId), { signal });
  window.addEventListener('keydown', onKey, { signal });
  window.addEventListener('keyup', onKey, { signal });
  window.addEventListener('blur', letGo, { signal });

  return {
    /** Nothing when this press is not meant to pan. */
    findPan(press: PointerEvent): DragHandlers | undefined {
      if (!isSpaceHeld && press.button !== MIDDLE_BUTTON) return undefined;
      let last = press;
      return {
        onMove(event) {
          view.pan({ x: event.clientX - last.clientX, y: event.clientY - last.clientY });
          last = event;
        },
        onDrop() {},
        onCancel() {},
      };
    },
  };
}
