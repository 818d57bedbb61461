import { findLayer } from '../../device/layerRules/layerLookup';
import { DataChangeCommandTag as Tag } from '../../foundation/enums/messages';
import type { DeviceKey } from '../../foundation/types/deviceKey';
import type { EditorLayer } from '../../layers/editorTypes';
import { useEditorStore } from '../../layers/layerEditorStore';
import type { AwaitedLayer } from '../../sync/dataChangeCommands';
import type { ConsoleWorkerBridge } from '../../worker/ConsoleWorkerBridge';

let count = 0;

/**
 * Has the desk put a new layer on its keys: those that were pressed for it, or those of the layer that it replaces.
 * Otherwise it would get the first free key as soon as it is reported. Gives the layer, if it was made.
 */
export async function putOnKeys(
  bridge: ConsoleWorkerBridge,
  place: AwaitedLayer['place'],
  keys: Pick<AwaitedLayer, 'positions' | 'successorOf'>,
  make: () => Promise<DeviceKey | undefined>,
): Promise<EditorLayer | undefined> {
  const number = ++count;
  bridge.sendDataChangeCommand(Tag.awaitLayerTag, { number, place, ...keys });
  const made = await make();
  const { layerList } = useEditorStore.getState();
  const layer = made && findLayer(layerList, { sn: made.sn, layerId: made.id });
  const record = layer && { layerId: layer.layerId, general: layer.general };
  bridge.sendDataChangeCommand(Tag.layerMadeTag, { number, layer: record });
  return layer;
}
