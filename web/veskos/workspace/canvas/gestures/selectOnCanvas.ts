import { isRectIntersecting } from '../../../../common/geometry/rectangles';
import type { Rectangle } from '../../../../common/geometry/shapes';
import { isEqual } from '../../../../common/isEqual';
import type { Band } from '../../../../kit/gestures/followGestures';
import { findLayer } from '../../../device/layerRules/layerLookup';
import { activateScreen } from '../../../layers/actions/activateScreen';
import { selectLayers as selectInEditor } from '../../../layers/actions/selectLayers';
import { useEditorStore } from '../../../layers/layerEditorStore';
import { MouseSelectScreenModel } from '../../../layers/mouseSelectScreen';
import { intersect } from '../paint/quads';
import type { CanvasLayer, CanvasLayers, ViewWindow } from '../scene/canvasScene';
import type { CanvasView, PlacedScene } from '../view/CanvasView';
import { isBackground } from '../view/hitTest';
import { mapRect } from '../view/windowPlacement';

export function activateWindow({ guid, sceneType, isActive }: ViewWindow): void {
  MouseSelectScreenModel.setMouseSelectScreen(guid);
  if (!isActive) activateScreen({ guid, sceneType });
}

export function selectLayers(layers: CanvasLayers): void {
  const { screenSenseLock, selectedLayerIdData } = useEditorStore.getState();
  const selectedLayerIds = screenSenseLock ? [] : layers.map(({ sn, layerId }) => ({ id: layerId, sn }));
  if (!isEqual(selectedLayerIds, selectedLayerIdData)) selectInEditor(selectedLayerIds);
}

/** Adds a layer to the selection, or takes it out. A background is selected alone. */
export function toggleLayer(selected: CanvasLayers, layer: CanvasLayer): CanvasLayers {
  if (findLayer(selected, layer)) return selected.filter((other) => !findLayer([layer], other));
  return isBackground(layer) ? [layer] : [...selected.filter((other) => !isBackground(other)), layer];
}

/**
 * Selects the layers in a band. A selection lies in one window: that in which the band began, or else that of which it
 * covers most.
 */
export function selectInBand(
  view: CanvasView,
  { rect: band, listCovered }: Band<PlacedScene>,
  beganIn: ViewWindow | undefined,
  isAdding: boolean,
): void {
  const coveredOf = (rect: Rectangle) => intersect(band, rect).width * intersect(band, rect).height;
  const scene =
    view.find(beganIn) ?? listCovered().sort((a, b) => coveredOf(b.mapping.to) - coveredOf(a.mapping.to))[0];
  if (!scene || scene.incoming) {
    if (!isAdding) selectLayers([]);
    return;
  }
  const area = intersect(band, scene.mapping.to);
  const isCaught = (layer: CanvasLayer) =>
    isRectIntersecting(area, mapRect(scene.mapping, layer.window)) || (isAdding && findLayer(scene.selected, layer));
  activateWindow(scene.window);
  selectLayers(scene.layers.filter((layer) => !isBackground(layer) && isCaught(layer)));
}

/** Selects the next layer behind or before the selected one, by a key. After the last comes the first. */
export function selectNeighbour(view: CanvasView, direction: 1 | -1): void {
  const scene = view.read().find(({ window, incoming }) => window.isActive && !incoming);
  const layers = scene?.layers ?? [];
  const at = layers.findIndex((layer) => findLayer(scene?.selected ?? [], layer));
  const next = layers.at(at < 0 ? Math.min(direction, 0) : (at + direction) % layers.length);
  if (next) selectLayers([next]);
}
