import { isRectContained, upright } from '../../../../common/geometry/rectangles';
import type { Point, Rectangle, Size } from '../../../../common/geometry/shapes';
import { toWindowStyle } from '../../../device/geometry/layerStyles';
import { getCutWindow } from '../../../device/layerRules/cutCompanions';
import { isPictureSourceType } from '../../../device/sources/sourceKinds';
import { getBorderShape } from '../../../foundation/tables/borderShapes';
import type { LayerBorder, LayerShadow } from '../../../foundation/types/layer';
import { toCssColour } from '../../../foundation/utils/cssColours';
import type { CanvasLayer, CanvasOutput, LayerLabel, ScreenLook } from '../scene/canvasScene';
import { type ColourMatrix, chain } from '../scene/colourMatrix';
import { getTextHeader } from '../view/hitTest';
import { getMappingScale, type Mapping, mapRect, roundEdges } from '../view/windowPlacement';
import { paintUmdTitles } from './MvrUmdOverlay';
import type { Palette } from './Palette';
import { outlineTexts, paintTexts } from './paintTexts';
import {
  clip,
  dropCovered,
  fill,
  grow,
  HAIRLINE,
  intersect,
  type Matte,
  outline,
  paintHatch,
  type Quad,
  showPicture,
  WHOLE,
  withParts,
} from './quads';

/** The colour behind the picture of a screen that is a source, and in place of a picture without a signal. */
const EMPTY_PICTURE = '#101010';
const SOFT_EDGE_STEPS = 6;
const MAX_COLLAGE_SIDE_PX = 1920;
const LABEL_INSET_PX = 3;
const UNSHOWN_ALPHA = 0.25;
const FROZEN_VEIL_ALPHA = 0.25;

/** The layer as its window shows it: its picture, and over it the outline and label that only the operator sees. */
export function paintLayer(
  layer: CanvasLayer,
  outputs: readonly CanvasOutput[],
  mapping: Mapping,
  palette: Palette,
): Quad[] {
  const rect = roundEdges(mapRect(mapping, layer.window));
  const label = { ...layer.label, ...findFault(layer, palette) };
  const quads = [
    ...keepToOwnOutputs(paintPicture(layer, mapping, palette), layer, outputs, mapping),
    ...(layer.label.isFrozen ? [fill(rect, palette.colours.selected, FROZEN_VEIL_ALPHA)] : []),
    ...paintOutline(layer.content, label, rect, mapping, palette),
    ...(layer.umd ? paintUmdTitles(layer.umd, intersect(rect, mapping.to), palette) : []),
    ...paintLabel(label, intersect(getLabelRoom(layer, rect, mapping), mapping.to), palette),
  ];
  return clip(quads, mapping.to);
}

function getLabelRoom(layer: CanvasLayer, rect: Rectangle, mapping: Mapping): Rectangle {
  if (layer.content.kind !== 'texts') return rect;
  return { ...getTextHeader(layer, mapping), width: mapping.to.width };
}

/** Finds what is wrong with the picture of a layer's source. One without a signal has a mark of its own. */
function findFault({ sn, content, label }: CanvasLayer, palette: Palette): Partial<LayerLabel> {
  if (content.kind !== 'source' || label.isLost) return {};
  const { isMissing, obstacle } = palette.findSourcePicture(sn, content.source);
  return { isPictureMissing: isMissing, pictureObstacle: obstacle };
}

function paintOutline(
  content: CanvasLayer['content'],
  label: LayerLabel,
  rect: Rectangle,
  mapping: Mapping,
  palette: Palette,
): Quad[] {
  if (content.kind === 'texts' && content.texts.length > 0) return outlineTexts(content.texts, mapping, palette);
  return label.name === undefined || label.isLost || label.isPictureMissing
    ? outline(rect, HAIRLINE, palette.colours.attention)
    : outline(rect, HAIRLINE, 'white', 0.35);
}

/**
 * Draws faintly what the wall does not show of a layer: on a screen of several devices, it reaches only the outputs of
 * its own.
 */
function keepToOwnOutputs(
  quads: Quad[],
  layer: CanvasLayer,
  outputs: readonly CanvasOutput[],
  mapping: Mapping,
): Quad[] {
  const own = outputs.filter(({ sn }) => sn === layer.sn).map(({ layout }) => layout);
  // Texts may lie anywhere on the screen, whatever window their layer has.
  const places = layer.content.kind === 'texts' ? layer.content.texts.map(({ window }) => window) : [layer.window];
  const isOn = (layout: Rectangle) => places.every((place) => isRectContained(place, layout));
  if (own.length === outputs.length || own.some(isOn)) return quads;
  return [...fade(quads, UNSHOWN_ALPHA), ...own.flatMap((layout) => clip(quads, roundEdges(mapRect(mapping, layout))))];
}

const fade = (quads: Quad[], alpha: number) => quads.map((quad) => ({ ...quad, alpha: quad.alpha * alpha }));

/** Paints what the wall shows of a layer. */
function paintPicture(layer: CanvasLayer, mapping: Mapping, palette: Palette): Quad[] {
  const { window, unmasked, content, border, shadow, opacity } = layer;
  if (content.kind === 'none') return [];
  if (content.kind === 'texts') return fade(paintTexts(content.texts, mapping, palette), opacity);
  const visible = roundEdges(mapRect(mapping, unmasked));
  const scale = getMappingScale(mapping);
  const quads = [
    ...(shadow ? paintShadow(shadow, visible, scale) : []),
    ...clip(paintContent(layer, roundEdges(mapRect(mapping, window)), palette), visible),
    ...(border ? paintBorder(border, visible, scale) : []),
  ];
  return opacity < 1 ? fade(quads, opacity) : quads;
}

function paintContent(layer: CanvasLayer, rect: Rectangle, palette: Palette): Quad[] {
  const { sn, content, part, label } = layer;
  if (content.kind === 'colour') return [grade(fill(rect, toCssColour(content.colour)), layer, palette)];
  const background = { ...fill(rect, EMPTY_PICTURE), isSolid: true };
  if (label.isLost) return [background];
  if (content.kind === 'source') {
    const source = palette.findSourcePicture(sn, content.source);
    if (source.isStandIn) return paintHatch(rect, source.picture);
    const shown = mapRect({ from: WHOLE, to: source.part }, part);
    const picture = grade(showPicture(rect, source.picture, shown), layer, palette);
    return layer.isOpaque ? [{ ...fill(rect, 'black'), isSolid: true }, picture] : [picture];
  }
  if ((content.kind !== 'screen' && content.kind !== 'live') || !content.look) return [background];

  const { look } = content;
  const paintScreen = (area: Rectangle) => [
    { ...background, rect: area },
    ...paintInnerLayers(look, part, area, palette),
  ];
  if (layer.key || layer.cut) {
    const size = limitSize(rect);
    const area = { x: 0, y: 0, ...size };
    const collage = { ...size, quads: dropCovered(clip(paintScreen(area), area)) };
    return [grade(showPicture(rect, collage), layer, palette)];
  }
  const quads = paintScreen(rect);
  return layer.colours ? quads.map((quad) => adjust(quad, layer.colours)) : quads;
}

/** Paints the layers of a screen inside a layer, of which `part` fills the area. */
function paintInnerLayers(
  { bounds, layers }: ScreenLook,
  part: Rectangle,
  area: Rectangle,
  palette: Palette,
): readonly Quad[] {
  const shown = mapRect({ from: WHOLE, to: bounds }, upright(part));
  const quads = layers.flatMap((each) => paintPicture(each, { from: shown, to: area }, palette));
  return quads.map((quad) => mirror(quad, area, part.width < 0, part.height < 0));
}

/** Limits the size of a collage. A layer may be far larger than the view that is zoomed in on it. */
function limitSize({ width, height }: Size): Size {
  const scale = Math.min(MAX_COLLAGE_SIDE_PX / Math.max(width, height), 1);
  return { width: Math.max(Math.round(width * scale), 1), height: Math.max(Math.round(height * scale), 1) };
}

/** Adds the adjustments of a screen inside a layer, which come after those of its own layers. */
const adjust = (quad: Quad, colours: ColourMatrix | undefined): Quad => ({
  ...quad,
  grading: { ...quad.grading, colours: colours && chain(quad.grading?.colours, colours) },
});

/** Gives a quad the colours, the key and the cut of its layer. A cut without its picture cuts nothing. */
function grade(quad: Quad, layer: CanvasLayer, palette: Palette): Quad {
  const { colours, key } = layer;
  const matte = findMatte(layer, palette);
  // A picture from the gallery may be transparent in places.
  const isFromGallery = layer.content.kind === 'source' && isPictureSourceType(layer.content.source.sourceType);
  const isSolid = !key && !matte && !isFromGallery;
  return { ...quad, grading: colours || key || matte ? { colours, key, matte } : undefined, isSolid };
}

function findMatte({ sn, cut, window }: CanvasLayer, palette: Palette): Matte | undefined {
  const found = cut && palette.findSourcePicture(sn, cut.source);
  if (!found || found.isStandIn) return undefined;
  const { picture, part } = found;
  const { curve, isInverse, relative } = cut;
  return {
    picture,
    curve,
    isInverse,
    frame: mapRect({ from: WHOLE, to: part }, cut.part),
    part: mapRect({ from: getCutWindow(window, relative), to: WHOLE }, window),
  };
}

function mirror(quad: Quad, within: Rectangle, isAcross: boolean, isDown: boolean): Quad {
  const to = { x: Number(isAcross), y: Number(isDown), width: isAcross ? -1 : 1, height: isDown ? -1 : 1 };
  const reversed = (rect: Rectangle) => mapRect({ from: WHOLE, to: rect }, to);
  const rect = upright(mapRect({ from: within, to: reversed(within) }, quad.rect));
  return withParts({ ...quad, rect }, reversed);
}

function paintShadow(shadow: LayerShadow, layer: Rectangle, scale: Point): Quad[] {
  const { color, opacity, feather, ...window } = toWindowStyle(shadow);
  const rect = roundEdges(mapRect({ from: { x: 0, y: 0, width: 100, height: 100 }, to: layer }, window));
  const reach = { x: feather * scale.x, y: feather * scale.y };
  const alpha = opacity / 100;
  return [fill(rect, color, alpha), ...paintSoftEdge(rect, reach, 1, color, alpha)];
}

function paintBorder({ type, color, size }: LayerBorder, layer: Rectangle, scale: Point): Quad[] {
  const { outside, inside, isSoft } = getBorderShape(type);
  // A border is at least one pixel wide, so that it stays visible at any zoom.
  const toPixels = (width: number) => (width > 0 ? Math.max(Math.round(width), 1) : 0);
  const width = { x: toPixels(size.hWidth * scale.x), y: toPixels(size.vWidth * scale.y) };
  const colour = toCssColour(color);
  if (!isSoft) return outline(grow(layer, width.x * outside, width.y * outside), width, colour);
  const share = (part: number) => ({ x: width.x * part, y: width.y * part });
  return [...paintSoftEdge(layer, share(outside), 1, colour, 1), ...paintSoftEdge(layer, share(inside), -1, colour, 1)];
}

/** Paints a soft edge as rings that grow fainter away from the rectangle's edge: outwards for 1, inwards for -1. */
function paintSoftEdge(rect: Rectangle, width: Point, direction: 1 | -1, colour: string, alpha: number): Quad[] {
  const steps = Math.min(Math.ceil(Math.max(width.x, width.y)), SOFT_EDGE_STEPS);
  const ring = { x: width.x / steps, y: width.y / steps };
  return Array.from({ length: steps }, (_, step) => {
    const reach = direction > 0 ? step + 1 : -step;
    return outline(grow(rect, ring.x * reach, ring.y * reach), ring, colour, alpha * (1 - (step + 0.5) / steps));
  }).flat();
}

/** A label without the marks that matter less than a fault. */
const UNMARKED = { isBackup: false, isThreeD: false, hasKeyFrames: false, pictureObstacle: undefined };

/**
 * Paints the label of a layer. One too narrow for its name shows the beginning of it, then its number and marks, then
 * its number alone, and a tiny one nothing.
 */
function paintLabel(label: LayerLabel, visible: Rectangle, palette: Palette): Quad[] {
  const nameless = { ...label, name: '' };
  // Where there is no room for both, the number gives way to the fault.
  const faults = label.isLost || label.isPictureMissing ? [{ ...nameless, ...UNMARKED, serial: '' }] : [];
  for (const tried of [
    label,
    { ...label, pictureObstacle: undefined },
    { ...label, pictureObstacle: undefined, isNameShort: true },
    nameless,
    ...faults,
    { ...nameless, ...UNMARKED, isLost: false, isPictureMissing: false },
  ]) {
    const { picture, size } = palette.getLabelPicture(tried);
    if (size.width + LABEL_INSET_PX > visible.width || size.height + LABEL_INSET_PX > visible.height) continue;
    return [showPicture({ x: visible.x + LABEL_INSET_PX, y: visible.y + LABEL_INSET_PX, ...size }, picture)];
  }
  return [];
}
