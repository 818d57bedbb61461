import { isLinked } from '../device/connectors/inputGroups';
import { sourceTypeOf } from '../device/sources/layerSource';
import { LayerSourceType, LINKED_SOURCE_TYPE } from '../foundation/enums/source';
import { readDeviceInterfaceList } from '../foundation/stores/readDeviceSections';
import type { NamedSource } from '../worker/protocol';

/**
 * Finds the type of the source that a key names. The keys have one type for linked inputs and their crops, and a desk may
 * leave out from which input a crop is cut. The two are numbered apart, so an input of that number counts first.
 */
export function readKeySourceType(source: NamedSource): LayerSourceType {
  const { id, type, deviceSN, parentId } = source;
  if (type !== LINKED_SOURCE_TYPE || parentId) return sourceTypeOf(source);
  const linked = readDeviceInterfaceList(deviceSN).filter(isLinked);
  const isInput = linked.some(({ interfaceId }) => interfaceId === id);
  const isCrop = linked.some(({ crops }) => crops?.some(({ cropId }) => cropId === id));
  return isCrop && !isInput ? LayerSourceType.crop : LayerSourceType.input;
}
