import type { Point } from '../../../../common/geometry/shapes';
import type { DragHandlers } from '../../../../kit/gestures/trackPointerDrag';
import { findLayer } from '../../../device/layerRules/layerLookup';
import { findMoveFlaw } from '../../../layers/multiviewer/windowRules';
import { dropPreviewAtom, isDraggingLayersAtom } from '../canvasHost';
import type { CanvasView, PlacedScene } from '../view/CanvasView';
import { getGroupRect, type Handle } from '../view/hitTest';
import { getSnapReach, unmapPoint } from '../view/windowPlacement';
import { editWindows, isSameSelection, type WindowEdit } from './editWindows';
import { moveWindows, type Surroundings } from './moveWindows';
import { resizeWindows } from './resizeWindows';

interface Press {
  scene: PlacedScene;
  /** The place of the press, in the pixels of the view. */
  point: Point;
  /** The handle that was pressed. Without one the layers move. */
  handle: Handle | undefined;
  toViewPoint(event: PointerEvent): Point;
}

/** Moves or resizes the selection. Shift keeps to one direction or keeps the shape, and Alt turns snapping off. */
export function dragLayers(view: CanvasView, { scene, point, handle, toViewPoint }: Press): DragHandlers {
  const { guid, sceneType } = scene.window;
  const from = unmapPoint(scene.mapping, point);
  let edit: WindowEdit | undefined;

  function end(phase: 'stop' | 'cancel'): void {
    edit?.end(phase);
    edit = undefined;
    isDraggingLayersAtom.set(false);
    dropPreviewAtom.set(undefined);
    view.mark({});
  }

  return {
    onStart() {
      const now = view.find(scene.window);
      edit = now && editWindows(now);
      isDraggingLayersAtom.set(edit !== undefined);
    },
    onMove(event) {
      if (!edit) return;
      const now = view.find(scene.window);
      if (!isSameSelection(now, edit)) return end('cancel');
      const to = unmapPoint(now.mapping, toViewPoint(event));
      const by = { x: to.x - from.x, y: to.y - from.y };
      const around = getSurroundings(now, edit, event.altKey);
      const { data, guides } = handle
        ? resizeWindows(event.shiftKey ? withLockedShapes(edit) : edit.layers, handle, by, around)
        : moveWindows(edit.layers, event.shiftKey ? alongOneAxis(by) : by, around);
      edit.move(data);
      const window = getGroupRect(data);
      dropPreviewAtom.set(findMoveFlaw(data) && { guid, sceneType, window, isAllowed: false });
      view.mark({ guides: { guid, sceneType, ...guides } });
    },
    onDrop: () => end('stop'),
    onCancel: () => end('cancel'),
  };
}

const alongOneAxis = ({ x, y }: Point): Point => (Math.abs(x) > Math.abs(y) ? { x, y: 0 } : { x: 0, y });

const withLockedShapes = ({ layers }: WindowEdit) =>
  layers.map((layer) => ({ ...layer, lockedRatio: layer.lockedRatio ?? layer.window.width / layer.window.height }));

function getSurroundings({ window, layers, mapping }: PlacedScene, edit: WindowEdit, isFree: boolean): Surroundings {
  const { bounds, outputs } = window;
  const others = layers.filter((layer) => !findLayer(edit.layers, layer));
  return {
    bounds,
    snapTargets: isFree ? [] : [bounds, ...outputs.map(({ layout }) => layout), ...others.map((layer) => layer.window)],
    snapReach: getSnapReach(mapping),
  };
}
