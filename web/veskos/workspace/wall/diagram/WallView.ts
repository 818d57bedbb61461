import { getBoundingRect, isRectIntersecting } from '../../../../common/geometry/rectangles';
import type { Point, Rectangle, Size } from '../../../../common/geometry/shapes';
import { fitViewport, type Viewport, zoomViewport } from '../../../../common/geometry/viewport';
import type { Quad } from '../../canvas/paint/quads';
import type { WallPictures, WallSheet } from './createWallRenderer';
import { DiagramSurface } from './DiagramSurface';
import { Letters } from './Letters';
import {
  type CabinetSheets,
  PLAIN_LOOK,
  packColour,
  paintAreas,
  paintCabinets,
  paintCables,
  paintGround,
  type WallLook,
} from './paintWall';
import { Quads } from './Quads';
import { buildWallScene, type WallCabinet, type WallScene } from './wallScene';

/** A mark that a page lays over the wall, in the pixels of the screen. */
export interface WallMark extends Rectangle {
  /** A CSS colour. */
  colour: string;
  /** Whether the mark is filled, and not only outlined. */
  isFilled?: boolean;
  /** The text in the mark. */
  text?: string;
}

/** A picture under the cables of the cabinets, in the pixels of the screen. */
export interface WallPicture extends Quad {}

/** What a view that shows the diagram can have it do. */
export interface WallControl {
  fitAll(): void;
  /** Fits the selection into the view. Without a selection nothing happens. */
  fitSelection(): void;
  /** Shows one pixel of the screen for each pixel of the display. */
  showOneToOne(): void;
  /** Scrolls and zooms to these cabinets, and gives those that it has found. */
  zoomTodNodes(keys: readonly string[]): string[];
  zoom(factor: number): void;
}

/** The width from which on a cabinet has a label. Below these sizes its details would only be a blur. */
const LABEL_WIDTH_PX = 42;
const LABEL_HEIGHT_PX = 22;
const DETAIL_WIDTH_PX = 92;
const DETAIL_HEIGHT_PX = 52;
/** The size from which on a cabinet has edges of their full width. */
const FULL_EDGE_PX = 16;

const EMPTY = buildWallScene({ shares: [], cabinets: new Map() });

/** The diagram as the operator looks at it. It draws when something has changed, and never otherwise. */
export class WallView implements WallControl {
  scene: WallScene = EMPTY;
  look: WallLook = PLAIN_LOOK;
  viewport: Viewport = { x: 0, y: 0, scale: 0.1 };

  private marks: readonly WallMark[] = [];
  private pictures: readonly WallPicture[] = [];
  private band: Rectangle | undefined;
  private guides: Partial<Point> = {};
  private drag: { keys: ReadonlySet<string>; by: Point } | undefined;
  private isFitted = true;
  private isStale = { still: true, dragged: true };
  private readonly surface: DiagramSurface;

  private readonly ground = this.createQuads();
  private readonly still = this.createSheets();
  private readonly dragged = this.createSheets();
  private readonly joints = this.createQuads();
  private readonly areas = this.createQuads();
  private readonly over = this.createQuads();

  constructor(element: HTMLElement) {
    this.surface = new DiagramSurface(element, {
      name: 'wall',
      draw: () => this.draw(),
      onResize: () => this.requestFrame(),
      onNewLook: () => this.repaint(),
    });
  }

  get size(): Size {
    return this.surface.size;
  }

  get unavailableAtom() {
    return this.surface.unavailableAtom;
  }

  stop(): void {
    this.surface.stop();
  }

  show(scene: WallScene, look: WallLook): void {
    if (scene === this.scene && look === this.look) return;
    this.scene = scene;
    this.look = look;
    this.repaint();
  }

  showMarks(marks: readonly WallMark[], pictures: readonly WallPicture[]): void {
    if (marks === this.marks && pictures === this.pictures) return;
    this.marks = marks;
    this.pictures = pictures;
    this.requestFrame();
  }

  showBand(band: Rectangle | undefined): void {
    this.band = band;
    this.requestFrame();
  }

  /** Draws these cabinets elsewhere until the drag ends. Only the first call of a drag has to sort them out. */
  showDrag(keys: ReadonlySet<string> | undefined, by: Point = { x: 0, y: 0 }, guides: Partial<Point> = {}): void {
    if (keys !== this.drag?.keys) this.isStale = { still: true, dragged: true };
    this.drag = keys && { keys, by };
    this.guides = guides;
    this.requestFrame();
  }

  fitAll = (): void => {
    this.isFitted = true;
    this.requestFrame();
  };

  fitSelection = (): void => {
    this.zoomTodNodes([...this.look.selection]);
  };

  showOneToOne = (): void => this.zoom(1 / this.viewport.scale);

  zoomTodNodes = (keys: readonly string[]): string[] => {
    const found = keys.flatMap((key) => this.scene.find(key) ?? []);
    if (found.length > 0) this.moveTo(fitViewport(getBoundingRect(found), this.size));
    return found.map(({ key }) => key);
  };

  zoom = (factor: number, about: Point = { x: this.size.width / 2, y: this.size.height / 2 }): void =>
    this.moveTo(zoomViewport(this.viewport, factor, about));

  pan = ({ x, y }: Point): void => {
    this.moveTo({ ...this.viewport, x: this.viewport.x + x, y: this.viewport.y + y });
  };

  private moveTo(viewport: Viewport): void {
    this.viewport = viewport;
    this.isFitted = false;
    this.requestFrame();
  }

  private repaint(): void {
    this.isStale = { still: true, dragged: true };
    this.requestFrame();
  }

  private requestFrame(): void {
    this.surface.requestFrame();
  }

  private draw(): void {
    if (this.isFitted) this.viewport = fitViewport(this.getContent(), this.size);
    this.paint();
    this.surface.show(this.listSheets(), this.viewport);
  }

  private getContent(): Rectangle {
    const { canvases } = this.scene;
    const content = getBoundingRect(canvases.flatMap((one) => (one.exceeding ? [one, one.exceeding] : [one])));
    return content.width > 0 && content.height > 0 ? content : { x: 0, y: 0, width: 1920, height: 1080 };
  }

  private paint(): void {
    const { scene, look, drag, isStale } = this;
    const { colours, letters } = this.surface;
    const isDragged = ({ key }: WallCabinet) => drag?.keys.has(key) ?? false;
    if (isStale.still) {
      paintGround(this.ground, scene, look, colours);
      paintCabinets(this.still, scene, look, colours, letters, (cabinet) => !isDragged(cabinet));
      paintAreas(this.areas, scene, look, colours, letters);
    }
    if (isStale.dragged) {
      if (drag) paintCabinets(this.dragged, scene, look, colours, letters, isDragged);
      else for (const quads of Object.values(this.dragged)) quads.clear();
    }
    this.isStale = { still: false, dragged: false };

    // While cabinets are dragged, only the cables from them to others are drawn anew with every move.
    if (drag || this.joints.count > 0) this.joints.clear();
    if (drag && look.showsCables) {
      const toPlace = (cabinet: WallCabinet) =>
        isDragged(cabinet) ? { ...cabinet, x: cabinet.x + drag.by.x, y: cabinet.y + drag.by.y } : cabinet;
      paintCables(this.joints, scene, look, colours, (from, to) => isDragged(from) !== isDragged(to), toPlace);
    }
    this.paintOver();
  }

  private paintOver(): void {
    const { over, marks, band, guides, viewport, size } = this;
    const { colours, letters } = this.surface;
    if (over.count === 0 && marks.length === 0 && !band && guides.x === undefined && guides.y === undefined) return;
    over.clear();
    for (const { colour, isFilled, text, ...rect } of marks) {
      if (isFilled) over.addRect(rect, packColour(colour, 0.4));
      over.addOutline(rect, packColour(colour), 2);
      if (text) letters.write(over, text, rect, { x: 5, y: 3 }, packColour(colours.text));
    }
    if (band) {
      over.addRect(band, packColour(colours.selected, 0.16));
      over.addOutline(band, packColour(colours.selected), 1);
    }
    const [left, top] = [-viewport.x / viewport.scale, -viewport.y / viewport.scale];
    const [right, bottom] = [left + size.width / viewport.scale, top + size.height / viewport.scale];
    const guide = packColour(colours.attention);
    if (guides.x !== undefined) over.addLine({ x: guides.x, y: top }, { x: guides.x, y: bottom }, guide, 1);
    if (guides.y !== undefined) over.addLine({ x: left, y: guides.y }, { x: right, y: guides.y }, guide, 1);
  }

  private listSheets(): (WallSheet | WallPictures)[] {
    const { scene, viewport, size, drag, still, dragged } = this;
    const { scale } = viewport;
    const one = scene.cabinets.at(-1);
    const [width, height] = one ? [one.width * scale, one.height * scale] : [0, 0];
    const shiftScale = Math.min(1, Math.min(width, height) / FULL_EDGE_PX);
    const offset = drag?.by;
    const hasLabels = width >= LABEL_WIDTH_PX && height >= LABEL_HEIGHT_PX;
    const hasDetails = width >= DETAIL_WIDTH_PX && height >= DETAIL_HEIGHT_PX;
    const view = { x: 0, y: 0, ...size };
    const pictures = this.pictures
      .map((picture) => ({
        ...picture,
        rect: {
          x: picture.rect.x * scale + viewport.x,
          y: picture.rect.y * scale + viewport.y,
          width: picture.rect.width * scale,
          height: picture.rect.height * scale,
        },
      }))
      .filter(({ rect }) => isRectIntersecting(rect, view));
    return [
      { quads: this.ground },
      { quads: still.bodies, shiftScale },
      { pictures },
      { quads: still.cables, shiftScale: Math.max(shiftScale, 0.5) },
      ...(hasLabels ? [{ quads: still.labels }] : []),
      ...(hasDetails ? [{ quads: still.details }] : []),
      ...(drag
        ? [
            { quads: dragged.bodies, shiftScale, offset },
            { quads: dragged.cables, shiftScale, offset },
            ...(hasLabels ? [{ quads: dragged.labels, offset }] : []),
            { quads: this.joints, shiftScale },
          ]
        : []),
      { quads: this.areas },
      { quads: this.over },
    ];
  }

  private createQuads(): Quads {
    return new Quads(Letters.PLAIN);
  }

  private createSheets(): CabinetSheets {
    return {
      bodies: this.createQuads(),
      cables: this.createQuads(),
      labels: this.createQuads(),
      details: this.createQuads(),
    };
  }
}
