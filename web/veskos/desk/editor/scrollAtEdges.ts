const EDGE_PX = 48;
const STEP_PX = 16;

/**
 * Scrolls an element for as long as the pointer rests at one of its edges, so that something can be dragged to a place
 * that is out of sight. Gives the function that ends it.
 */
export function scrollAtEdges(element: HTMLElement): () => void {
  let pointer: { x: number; y: number } | undefined;
  let frame = requestAnimationFrame(scroll);

  function scroll(): void {
    frame = requestAnimationFrame(scroll);
    if (!pointer) return;
    const { left, right, top, bottom } = element.getBoundingClientRect();
    const { x, y } = pointer;
    if (x < left || x > right || y < top || y > bottom) return;
    element.scrollBy(findStep(x, left, right), findStep(y, top, bottom));
  }
  const follow = ({ clientX: x, clientY: y }: PointerEvent) => {
    pointer = { x, y };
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
