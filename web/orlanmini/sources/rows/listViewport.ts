// Finds what scrolls a source list, and scrolls it.
import { clamp } from '../../../common/clamp';

const scrollsByItself = (element: Element): boolean =>
  ['auto', 'scroll', 'overlay'].includes(getComputedStyle(element).overflowY);

/** Finds the virtual list's own scroller. */
const findListScroller = (container: Element): HTMLElement | null =>
  container.querySelector<HTMLElement>('[data-virtuoso-scroller]');

/** Finds the list's own scroller, unless the list lies in a longer page and leaves the scrolling to that. */
export function findOwnScroller(container: Element | null | undefined): HTMLElement | undefined {
  const own = container && findListScroller(container);
  return own && scrollsByItself(own) ? own : undefined;
}

/** Finds the page's own container of several lists, which scrolls them as one. */
export const findOuterScroller = (element: Element | null | undefined): HTMLElement | undefined =>
  element?.closest<HTMLElement>('.source-list-container.video-source-list') ?? undefined;

/** The scroll position within its limits. Some scrollers go beyond their end for a moment. */
function clampScrollTop(element: HTMLElement): number {
  const top = clamp(element.scrollTop, 0, Math.max(0, element.scrollHeight - element.clientHeight));
  if (top !== element.scrollTop) element.scrollTop = top;
  return top;
}

export function restoreScrollTop(element: HTMLElement, offset: number): number {
  element.scrollTop = Math.min(offset, Math.max(0, element.scrollHeight - element.clientHeight));
  return clampScrollTop(element);
}
