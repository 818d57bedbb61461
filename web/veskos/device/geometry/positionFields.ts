// The four number fields for the place and size of a selection. They count from the screen's corner, in physical units
// where the screen has these.
import { clamp } from '../../../common/clamp';
import { getBoundingRect } from '../../../common/geometry/rectangles';
import type { Rectangle } from '../../../common/geometry/shapes';
import { LAYER_WINDOW_BOUNDS } from '../../foundation/tables/canvasLimits';
import type { PhysicalSize } from '../../foundation/types/screenRecord';
import { clampLinkedPair } from './clampLinkedPair';
import type { LayerWindowEntry } from './layerWindow';
import { toPhysicalRect } from './physicalRect';

export type PositionField = keyof Rectangle;
type Side = 'width' | 'height';

export interface FormLayer extends LayerWindowEntry {
  mayLeaveScreen: boolean;
  /** The shortest side that the layer may have, where that differs from most layers. */
  leastSide?: number;
  /** The ratio of width to height, in the units of the fields. It is set only while the shape is locked. */
  lockedRatio?: number;
}

export interface FormScreen {
  mosaic: { window: Rectangle };
  physicalSize?: Pick<PhysicalSize, 'enable' | 'scale'>;
}

interface Range {
  min: number;
  max: number;
}

export interface AttrField extends Range {
  /** The smallest value in the selection. */
  value: number;
  /** Whether the selected layers have different values. */
  mixed: boolean;
}

const { minw, minh, maxw, maxh, maxx, maxy } = LAYER_WINDOW_BOUNDS;

const AXES = {
  width: { start: 'x', other: 'height', least: minw, most: maxw, reach: maxx / 2 },
  height: { start: 'y', other: 'width', least: minh, most: maxh, reach: maxy / 2 },
} as const;

const SIDE_OF = { x: 'width', y: 'height' } as const;

const scaleOf = ({ physicalSize }: FormScreen, side: Side) => (physicalSize?.enable && physicalSize.scale[side]) || 1;

/** Converts a ratio of width to height from the units of the fields to pixels. */
export const toPixelRatio = (ratio: number, screen: FormScreen) =>
  (ratio * scaleOf(screen, 'height')) / scaleOf(screen, 'width');

export function toShownWindow(window: Rectangle, { mosaic, physicalSize }: FormScreen): Rectangle {
  return toPhysicalRect({ ...window, x: window.x - mosaic.window.x, y: window.y - mosaic.window.y }, physicalSize);
}

/** Gives the edges between which a layer must stay, in pixels from the screen's corner. */
function getRoom({ mayLeaveScreen }: FormLayer, { mosaic: { window } }: FormScreen, side: Side): Range {
  const { start, reach } = AXES[side];
  return mayLeaveScreen ? { min: -reach - window[start], max: reach - window[start] } : { min: 0, max: window[side] };
}

/** Gives how long a layer may be, in pixels. */
function getLengthRange(layer: FormLayer, screen: FormScreen, side: Side): Range {
  const { start, least, most } = AXES[side];
  const left = getRoom(layer, screen, side).max - (layer.window[start] - screen.mosaic.window[start]);
  return { min: layer.leastSide ?? least, max: Math.min(most, left) };
}

function getSizeRange(layer: FormLayer, screen: FormScreen, side: Side): Range {
  const { min, max } = getLengthRange(layer, screen, side);
  const scale = scaleOf(screen, side);
  return { min: Math.ceil(min * scale), max: Math.floor(max * scale) };
}

export function getLayerPositionFields(layers: readonly FormLayer[], screen: FormScreen) {
  const shown = layers.map(({ window }) => toShownWindow(window, screen));
  const bounds = getBoundingRect(shown);

  function toField(field: PositionField, ranges: Range[]): AttrField {
    const values = shown.map((window) => window[field]);
    const value = Math.min(...values);
    // The range includes a value that is already beyond its limits, because a mere visit to the field must not change
    // the layer.
    return {
      value,
      min: Math.min(value, Math.max(...ranges.map(({ min }) => min))),
      max: Math.max(value, Math.min(...ranges.map(({ max }) => max))),
      mixed: field in AXES && values.some((other) => other !== value),
    };
  }
  const startRanges = (side: Side) =>
    layers.map((layer) => {
      const { min, max } = getRoom(layer, screen, side);
      const scale = scaleOf(screen, side);
      return { min: Math.ceil(min * scale), max: Math.floor(max * scale) - bounds[side] };
    });
  const sizeRanges = (side: Side) => layers.map((layer) => getSizeRange(layer, screen, side));

  return {
    x: toField('x', startRanges('width')),
    y: toField('y', startRanges('height')),
    width: toField('width', sizeRanges('width')),
    height: toField('height', sizeRanges('height')),
  };
}

/** Gives what the fields show for layers that cannot be placed: the window of the first one, and no room. */
export function getFixedWindowRange(
  [first]: readonly FormLayer[],
  screen: FormScreen,
): Record<PositionField, AttrField> {
  const window = first ? toShownWindow(first.window, screen) : { x: 0, y: 0, width: 0, height: 0 };
  const fix = (value: number): AttrField => ({ value, min: value, max: value, mixed: false });
  return { x: fix(window.x), y: fix(window.y), width: fix(window.width), height: fix(window.height) };
}

/**
 * Gives the length in pixels that is shown as this number. A physical length runs between two rounded edges, so it also
 * depends on where the layer begins.
 */
function findPixelLength(layer: FormLayer, screen: FormScreen, side: Side, shown: number): number {
  const { window } = layer;
  const { start } = AXES[side];
  const scale = scaleOf(screen, side);
  const { min, max } = getLengthRange(layer, screen, side);
  const plain = Math.round(shown / scale);
  const isExact = toShownWindow({ ...window, [side]: plain }, screen)[side] === shown;
  const end = Math.round((toShownWindow(window, screen)[start] + shown) / scale) + screen.mosaic.window[start];
  return Math.max(Math.min(isExact ? plain : end - window[start], Math.max(max, window[side])), min);
}

/**
 * Gives the layer's window after a new width or height was typed. While the shape is locked, the other side follows.
 */
export function resizeWindow(layer: FormLayer, screen: FormScreen, side: Side, value: number): Rectangle {
  const { window, lockedRatio } = layer;
  const { other } = AXES[side];
  const toPixels = (which: Side, length: number) => ({ [which]: findPixelLength(layer, screen, which, length) });
  if (!lockedRatio) return { ...window, ...toPixels(side, value) };
  const factor = side === 'width' ? 1 / lockedRatio : lockedRatio;
  const { valueOne, valueTwo } = clampLinkedPair(value, getSizeRange(layer, screen, other), factor);
  return { ...window, ...toPixels(side, valueOne), ...toPixels(other, valueTwo) };
}

/**
 * Gives by how many pixels all layers move, so that the first of them is shown at this number. Rounding brings none of
 * them beyond its limits.
 */
function getPixelStep(layers: readonly FormLayer[], screen: FormScreen, field: 'x' | 'y', value: number): number {
  if (getLayerPositionFields(layers, screen)[field].value === value) return 0;
  const side = SIDE_OF[field];
  const corner = screen.mosaic.window[field];
  const first = Math.min(...layers.map(({ window }) => window[field]));
  return layers.reduce(
    (step, layer) => {
      const { min, max } = getRoom(layer, screen, side);
      const at = layer.window[field] - corner;
      return clamp(step, Math.min(min - at, 0), Math.max(max - layer.window[side] - at, 0));
    },
    Math.round(value / scaleOf(screen, side)) + corner - first,
  );
}

/**
 * Gives the new windows after a value was typed. A new x or y moves all layers by the same distance. Values that were
 * not typed are not converted, so that rounding cannot shift them.
 */
export function buildLayerWindowChange(
  layers: readonly FormLayer[],
  screen: FormScreen,
  field: PositionField,
  value: number,
): LayerWindowEntry[] {
  const step = field === 'x' || field === 'y' ? getPixelStep(layers, screen, field, value) : 0;
  return layers.map((layer) => {
    const { layerId, sn, window } = layer;
    if (field === 'x' || field === 'y') return { layerId, sn, window: { ...window, [field]: window[field] + step } };
    const isKept = toShownWindow(window, screen)[field] === value;
    return { layerId, sn, window: isKept ? window : resizeWindow(layer, screen, field, value) };
  });
}
