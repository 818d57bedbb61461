import { LayerCommandCode } from '../../foundation/enums/commands';
import type { BizDataModel } from '../businessModel';
import type { KeyModule } from '../ConsoleWorker';
import { WorkerMessageType } from '../protocol';

/**
 * The keys that may have gone down long before they are told. The key that switches layers is held, and a deletion on air
 * cannot be taken back, so a slow finger must not delete the layer that has just taken the place of the one it meant.
 */
const HELD_KEYS: readonly number[] = [
  LayerCommandCode.layerEnable,
  LayerCommandCode.layerDelete,
  LayerCommandCode.layerDeleteMulti,
];

/** Hands the layer and source keys to the page, which does what its own buttons do. */
export const createLayerKeys = (model: BizDataModel): KeyModule => ({
  commandDispatcher(key, deviceStatus) {
    const isHeld = HELD_KEYS.includes(key.command);
    const shown = model.getDataChangeMgt()?.getRequests(deviceStatus?.miniSn).listShown(isHeld);
    if (shown) model.seenUntilMs = Math.min(...shown.map(({ othersChoiceAtMs }) => othersChoiceAtMs));
    const payload = {
      ...{ key, deviceStatus, pressedAtMs: Date.now() },
      layersNumbers: shown?.map(({ layersNumber }) => layersNumber),
    };
    model.postToPage({ type: WorkerMessageType.LayerKey, payload });
  },
});
