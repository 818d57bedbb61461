import { isPointInRect, isRectIntersecting } from '../../../../common/geometry/rectangles';
import type { Point } from '../../../../common/geometry/shapes';
import type { DragHandlers } from '../../../../kit/gestures/trackPointerDrag';
import { toast } from '../../../../kit/toast/toast';
import { findLayer } from '../../../device/layerRules/layerLookup';
import { formatMessage } from '../../../foundation/messages/lookup';
import { isInTheWay } from '../../../layers/actions/isInTheWay';
import { useEditorStore } from '../../../layers/layerEditorStore';
import { findLayerObstacle } from '../../../layers/lookups/editLock';
import { listComponents } from '../../../layers/osd/listComponents';
import { holdComponents } from '../../../layers/osd/osdSetting';
import { isDraggingLayersAtom } from '../canvasHost';
import type { CanvasLayer } from '../scene/canvasScene';
import type { CanvasText } from '../scene/toCanvasTexts';
import type { CanvasView, PlacedScene } from '../view/CanvasView';
import { isOnTextHeader } from '../view/hitTest';
import { getSnapReach, unmapPoint } from '../view/windowPlacement';
import { type HeldLayer, moveWindows } from './moveWindows';
import { selectLayers } from './selectOnCanvas';

interface TextPress {
  scene: PlacedScene;
  layer: CanvasLayer;
  texts: readonly CanvasText[];
  /** The place of the press, in the pixels of the view. */
  point: Point;
  toViewPoint(event: PointerEvent): Point;
  /** Pans the view instead, if a finger has pressed. */
  panByFinger?: () => DragHandlers;
}

/**
 * Selects a text and moves it. Its layer's label moves all texts together. A finger that pans the view moves none, as they
 * are on air. It first has to select them by a tap.
 */
export function dragTexts(view: CanvasView, press: TextPress): DragHandlers {
  const { scene, layer, texts, point, toViewPoint, panByFinger } = press;
  const { guid, sceneType, bounds } = scene.window;
  const from = unmapPoint(scene.mapping, point);
  const isHeader = isOnTextHeader(layer, from, scene.mapping);
  const pressed = isHeader ? undefined : texts.findLast(({ window }) => isPointInRect(from, window));
  const moved = pressed ? [pressed] : texts;
  const held = moved.map(({ window }): HeldLayer => ({ sn: layer.sn, layerId: layer.layerId, window, canRoam: false }));
  let gesture: ReturnType<typeof holdComponents> | undefined;

  function select(): void {
    selectLayers([layer]);
    const { selectedLayerIdData, setSelectedComponentIds } = useEditorStore.getState();
    if (selectedLayerIdData.length > 0) setSelectedComponentIds(moved.map(({ componentId }) => componentId));
  }
  const { selectedComponentIds } = useEditorStore.getState();
  const areSelected =
    findLayer(scene.selected, layer) && moved.every(({ componentId }) => selectedComponentIds.includes(componentId));
  if (panByFinger && !areSelected) return { ...panByFinger(), onClick: select };
  select();

  /** Warns that texts now lie over each other and cannot be read. Those that did so before are not told. */
  function warnOfOverlap(): void {
    const record = findLayer(useEditorStore.getState().layerList, layer);
    const components = record && pressed ? listComponents(record) : [];
    const now = components.find(({ componentId }) => componentId === pressed?.componentId);
    if (!now || !pressed) return;
    const covers = components.some(
      ({ componentId, position }) =>
        componentId !== now.componentId &&
        isRectIntersecting(position, now.position) &&
        !isRectIntersecting(position, pressed.window),
    );
    if (covers) toast.warning(formatMessage({ id: 'osd-overlay-tips' }));
  }

  function end(way: 'end' | 'cancel'): void {
    if (gesture && way === 'end') warnOfOverlap();
    void gesture?.[way]();
    gesture = undefined;
    isDraggingLayersAtom.set(false);
    view.mark({});
  }

  return {
    onStart() {
      const record = findLayer(useEditorStore.getState().layerList, layer);
      if (record && !isInTheWay(findLayerObstacle(record))) gesture = holdComponents(record, pressed?.componentId);
      isDraggingLayersAtom.set(gesture !== undefined);
    },
    onMove(event) {
      const now = view.find(scene.window);
      if (!gesture || !now) return;
      const to = unmapPoint(now.mapping, toViewPoint(event));
      const around = { bounds, snapTargets: event.altKey ? [] : [bounds], snapReach: getSnapReach(now.mapping) };
      const { data, guides } = moveWindows(held, { x: to.x - from.x, y: to.y - from.y }, around);
      const [old, next] = [held[0]?.window, data[0]?.window];
      if (!old || !next) return;
      if (!gesture.move({ x: next.x - old.x, y: next.y - old.y })) return end('end');
      view.mark({ guides: { guid, sceneType, ...guides } });
    },
    onDrop: () => end('end'),
    onCancel: () => end('cancel'),
  };
}
