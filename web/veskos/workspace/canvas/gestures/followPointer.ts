import { isPointInRect } from '../../../../common/geometry/rectangles';
import {
  type BandHandlers,
  followGestures,
  type GestureSurface,
  type Place,
  type Press,
} from '../../../../kit/gestures/followGestures';
import type { DragHandlers } from '../../../../kit/gestures/trackPointerDrag';
import { findLayer } from '../../../device/layerRules/layerLookup';
import { RegionFlag } from '../../../foundation/enums/deviceData';
import type { CanvasLayer } from '../scene/canvasScene';
import type { CanvasView, PlacedScene } from '../view/CanvasView';
import { findHandleAt, findLayerAt, getSelectionFrame, type Handle, isBackground } from '../view/hitTest';
import { dragLayers } from './dragLayers';
import { dragTexts } from './dragTexts';
import { isSelectionMovable, isSelectionResizable } from './editWindows';
import { dragInterestRect, findInterestRect, getInterestFrame, type InterestRect } from './interestRect';
import { activateWindow, selectInBand, selectLayers, toggleLayer } from './selectOnCanvas';

const HANDLE_REACH_PX = { mouse: 7, touch: 22 };

interface Hit {
  scene?: PlacedScene;
  interest?: InterestRect;
  handle?: Handle;
  layer?: CanvasLayer;
}

/**
 * Turns what the pointer does on the element into selections, edits, pan and zoom. The rectangles of its surface are
 * the windows, each of which has a scale of its own. Gives the function that ends it.
 */
export function followPointer(element: HTMLElement, view: CanvasView): () => void {
  function findHit({ event, point, findItem }: Place<PlacedScene>): Hit {
    const reachPx = HANDLE_REACH_PX[event.pointerType === 'touch' ? 'touch' : 'mouse'];
    for (const scene of view.read()) {
      const interest = findInterestRect(scene);
      if (!interest) continue;
      const frame = getInterestFrame(scene, interest);
      const handle = findHandleAt(frame, point, reachPx);
      if (handle || isPointInRect(point, frame)) return { scene, interest, handle };
    }
    for (const scene of view.read().filter(isSelectionResizable)) {
      const handle = findHandleAt(getSelectionFrame(scene), point, reachPx);
      if (handle) return { scene, handle };
    }
    const scene = findItem();
    return { scene, layer: scene && findLayerAt(scene, point) };
  }

  function press(place: Press<PlacedScene>): DragHandlers {
    const { event, point, locate, trackBand } = place;
    const isAdding = event.ctrlKey || event.metaKey || event.shiftKey;
    const { scene, interest, handle, layer } = findHit(place);
    if (scene && interest) return dragInterestRect(view, { scene, interest, point, handle, toViewPoint: locate });
    if (scene && handle) return dragLayers(view, { scene, point, handle, toViewPoint: locate });
    if (scene) activateWindow(scene.window);
    const band = toBand(scene, isAdding);
    if (!scene || !layer) return trackBand({ ...band, onClick: () => isAdding || selectLayers([]) });

    // A finger that pans the view must not move what is on air.
    const isOnAir = scene.window.sceneType === RegionFlag.PGM;
    const panByFinger = event.pointerType === 'touch' && isOnAir ? place.trackPan : undefined;
    const { content } = layer;
    if (content.kind === 'texts')
      return dragTexts(view, { scene, layer, texts: content.texts, point, toViewPoint: locate, panByFinger });

    const pick = () => selectLayers(isAdding ? toggleLayer(scene.selected, layer) : [layer]);
    const isSelected = findLayer(scene.selected, layer) !== undefined;
    // A drag on a background draws a band, since a background covers the screen and would leave no other place to begin
    // one.
    if (isBackground(layer) && !(isSelected && isSelectionMovable(scene))) return trackBand({ ...band, onClick: pick });
    if (panByFinger && !isSelected) return { ...panByFinger(), onClick: pick };
    if (!isSelected) pick();
    return {
      ...dragLayers(view, { scene, point, handle, toViewPoint: locate }),
      onClick: isSelected ? pick : undefined,
    };
  }

  const toBand = (scene: PlacedScene | undefined, isAdding: boolean): BandHandlers<PlacedScene> => ({
    onMove: ({ rect }) => view.mark({ band: rect }),
    onDrop(band) {
      view.mark({});
      selectInBand(view, band, scene?.window, isAdding);
    },
    onCancel: () => view.mark({}),
  });

  const surface: GestureSurface<PlacedScene> = {
    listItems: () => view.read(),
    getRect: ({ mapping }) => mapping.to,
    toContentPoint: (point) => point,
    pan: (by) => view.pan(by),
    zoom: (factor, about) => view.zoom(factor, about),
    maxNotches: 1,
    press,
    getCursor: (place) => toCursor(findHit(place)),
  };
  // The titles of the windows lie over the element, and the wheel works on them too.
  return followGestures(element, () => surface, element.parentElement ?? element);
}

function toCursor({ scene, interest, handle, layer }: Hit): string {
  if (interest && !handle) return 'move';
  if (!handle) return scene && layer && findLayer(scene.selected, layer) && isSelectionMovable(scene) ? 'move' : '';
  if (!handle.x) return 'ns-resize';
  if (!handle.y) return 'ew-resize';
  return handle.x === handle.y ? 'nwse-resize' : 'nesw-resize';
}
