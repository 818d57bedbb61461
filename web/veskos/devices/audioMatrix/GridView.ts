import type { Point, Size } from '../../../common/geometry/shapes';
import { themeChoice } from '../../../kit/theme/tokens';
import { createAtom } from '../../foundation/stores/atom';
import { stopAll } from '../../foundation/utils/stopAll';
import { keepRenderer } from '../../workspace/canvas/drawing/keepRenderer';
import { watchPixelRatio } from '../../workspace/canvas/drawing/watchPixelRatio';
import { Letters } from '../../workspace/wall/diagram/Letters';
import { readWallColours } from '../../workspace/wall/diagram/paintWall';
import { Quads } from '../../workspace/wall/diagram/Quads';
import { clampScroll, type GridCursor, type GridMeasures, type GridScene, measureGrid } from './gridScene';
import { type GridPaint, paintCrosshair, paintGrid } from './paintGrid';

/** It never zooms: the drawing kit gets the pixels of the view. */
const WHOLE_VIEW = { x: 0, y: 0, scale: 1 };

const EMPTY: GridScene = { rows: [], columns: [], points: [], isCollapsed: false };

/** The grid as the operator looks at it. It draws when something has changed, and then only what is in view. */
export class GridView {
  readonly unavailableAtom = createAtom('audio-matrix-unavailable', false);
  scene = EMPTY;
  measures: GridMeasures = measureGrid(false, false);
  scroll: Point = { x: 0, y: 0 };
  cursor: GridCursor | undefined;
  readonly stop: () => void;

  private size: Size = { width: 0, height: 0 };
  private hasFocus = false;
  private letters = new Letters();
  private colours = readWallColours();
  private isStale = true;
  private frame: number | undefined;
  private isStopped = false;
  private readonly grid = new Quads(Letters.PLAIN);
  private readonly crosshair = new Quads(Letters.PLAIN);

  constructor(element: HTMLElement) {
    const renderer = keepRenderer(element, {
      create: async (request) =>
        (await import('../../workspace/wall/diagram/createWallRenderer')).createWallRenderer(request),
      requestFrame: this.requestFrame,
      onUnavailable: this.unavailableAtom.set,
    });
    const observer = new ResizeObserver(() => {
      this.size = { width: element.clientWidth, height: element.clientHeight };
      this.moveTo(this.scroll);
    });
    observer.observe(element);
    const renew = () => {
      this.letters = new Letters();
      this.colours = readWallColours();
      this.repaint();
    };
    this.draw = () => {
      const kit = renderer.get();
      if (!kit || this.size.width === 0 || this.size.height === 0) return;
      const paint: GridPaint = { ...this.view, letters: this.letters, colours: this.colours };
      if (this.isStale) paintGrid(this.grid, paint);
      this.isStale = false;
      paintCrosshair(this.crosshair, paint, this.cursor, this.hasFocus);
      kit.draw([{ quads: this.grid }, { quads: this.crosshair }], this.letters, WHOLE_VIEW, this.size);
    };
    this.stop = stopAll(
      () => {
        this.isStopped = true;
        if (this.frame !== undefined) cancelAnimationFrame(this.frame);
        observer.disconnect();
      },
      renderer.stop,
      themeChoice.subscribe(renew),
      watchPixelRatio(renew),
    );
  }

  show(scene: GridScene, measures: GridMeasures): void {
    this.scene = scene;
    this.measures = measures;
    this.moveTo(this.scroll);
  }

  /** The cursor follows the pointer, or the arrow keys while the grid has the focus. */
  showCursor(cursor: GridCursor | undefined, hasFocus: boolean): void {
    const { cursor: old } = this;
    if (old?.row === cursor?.row && old?.column === cursor?.column && hasFocus === this.hasFocus) return;
    this.cursor = cursor;
    this.hasFocus = hasFocus;
    this.requestFrame();
  }

  /** Moves the crosspoints until this one is in view. */
  reveal({ row, column }: GridCursor): void {
    const { headerPx, unitPx } = this.measures;
    const reach = (at: number, scrolled: number, length: number) =>
      at < 0 ? scrolled : Math.max(Math.min(scrolled, at * unitPx), (at + 1) * unitPx - (length - headerPx));
    const { width, height } = this.size;
    this.moveTo({ x: reach(column, this.scroll.x, width), y: reach(row, this.scroll.y, height) });
  }

  readonly pan = ({ x, y }: Point): void => this.moveTo({ x: this.scroll.x - x, y: this.scroll.y - y });

  private readonly draw: () => void;

  private get view() {
    const { scene, measures, scroll, size } = this;
    return { scene, measures, scroll, size };
  }

  private moveTo(scroll: Point): void {
    const { x, y } = clampScroll(this.scene, this.measures, scroll, this.size);
    // Letters are sharp on whole pixels only.
    this.scroll = { x: Math.round(x), y: Math.round(y) };
    this.repaint();
  }

  private repaint(): void {
    this.isStale = true;
    this.requestFrame();
  }

  private readonly requestFrame = (): void => {
    if (this.isStopped) return;
    this.frame ??= requestAnimationFrame(() => {
      this.frame = undefined;
      this.draw();
    });
  };
}
