const EDGE_PX = 48;
const STEP_PX = 16;
/** How long the pointer rests at an edge before the element scrolls. On its way to a place there it must not. */
const REST_MS = 400;
/** How far a hand moves that means to rest. */
const UNSTEADY_PX = 6;

/**
 * Scrolls an element for as long as the pointer rests at one of its edges, so that something can be dragged to a place
 * that is out of sight. Gives the function that ends it.
 */
export function scrollAtEdges(element: HTMLElement): () => void {
  /** Where the pointer rests, and since when. */
  let rest: { x: number; y: number; sinceMs: number } | undefined;
  let frame = requestAnimationFrame(scroll);

  function scroll(): void {
    frame = requestAnimationFrame(scroll);
    if (!rest || performance.now() - rest.sinceMs < REST_MS) return;
    const { left, right, top, bottom } = element.getBoundingClientRect();
    const { x, y } = rest;
    if (x < left || x > right || y < top || y > bottom) return;
    element.scrollBy(findStep(x, left, right), findStep(y, top, bottom));
  }
  const follow = ({ clientX: x, clientY: y }: PointerEvent) => {
    if (!rest || Math.hypot(x - rest.x, y - rest.y) > UNSTEADY_PX) rest = { x, y, sinceMs: performance.now() };
  };
  window.addEventListener('pointermove', follow);
  return () => {
    cancelAnimationFrame(frame);
    window.removeEventListener('pointermove', follow);
  };
}

function findStep(at: number, start: number, end: number): number {
  if (at < start + EDGE_PX) return -STEP_PX;
  return at > end - EDGE_PX ? STEP_PX : 0;
}
