import { useEffect, useLayoutEffect, useState } from 'react';

/** The attribute with the key of a row, by which the row is found again. */
export const ROW_KEY_ATTRIBUTE = 'data-row-key';

/** How long the list may still settle after a change of the groups. A number of frames must pass as well. */
export const RESTORE_WINDOW_MS = 450;
export const RESTORE_FRAME_COUNT = 16;
/** How long the list stays at its top after a switch between cards and rows. */
export const DISPLAY_SWITCH_QUIET_MS = 800;

/** How far a row may be from its place without being moved. */
const IN_PLACE_PX = 1;

export interface RowAnchor {
  rowKey: string;
  /** How far the row lies below the upper edge of the view. The number is negative for a row that begins above it. */
  offset: number;
}

/** Finds the first row that reaches into the view. */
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
  /** The element around the rows. */
  root: HTMLElement | null;
  scroller: HTMLElement | null;
  /** An object or number that is another one after each change of the groups. */
  groupData: unknown;
  sourceDisplay: unknown;
  /** Scrolls to a row, even one not drawn yet, until it stands this far from the upper edge. False if it is gone. */
  scrollToRow(anchor: RowAnchor): boolean;
}

/** The events by which the operator scrolls by hand. */
const SCROLLING_BY_HAND = ['wheel', 'touchmove', 'pointerdown', 'keydown'];

class ScrollKeeper {
  list: KeptList | undefined;
  private anchor: RowAnchor | undefined;
  private scrollTop = 0;
  private restoringUntil = 0;
  private framesLeft = 0;
  private quietUntil = 0;
  private frame: number | undefined;

  private get isRestoring(): boolean {
    return this.framesLeft > 0 || performance.now() < this.restoringUntil;
  }

  /** Begins to follow the scroller. Gives the function that ends it. */
  watch(scroller: HTMLElement): () => void {
    const ending = new AbortController();
    for (const type of SCROLLING_BY_HAND) {
      scroller.addEventListener(type, this.letGo, { signal: ending.signal, passive: true });
    }
    this.frame ??= requestAnimationFrame(this.onFrame);
    return () => {
      ending.abort();
      if (this.frame !== undefined) cancelAnimationFrame(this.frame);
      this.frame = undefined;
    };
  }

  private readonly letGo = (): void => {
    this.restoringUntil = 0;
    this.framesLeft = 0;
  };

  /** Notes what is in view, when a change is known but not drawn yet. So mere scrolling costs nothing. */
  noteView(): void {
    const { root, scroller } = this.list ?? {};
    if (!root || !scroller || this.isRestoring) return;
    this.scrollTop = scroller.scrollTop;
    this.anchor = findTopRowAnchor(root, scroller);
  }

  /** Goes to the top. The virtual list would scroll back to the old place when it learns the new heights late. */
  followDisplay(): void {
    this.quietUntil = performance.now() + DISPLAY_SWITCH_QUIET_MS;
    this.anchor = undefined;
    this.scrollTop = 0;
    this.startRestoring();
  }

  followGroupData(): void {
    if (performance.now() >= this.quietUntil) this.startRestoring();
  }

  private startRestoring(): void {
    this.restoringUntil = performance.now() + RESTORE_WINDOW_MS;
    this.framesLeft = RESTORE_FRAME_COUNT;
    // The rows are exchanged after this task, so this one runs right behind it, before anything is painted.
    queueMicrotask(() => this.restore());
    this.frame ??= requestAnimationFrame(this.onFrame);
  }

  /** Brings the row back in each frame until the list has settled. */
  private readonly onFrame = (): void => {
    this.frame = undefined;
    if (!this.isRestoring) return;
    this.framesLeft = Math.max(0, this.framesLeft - 1);
    this.restore();
    this.frame = requestAnimationFrame(this.onFrame);
  };

  private restore(): void {
    const { root, scroller, scrollToRow } = this.list ?? {};
    if (!root || !scroller || !scrollToRow || !this.isRestoring) return;
    const { anchor } = this;
    const row = anchor && root.querySelector(`[${ROW_KEY_ATTRIBUTE}="${CSS.escape(anchor.rowKey)}"]`);
    if (row) {
      const missing = row.getBoundingClientRect().top - scroller.getBoundingClientRect().top - anchor.offset;
      if (Math.abs(missing) >= IN_PLACE_PX) scroller.scrollTop += missing;
    } else if (!anchor || !scrollToRow(anchor)) {
      scroller.scrollTop = this.scrollTop;
    }
  }
}

/** Keeps the rows that the operator sees in their place while groups come, go and change. */
export function useScrollKeeper(list: KeptList): void {
  const { scroller, groupData, sourceDisplay } = list;
  const [keeper] = useState(() => new ScrollKeeper());
  const [seen] = useState({ groupData, sourceDisplay });
  if (seen.groupData !== groupData) keeper.noteView();
  useLayoutEffect(() => {
    keeper.list = list;
    if (seen.sourceDisplay !== sourceDisplay) keeper.followDisplay();
    else if (seen.groupData !== groupData) keeper.followGroupData();
    Object.assign(seen, { groupData, sourceDisplay });
  });
  useEffect(() => (scroller ? keeper.watch(scroller) : undefined), [keeper, scroller]);
}
