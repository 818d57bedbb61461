import { bottomOf, getBoundingRect, isPointInRect, rightOf } from '../../../../common/geometry/rectangles';
import type { Point, Rectangle, Size } from '../../../../common/geometry/shapes';
import { LayerTypeBit } from '../../../foundation/enums/deviceData';
import type { DropTarget } from '../canvasHost';
import type { CanvasLayer } from '../scene/canvasScene';
import type { CanvasView, PlacedScene } from './CanvasView';
import { getMappingScale, type Mapping, mapRect, roundEdges, unmapPoint } from './windowPlacement';

/** A handle, by the edges that it moves: -1 the left or upper, 1 the right or lower, 0 neither. */
export type Handle = Readonly<Point>;

/** All handles. The corners come first: on a small layer they lie over the others. */
export const HANDLES: readonly Handle[] = [
  { x: 1, y: 1 },
  { x: -1, y: 1 },
  { x: 1, y: -1 },
  { x: -1, y: -1 },
  { x: 1, y: 0 },
  { x: 0, y: 1 },
  { x: -1, y: 0 },
  { x: 0, y: -1 },
];

export const getHandlePoint = ({ x, y, width, height }: Rectangle, handle: Handle): Point => ({
  x: x + (width * (handle.x + 1)) / 2,
  y: y + (height * (handle.y + 1)) / 2,
});

export const getGroupRect = (layers: readonly { window: Rectangle }[]) =>
  getBoundingRect(layers.map(({ window }) => window));

/** Gives the frame around the selection, in the pixels of the view. */
export const getSelectionFrame = ({ mapping, selected }: PlacedScene) =>
  roundEdges(mapRect(mapping, getGroupRect(selected)));

export const isBackground = ({ type }: CanvasLayer) => type === LayerTypeBit.bkg;

const TEXT_HEADER: Size = { width: 48, height: 24 };

/**
 * Gives the place of a text layer's label, in pixels of the view. The label lies above the texts, or below those at the
 * upper edge, where it covers none of them. It drags them all.
 */
export function getTextHeader({ window, content }: CanvasLayer, mapping: Mapping): Rectangle {
  const { x, y, height } = mapRect(mapping, window);
  const [above, below] = [y - TEXT_HEADER.height, y + height];
  const top = mapping.to.y;
  const hasTexts = content.kind === 'texts' && content.texts.length > 0;
  const hasRoomBelow = below + TEXT_HEADER.height <= top + mapping.to.height;
  const place = above < top && hasTexts && hasRoomBelow ? below : Math.max(above, top);
  return { x: Math.round(x), y: Math.round(place), ...TEXT_HEADER };
}

export const isOnTextHeader = (layer: CanvasLayer, at: Point, mapping: Mapping) =>
  isPointInRect(at, mapRect({ from: mapping.to, to: mapping.from }, getTextHeader(layer, mapping)));

/**
 * Whether a layer is at this place. Between its texts, a text layer has nothing that would hide the layers behind. An
 * empty one is only its label.
 */
function isOnLayer(layer: CanvasLayer, at: Point, mapping: Mapping): boolean {
  const { window, content } = layer;
  if (content.kind !== 'texts') return isPointInRect(at, window);
  return isOnTextHeader(layer, at, mapping) || content.texts.some((text) => isPointInRect(at, text.window));
}

/**
 * Finds the front layer that the wall shows at a place, before those of a device that does not drive that place. While
 * a window fades, nothing is found, because it does not show what the layer list holds.
 */
export function findLayerAt(
  { window, layers, offBackgrounds, incoming, mapping }: PlacedScene,
  point: Point,
): CanvasLayer | undefined {
  const at = unmapPoint(mapping, point);
  const there = incoming ? [] : [...offBackgrounds, ...layers].filter((layer) => isOnLayer(layer, at, mapping));
  const isShown = (layer: CanvasLayer) =>
    window.outputs.some(({ sn, layout }) => sn === layer.sn && isPointInRect(at, layout));
  const shown = there.findLast((layer) => !isBackground(layer) && isShown(layer));
  // Each device of a screen has a background of its own.
  return shown ?? there.findLast((layer) => !isBackground(layer)) ?? there.findLast(isShown) ?? there.at(-1);
}

/**
 * Finds the handle at a place. The middle of a frame is always left for moving it, however small the frame and however
 * thick the finger.
 */
export function findHandleAt(frame: Rectangle, point: Point, reachPx: number): Handle | undefined {
  const { x, y, width, height } = frame;
  const middle = { x: x + width / 4, y: y + height / 4, width: width / 2, height: height / 2 };
  if (isPointInRect(point, middle)) return undefined;
  const distanceTo = (handle: Handle) => {
    const centre = getHandlePoint(frame, handle);
    return Math.max(Math.abs(centre.x - point.x), Math.abs(centre.y - point.y));
  };
  return HANDLES.filter((handle) => distanceTo(handle) <= reachPx).sort((a, b) => distanceTo(a) - distanceTo(b))[0];
}

export function findDropTarget(view: CanvasView, point: Point): DropTarget | undefined {
  const placed = isPointInRect(point, { x: 0, y: 0, ...view.size }) ? view.findAt(point) : undefined;
  if (!placed) return undefined;
  const { guid, sceneType, bounds } = placed.window;
  const { x, y } = unmapPoint(placed.mapping, point);
  const layer = findLayerAt(placed, point);
  return {
    guid,
    sceneType,
    // The far edges belong to the window, but what begins there would lie outside the screen.
    point: { x: Math.min(Math.round(x), rightOf(bounds) - 1), y: Math.min(Math.round(y), bottomOf(bounds) - 1) },
    layer: layer && !isBackground(layer) ? { sn: layer.sn, id: layer.layerId } : undefined,
    scale: getMappingScale(placed.mapping),
  };
}
