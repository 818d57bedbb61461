// Finds out more of a source than the key of a desk says.
import { isLinked } from '../../device/connectors/inputGroups';
import { LINKED_SOURCE_TYPE } from '../../foundation/enums/source';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { BizDataModel } from '../businessModel';
import type { NamedSource } from '../protocol';

/** Finds the source as the keys show it. */
export const findKeyInput = (model: BizDataModel, { id, type, deviceSN }: NamedSource) =>
  model
    .getDataChangeMgt()
    ?.state.inputs.find((input) => input.id === id && input.type === type && input.deviceSn === deviceSN);

/** Finds the input from which a crop is cut. A desk may leave it out. */
export const findParentInput = (model: BizDataModel, source: NamedSource) =>
  source.parentId ?? findKeyInput(model, source)?.parentId ?? findInputOfLinkedCrop(model, source);

/**
 * Finds the input of a crop that came with a linked input. A small console may have a key for it while the large desk
 * shows other sources. Crops and inputs are numbered apart, so a linked input of that number counts first.
 */
function findInputOfLinkedCrop(model: BizDataModel, { id, type, deviceSN }: NamedSource): number | undefined {
  if (type !== LINKED_SOURCE_TYPE) return undefined;
  const interfaces = model.deviceManager.getDeviceStoreByKey(deviceSN, DeviceStoreKey.interfaceList) ?? [];
  const linked = interfaces.filter(isLinked);
  if (linked.some(({ interfaceId }) => interfaceId === id)) return undefined;
  return linked.find(({ crops }) => crops.some(({ cropId }) => cropId === id))?.interfaceId;
}
