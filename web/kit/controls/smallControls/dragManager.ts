import { type ListDragRule, trackListDrag } from '../../gestures/trackListDrag';
import { trackPointerDrag } from '../../gestures/trackPointerDrag';

// Drags by pointer events, because the browser's own drag and drop does not answer to a finger.

export interface DragItem<Source = unknown> {
  type: string;
  source: Source;
}

export interface DropResult<Source = unknown, Target = unknown> {
  canDrop: boolean;
  source: Source;
  target: Target;
}

export interface DropZone {
  accepts(type: string): boolean;
  /** Called with the item that is directly over the zone, and without one when it has left. */
  hover(item: DragItem | undefined): void;
  drop(item: DragItem): DropResult;
}

export interface DragHandlers {
  /** Called with the pointer's place in the window, for the box that follows it. */
  onDragMove?(position: { x: number; y: number }): void;
  /** Called at the end. There is no result when the item was let go over no target, or the drag was called off. */
  onDragEnd?(result: DropResult | undefined): void;
}

const zones = new WeakMap<Element, DropZone>();

export function addDropZone(element: Element, zone: DropZone): () => void {
  zones.set(element, zone);
  return () => zones.delete(element);
}

/**
 * Begins a drag, from the pointer-down of a thing that can be dropped on a `DropTarget`. That thing needs a
 * `touch-action` that leaves the drag to the page, or the rule of the list in which it stands. A press that hardly moves
 * stays a click. Escape calls the drag off.
 */
export function beginDrag(press: PointerEvent, item: DragItem, handlers: DragHandlers = {}, rule?: ListDragRule): void {
  if (press.button !== 0 || !press.isPrimary) return;
  let hovered: DropZone | undefined;

  function hover(zone: DropZone | undefined): void {
    if (zone === hovered) return;
    hovered?.hover(undefined);
    hovered = zone;
    zone?.hover(item);
  }

  function end(release?: PointerEvent): void {
    hover(undefined);
    const result = release && findZone(release.clientX, release.clientY, item.type)?.drop(item);
    handlers.onDragEnd?.(result);
  }

  const tracked = {
    onMove({ clientX: x, clientY: y }: PointerEvent) {
      hover(findZone(x, y, item.type));
      handlers.onDragMove?.({ x, y });
    },
    onDrop: end,
    onCancel: () => end(),
  };
  if (rule) trackListDrag(press, tracked, rule);
  else trackPointerDrag(press, tracked);
}

/** The innermost zone at this point that takes items of this type. */
function findZone(x: number, y: number, type: string): DropZone | undefined {
  for (let element = document.elementFromPoint(x, y); element; element = element.parentElement) {
    const zone = zones.get(element);
    if (zone?.accepts(type)) return zone;
  }
  return undefined;
}
