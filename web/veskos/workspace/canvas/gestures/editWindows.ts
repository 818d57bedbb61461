import { isEqual } from '../../../../common/isEqual';
import { toast } from '../../../../kit/toast/toast';
import type { LayerWindowEntry } from '../../../device/geometry/layerWindow';
import { toPixelRatio } from '../../../device/geometry/positionFields';
import { findLayer } from '../../../device/layerRules/layerLookup';
import { formatMessage, type MessageId } from '../../../foundation/messages/lookup';
import { refTo } from '../../../layers/actions/layerRefs';
import { sendLayerWindowChange } from '../../../layers/actions/layerWindows';
import { toFormLayer } from '../../../layers/attributes/formLayers';
import type { EditorLayer } from '../../../layers/editorTypes';
import { useEditorStore } from '../../../layers/layerEditorStore';
import { findLayerObstacle, findSceneObstacle } from '../../../layers/lookups/editLock';
import { findFixedPlace, findFixedSize } from '../../../layers/lookups/fixedLayers';
import { findScreenOfLayer, layerMayLeaveScreen } from '../../../layers/placement/placeLayers';
import type { PlacedScene } from '../view/CanvasView';
import type { HeldLayer } from './moveWindows';

export type WindowEdit = NonNullable<ReturnType<typeof editWindows>>;

const listSelectedRecords = ({ selected }: PlacedScene) =>
  selected.flatMap((layer) => findLayer(useEditorStore.getState().selectedLayerData, layer) ?? []);

/** Why the selected layers of a window cannot be moved. One fixed layer among them holds them all. */
function findMoveObstacle(scene: PlacedScene, findFixed = findFixedPlace): MessageId | undefined {
  const records = listSelectedRecords(scene);
  const findObstacle = (layer: EditorLayer) => findLayerObstacle(layer) ?? findFixed(layer);
  return records.length > 0 ? records.map(findObstacle).find(Boolean) : findSceneObstacle(scene.window);
}

export const isSelectionMovable = (scene: PlacedScene) =>
  scene.selected.length > 0 && scene.window.options.dragLayerEnabled && !findMoveObstacle(scene);

export const isSelectionResizable = (scene: PlacedScene) =>
  isSelectionMovable(scene) && !findMoveObstacle(scene, findFixedSize);

/** Begins a gesture on the selected layers of a window. When they may not move it tells why, and gives nothing. */
export function editWindows(scene: PlacedScene) {
  const records = listSelectedRecords(scene);
  if (!isSelectionMovable(scene)) {
    const id = findMoveObstacle(scene);
    if (id) toast.warning(formatMessage({ id }));
    return undefined;
  }
  const layers = records.map(toHeldLayer);
  const found = layers.map(({ sn, layerId, window }) => ({ sn, layerId, window }));
  const refs = records.map(refTo);
  let last: readonly LayerWindowEntry[] = found;

  return {
    layers,
    move(data: readonly LayerWindowEntry[]): void {
      if (isEqual(data, last)) return;
      last = data;
      sendLayerWindowChange({ data, phase: 'move', refs });
    },
    end(phase: 'stop' | 'cancel'): void {
      if (last !== found) sendLayerWindowChange({ data: phase === 'stop' ? last : found, phase, refs });
      last = found;
    },
  };
}

/**
 * Whether an edit still means what is selected. It does not once the screen has left the canvas, a layer is gone, or
 * something else has been selected.
 */
export const isSameSelection = (scene: PlacedScene | undefined, edit: WindowEdit): scene is PlacedScene =>
  scene?.selected.length === edit.layers.length && edit.layers.every((layer) => findLayer(scene.selected, layer));

function toHeldLayer(layer: EditorLayer): HeldLayer {
  const { sn, layerId, window } = layer;
  const screen = findScreenOfLayer(layer);
  const lockedRatio = screen && toFormLayer(layer, screen).lockedRatio;
  return {
    sn,
    layerId,
    window,
    canRoam: layerMayLeaveScreen(layer),
    lockedRatio: lockedRatio && toPixelRatio(lockedRatio, screen),
  };
}
