import type { BizDataModel } from '../businessModel';
import type { KeyModule } from '../ConsoleWorker';
import { WorkerMessageType } from '../protocol';

/** Hands the layer and source keys to the page, which does what its own buttons do. */
export const createLayerKeys = (model: BizDataModel): KeyModule => ({
  commandDispatcher(key, deviceStatus) {
    const payload = {
      key,
      deviceStatus,
      pressedAtMs: Date.now(),
      layersNumbers: model.shownAtKey.map(({ layersNumber }) => layersNumber),
    };
    model.postToPage({ type: WorkerMessageType.LayerKey, payload });
  },
});
