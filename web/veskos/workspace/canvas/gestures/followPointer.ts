import type { Point } from '../../../../common/geometry/shapes';
import { type DragHandlers, trackPointerDrag } from '../../../../kit/gestures/trackPointerDrag';
import { findLayer } from '../../../device/layerRules/layerLookup';
import { upright } from '../paint/quads';
import type { CanvasLayer } from '../scene/canvasScene';
import type { CanvasView, PlacedScene } from '../view/CanvasView';
import { findHandleAt, findLayerAt, getSelectionFrame, type Handle, isBackground } from '../view/hitTest';
import { dragLayers } from './dragLayers';
import { isSelectionMovable } from './editWindows';
import { followPanAndZoom } from './followPanAndZoom';
import { activateWindow, selectInBand, selectLayers, toggleLayer } from './selectOnCanvas';
import { toElementPoint } from './toElementPoint';

const HANDLE_REACH_PX = { mouse: 7, touch: 22 };

interface Hit {
  scene?: PlacedScene;
  handle?: Handle;
  layer?: CanvasLayer;
}

/** Turns what the pointer does on the element into selections, edits, pan and zoom. Gives the function that ends it. */
export function followPointer(element: HTMLElement, view: CanvasView): () => void {
  const ending = new AbortController();
  const { signal } = ending;
  const toViewPoint = (event: PointerEvent) => toElementPoint(element, event);
  const panning = followPanAndZoom(element, view, signal);
  let cancelGesture: (() => void) | undefined;

  function findHit(event: PointerEvent): Hit {
    const point = toViewPoint(event);
    const reachPx = HANDLE_REACH_PX[event.pointerType === 'touch' ? 'touch' : 'mouse'];
    for (const scene of view.read().filter(isSelectionMovable)) {
      const handle = findHandleAt(getSelectionFrame(scene), point, reachPx);
      if (handle) return { scene, handle };
    }
    const scene = view.findAt(point);
    return { scene, layer: scene && findLayerAt(scene, point) };
  }

  function press(event: PointerEvent): DragHandlers {
    const point = toViewPoint(event);
    const isAdding = event.ctrlKey || event.metaKey || event.shiftKey;
    const { scene, handle, layer } = findHit(event);
    if (scene && handle) return dragLayers(view, { scene, point, handle, toViewPoint });
    if (scene) activateWindow(scene.window);
    if (!scene || !layer) return { ...dragBand(point, scene, isAdding), onClick: () => isAdding || selectLayers([]) };

    const pick = () => selectLayers(isAdding ? toggleLayer(scene.selected, layer) : [layer]);
    const isSelected = findLayer(scene.selected, layer) !== undefined;
    // A background covers the screen, and would leave no place to begin a band.
    if (isBackground(layer) && !(isSelected && isSelectionMovable(scene))) {
      return { ...dragBand(point, scene, isAdding), onClick: pick };
    }
    if (!isSelected) pick();
    return { ...dragLayers(view, { scene, point, handle, toViewPoint }), onClick: isSelected ? pick : undefined };
  }

  function dragBand(from: Point, scene: PlacedScene | undefined, isAdding: boolean): DragHandlers {
    const getBand = (event: PointerEvent) => {
      const { x, y } = toViewPoint(event);
      return upright({ ...from, width: x - from.x, height: y - from.y });
    };
    return {
      onMove: (event) => view.mark({ band: getBand(event) }),
      onDrop(event) {
        view.mark({});
        selectInBand(view, getBand(event), scene?.window, isAdding);
      },
      onCancel: () => view.mark({}),
    };
  }

  function onPress(event: PointerEvent): void {
    if (!event.isPrimary || event.button > 1) return;
    cancelGesture?.();
    // A field that is being typed in must be done with its layer before another is selected.
    element.focus({ preventScroll: true });
    cancelGesture = trackPointerDrag(event, panning.findPan(event) ?? press(event));
  }

  function showCursor(event: PointerEvent): void {
    if (event.buttons === 0) element.style.cursor = panning.findPan(event) ? 'grab' : getCursor(findHit(event));
  }

  element.addEventListener('pointerdown', onPress, { signal });
  element.addEventListener('pointermove', showCursor, { signal });
  return () => {
    cancelGesture?.();
    ending.abort();
  };
}

function getCursor({ scene, handle, layer }: Hit): string {
  if (!handle) return scene && layer && findLayer(scene.selected, layer) && isSelectionMovable(scene) ? 'move' : '';
  if (!handle.x) return 'ns-resize';
  if (!handle.y) return 'ew-resize';
  return handle.x === handle.y ? 'nwse-resize' : 'nesw-resize';
}
