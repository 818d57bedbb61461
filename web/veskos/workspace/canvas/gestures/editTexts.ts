import { getBoundingRect } from '../../../../common/geometry/rectangles';
import { findLayer } from '../../../device/layerRules/layerLookup';
import { isInTheWay } from '../../../layers/actions/isInTheWay';
import { useEditorStore } from '../../../layers/layerEditorStore';
import { findLayerObstacle } from '../../../layers/lookups/editLock';
import { listComponents } from '../../../layers/osd/listComponents';
import { holdComponents } from '../../../layers/osd/osdSetting';
import type { PlacedScene } from '../view/CanvasView';
import type { WindowEdit } from './editWindows';

/** Says whether the selection is a layer of texts, which has no window of its own to move. */
export const isTextSelection = ({ selected: [layer] }: PlacedScene) => layer?.content.kind === 'texts';

/**
 * Begins a gesture on the selected texts of a layer, which move like a single window. If they may not move, it tells
 * why and gives nothing.
 */
export function editTexts({ selected }: PlacedScene): WindowEdit | undefined {
  const { selectedLayerData, selectedComponentIds } = useEditorStore.getState();
  const record = selected[0] && findLayer(selectedLayerData, selected[0]);
  if (!record || isInTheWay(findLayerObstacle(record))) return undefined;
  const components = listComponents(record);
  const chosen = components.filter(({ componentId }) => selectedComponentIds.includes(componentId));
  const [only] = chosen.length === 1 ? chosen : [];
  if (components.length === 0) return undefined;

  const window = getBoundingRect((only ? [only] : components).map(({ position }) => position));
  const gesture = holdComponents(record, only?.componentId);
  return {
    layers: [{ sn: record.sn, layerId: record.layerId, window, canRoam: false }],
    move([moved]) {
      if (moved) gesture.move({ x: moved.window.x - window.x, y: moved.window.y - window.y });
    },
    end(phase) {
      if (phase === 'stop') void gesture.end();
      else gesture.cancel();
    },
  };
}
