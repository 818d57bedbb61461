import type { Point, Rectangle } from '../../../../common/geometry/shapes';
import { getThemeToken, type TokenName } from '../../../../kit/theme/tokens';
import { CabinetDisplayMode } from '../../../foundation/enums/cabinets';
import { formatSize } from '../../../foundation/utils/formatTiming';
import type { Letters } from './Letters';
import type { Quads } from './Quads';
import { findOverlapping, isEmptyPlace, type WallCabinet, type WallScene } from './wallScene';

export const COLOUR_NAMES = [
  ...(['canvas', 'panel', 'floating', 'button', 'field', 'line', 'line-strong', 'text', 'text-quiet'] as const),
  ...(['selected', 'attention', 'error', 'accepted'] as const),
] as const satisfies readonly TokenName[];

export type WallColours = Readonly<Record<(typeof COLOUR_NAMES)[number], string>>;

export const readWallColours = (): WallColours => getThemeToken(COLOUR_NAMES);

/** The parts of the wall that are drawn. */
export interface WallLook {
  /** The keys of the selected cabinets. */
  selection: ReadonlySet<string>;
  /** The CSS colours for the edges of cabinets, by key. */
  outlines?: ReadonlyMap<string, string>;
  showsGrid: boolean;
  showsCables: boolean;
  /** Whether black, frozen and offline cabinets are marked. */
  showsStates: boolean;
  showsNames: boolean;
  showsOverlaps: boolean;
  showsColours: boolean;
  showsSizes: boolean;
  /** What each cabinet tells below its label in place of its size and model, by key. */
  readings?: ReadonlyMap<string, string>;
  /** The port whose cabinets stand out. */
  portKey?: string;
}

export const PLAIN_LOOK: WallLook = {
  selection: new Set(),
  showsGrid: false,
  showsCables: true,
  showsStates: true,
  showsNames: true,
  showsOverlaps: false,
  showsColours: true,
  showsSizes: true,
};

/** What a sheet of quads is painted from. */
export interface WallPaint {
  scene: WallScene;
  look: WallLook;
  colours: WallColours;
  letters: Letters;
  /** The colour of the letters on cabinets, which may lie on pictures. */
  letterColour: string;
  /** Whether a cabinet belongs on the sheet. Dragged cabinets have sheets of their own. */
  isDrawn(cabinet: WallCabinet): boolean;
}

const CABLE_PX = 2;
const START_PX = 7;
const LABEL_LINE_PX = 14;
const FULL = 255;
const GROUP_TINT = 0.35;

const packed = new Map<string, number>(); // @owner page

/**
 * Packs a colour as the renderer takes it: red in the lowest byte, and every channel already multiplied by the opacity.
 */
export function packColour(css: string, alpha = 1): number {
  const key = `${css} ${alpha}`;
  const known = packed.get(key);
  if (known !== undefined) return known;
  const [red = 0, green = 0, blue = 0, own = FULL] = [1, 3, 5, 7].flatMap((at) => {
    const text = css.slice(at, at + 2);
    return text ? [Number.parseInt(text, 16)] : [];
  });
  const opacity = (own / FULL) * alpha;
  const channel = (value: number) => Math.round(value * opacity);
  const colour =
    ((Math.round(opacity * FULL) << 24) | (channel(blue) << 16) | (channel(green) << 8) | channel(red)) >>> 0;
  packed.set(key, colour);
  return colour;
}

/** The step of the grid that cabinets can snap to, in the pixels of the screen. */
export const GRID_STEP = 64;

export function paintGround(quads: Quads, { scene, look, colours }: WallPaint): void {
  for (const canvas of scene.canvases) {
    quads.addRect(canvas, packColour(colours.canvas));
    if (look.showsGrid) paintGrid(quads, canvas, packColour(colours['line-strong']));
    quads.addOutline(canvas, packColour(canvas.isOnline ? colours['line-strong'] : colours.error), 1);
  }
}

function paintGrid(quads: Quads, { x, y, width, height }: Rectangle, colour: number): void {
  for (let across = GRID_STEP; across < width; across += GRID_STEP) {
    quads.addLine({ x: x + across, y }, { x: x + across, y: y + height }, colour, 1);
  }
  for (let down = GRID_STEP; down < height; down += GRID_STEP) {
    quads.addLine({ x, y: y + down }, { x: x + width, y: y + down }, colour, 1);
  }
}

export function paintBodies(quads: Quads, { scene, look, colours, isDrawn }: WallPaint): void {
  const overlapping = look.showsOverlaps ? findOverlapping(scene) : undefined;
  const plain = packColour(colours.button);
  const selected = packColour(colours.selected);

  for (const cabinet of scene.cabinets) {
    if (!isDrawn(cabinet)) continue;
    const { key, record } = cabinet;
    const isSelected = look.selection.has(key);
    if (isEmptyPlace(cabinet)) {
      quads.addRect(cabinet, packColour(colours['text-quiet'], 0.12), 2);
      quads.addOutline(cabinet, isSelected ? selected : packColour(colours['text-quiet']), isSelected ? 2 : 1);
      continue;
    }
    const outline = look.outlines?.get(key);
    const edge = overlapping?.has(key) ? packColour(colours.attention) : outline ? packColour(outline) : undefined;
    // Plain cabinets have no edge, and the ground shows through between them: a rectangle for each edge would double
    // the work of a frame.
    const hasEdge = isSelected || edge !== undefined;
    if (hasEdge) quads.addRect(cabinet, isSelected ? selected : (edge ?? selected), 0.5);
    const tint = look.showsColours ? cabinet.groupColour : undefined;
    const isBlack = look.showsStates && record?.cabinetDisplayParam.displayMode === CabinetDisplayMode.Black;
    const inset = hasEdge ? 2.5 : 0.5;
    quads.addRect(cabinet, isBlack ? packColour('#000000') : plain, inset);
    if (tint && !isBlack) quads.addRect(cabinet, packColour(tint, GROUP_TINT), inset);
    if (isSelected) quads.addRect(cabinet, packColour(colours.selected, 0.25), inset);
    if (look.showsStates) markState(quads, cabinet, colours);
  }
}

/** Writes the port of each cabinet and its place there. */
export function paintLabels(quads: Quads, paint: WallPaint): void {
  writeLines(quads, paint, ({ portPlace }) => [portPlace]);
}

/** Writes the reading of each cabinet below its label, or else its size and model. */
export function paintDetails(quads: Quads, paint: WallPaint): void {
  const { readings, showsSizes } = paint.look;
  if (readings) {
    writeLines(quads, paint, ({ key }) => [undefined, readings.get(key)]);
  } else if (showsSizes) {
    writeLines(quads, paint, (cabinet) => [undefined, formatSize(cabinet), cabinet.record?.cabinetBaseInfo.modelName]);
  }
}

export function paintCables(quads: Quads, { scene, look, colours, isDrawn }: WallPaint): void {
  paintPieces(quads, scene, look, colours, (from, to) => isDrawn(from) && isDrawn(to));
}

/** Paints the pieces of cable for which `isDrawn` holds. A chain begins with a square. */
export function paintPieces(
  quads: Quads,
  { chains }: WallScene,
  { showsCables, portKey }: WallLook,
  colours: WallColours,
  isDrawn: (from: WallCabinet, to: WallCabinet) => boolean,
  toPlace: (cabinet: WallCabinet) => Rectangle = (cabinet) => cabinet,
): void {
  if (!showsCables) return;
  const centre = (cabinet: WallCabinet): Point => {
    const { x, y, width, height } = toPlace(cabinet);
    return { x: x + width / 2, y: y + height / 2 };
  };
  for (const chain of chains) {
    const isChosen = chain.portKey === portKey;
    const colour = packColour(isChosen ? colours.selected : colours['text-quiet'], isChosen ? 1 : 0.8);
    for (const [at, to] of chain.cabinets.entries()) {
      const from = chain.cabinets[at - 1];
      if (from && isDrawn(from, to))
        quads.addLine(centre(from), centre(to), colour, isChosen ? 2 * CABLE_PX : CABLE_PX);
      if (from || !isDrawn(to, to)) continue;
      quads.addSign(centre(to), { x: -START_PX / 2, y: -START_PX / 2, width: START_PX, height: START_PX }, colour);
    }
  }
}

export function paintAreas(quads: Quads, { scene, look, colours, letters }: WallPaint): void {
  for (const { exceeding } of scene.canvases) {
    if (exceeding) quads.addOutline(exceeding, packColour(colours.attention), 2);
  }
  if (!look.showsNames) return;
  for (const { kind, name, colour = colours.text, ...area } of scene.areas) {
    const edge = kind === 'group' ? colour : colours.accepted;
    quads.addOutline(area, packColour(edge), 2);
    const width = letters.measure(name) + 8;
    const tab = { x: 2, y: 2, width, height: LABEL_LINE_PX + 2 };
    quads.addSign(area, tab, packColour('#000000', 0.7));
    letters.write(quads, name, area, { x: 6, y: 3 }, packColour('#FFFFFF'));
  }
}

/**
 * Marks the state of a cabinet: one diagonal for a frozen one, a red cross for one that is away, and a ring for a black
 * one.
 */
function markState(quads: Quads, cabinet: WallCabinet, colours: WallColours): void {
  const { x, y, width, height, record } = cabinet;
  const [right, bottom] = [x + width, y + height];
  const mode = record?.cabinetDisplayParam.displayMode;
  if (!record) {
    const colour = packColour(colours.error);
    quads.addLine({ x, y }, { x: right, y: bottom }, colour, 2);
    quads.addLine({ x: right, y }, { x, y: bottom }, colour, 2);
  } else if (mode === CabinetDisplayMode.Frozen) {
    quads.addLine({ x: right, y }, { x, y: bottom }, packColour(colours.selected), 2);
  }
}

/** Writes lines in the upper left corner of each cabinet, below one another: the cable runs through the middle. */
function writeLines(
  quads: Quads,
  { scene, letters, letterColour, isDrawn }: WallPaint,
  listLines: (cabinet: WallCabinet) => readonly (string | undefined)[],
): void {
  const colour = packColour(letterColour);
  for (const cabinet of scene.cabinets) {
    if (isEmptyPlace(cabinet) || !isDrawn(cabinet)) continue;
    for (const [row, line] of listLines(cabinet).entries()) {
      if (line) letters.write(quads, line, cabinet, { x: 5, y: 3 + row * LABEL_LINE_PX }, colour);
    }
  }
}
