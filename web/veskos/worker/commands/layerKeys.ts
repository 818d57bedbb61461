import { LayerCommandCode } from '../../foundation/enums/commands';
import type { BizDataModel } from '../businessModel';
import type { KeyModule } from '../ConsoleWorker';
import { WorkerMessageType } from '../protocol';

/** Hands the layer and source keys to the page, which does what its own buttons do. */
export const createLayerKeys = (model: BizDataModel): KeyModule => ({
  commandDispatcher(key, deviceStatus) {
    // Of the keys that lie on layers, only the one that switches them is held.
    const isHeld = key.command === LayerCommandCode.layerEnable;
    const shown = model.getDataChangeMgt()?.getRequests(deviceStatus?.miniSn).listShown(isHeld);
    const payload = {
      ...{ key, deviceStatus, pressedAtMs: Date.now() },
      layersNumbers: shown?.map(({ layersNumber }) => layersNumber),
    };
    model.postToPage({ type: WorkerMessageType.LayerKey, payload });
  },
});
