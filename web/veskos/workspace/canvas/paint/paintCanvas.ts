import { isRectIntersecting } from '../../../../common/geometry/rectangles';
import type { Rectangle } from '../../../../common/geometry/shapes';
import { RegionFlag } from '../../../foundation/enums/deviceData';
import { toCssColour } from '../../../foundation/utils/cssColours';
import { getTravelWindow, type LayerTravel } from '../../../scenes/switching/transitions';
import type { DropPreview } from '../canvasHost';
import { type CanvasLayer, type CanvasLayers, isSameWindow, type ViewWindow } from '../scene/canvasScene';
import type { GestureMarks, PlacedScene } from '../view/CanvasView';
import { getHandlePoint, getSelectionFrame, HANDLES } from '../view/hitTest';
import { type Mapping, mapRect, roundEdges } from '../view/windowPlacement';
import type { Palette } from './Palette';
import { paintLayer } from './paintLayer';
import {
  BOLD_LINE,
  clip,
  dropCovered,
  fill,
  grow,
  HAIRLINE,
  isPlainVideo,
  outline,
  type Quad,
  sinkVideos,
} from './quads';

/** A picture made of quads, which is laid over the sheets before it as a whole. */
export interface Sheet {
  quads: readonly Quad[];
  alpha: number;
}

export interface CanvasPaint {
  /** The live pictures that lie below all else, and are seen through holes in the ground. */
  videos: readonly Quad[];
  /** The empty screens and the holes: plain areas below all sheets. */
  ground: readonly Quad[];
  sheets: readonly Sheet[];
}

export interface Painting {
  scenes: readonly PlacedScene[];
  visibleArea: Rectangle;
  marks: GestureMarks;
  dropPreview: DropPreview | undefined;
  getProgress(guid: string): number;
  canResize(scene: PlacedScene): boolean;
  /** Gives the rectangle that is dragged in place of the selection, in the pixels of the view. */
  findInterestFrame(scene: PlacedScene): Rectangle | undefined;
}

const HANDLE_HALF_PX = 4;
/**
 * How dark the veil over a black screen is. The layers still show through a little, so that the operator sees what will
 * come back.
 */
const BLACK_VEIL_ALPHA = 0.85;

type Painted = WeakMap<CanvasLayer | CanvasLayers, { window: ViewWindow; mapping: Mapping; quads: readonly Quad[] }>;

/**
 * The quads that were painted last for a layer, or for all layers of a window. A drag leaves most of both as they are.
 * They go with their palette, since a layer that is no longer drawn would otherwise keep a video that has ended.
 */
const paintedWith = new WeakMap<Palette, Painted>();

export function paintCanvas(painting: Painting, palette: Palette): CanvasPaint {
  const { scenes, visibleArea, marks, getProgress } = painting;
  const visible = scenes.filter(({ mapping }) => isRectIntersecting(mapping.to, visibleArea));
  const over = [
    ...visible.flatMap((scene) => paintWindowMarks(scene, palette)),
    ...scenes.flatMap((scene) => paintEditMarks(scene, painting, palette)),
    ...(marks.band ? paintArea(roundEdges(marks.band), palette.colours.selected) : []),
  ];
  const looks = visible.map((scene) => {
    const layers = moveTravellers(scene.layers, scene.travels, 'fromId', getProgress(scene.window.guid));
    return paintLook(scene, layers, palette);
  });
  const videos = looks.flatMap((quads) => quads.filter(isPlainVideo));
  const sheets = [
    ...looks.map((quads) => ({ quads: quads.filter((quad) => !isPlainVideo(quad)), alpha: 1 })),
    ...visible.flatMap((scene) => {
      if (!scene.incoming) return [];
      const alpha = getProgress(scene.window.guid);
      const layers = moveTravellers(scene.incoming, scene.travels, 'toId', alpha);
      return { quads: [...paintGround(scene), ...paintLook(scene, layers, palette)], alpha };
    }),
    { quads: over, alpha: 1 },
  ];
  const holes = videos.map(({ rect }) => fill(rect, 'transparent'));
  return { videos, ground: [...visible.flatMap(paintGround), ...holes], sheets };
}

/**
 * Paints layers that travel to air. Each lies in both looks, at the same place. So it stays fully visible while the one
 * look fades into the other, and keeps its height among the layers of each.
 */
function moveTravellers(
  layers: CanvasLayers,
  travels: readonly LayerTravel[] = [],
  side: 'fromId' | 'toId',
  progress: number,
): CanvasLayers {
  if (travels.length === 0) return layers;
  return layers.map((layer) => {
    const travel = travels.find((one) => one.sn === layer.sn && one[side] === layer.layerId);
    if (!travel) return layer;
    const window = getTravelWindow(travel, progress);
    return { ...layer, window, unmasked: mapRect({ from: layer.window, to: window }, layer.unmasked) };
  });
}

const toView = (mapping: Mapping, rect: Rectangle) => roundEdges(mapRect(mapping, rect));

/** Makes a line without a thickness one pixel thick. */
const atLeastHairline = (rect: Rectangle): Rectangle => ({
  ...rect,
  width: Math.max(rect.width, 1),
  height: Math.max(rect.height, 1),
});

const paintArea = (rect: Rectangle, colour: string, line = HAIRLINE) => [
  fill(rect, colour, 0.2),
  ...outline(rect, line, colour),
];

const paintGround = ({ window, mapping }: PlacedScene) =>
  window.outputs.map(({ layout }) => fill(toView(mapping, layout), toCssColour(window.background)));

function paintLook(scene: PlacedScene, layers: CanvasLayers, palette: Palette): readonly Quad[] {
  const { window, mapping } = scene;
  const paintLayers = () =>
    layers.flatMap((layer) =>
      paintOnce(layer, scene, palette, () => paintLayer(layer, window.outputs, mapping, palette)),
    );
  return paintOnce(layers, scene, palette, () => sinkVideos(dropCovered(paintLayers())));
}

function paintOnce(
  thing: CanvasLayer | CanvasLayers,
  { window, mapping }: PlacedScene,
  palette: Palette,
  paint: () => readonly Quad[],
): readonly Quad[] {
  const painted: Painted = paintedWith.get(palette) ?? new WeakMap();
  paintedWith.set(palette, painted);
  let known = painted.get(thing);
  if (known?.mapping !== mapping || known.window !== window) {
    known = { window, mapping, quads: paint() };
    painted.set(thing, known);
  }
  return known.quads;
}

function paintWindowMarks({ window, mapping }: PlacedScene, { colours }: Palette): Quad[] {
  const { outputs, sceneType, isActive, isBlack, isFrozen, options } = window;
  const outputMarks = outputs.flatMap(({ layout, seam, isOverResource }) => {
    const rect = toView(mapping, layout);
    return [
      ...(outputs.length > 1 ? outline(rect, HAIRLINE, 'white', 0.12) : []),
      ...(seam ? [fill(atLeastHairline(toView(mapping, seam)), 'white', 0.12)] : []),
      ...(isOverResource ? paintArea(rect, colours.error, BOLD_LINE) : []),
    ];
  });
  return [
    ...(isBlack ? [fill(mapping.to, 'black', BLACK_VEIL_ALPHA)] : []),
    ...(isFrozen ? [fill(mapping.to, colours.selected, 0.2)] : []),
    ...outputMarks,
    ...(options.showActiveBorder
      ? paintSceneFrame(mapping.to, { sceneType, isActive }, colours)
      : outline(grow(mapping.to, 3), BOLD_LINE, colours['line-strong'])),
  ];
}

/**
 * Paints the frame of a window. What is on air always has a thick one, and a line between that and the picture, which
 * may have its colour.
 */
function paintSceneFrame(
  rect: Rectangle,
  { sceneType, isActive }: Pick<ViewWindow, 'sceneType' | 'isActive'>,
  colours: Palette['colours'],
): Quad[] {
  const isProgramme = sceneType === RegionFlag.PGM;
  const thickness = isProgramme || isActive ? 4 : 2;
  return [
    ...outline(grow(rect, 1), HAIRLINE, isActive ? 'white' : 'black'),
    ...outline(
      grow(rect, 1 + thickness),
      { x: thickness, y: thickness },
      isProgramme ? colours.programme : colours.preview,
    ),
  ];
}

/** Lists the places to mark for a selected layer: those of its selected texts, or else its own window. */
function listMarkedWindows({ window, content }: CanvasLayer, textIds: readonly number[]): Rectangle[] {
  const texts = content.kind === 'texts' ? content.texts : [];
  const marked = texts.filter(({ componentId }) => textIds.includes(componentId));
  return marked.length > 0 ? marked.map((text) => text.window) : [window];
}

function paintEditMarks(scene: PlacedScene, painting: Painting, { colours }: Palette): Quad[] {
  const { marks, dropPreview, canResize, findInterestFrame } = painting;
  const { window, mapping, selected } = scene;
  const interest = findInterestFrame(scene);
  const quads = selected.flatMap((layer) =>
    listMarkedWindows(layer, scene.selectedTextIds).flatMap((rect) =>
      outline(toView(mapping, rect), BOLD_LINE, colours.selected),
    ),
  );
  if (selected.length > 1) quads.push(...outline(getSelectionFrame(scene), HAIRLINE, colours.selected));
  if (interest)
    quads.push(...outline(interest, HAIRLINE, colours.selected), ...paintHandles(interest, colours.selected));
  else if (canResize(scene)) quads.push(...paintHandles(getSelectionFrame(scene), colours.selected));

  if (marks.guides && isSameWindow(window, marks.guides)) {
    const { x, y } = marks.guides;
    const at = toView(mapping, { x: x ?? 0, y: y ?? 0, width: 0, height: 0 });
    const reach = grow(mapping.to, 8);
    if (x !== undefined) quads.push(fill({ ...reach, x: at.x, width: 1 }, colours.attention));
    if (y !== undefined) quads.push(fill({ ...reach, y: at.y, height: 1 }, colours.attention));
  }
  if (dropPreview && isSameWindow(window, dropPreview)) {
    const colour = dropPreview.isAllowed ? colours.accepted : colours.error;
    quads.push(...clip(paintArea(toView(mapping, dropPreview.window), colour, BOLD_LINE), mapping.to));
  }
  return quads;
}

const paintHandles = (frame: Rectangle, colour: string) =>
  HANDLES.flatMap((handle) => {
    const square = roundEdges(grow({ ...getHandlePoint(frame, handle), width: 0, height: 0 }, HANDLE_HALF_PX));
    return [fill(square, colour), fill(grow(square, -1), 'white')];
  });
