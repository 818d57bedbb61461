import type { Point } from '../../../common/geometry/shapes';
import { WatchableData } from './WatchableData';

export interface DragThumbData<Source> {
  allowedDragThumb: HTMLImageElement;
  unallowedDragThumb: HTMLImageElement;
  dragSource?: { source: Source; targetIndex?: number };
  /** The elements on which sources can be dropped. Each has its `idx` among its data attributes. */
  layoutNodes: readonly HTMLElement[];
  /** The place in the list of the element under the finger, or -1 for none. */
  targetIndex: number;
}

const ORIGIN: Point = { x: 0, y: 0 };
const EMPTY_IMAGE = 'data:image/gif;base64,R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7';

/** Draws the picture of a drag by touch, which no browser does, and finds the target under the finger. */
export class DragThumbManager<Source = unknown> extends WatchableData<DragThumbData<Source>> {
  /** An empty picture for browsers that would draw one of their own. It has to be in the page for that. */
  readonly emptyDragThumb = new Image(1, 1);
  private prevPos = ORIGIN;

  constructor(initial: DragThumbData<Source>) {
    super(initial);
    this.emptyDragThumb.src = EMPTY_IMAGE;
    this.emptyDragThumb.alt = '';
    this.emptyDragThumb.style.cssText = 'position: fixed; top: 0; left: 0; pointer-events: none';
    document.body.append(this.emptyDragThumb);
  }

  dragStart(source: Source, targetIndex?: number): void {
    this.set('dragSource', typeof targetIndex === 'number' ? { source, targetIndex } : { source });
    // The last drag may have ended over a target, which is forgotten here.
    if (this.get('targetIndex') !== -1) this.set('targetIndex', -1);
    this.mountDragThumb();
  }

  dragEnd(): void {
    this.unmountDragThumb();
  }

  mountDragThumb(): void {
    this.prevPos = ORIGIN;
    for (const tile of this.tiles) {
      hide(tile);
      document.body.append(tile);
    }
  }

  unmountDragThumb(): void {
    for (const tile of this.tiles) tile.remove();
  }

  swapDragThumb(allowed = false, position = ORIGIN): void {
    const { x, y } = position;
    if (x === this.prevPos.x && y === this.prevPos.y) return;
    this.prevPos = { x, y };
    const [wanted, other] = allowed ? this.tiles : this.tiles.toReversed();
    if (other) hide(other);
    if (!wanted || (x === 0 && y === 0)) return;
    Object.assign(wanted.style, {
      position: 'fixed',
      display: 'block',
      zIndex: '9999',
      left: `${x}px`,
      top: `${y}px`,
      // The tile takes no events, because what lies under the finger has to be found through it.
      pointerEvents: 'none',
    });
  }

  touchMove({ x, y }: Point): void {
    // The target is searched upwards, because the picture that it may hold is what lies under the finger.
    const idx = document.elementFromPoint(x, y)?.closest<HTMLElement>('[data-idx]')?.dataset.idx;
    const found = idx === undefined ? -1 : this.get('layoutNodes').findIndex(({ dataset }) => dataset.idx === idx);
    this.swapDragThumb(found !== -1, { x, y });
    if (found === -1 || found !== this.get('targetIndex')) this.set('targetIndex', found);
  }

  private get tiles(): readonly HTMLImageElement[] {
    return [this.get('allowedDragThumb'), this.get('unallowedDragThumb')];
  }
}

function hide({ style }: HTMLElement): void {
  Object.assign(style, { display: 'none', zIndex: '-1' });
}
