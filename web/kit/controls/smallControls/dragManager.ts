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

type PointerStart = Pick<PointerEvent, 'pointerId' | 'clientX' | 'clientY' | 'button' | 'isPrimary'>;

const DRAG_THRESHOLD_PX = 5;

const zones = new WeakMap<Element, DropZone>();

export function addDropZone(element: Element, zone: DropZone): () => void {
  zones.set(element, zone);
  return () => zones.delete(element);
}

/**
 * Begins a drag, from the pointer-down of a thing that can be dropped on a `DropTarget`. That thing needs a
 * `touch-action` that leaves the drag to the page. A press that hardly moves stays a click. Escape calls the drag off.
 */
export function beginDrag(start: PointerStart, item: DragItem, handlers: DragHandlers = {}): void {
  if (start.button !== 0 || !start.isPrimary) return;
  const listening = new AbortController();
  let isDragging = false;
  let hovered: DropZone | undefined;

  function hover(zone: DropZone | undefined): void {
    if (zone === hovered) return;
    hovered?.hover(undefined);
    hovered = zone;
    zone?.hover(item);
  }

  function move({ clientX: x, clientY: y }: PointerEvent): void {
    isDragging ||= Math.hypot(x - start.clientX, y - start.clientY) >= DRAG_THRESHOLD_PX;
    if (!isDragging) return;
    hover(findZone(x, y, item.type));
    handlers.onDragMove?.({ x, y });
  }

  function end(release?: PointerEvent): void {
    listening.abort();
    if (!isDragging) return;
    hover(undefined);
    const result = release && findZone(release.clientX, release.clientY, item.type)?.drop(item);
    handlers.onDragEnd?.(result);
  }

  /** Ends the drag alone. A dialog in which it runs would close by the same key, and lose what was entered. */
  function callOff(event: KeyboardEvent): void {
    if (isDragging) event.stopPropagation();
    end();
  }

  const options = { signal: listening.signal, capture: true };
  const isOwn = (event: PointerEvent) => event.pointerId === start.pointerId;
  window.addEventListener('pointermove', (event) => isOwn(event) && move(event), options);
  window.addEventListener('pointerup', (event) => isOwn(event) && end(event), options);
  window.addEventListener('pointercancel', (event) => isOwn(event) && end(), options);
  window.addEventListener('keydown', (event) => event.key === 'Escape' && callOff(event), options);
  window.addEventListener('blur', (event) => event.target === window && end(), options);
  // Otherwise the browser selects text on the way, or begins a drag of its own.
  window.addEventListener('selectstart', (event) => event.preventDefault(), options);
  window.addEventListener('dragstart', (event) => event.preventDefault(), options);
}

/** The innermost zone at this point that takes items of this type. */
function findZone(x: number, y: number, type: string): DropZone | undefined {
  for (let element = document.elementFromPoint(x, y); element; element = element.parentElement) {
    const zone = zones.get(element);
    if (zone?.accepts(type)) return zone;
  }
  return undefined;
}
