import { getBoundingRect, isRectIntersecting } from '../../../../common/geometry/rectangles';
import type { Point, Rectangle, Size } from '../../../../common/geometry/shapes';
import { fitViewport, type Viewport, zoomViewport } from '../../../../common/geometry/viewport';
import type { Quad } from '../../canvas/paint/quads';
import type { WallPictures, WallSheet } from './createWallRenderer';
import { DiagramSurface } from './DiagramSurface';
import { Letters } from './Letters';
import {
  PLAIN_LOOK,
  packColour,
  paintAreas,
  paintBodies,
  paintCables,
  paintDetails,
  paintGround,
  paintLabels,
  paintPieces,
  type WallLook,
  type WallPaint,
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

interface Drag {
  /** The keys of the dragged cabinets. */
  keys: ReadonlySet<string>;
  by: Point;
}

/** The width from which on a cabinet has a label. Below these sizes its details would only be a blur. */
const LABEL_WIDTH_PX = 42;
const LABEL_HEIGHT_PX = 22;
const DETAIL_WIDTH_PX = 92;
const DETAIL_HEIGHT_PX = 52;
/** The height from which on there is room for a reading, which is short, below the label. */
const READING_HEIGHT_PX = 36;
/** The darkness behind the letters on cabinets, which are white where they lie on live pictures. */
const LABEL_SHADE = 0.65;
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
  private drag: Drag | undefined;
  private isFitted = true;
  private readonly surface: DiagramSurface;

  private readonly ground = this.createQuads();
  private readonly still = this.createSheets();
  private readonly details = this.createQuads();
  private readonly dragged = this.createSheets();
  private readonly joints = this.createQuads();
  private readonly areas = this.createQuads();
  private readonly over = this.createQuads();
  /**
   * The sheets that need not be painted again. Any other is painted when it is shown: the labels of a large wall are
   * most of the work, and mostly too small to be read.
   */
  private readonly painted = new Set<Quads>();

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
    // The letters have another colour on pictures.
    if (pictures.length > 0 !== this.pictures.length > 0) this.painted.clear();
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
    if (keys !== this.drag?.keys) this.painted.clear();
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
    this.painted.clear();
    this.requestFrame();
  }

  private requestFrame(): void {
    this.surface.requestFrame();
  }

  private draw(): void {
    if (this.isFitted) this.viewport = fitViewport(this.getContent(), this.size);
    this.paintOver();
    this.surface.show(this.listSheets(), this.viewport);
  }

  private getContent(): Rectangle {
    const { canvases } = this.scene;
    const content = getBoundingRect(canvases.flatMap((one) => (one.exceeding ? [one, one.exceeding] : [one])));
    return content.width > 0 && content.height > 0 ? content : { x: 0, y: 0, width: 1920, height: 1080 };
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

  /** Gives a sheet, painted anew if something has changed since the last time. */
  private renew(quads: Quads, paintSheet: (quads: Quads, paint: WallPaint) => void, paint: WallPaint): Quads {
    if (this.painted.has(quads)) return quads;
    this.painted.add(quads);
    quads.clear();
    paintSheet(quads, paint);
    return quads;
  }

  private listSheets(): (WallSheet | WallPictures)[] {
    const { scene, look, viewport, size, drag, still } = this;
    const { colours, letters } = this.surface;
    const { scale } = viewport;
    const one = scene.cabinets.at(-1);
    const [width, height] = one ? [one.width * scale, one.height * scale] : [0, 0];
    const shiftScale = Math.min(1, Math.min(width, height) / FULL_EDGE_PX);
    const hasLabels = width >= LABEL_WIDTH_PX && height >= LABEL_HEIGHT_PX;
    const hasDetails = look.readings
      ? hasLabels && height >= READING_HEIGHT_PX
      : width >= DETAIL_WIDTH_PX && height >= DETAIL_HEIGHT_PX;
    const hasPictures = this.pictures.length > 0;
    const shade = hasPictures ? LABEL_SHADE : 0;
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
    const isDragged = ({ key }: WallCabinet) => drag?.keys.has(key) ?? false;
    const letterColour = hasPictures ? '#FFFFFF' : colours.text;
    const paint: WallPaint = { scene, look, colours, letters, letterColour, isDrawn: (cabinet) => !isDragged(cabinet) };
    return [
      { quads: this.renew(this.ground, paintGround, paint) },
      { quads: this.renew(still.bodies, paintBodies, paint), shiftScale },
      { pictures },
      { quads: this.renew(still.cables, paintCables, paint), shiftScale: Math.max(shiftScale, 0.5) },
      ...(hasLabels ? [{ quads: this.renew(still.labels, paintLabels, paint), shade }] : []),
      ...(hasDetails ? [{ quads: this.renew(this.details, paintDetails, paint), shade }] : []),
      ...(drag
        ? this.listDragged(drag, { ...paint, isDrawn: isDragged }, shiftScale, hasLabels ? shade : undefined)
        : []),
      { quads: this.renew(this.areas, paintAreas, paint) },
      { quads: this.over },
    ];
  }

  /** Without a shade, the dragged cabinets have no labels. */
  private listDragged({ by }: Drag, paint: WallPaint, shiftScale: number, shade: number | undefined): WallSheet[] {
    const { dragged, joints } = this;
    const { scene, look, colours, isDrawn } = paint;
    // Only the cables from dragged cabinets to others are painted anew with every move.
    const toPlace = (cabinet: WallCabinet) =>
      isDrawn(cabinet) ? { ...cabinet, x: cabinet.x + by.x, y: cabinet.y + by.y } : cabinet;
    joints.clear();
    paintPieces(joints, scene, look, colours, (from, to) => isDrawn(from) !== isDrawn(to), toPlace);
    return [
      { quads: this.renew(dragged.bodies, paintBodies, paint), shiftScale, offset: by },
      { quads: this.renew(dragged.cables, paintCables, paint), shiftScale, offset: by },
      ...(shade === undefined ? [] : [{ quads: this.renew(dragged.labels, paintLabels, paint), offset: by, shade }]),
      { quads: joints, shiftScale },
    ];
  }

  private createQuads(): Quads {
    return new Quads(Letters.PLAIN);
  }

  private createSheets() {
    return {
      bodies: this.createQuads(),
      cables: this.createQuads(),
      labels: this.createQuads(),
    };
  }
}
