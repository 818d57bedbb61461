import type { Point } from '../../../common/geometry/shapes';
import { DiagramSurface } from '../../workspace/wall/diagram/DiagramSurface';
import { Letters } from '../../workspace/wall/diagram/Letters';
import { Quads } from '../../workspace/wall/diagram/Quads';
import {
  clampScroll,
  followCursor,
  type GridCursor,
  type GridMeasures,
  type GridScene,
  measureGrid,
} from './gridScene';
import { AudioMatrixAxis } from './matrixChannels';
import { type GridPaint, paintCrosshair, paintGrid } from './paintGrid';

/** The viewport for the drawing kit. The grid never zooms, so the kit gets the pixels of the view. */
const WHOLE_VIEW = { x: 0, y: 0, scale: 1 };

const EMPTY: GridScene = { rows: [], columns: [], points: [], isCollapsed: false };

/** The grid as the operator looks at it. It draws when something has changed, and then only what is in view. */
export class GridView {
  scene = EMPTY;
  measures: GridMeasures = measureGrid(false, EMPTY);
  scroll: Point = { x: 0, y: 0 };
  cursor: GridCursor | undefined;

  private hasFocus = false;
  private isStale = true;
  private readonly surface: DiagramSurface;
  private readonly grid = new Quads(Letters.PLAIN);
  private readonly crosshair = new Quads(Letters.PLAIN);

  constructor(element: HTMLElement) {
    this.surface = new DiagramSurface(element, {
      name: 'audio-matrix',
      draw: () => this.draw(),
      onResize: () => this.moveTo(this.scroll),
      onNewLook: () => this.repaint(),
    });
  }

  get unavailableAtom() {
    return this.surface.unavailableAtom;
  }

  stop(): void {
    this.surface.stop();
  }

  show(scene: GridScene, measures: GridMeasures): void {
    this.cursor = this.cursor && followCursor(this.scene, scene, this.cursor);
    this.scene = scene;
    this.measures = measures;
    this.moveTo(this.scroll);
  }

  /** Shows the cursor. It follows the pointer, or the arrow keys while the grid has the focus. */
  showCursor(cursor: GridCursor | undefined, hasFocus: boolean): void {
    const { cursor: old } = this;
    if (old?.row === cursor?.row && old?.column === cursor?.column && hasFocus === this.hasFocus) return;
    this.cursor = cursor;
    this.hasFocus = hasFocus;
    this.surface.requestFrame();
  }

  /** Moves the crosspoints until this one is in view. */
  reveal({ row, column }: GridCursor): void {
    const { headers, unitPx } = this.measures;
    const reach = (at: number, scrolled: number, room: number) =>
      at < 0 ? scrolled : Math.max(Math.min(scrolled, at * unitPx), (at + 1) * unitPx - room);
    const { width, height } = this.surface.size;
    this.moveTo({
      x: reach(column, this.scroll.x, width - headers[AudioMatrixAxis.row].depthPx),
      y: reach(row, this.scroll.y, height - headers[AudioMatrixAxis.col].depthPx),
    });
  }

  /** Moves the crosspoints until this one is in the middle, with those around it. */
  centre({ row, column }: GridCursor): void {
    const { headers, unitPx } = this.measures;
    const place = (at: number, room: number) => (at + 0.5) * unitPx - room / 2;
    const { width, height } = this.surface.size;
    this.moveTo({
      x: place(column, width - headers[AudioMatrixAxis.row].depthPx),
      y: place(row, height - headers[AudioMatrixAxis.col].depthPx),
    });
  }

  readonly pan = ({ x, y }: Point): void => this.moveTo({ x: this.scroll.x - x, y: this.scroll.y - y });

  private draw(): void {
    const { scene, measures, scroll } = this;
    const { size, letters, colours } = this.surface;
    const paint: GridPaint = { scene, measures, scroll, size, letters, colours };
    if (this.isStale) paintGrid(this.grid, paint);
    this.isStale = false;
    paintCrosshair(this.crosshair, paint, this.cursor, this.hasFocus);
    this.surface.show([{ quads: this.grid }, { quads: this.crosshair }], WHOLE_VIEW);
  }

  private moveTo(scroll: Point): void {
    const { x, y } = clampScroll(this.scene, this.measures, scroll, this.surface.size);
    // The view is scrolled by whole pixels, on which alone letters are sharp.
    this.scroll = { x: Math.round(x), y: Math.round(y) };
    this.repaint();
  }

  private repaint(): void {
    this.isStale = true;
    this.surface.requestFrame();
  }
}
