import { isEqual } from '../../../../common/isEqual';
import { toast } from '../../../../kit/toast/toast';
import { isLayerRoamSupported } from '../../../device/capabilities/layerFeatures';
import { getAspectRatioValue } from '../../../device/geometry/aspectRatio';
import { findLayer } from '../../../device/layerRules/layerLookup';
import { AspectLock } from '../../../foundation/enums/layer';
import { formatMessage } from '../../../foundation/messages/lookup';
import { readDeviceXml } from '../../../foundation/stores/readDeviceSections';
import type { WindowEntry } from '../../../layers/actions/layerAction';
import { sendLayerWindowChange } from '../../../layers/actions/layerWindows';
import type { EditorLayer } from '../../../layers/editorTypes';
import { useEditorStore } from '../../../layers/layerEditorStore';
import { findLayerObstacle, findSceneObstacle, isLayerEditLocked } from '../../../layers/lookups/editLock';
import type { PlacedScene } from '../view/CanvasView';
import type { HeldLayer } from './moveWindows';

export type WindowEdit = NonNullable<ReturnType<typeof editWindows>>;

const listSelectedRecords = ({ selected }: PlacedScene) =>
  selected.flatMap((layer) => findLayer(useEditorStore.getState().selectedLayerData, layer) ?? []);

/** One fixed layer among the selected holds them all. */
export const isSelectionMovable = (scene: PlacedScene) =>
  scene.selected.length > 0 &&
  scene.window.options.dragLayerEnabled &&
  !listSelectedRecords(scene).some(isLayerEditLocked);

/** Begins a gesture on the selected layers of a window. When they may not move it tells why, and gives nothing. */
export function editWindows(scene: PlacedScene) {
  const records = listSelectedRecords(scene);
  if (!isSelectionMovable(scene)) {
    const id = records.map((layer) => findLayerObstacle(layer)).find(Boolean) ?? findSceneObstacle(scene.window);
    if (id) toast.warning(formatMessage({ id }));
    return undefined;
  }
  const layers = records.map(toHeldLayer);
  const found = layers.map(({ sn, layerId, window }) => ({ sn, layerId, window }));
  let last: readonly WindowEntry[] = found;

  return {
    layers,
    move(data: readonly WindowEntry[]): void {
      if (isEqual(data, last)) return;
      last = data;
      sendLayerWindowChange({ data, phase: 'move' });
    },
    end(phase: 'stop' | 'cancel'): void {
      if (last !== found) sendLayerWindowChange({ data: phase === 'stop' ? last : found, phase });
      last = found;
    },
  };
}

/** False once the screen has left the canvas, a layer is gone, or something else has been selected. */
export const isSameSelection = (scene: PlacedScene | undefined, edit: WindowEdit): scene is PlacedScene =>
  scene?.selected.length === edit.layers.length && edit.layers.every((layer) => findLayer(scene.selected, layer));

function toHeldLayer({ sn, layerId, window, layerIdObj, aspectRatio }: EditorLayer): HeldLayer {
  const isLocked = aspectRatio?.locked === AspectLock.lock;
  return {
    sn,
    layerId,
    window,
    canRoam: isLayerRoamSupported(readDeviceXml(sn), layerIdObj.type),
    lockedRatio: isLocked ? getAspectRatioValue(aspectRatio.aspectRatio, window.width, window.height) : undefined,
  };
}
