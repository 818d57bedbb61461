import { LayerCommandCode } from '../../foundation/enums/commands';
import type { BizDataModel } from '../businessModel';
import type { KeyModule } from '../ConsoleWorker';
import { type KeyCommand, WorkerMessageType } from '../protocol';
import { findParentInput } from './keySources';

/** Hands the layer and source keys to the page, which does what its own buttons do. */
export const createLayerKeys = (model: BizDataModel): KeyModule => ({
  commandDispatcher(key, deviceStatus) {
    // Of the keys that lie on layers, only the one that switches them is held.
    const isHeld = key.command === LayerCommandCode.layerEnable;
    const shown = model.getDataChangeMgt()?.getRequests(deviceStatus?.miniSn).listShown(isHeld);
    const payload = {
      ...{ key: withParentInput(model, key), deviceStatus, pressedAtMs: Date.now() },
      layersNumbers: shown?.map(({ layersNumber }) => layersNumber),
    };
    model.postToPage({ type: WorkerMessageType.LayerKey, payload });
  },
});

/** Adds the input from which a crop is cut to the key of the crop, because a desk may leave it out. */
function withParentInput(model: BizDataModel, key: KeyCommand): KeyCommand {
  const { id, deviceSN, type, parentId: given } = key.payload ?? {};
  if (key.command !== LayerCommandCode.inputSwitch || !id || !deviceSN) return key;
  const source = { id: Number(id), type: Number(type), deviceSN, parentId: (given as number | null) ?? undefined };
  const parentId = findParentInput(model, source);
  return parentId === undefined ? key : { ...key, payload: { ...key.payload, parentId } };
}
