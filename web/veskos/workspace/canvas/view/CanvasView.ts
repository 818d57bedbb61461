import { isPointInRect } from '../../../../common/geometry/rectangles';
import type { Point, Rectangle, Size } from '../../../../common/geometry/shapes';
import { type Viewport, zoomViewport } from '../../../../common/geometry/viewport';
import { isEqual, keepIfEqual } from '../../../../common/isEqual';
import { isSameWindow, type ViewWindow, type WindowKey, type WindowScene } from '../scene/canvasScene';
import { followCanvasScene } from '../scene/followCanvasScene';
import { fitWindows, getGapBefore, type Mapping, placeWindow } from './windowPlacement';

export interface PlacedScene extends WindowScene {
  mapping: Mapping;
}

/** The marks that a gesture shows while it lasts. */
export interface GestureMarks {
  /** The band that selects layers, in the pixels of the view. */
  band?: Rectangle;
  /** The lines to which layers snap, in the device pixels of their window. */
  guides?: WindowKey & Partial<Point>;
}

/**
 * How far the screens are moved down. The titles of the upper windows need more room than is left below the lower ones,
 * most of all under a finger.
 */
const TITLE_SHIFT_PX = 8;

/** The scene as the operator looks at it: zoomed, panned, and with the marks of a gesture. It needs no document. */
export class CanvasView {
  viewport: Viewport = { x: 0, y: 0, scale: 0.1 };
  size: Size = { width: 0, height: 0 };
  marks: GestureMarks = {};
  readonly stop: () => void;

  private readonly source: ReturnType<typeof followCanvasScene>;
  private windows: readonly ViewWindow[] = [];
  private mappings: readonly Mapping[] = [];
  /** Whether the screens fill the view. They do until the operator zooms or pans. */
  private isFitted = true;
  /**
   * The size for which the screens are laid out. It stays while the operator has zoomed, so that no screen jumps
   * elsewhere.
   */
  private layoutSize: Size = this.size;

  constructor(
    private readonly onChange: () => void,
    followScene = followCanvasScene,
  ) {
    this.source = followScene(onChange);
    this.stop = this.source.stop;
  }

  read(): PlacedScene[] {
    let { windows, scene } = this.source.read(this.layoutSize);
    if (windows !== this.windows && !isEqual(windows.map(toKey), this.windows.map(toKey))) this.isFitted = true;
    if (this.isFitted && this.layoutSize !== this.size) {
      this.layoutSize = this.size;
      ({ windows, scene } = this.source.read(this.size));
    }
    this.windows = windows;
    if (this.isFitted && windows.length > 0) {
      const wholes = windows.map((window) => ({ window, part: window.bounds }));
      const { x, y, scale } = fitWindows(wholes, this.size);
      this.viewport = { x, y: y + TITLE_SHIFT_PX, scale };
    }
    const placed = scene.map((each, at) => ({
      ...each,
      mapping: keepIfEqual(this.mappings[at], placeWindow(each.window, this.viewport)),
    }));
    this.mappings = placed.map(({ mapping }) => mapping);
    return placed;
  }

  find = (key: WindowKey | undefined) => this.read().find(({ window }) => isSameWindow(window, key));

  findAt = (point: Point) => this.read().find(({ mapping }) => isPointInRect(point, mapping.to));

  resize(size: Size): void {
    this.size = size;
    this.onChange();
  }

  mark(marks: GestureMarks): void {
    this.marks = marks;
    this.onChange();
  }

  fitAll(): void {
    this.isFitted = true;
    this.onChange();
  }

  /** Fits the selection into the view. Without a selection nothing happens. */
  fitSelection(): void {
    const parts = this.read().flatMap(({ window, selected }) =>
      selected.map((layer) => ({ window, part: layer.window })),
    );
    if (parts.length > 0) this.moveTo(fitWindows(parts, this.size));
  }

  zoom(factor: number, about: Point = { x: this.size.width / 2, y: this.size.height / 2 }): void {
    const under = this.findAt(about);
    const gap = under ? getGapBefore(under.window) : { x: 0, y: 0 };
    this.moveTo(zoomViewport(this.viewport, factor, { x: about.x - gap.x, y: about.y - gap.y }));
  }

  pan(by: Point): void {
    this.read();
    const { x, y, scale } = this.viewport;
    this.moveTo({ x: x + by.x, y: y + by.y, scale });
  }

  /** Keeps zoom and pan as they are while the layout changes. Gives the function that ends this, as if it never was. */
  hold(): () => void {
    const wasFitted = this.isFitted;
    this.pan({ x: 0, y: 0 });
    return () => {
      this.isFitted = wasFitted;
      this.onChange();
    };
  }

  private moveTo(viewport: Viewport): void {
    this.viewport = viewport;
    this.isFitted = false;
    this.onChange();
  }
}

const toKey = ({ guid, sceneType }: ViewWindow) => ({ guid, sceneType });
