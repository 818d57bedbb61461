/** Keeps the sources that the two panes of the open group editor show. */
export class ModalViewport {
  private modalViewportLeft = new Set<string>();
  private modalViewportRight = new Set<string>();
  private modalVisibleSourceKeys = new Set<string>();

  setModalPanelViewport(side: 'left' | 'right', sourceKeys: readonly string[]): void {
    if (side === 'left') this.modalViewportLeft = new Set(sourceKeys);
    else this.modalViewportRight = new Set(sourceKeys);
    // Built anew from both panes, because a key that has left one pane may still be shown in the
    // other.
    this.modalVisibleSourceKeys = new Set([...this.modalViewportLeft, ...this.modalViewportRight]);
  }

  clearModalViewport(): void {
    // Empties the sets in place, so a set handed out by `getModalVisibleSourceKeys` before is
    // emptied too.
    for (const keys of [this.modalViewportLeft, this.modalViewportRight, this.modalVisibleSourceKeys]) keys.clear();
  }

  getModalVisibleSourceKeys(): ReadonlySet<string> {
    return this.modalVisibleSourceKeys;
  }

  collectModalTouchedSourceKeys(sourceKeys: Iterable<string>): string[] {
    if (this.modalVisibleSourceKeys.size === 0) return [];
    return [...sourceKeys].filter((key) => this.modalVisibleSourceKeys.has(key));
  }

  /** Adds those of the keys that the editor shows. */
  mergeModalTouchedSourceKeys(touched: string[], sourceKeys: Iterable<string>): string[] {
    const shown = this.collectModalTouchedSourceKeys(sourceKeys);
    // If the editor shows none of the keys, the caller gets its own array back, not a copy.
    return shown.length > 0 ? [...new Set([...touched, ...shown])] : touched;
  }
}
