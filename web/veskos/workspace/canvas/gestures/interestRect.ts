import type { Point, Rectangle } from '../../../../common/geometry/shapes';
import type { DragHandlers } from '../../../../kit/gestures/trackPointerDrag';
import { getCutWindow } from '../../../device/layerRules/cutCompanions';
import { findLayer } from '../../../device/layerRules/layerLookup';
import { cutPlaceSetting } from '../../../layers/attributes/cutFill';
import type { EditorLayer } from '../../../layers/editorTypes';
import { useEditorStore } from '../../../layers/layerEditorStore';
import { cutInHandAtom, isDraggingLayersAtom } from '../canvasHost';
import type { CanvasView, PlacedScene } from '../view/CanvasView';
import type { Handle } from '../view/hitTest';
import { getSnapReach, mapRect, roundEdges, unmapPoint } from '../view/windowPlacement';
import { moveWindows } from './moveWindows';
import { resizeWindows } from './resizeWindows';

/** The place of a cut within its fill layer, which can be dragged while the settings of the cut are open. */
export interface InterestRect {
  cut: EditorLayer;
  /** The window of the fill layer. This and `rect` are in device pixels. */
  fill: Rectangle;
  rect: Rectangle;
}

const PER_CENT: Rectangle = { x: 0, y: 0, width: 100, height: 100 };

export function findInterestRect({ selected, incoming }: PlacedScene): InterestRect | undefined {
  const inHand = cutInHandAtom.get();
  if (!inHand || incoming) return undefined;
  const cut = findLayer(useEditorStore.getState().layerList, { sn: inHand.sn, layerId: inHand.id });
  const fill = cut && findLayer(selected, { sn: cut.sn, layerId: cut.fillId })?.window;
  if (!fill || cutPlaceSetting.findObstacle(cut)) return undefined;
  return { cut, fill, rect: getCutWindow(fill, cut.cutFill.relative) };
}

/** Gives the place of the cut in the pixels of the view. */
export const getInterestFrame = ({ mapping }: PlacedScene, { rect }: InterestRect) =>
  roundEdges(mapRect(mapping, rect));

/**
 * Gives the numbers that the hand changes. The others stay as they are: a cut cannot be smaller than a layer, so a small
 * one covers more than its numbers say.
 */
function pickChanged({ x, y, width, height }: Rectangle, handle: Handle | undefined): Partial<Rectangle> {
  if (!handle) return { x, y };
  return { ...(handle.x === 0 ? {} : { x, width }), ...(handle.y === 0 ? {} : { y, height }) };
}

interface Press {
  scene: PlacedScene;
  interest: InterestRect;
  /** The place of the press, in the pixels of the view. */
  point: Point;
  /** The handle that was pressed. Without one the cut moves. */
  handle: Handle | undefined;
  toViewPoint(event: PointerEvent): Point;
}

/** Moves or resizes the cut. It stays inside its fill layer. */
export function dragInterestRect(
  view: CanvasView,
  { scene, interest, point, handle, toViewPoint }: Press,
): DragHandlers {
  const { cut, fill, rect } = interest;
  const from = unmapPoint(scene.mapping, point);
  const held = [{ sn: cut.sn, layerId: cut.layerId, window: rect, canRoam: false }];
  let gesture: ReturnType<typeof cutPlaceSetting.begin> | undefined;

  function finish(end: 'end' | 'cancel'): void {
    void gesture?.[end]();
    gesture = undefined;
    isDraggingLayersAtom.set(false);
  }

  return {
    onStart() {
      gesture = cutPlaceSetting.begin([cut]);
      isDraggingLayersAtom.set(true);
    },
    onMove(event) {
      const { mapping } = view.find(scene.window) ?? scene;
      const to = unmapPoint(mapping, toViewPoint(event));
      const by = { x: to.x - from.x, y: to.y - from.y };
      const around = {
        bounds: fill,
        snapTargets: event.altKey ? [] : [fill],
        snapReach: getSnapReach(mapping),
      };
      const [moved] = (handle ? resizeWindows(held, handle, by, around) : moveWindows(held, by, around)).data;
      if (!moved) return;
      const changed = pickChanged(roundEdges(mapRect({ from: fill, to: PER_CENT }, moved.window)), handle);
      const isMoving = gesture?.move((cutFill) => ({ ...cutFill, relative: { ...cutFill.relative, ...changed } }));
      if (!isMoving) finish('cancel');
    },
    onDrop: () => finish('end'),
    onCancel: () => finish('cancel'),
  };
}
