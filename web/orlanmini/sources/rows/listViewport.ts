// Finds out what of a source list is on the screen, and scrolls it. Views mark their elements with these attributes.
import { clamp } from '../../../common/clamp';
import { isCropRowKey } from '../model/sourceKeys';

export const GROUP_ID_ATTRIBUTE = 'data-islg-group-id';
/** The attribute with the key of a source. Crops do not have it. */
export const SOURCE_KEY_ATTRIBUTE = 'data-islg-source-key';
/** The attribute on the cell of a crop, which is "1". */
export const CROP_ATTRIBUTE = 'data-islg-crop';
/** The attribute on each row of the tree. */
export const TREE_ROW_ATTRIBUTE = 'data-islg-tree-row';
/** The class of each group in the list with two columns. */
export const DOUBLE_ROW_GROUP_CLASS = 'source-group-double-row__group';

/** How far beyond the edge an element still counts as visible. */
export const VISIBLE_MARGIN_PX = 48;
export const SCROLL_SYNC_MIN_INTERVAL_MS = 100;
export const SCROLL_SYNC_TRAILING_MS = 150;
export const IDLE_TIMEOUT_MS = 120;
/** How long a frame takes, where the browser does not tell of frames. */
const FRAME_MS = 16;

const groupIdOf = (element: Element | null | undefined): number => {
  const text = element?.getAttribute(GROUP_ID_ATTRIBUTE);
  return text ? Number(text) : Number.NaN;
};

const sourceKeyOf = (element: Element | null): string =>
  (element?.getAttribute(CROP_ATTRIBUTE) !== '1' && element?.getAttribute(SOURCE_KEY_ATTRIBUTE)) || '';

/** Finds the groups and sources that are on the screen, by looking at the elements. */
export function measureVisibleListKeys(
  scrollContainer: Element,
  contentRoot: Element | null | undefined,
): { groupIds: number[]; sourceKeys: string[] } {
  const view = scrollContainer.getBoundingClientRect();
  const findVisible = (selector: string) =>
    [...(contentRoot?.querySelectorAll(selector) ?? [])].filter((element) => {
      const { top, bottom } = element.getBoundingClientRect();
      return bottom >= view.top - VISIBLE_MARGIN_PX && top <= view.bottom + VISIBLE_MARGIN_PX;
    });
  const treeRow = `[${TREE_ROW_ATTRIBUTE}]`;
  const rows = findVisible(treeRow);
  const groups = [
    ...rows.map((row) => row.querySelector(`[${GROUP_ID_ATTRIBUTE}]`)),
    ...findVisible(`.${DOUBLE_ROW_GROUP_CLASS}`),
  ];
  const sources = [
    ...rows.map((row) => row.querySelector(`[${SOURCE_KEY_ATTRIBUTE}]`)),
    ...findVisible(`[${SOURCE_KEY_ATTRIBUTE}]`).filter((element) => !element.closest(treeRow)),
  ];
  return {
    groupIds: [...new Set(groups.map(groupIdOf).filter(Number.isFinite))],
    sourceKeys: [...new Set(sources.map(sourceKeyOf).filter((key) => key && !isCropRowKey(key)))],
  };
}

export interface ScrollSyncScheduler {
  /** Called for every scroll event. */
  scheduleScrollSync(): void;
  emitInitial(): void;
  /** Ends the reports. */
  dispose(): void;
}

/** Reports a scrolled list at most once in 100 ms, and once more when it has come to rest. */
export function createScrollSyncScheduler(emit: (how: { measureDom: boolean }) => void): ScrollSyncScheduler {
  let frame: number | undefined;
  let trailing: ReturnType<typeof setTimeout> | undefined;
  let lastEmitAt = Number.NEGATIVE_INFINITY;
  let isDisposed = false;

  function emitNow() {
    lastEmitAt = performance.now();
    emit({ measureDom: false });
  }

  function onFrame() {
    frame = undefined;
    if (performance.now() - lastEmitAt >= SCROLL_SYNC_MIN_INTERVAL_MS) emitNow();
    // The list may have ended in answer to the report itself.
    if (isDisposed) return;
    clearTimeout(trailing);
    trailing = setTimeout(emitNow, SCROLL_SYNC_TRAILING_MS);
  }

  return {
    scheduleScrollSync: () => {
      if (!isDisposed) frame ??= requestAnimationFrame(onFrame);
    },
    emitInitial: () => {
      if (!isDisposed) emit({ measureDom: true });
    },
    dispose: () => {
      isDisposed = true;
      if (frame !== undefined) cancelAnimationFrame(frame);
      clearTimeout(trailing);
    },
  };
}

/** Runs a task in the next animation frame. Gives the function that cancels it. */
export function runOnFrame(task: () => void): () => void {
  if (typeof requestAnimationFrame !== 'function') {
    const timer = setTimeout(task, FRAME_MS);
    return () => clearTimeout(timer);
  }
  const frame = requestAnimationFrame(() => task());
  return () => cancelAnimationFrame(frame);
}

/** Runs a task when the page has nothing else to do, and soon in any case. Gives the function that cancels it. */
export function runOnIdle(task: () => void, timeoutMs = IDLE_TIMEOUT_MS): () => void {
  if (typeof requestIdleCallback !== 'function') return runOnFrame(task);
  const idle = requestIdleCallback(() => task(), { timeout: timeoutMs });
  return () => cancelIdleCallback(idle);
}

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

/** Finds the list's body, or else the nearest element around it that has something to scroll. */
export function findScrollableAncestor(element: Element | null | undefined): HTMLElement | undefined {
  const body = element?.closest<HTMLElement>('.input-source-group-list__body');
  if (body) return body;
  for (let around = element?.parentElement; around; around = around.parentElement) {
    if (scrollsByItself(around) && around.scrollHeight > around.clientHeight) return around;
  }
  return undefined;
}

/** Finds the page's own container of several lists, which scrolls them as one. */
export const findOuterScroller = (element: Element | null | undefined): HTMLElement | undefined =>
  element?.closest<HTMLElement>('.source-list-container.video-source-list') ?? undefined;

/** Finds the element that scrolls a list. With `isOuterScroll` the list lies in a longer page of sources. */
export function findListScrollContainer(
  element: Element | null | undefined,
  container: { current: HTMLElement | null } | undefined,
  isOuterScroll = false,
): HTMLElement | undefined {
  const outer = isOuterScroll && findOuterScroller(element);
  if (outer) return outer;
  return findOwnScroller(element) ?? container?.current ?? findScrollableAncestor(element);
}

/** The scroll position within its limits. Some scrollers go beyond their end for a moment. */
export function clampScrollTop(element: HTMLElement): number {
  const top = clamp(element.scrollTop, 0, Math.max(0, element.scrollHeight - element.clientHeight));
  if (top !== element.scrollTop) element.scrollTop = top;
  return top;
}

export function restoreScrollTop(element: HTMLElement, offset: number): number {
  element.scrollTop = Math.min(offset, Math.max(0, element.scrollHeight - element.clientHeight));
  return clampScrollTop(element);
}

/** Finds the element that has the scroll position of a list in a container. */
export const treeScrollHolder = (container: HTMLElement | null | undefined): HTMLElement | undefined =>
  container ? (findListScroller(container) ?? container) : undefined;
