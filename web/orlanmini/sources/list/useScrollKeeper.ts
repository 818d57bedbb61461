import { useEffect, useLayoutEffect, useState } from 'react';
import { restoreScrollTop } from '../rows/listViewport';

/** On the slot of each row: its key, by which a row is found again. */
export const ROW_KEY_ATTRIBUTE = 'data-row-key';

/** So long after a change of the groups the list may still settle. */
export const RESTORE_WINDOW_MS = 450;
/** So long after a switch between cards and rows the list stays at its top. */
export const DISPLAY_SWITCH_QUIET_MS = 800;

/** A row closer to its place than this is not moved. */
const IN_PLACE_PX = 1;

export interface RowAnchor {
  rowKey: string;
  /** From the upper edge of the view down to that of the row. Below 0 for a row that begins above the view. */
  offset: number;
}

/** The first row that reaches into the view. */
export function findTopRowAnchor(root: HTMLElement, scroller: HTMLElement): RowAnchor | undefined {
  const { top: viewTop } = scroller.getBoundingClientRect();
  for (const row of root.querySelectorAll(`[${ROW_KEY_ATTRIBUTE}]`)) {
    const { top, bottom } = row.getBoundingClientRect();
    if (bottom > viewTop + IN_PLACE_PX)
      return { rowKey: row.getAttribute(ROW_KEY_ATTRIBUTE) ?? '', offset: top - viewTop };
  }
  return undefined;
}

export interface KeptList {
  /** Around the rows. */
  root: HTMLElement | null;
  scroller: HTMLElement | null;
  /** Another object or number after each change of the groups. */
  groupData: unknown;
  sourceDisplay: unknown;
  /** Scrolls to a row that may not be drawn yet, so that it stands this far from the upper edge. False if it is gone. */
  scrollToRow(anchor: RowAnchor): boolean;
}

/** What the operator does to scroll by hand. */
const SCROLLING_BY_HAND = ['wheel', 'touchmove', 'pointerdown', 'keydown'];

class ScrollKeeper {
  list: KeptList | undefined;
  private anchor: RowAnchor | undefined;
  private scrollTop = 0;
  private restoringUntil = 0;
  private quietUntil = 0;
  private frame: number | undefined;

  /** Gives the function that ends it. */
  watch(scroller: HTMLElement): () => void {
    const ending = new AbortController();
    const options = { signal: ending.signal, passive: true };
    const onScroll = () => {
      // The list's own way back to the row says nothing of what the operator wants to see.
      if (performance.now() >= this.restoringUntil) this.capture();
    };
    const onHand = () => {
      this.restoringUntil = 0;
    };
    scroller.addEventListener('scroll', onScroll, options);
    for (const type of SCROLLING_BY_HAND) scroller.addEventListener(type, onHand, options);
    if (this.frame === undefined) this.onFrame();
    return () => {
      ending.abort();
      if (this.frame !== undefined) cancelAnimationFrame(this.frame);
      this.frame = undefined;
    };
  }

  private capture(): void {
    const { root, scroller } = this.list ?? {};
    if (!root || !scroller) return;
    this.scrollTop = scroller.scrollTop;
    this.anchor = findTopRowAnchor(root, scroller);
  }

  followDisplay(): void {
    this.quietUntil = performance.now() + DISPLAY_SWITCH_QUIET_MS;
    this.restoringUntil = 0;
    this.anchor = undefined;
    this.scrollTop = 0;
    if (this.list?.scroller) this.list.scroller.scrollTop = 0;
  }

  followGroupData(): void {
    if (performance.now() < this.quietUntil) return;
    this.restoringUntil = performance.now() + RESTORE_WINDOW_MS;
    // The rows are exchanged right after this, and before anything is painted.
    queueMicrotask(() => this.restore());
    this.frame ??= requestAnimationFrame(this.onFrame);
  }

  /** Brings the row back until the list has settled, and from then on follows the operator again. */
  private readonly onFrame = (): void => {
    this.frame = undefined;
    if (performance.now() < this.restoringUntil) {
      this.restore();
      this.frame = requestAnimationFrame(this.onFrame);
    } else {
      this.capture();
    }
  };

  private restore(): void {
    const { root, scroller, scrollToRow } = this.list ?? {};
    if (!root || !scroller || !scrollToRow || performance.now() >= this.restoringUntil) return;
    const { anchor } = this;
    const row = anchor && root.querySelector(`[${ROW_KEY_ATTRIBUTE}="${CSS.escape(anchor.rowKey)}"]`);
    if (row) {
      const missing = row.getBoundingClientRect().top - scroller.getBoundingClientRect().top - anchor.offset;
      if (Math.abs(missing) >= IN_PLACE_PX) scroller.scrollTop += missing;
    } else if (!anchor || !scrollToRow(anchor)) {
      restoreScrollTop(scroller, this.scrollTop);
    }
  }
}

/** Keeps the rows under the operator's eyes in their place while groups come, go and change. */
export function useScrollKeeper(list: KeptList): void {
  const { scroller, groupData, sourceDisplay } = list;
  const [keeper] = useState(() => new ScrollKeeper());
  const [seen] = useState({ groupData, sourceDisplay });
  useLayoutEffect(() => {
    keeper.list = list;
    if (seen.sourceDisplay !== sourceDisplay) keeper.followDisplay();
    else if (seen.groupData !== groupData) keeper.followGroupData();
    Object.assign(seen, { groupData, sourceDisplay });
  });
  useEffect(() => (scroller ? keeper.watch(scroller) : undefined), [keeper, scroller]);
}
